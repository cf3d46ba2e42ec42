#include "practice/world/World.h"

#include "Info/Loader.h"

namespace Kesk::Vorxen::Practice {

const Database::InfoDatabase& GetData() {
    static const Database::InfoDatabase data = [] {
        Database::Loader load(Database::Loader::Xml);
        return Database::InfoDatabase(load);
    }();
    return data;
}

}
