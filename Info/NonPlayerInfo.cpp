/*
 * Adds up the rows of a basic stat into a table of the levels 1 to 99 and looks levels up in it.
 */
#include "Info/NonPlayerInfo.h"

#include "base/Saturate.h"
#include "net/protocol/Formulas.h"

namespace Kesk::Vorxen::Database::Info {

void BasicStatInfo::BuildLevels() {
    constexpr uint16_t MaxLevel = 99;
    Levels.clear();
    // A single row would make the modulo below divide by zero. Levels stays empty then, and
    // GetStat returns null.
    if (Stats.size() < 2) return Log(Level::Data, L"basic stat %s has less than two rows", Name.text);

    StatusInfo sum;
    for (; sum.Level <= MaxLevel; ++sum.Level) {
        // Row 0 serves level 0 alone and the others repeat: with three rows the levels 1, 2, 3 and
        // 4 take the rows 1, 2, 1 and 2.
        const Stat& row = Stats[sum.Level ? (sum.Level - 1) % (Stats.size() - 1) + 1 : 0];
        auto factor = int64_t(GetLevelStatFactor(sum.Level));
        for (auto [total, more] : {std::pair{&sum.Str, int64_t(row.Str)}, {&sum.Int, row.Int}, {&sum.Dex, row.Dex},
                 {&sum.Vit, row.Vit}, {&sum.Hp, factor * row.Vit}, {&sum.Mp, factor * row.Int}})
            *total = SaturatedSum(*total, more);
        if (sum.Level) Levels.push_back(sum);
    }
}

const StatusInfo* BasicStatInfo::GetStat(int level) const {
    return level > 0 && size_t(level) <= Levels.size() ? &Levels[level - 1] : nullptr;
}

}
