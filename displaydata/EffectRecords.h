#pragma once

#include "base/serializer/Stream.h"

#include <compare>

namespace Kesk::Vorxen::MirvoBase::Info {

// What glows of a piece of equipment: its part, light and reinforcement.
struct MatchKey {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::GlowEffectManager::MatchKey";
    uint16_t Part = 0, LightLevel = 0, Reinforcement = 0;

    auto operator<=>(const MatchKey&) const = default;

    void Fields(auto& f) {
        f(L"Part", Part);
        f(L"LightLevel", LightLevel);
        f(L"Reinforcement", Reinforcement);
    }
};

// When an object glows, and with which effect.
struct GlowCondition : MatchKey {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::GlowCondition";
    float StartTime = 0, EndTime = 0;

    void Fields(auto& f) {
        f(L"StartTime", StartTime);
        f(L"EndTime", EndTime);
        MatchKey::Fields(f);
    }
};

// The part of a MatchKey for an equipment position; 7 is the whole figure. Unused by the game, as the following two.
constexpr uint16_t ConvertEquipPartsToGlowPart(uint32_t equipPart) { return uint16_t(std::min(equipPart, 7u)); }

// A colour that swells from Color to ColorTo and back.
struct GlowEffect {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::GlowEffect";
    std::wstring Name;
    float Interval = 0, Alpha = 0;
    Math::Vector3 Color = {1, 1, 1};
    float AlphaTo = 0;
    Math::Vector3 ColorTo;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"Interval", Interval);
        f.Optional(L"Alpha", Alpha);
        f.Optional(L"Color", Color);
        f(L"AlphaTo", AlphaTo);
        f(L"ColorTo", ColorTo);
    }
};

// Only equipment decides what glows, by a MatchKey: no effect is found by its number or name.
namespace GlowEffectManager {
constexpr const GlowEffect* RetrieveById(int32_t) { return nullptr; }
constexpr const GlowEffect* RetrieveByEffectName(const std::wstring&) { return nullptr; }
}

// An actor's action that reaches a target. Keys are one when their joined texts are equal.
struct EffectKey {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::RuntimeEffect::ReactionEffect::EffectKey";
    std::wstring Actor, Target, Action;

    std::strong_ordering operator<=>(const EffectKey& other) const { return Joined() <=> other.Joined(); }

    void Fields(auto& f) {
        f(L"Actor", Actor);
        f(L"Target", Target);
        f.Optional(L"Action", Action);
    }

private:
    std::wstring Joined() const { return Actor + Target + Action; }
};

struct Effect {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::RuntimeEffect::ReactionEffect::Effect";
    int32_t Type = 0; // 0 plays on the target, 1 on the actor
    Locator Resource;

    void Fields(auto& f) {
        f(L"Type", Type);
        f(L"Resource", Resource);
    }
};

struct CameraInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::CameraInfo";

    struct TiltFactorInfo {
        static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::CameraInfo::TiltFactorInfo";
        float Factor1 = 1, Factor2 = 1;

        void Fields(auto& f) {
            f.Optional(L"Factor1", Factor1);
            f.Optional(L"Factor2", Factor2);
        }
    };

    struct View {
        static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::CameraInfo::View";
        float Position = 0, Zoom = 0, Height = 0;

        void Fields(auto& f) {
            f.Optional(L"Position", Position);
            f.Optional(L"Zoom", Zoom);
            f.Optional(L"Height", Height);
        }
    };

    struct ControlCommand {
        static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::CameraInfo::ControlCommand";
        float Time = 0, Pos = -1, Zoom = -1, Height = -1;

        void Fields(auto& f) {
            f.Optional(L"Time", Time);
            f.Optional(L"Pos", Pos);
            f.Optional(L"Zoom", Zoom);
            f.Optional(L"Height", Height);
        }
    };

    struct AudioInfo {
        static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::CameraInfo::AudioInfo";
        float MinDistance = 0, MaxDistance = 500, DistanceFactor = 1, DopplerFactor = 1, RolloffFactor = 1;

        void Fields(auto& f) {
            f.Optional(L"MinDistance", MinDistance);
            f.Optional(L"MaxDistance", MaxDistance);
            f.Optional(L"DistanceFactor", DistanceFactor);
            f.Optional(L"DopplerFactor", DopplerFactor);
            f.Optional(L"RolloffFactor", RolloffFactor);
        }
    };

    TiltFactorInfo TiltFactor;
    View Default, Inventory, CancelTime;
    std::vector<View> UserZoom; // the zoom steps
    AudioInfo SoundFx;
    std::map<std::wstring, std::vector<ControlCommand>> ControlCommands; // by the move's name

    void Fields(auto& f) {
        f(L"TiltFactor", TiltFactor);
        f(L"Default", Default);
        f(L"Inventory", Inventory);
        f(L"CancelTime", CancelTime);
        f.Optional(L"UserZoom", UserZoom);
        f(L"SoundFx", SoundFx);
        f(L"ControlCommands", ControlCommands);
    }
};

}
