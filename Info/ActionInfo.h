/*
 * Holds the data of an action as plain records that can be nested. Each record passes its members,
 * with the names they have in the data, to a visitor f through Fields, so one list describes the
 * format whatever the visitor does with it. A member that Fields doesn't pass on is not part of
 * the stored data.
 */
#pragma once

#include "Info/StateBundleInfo.h"

namespace Kesk::Vorxen::Database::Info {

// One move of a character or a non-player: what it looks like, what it does and what may follow.
struct ActionInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ActionInfo";

    // The values count up from 0 and index the table of names in ActionInfo.cpp, so a new class
    // needs its name there at the same position. ActionClassToString takes HEIGHTZERO as the upper
    // limit; a value added behind it would be written as NORMAL until that check changes.
    enum ActionClass : int32_t {
        NORMAL,
        STAND,
        MOVE,
        DASH,
        STUN,
        ATTACK,
        DOWNSTART,
        DOWNAIR,
        DOWNEND,
        DOWNFINISH,
        PHOENIXDOWNAIR,
        HITAIR,
        FAINT,
        GHOSTRISE,
        SLEEP,
        STRAFE,
        MOVINGKNOCKBACK,
        HEIGHTZERO
    };

    // An unknown name is a normal action.
    static ActionClass StringToActionClass(std::wstring_view name);
    static std::wstring ActionClassToString(ActionClass value);

    // A state for a part of the action's time; an end below 0 is open.
    struct State : StateBundleInfo::State {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ActionInfo::State";
        float startTime = 0, endTime = 0;

        void Fields(auto& f) {
            f(L"startTime", startTime);
            f(L"endTime", endTime);
            // The base's fields come after the two times. The call has to name the base, because
            // this Fields hides the inherited one and would otherwise call itself.
            StateBundleInfo::State::Fields(f);
        }
    };

    struct LinkedAction {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ActionInfo::LinkedAction";

        // The input that leads to the linked action, and when.
        struct Input {
            static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ActionInfo::LinkedAction::Input";

            float startTime = 0, endTime = 0;
            uint32_t input = 0; // a bit for each key and direction

            void Fields(auto& f) {
                f(L"startTime", startTime);
                f(L"endTime", endTime);
                // Goes through the two converters below, so the record holds words and not a
                // number: 0x11 stands there as "ATTACKA LB".
                Named(f, L"input", input, InputToString, StringToInput);
            }

            static uint32_t StringToInput(std::wstring_view names);
            static std::wstring InputToString(uint32_t input);
        };

        Name actionName;
        float changeTime = 0;
        Input in;
        // Not passed on by Fields, so it is null after reading until something links the actions.
        // It doesn't own its target: moving or destroying that action, as a growing vector does,
        // leaves the pointer stale.
        const ActionInfo* linkedActionInfo = nullptr; // in the same template, if it is there

        void Fields(auto& f) {
            f(L"actionName", actionName);
            f(L"changeTime", changeTime);
            f(L"in", in);
        }
    };

    struct LinkedProjectile {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ActionInfo::LinkedProjectile";
        Name projectileName;
        float startTime = 0, createTime = 0;
        Math::Vector2 position;
        uint16_t fireAngle = 0, type = 0, toTarget = 0;

        void Fields(auto& f) {
            f(L"projectileName", projectileName);
            f(L"startTime", startTime);
            // This and toTarget may be absent from a record; the other fields go through the plain
            // call.
            f.Optional(L"createTime", createTime);
            f(L"position", position);
            f(L"fireAngle", fireAngle);
            f(L"type", type);
            f.Optional(L"toTarget", toTarget);
        }
    };

    Name actionName;
    std::wstring animationName, EffectCategory;
    Locator EffectPath;
    float EffectCancelTime = -1;
    bool Trail = false;
    float force = 90, playTime = 0;
    ActionClass classType = NORMAL;
    bool bUseSkill = false;
    std::vector<LinkedAction> linkedActions, linkedActionsWhenHit, linkedSkills;
    std::vector<State> States;
    std::vector<LinkedProjectile> projectiles;
    std::vector<StateBundleInfo::Condition> stateBundleConditions;

    // The strings are what the visitor sees. A member can be renamed freely, but changing a string
    // changes the format.
    void Fields(auto& f) {
        f(L"actionName", actionName);
        f(L"animationName", animationName);
        f.Optional(L"EffectCategory", EffectCategory);
        f.Optional(L"EffectPath", EffectPath);
        f.Optional(L"EffectCancelTime", EffectCancelTime);
        // A bool here but an int32_t for the visitor, as with bUseSkill below.
        OptionalAs<int32_t>(f, L"Trail", Trail);
        f.Optional(L"force", force);
        f(L"playTime", playTime);
        // Named is called only when the field is there, so without it classType keeps the value it
        // had, NORMAL in a new record.
        if (!f.IsMissing(L"classType")) Named(f, L"classType", classType, ActionClassToString, StringToActionClass);
        OptionalAs<int32_t>(f, L"bUseSkill", bUseSkill);
        f.Optional(L"linkedActions", linkedActions);
        f.Optional(L"linkedActionsWhenHit", linkedActionsWhenHit);
        f.Optional(L"linkedSkills", linkedSkills);
        f.Optional(L"States", States);
        f.Optional(L"projectiles", projectiles);
        f.Optional(L"stateBundleConditions", stateBundleConditions);
    }
};

}
