/*
 * Describes buffs and debuffs: a bundle has a name, category, sort and duration and carries
 * states, each a type with parameters kept as text. Fields reads and writes these records, with
 * state types going by name through StringToType and TypeToString. What a parameter means depends
 * on the type of its state, so Parameters converts a text only when asked for a number or flag.
 * Code that applies a state picks the keys and the values to use when they are missing.
 */
#pragma once

#include "Info/Name.h"

namespace Kesk::Vorxen::Database::Info {

// What a state can do to an object.
struct StateInfo {
    // The values are positions in the table of names behind StringToType, so a new type needs its
    // name at the same place there.
    enum Type : int32_t {
        ATTACK,
        STUN,
        MAKESTUN,
        DOWN,
        FLIED,
        KNOCKBACK,
        MOVE,
        STEP,
        CHARGE,
        INVINCIBLE,
        DESTROY,
        LESSMP,
        INCSTAT,
        GHOST,
        DAMAGE,
        MAGICAMR,
        RESIST,
        IMMUNE,
        DOT,
        PASSABLE,
        HATE,
        SELFHEAL,
        AREAHEAL,
        CLEAR,
        REGENHP,
        REGENMP,
        RESURRECTION,
        WEAKEN,
        ROOT,
        SLEEP,
        SLOW,
        FREEZE,
        BLIND,
        ZOMBIE,
        CRIATK,
        CRIMAGIC,
        CRIRUSH,
        TAUNT,
        MINIMIZE,
        IGNOREDMG,
        REFLECTION,
        DEVINESHD,
        DEFENCE,
        CAMPFIRE,
        IGNORESTUN,
        DESTROYENEMY,
        CREATENPC,
        CREATEOBJECT,
        CREATEPROJECTILE,
        SPREADHATE,
        INCLIFE,
        CHANGEACTION,
        MORPH,
        REVERSECMD,
        INVISIBLE,
        RESETCOOLDOWN,
        ADDBUFFWHENHIT,
        ADDBUFFWHENHITTED,
        INCSKILLLEVEL,
        REVIVE,
        DETECTINVISIBLE,
        IGNORESTATE,
        // Set by hand, which leaves 62 without a type; StringToType and TypeToString refuse the
        // gap.
        NOLOGIC = 63
    };

    // Throw for what the data don't know.
    static Type StringToType(std::wstring_view name);
    static std::wstring TypeToString(Type type);
};

// The parameters of a state by name. One that is missing reads as an empty text.
struct Parameters : std::map<std::wstring, std::wstring> {
    using std::map<std::wstring, std::wstring>::map;

    const std::wstring& text(const std::wstring& key) const;
    // `missing` is returned when the key is absent; a key that is there is converted whatever its
    // text.
    float num(const std::wstring& key, float missing = 0) const;
    int32_t integer(const std::wstring& key, int32_t missing = 0) const;

    // Only "false" is false, so a missing flag is set.
    bool flag(const std::wstring& key) const;
};

// A buff or debuff.
struct StateBundleInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::StateBundleInfo";

    struct State {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::StateBundleInfo::State";
        StateInfo::Type type = StateInfo::ATTACK;
        Parameters params;

        void Fields(auto& f) {
            Named(f, L"type", type, StateInfo::TypeToString, StateInfo::StringToType);
            // Seen as its base type, f gets a plain map of texts instead of the derived struct.
            std::map<std::wstring, std::wstring>& values = params;
            f.Optional(L"params", values);
        }
    };

    // Applies a bundle.
    struct Condition {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::StateBundleInfo::Condition";
        float startTime = 0;
        Name name;
        int32_t rangeType = 0, targetType = 7;
        uint8_t targetNpcType = 127;
        std::vector<float> params;

        void Fields(auto& f) {
            f(L"startTime", startTime);
            f(L"name", name);
            f(L"rangeType", rangeType);
            f.Optional(L"targetType", targetType);
            f.Optional(L"targetNpcType", targetNpcType);
            f(L"params", params);
        }
    };

    Name name;
    uint16_t level = 0;
    // A bundle whose data give no subCategoryName belongs to L"Default".
    Name categoryName, subCategoryName = L"Default";
    // Picks the limit in FindReplaced, which ends active bundles of the same sort to make room for
    // a new one; sort 4 has no limit there.
    uint8_t sort = 0;
    float duration = 0;
    int32_t allianceType = 0;
    float buffRate = 0, debuffRate = 0;
    std::vector<State> states;
    Locator EffectPath;

    // Passive bundles stack without limit in FindReplaced, and the regeneration they give is
    // entered without showing numbers.
    bool IsPassive() const { return sort == 4; } // a skill's that always counts

    void Fields(auto& f) {
        f(L"name", name);
        f(L"level", level);
        f(L"categoryName", categoryName);
        f.Optional(L"subCategoryName", subCategoryName);
        f(L"sort", sort);
        f(L"duration", duration);
        f(L"allianceType", allianceType);
        f(L"buffRate", buffRate);
        f(L"debuffRate", debuffRate);
        f.Optional(L"states", states);
        f.Optional(L"EffectPath", EffectPath);
    }
};

}
