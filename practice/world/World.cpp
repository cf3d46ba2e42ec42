/*
 * Gives access to the game data, loaded at the first call of GetData and kept until the program
 * ends, and answers small questions about items.
 */
#include "practice/world/World.h"

#include "Info/Enchant/EnchantBitfields.h"
#include "Info/Loader.h"

namespace Kesk::Vorxen::Practice {

const Database::InfoDatabase& GetData() {
    static Database::InfoDatabase data = [] {
        Database::Loader load(Database::Loader::Xml);
        return Database::InfoDatabase(load);
    }();
    return data;
}

bool OpensByItself(uint32_t item) {
    const auto* box = GetData().itemInfoManager.RetrieveUnidentified(item);
    return box && box->AutomaticIdentify;
}

int64_t MakeTerm(uint32_t minutes) {
    DateTime end = DateTime::Now();
    end.AddSeconds(minutes * 60);
    Database::Enchant::EnchantBitfields bits;
    // With 0 minutes no end is set, which makes the term endless.
    if (minutes) bits.SetExpireTime(end);
    return int64_t(bits.value);
}

}
