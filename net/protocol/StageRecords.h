/*
 * Describes stages, squares and the places inside a stage as records for a serializer. Events and
 * active points share a base that holds what they have in common. Their Fields pass their own
 * members first and then call the base's, so the visitor meets the shared part last.
 */
#pragma once

#include "base/serializer/Stream.h"

#include <compare>

namespace Kesk::Vorxen {

struct StageLocation {
    static constexpr auto TypeName = L"Kesk::Vorxen::StageLocation";
    uint32_t StageGroupHash = 0;
    uint16_t Level = 0;

    // Compares the group first and then the level, so {5, 9} comes before {6, 1}. The defaulted
    // operator also provides equality.
    auto operator<=>(const StageLocation&) const = default;

    void Fields(auto& f) {
        f(L"StageGroupHash", StageGroupHash);
        f(L"Level", Level);
    }
};

struct SquareInfo {
    enum Crowd : int32_t { Closed, Quiet, Normal, Busy, Full };

    static constexpr auto TypeName = L"SquareInfo";
    std::wstring Name;
    int32_t Status = Closed;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"Status", Status);
    }
};

// What both kinds of places in a stage have.
struct StagePlace {
    Math::Vector3 Position;
    int32_t Direction = 2;
    Math::Vector3 Scale{1, 1, 1};
    Locator Effect;
    Math::Vector4 Area;

    void Fields(auto& f) {
        f(L"Position", Position);
        // Direction, Scale and Effect go through Optional, so their defaults matter where a
        // visitor leaves them untouched.
        f.Optional(L"Direction", Direction);
        f.Optional(L"Scale", Scale);
        f.Optional(L"Effect", Effect);
        f(L"Area", Area);
    }
};

struct StageEvent : StagePlace {
    static constexpr auto TypeName = L"Kesk::Vorxen::StageEvent";
    int32_t Type = 0, Value = 0;

    void Fields(auto& f) {
        f(L"Type", Type);
        f(L"Value", Value);
        // Has to be qualified, because this struct's Fields hides the base's; a bare call would
        // recurse without end.
        StagePlace::Fields(f);
    }
};

struct ActivePoint : StagePlace {
    static constexpr auto TypeName = L"Kesk::Vorxen::ActivePoint";
    int32_t Type = 0;
    Locator Animation;

    void Fields(auto& f) {
        f(L"Type", Type);
        f(L"Animation", Animation);
        StagePlace::Fields(f);
    }
};

}
