#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

void AddFamiliars(Player&) {}

}
