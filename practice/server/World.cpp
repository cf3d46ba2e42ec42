/*
 * Loads the game's data from XML at the first call of GetData and gives the same instance ever
 * after; the loader is made first because the database is built from it.
 */
#include "practice/server/World.h"

#include "Info/Loader.h"

namespace Kesk::Vorxen::Practice {

const Database::InfoDatabase& GetData() {
    static Database::Loader load(Database::Loader::Xml);
    static const Database::InfoDatabase data(load);
    return data;
}

}
