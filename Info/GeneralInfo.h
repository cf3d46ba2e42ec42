/*
 * Holds game-wide settings and the values of the style point gauge as records that the database
 * reads once and keeps by value. A member passed to f directly is expected in the data, while one
 * passed to f.Optional keeps the default written beside it when the data leave it out.
 */
#pragma once

#include "base/serializer/Stream.h"

namespace Kesk::Vorxen::Database::Info {

struct GeneralInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::GeneralInfo";

    struct CharacterInfo {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::GeneralInfo::CharacterInfo";
        float Radius = 0, MaxSp = 0, RegenHp = 0, RegenMp = 0, RegenSp = 0;
        std::wstring Resource;

        void Fields(auto& f) {
            f(L"Radius", Radius);
            f(L"MaxSp", MaxSp);
            f(L"RegenHp", RegenHp);
            f(L"RegenMp", RegenMp);
            f(L"RegenSp", RegenSp);
            f.Optional(L"Resource", Resource);
        }
    };

    float PhysicalCri = 2, MagicCri = 2;
    int32_t MaxNPCCnt = 100;
    // The position in the data is the class type, so entries can't be reordered or left out
    // without shifting the classes after them.
    std::vector<CharacterInfo> CharacterInfos; // by class type
    std::vector<std::vector<int32_t>> PoolSize;
    // The time is in milliseconds, so the default is one second.
    int32_t MultiHitTimeInMSec = 1000, MultiHitCount = 20;

    // CharacterInfos is the one member that the data must give; for the others, the initial values
    // above are the working defaults.
    void Fields(auto& f) {
        f.Optional(L"PhysicalCri", PhysicalCri);
        f.Optional(L"MagicCri", MagicCri);
        f.Optional(L"MaxNPCCnt", MaxNPCCnt);
        f(L"CharacterInfos", CharacterInfos);
        f.Optional(L"PoolSize", PoolSize);
        f.Optional(L"MultiHitTimeInMSec", MultiHitTimeInMSec);
        f.Optional(L"MultiHitCount", MultiHitCount);
    }
};

struct StylePointInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::StylePointInfo";

    struct StylePointData {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::StylePointInfo::StylePointData";
        int32_t Point = 0, SubPoint = 0, Type = 0;

        void Fields(auto& f) {
            f(L"Point", Point);
            f(L"SubPoint", SubPoint);
            f(L"Type", Type);
        }
    };

    // The zeros only initialise the members: Fields asks for these four without Optional, so the
    // data have to name them, even where the value is 0.
    int32_t StylePointGaugeMaxScore = 0, StylePointGaugeStartScore = 0, StylePointGaugeMinusScore = 0,
            StylePointGaugeMinusTimeInMSec = 0;
    std::vector<StylePointData> StylePointDatas;

    void Fields(auto& f) {
        f(L"StylePointGaugeMaxScore", StylePointGaugeMaxScore);
        f(L"StylePointGaugeStartScore", StylePointGaugeStartScore);
        f(L"StylePointGaugeMinusScore", StylePointGaugeMinusScore);
        f(L"StylePointGaugeMinusTimeInMSec", StylePointGaugeMinusTimeInMSec);
        // May be absent, which leaves the list empty; code that indexes it has to allow for that.
        f.Optional(L"StylePointDatas", StylePointDatas);
    }
};

}
