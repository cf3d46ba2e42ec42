#include "Info/StageInfo.h"

namespace Kesk::Vorxen::Database::Info {

void StageInfo::FindCenters() {
    LocationCenters.clear();
    for (auto [x, y, z, w] : Locations)
        LocationCenters.push_back({float(x + (double(z) - x) * 0.5), 0, float(y - (double(y) - w) * 0.5)});
}

}
