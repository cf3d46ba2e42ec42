/*
 * Holds one projectile record, with its look, its flight and the states and conditions attached to
 * it. Fields passes the members to a stream in a fixed order, for reading and writing alike.
 */
#pragma once

#include "Info/ActionInfo.h"

namespace Kesk::Vorxen::Database::Info {

struct ProjectileInfo {
    /* The values are stored as numbers through ShootType, so they must not be renumbered. Circling
       is 5, and 4 has no name here. */
    enum Flight : int32_t { Homing, Straight, Thrown, Standing, Circling = 5 };

    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ProjectileInfo";

    Info::Name Name;
    std::wstring AnimationPath, EffectCategory;
    Locator EffectPath, DestroyEffectPath;
    Math::Vector3 Scale;
    float Radius = 0, Speed = 0, Duration = 0;
    /* Kept as a plain number, so it can hold a value that Flight does not name. */
    int32_t ShootType = Homing;
    bool DestroyWhenHit = false;
    float HitDelay = 0.5f;
    uint16_t SpinLimit = 0;
    int32_t AllianceType = 2;
    std::vector<ActionInfo::State> States;
    std::vector<StateBundleInfo::Condition> StateBundleConditions;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"AnimationPath", AnimationPath);
        f.Optional(L"EffectCategory", EffectCategory);
        f.Optional(L"EffectPath", EffectPath);
        f.Optional(L"DestroyEffectPath", DestroyEffectPath);
        f(L"Scale", Scale);
        f(L"Radius", Radius);
        f(L"Speed", Speed);
        f(L"Duration", Duration);
        f(L"ShootType", ShootType);
        /* A flag in memory, but passed to the stream as a 32-bit number. */
        As<int32_t>(f, L"DestroyWhenHit", DestroyWhenHit);
        f.Optional(L"HitDelay", HitDelay);
        f(L"SpinLimit", SpinLimit);
        f.Optional(L"AllianceType", AllianceType);
        f(L"States", States);
        f.Optional(L"StateBundleConditions", StateBundleConditions);
    }
};

}
