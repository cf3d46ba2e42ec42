#include "practice/server/World.h"

namespace Kesk::Vorxen::Practice {

const std::vector<StageInfo>& GetStages() {
    static const std::vector<StageInfo> stages = {
        {SquareGroup, 0, 90, 45, 1610, 500, 850, 320,
            {{L"Banker", 560, 420, 10}, {L"Merchant", 700, 460, 10}, {L"Smith", 1010, 460, 10},
                {L"Herald", 1150, 420, 10}}},
        {L"NormalScenario", 0, 80, 70, 2120, 555, 220, 380,
            {{L"Murkle", 420, 380, 1, 3, Potion}, {L"Murkle", 700, 300, 1, 3, Potion},
                {L"Reedling", 1000, 420, 2, 4, Potion}, {L"Reedling", 1350, 250, 2, 4, Potion},
                {L"Thornback", 1750, 380, 3, 6, Potion}}},
        {L"NormalScenario", 1, 90, 70, 1710, 595, 240, 320,
            {{L"Lampwing", 520, 320, 5, 4, Potion}, {L"Tidehound", 900, 420, 6, 6, Potion},
                {L"Mudgrim", 1350, 300, 7, 10, Potion}}},
        {L"NormalScenario", 2, 90, 70, 1810, 520, 220, 355,
            {{L"Tidehound", 560, 400, 9, 6, Potion}, {L"Hushcaller", 950, 300, 10, 8, Potion},
                {L"Colossus", 1500, 350, 12, 30, Potion}}},
        {L"Tidering", 0, 140, 105, 1360, 630, 260, 410, {}},
    };
    return stages;
}

}
