#pragma once

#include "Info/MiscInfo.h"
#include "Info/ProjectileInfo.h"
#include "base/Wait.h"
#include "stagerenderer/Held.h"
#include "stagerenderer/Outfit.h"
#include "stagerenderer/States.h"
#include "visuals/display/IEffect.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

using Database::Info::MiscInfo, Database::Info::NonPlayerInfo, Database::Info::ProjectileInfo;
using Math::Vector2, Math::Vector3;
using StringUtil::Hash;

inline const std::wstring DefaultAnimation = L"Stand";

// Anything that the server puts into a stage. Its display may stand a little off its position, and catches up.
struct Object {
    enum Hiding : uint8_t { ByItem = 1, ByState = 2, ByFade = 4 };

    bool IsPlayer() const { return type == Constants::Player; }
    bool IsCharacter() const { return IsPlayer() || type == Constants::NonPlayer; }

    // Seen only while there is no reason against it.
    void Hide(Hiding reason, bool hide);

    // Among those of its class or template; null for what is no character.
    const ActionInfo* FindAction(uint32_t hash) const;

    // Takes up an action and its animation, with nothing else that belongs to it.
    void Perform(uint32_t hash);

    // Stands still at a place, at the beginning of its action.
    void Restart(Vector3 at, Vector3 towards, float verticalSpeed);

    // For players.
    void ApplyParts();
    void ShowHands(bool weapon, bool support);

    Constants::ObjectType type = Constants::Player;
    uint32_t serial = 0;
    Vector3 position, direction, velocity;
    float radius = 0;
    com_ptr<Display::ICharacter> display; // never null
    Held<Display::IEffect> actionEffect;
    States states;
    uint8_t hidden = 0;
    float alpha = 1; // without its states

    // Of characters.
    const ActionInfo* actionInfo = nullptr;
    uint32_t action = 0;
    float actionTime = 0;
    Wait animationCountdown;
    bool blocked = false; // by a collision
    const NonPlayerInfo *npcInfo = nullptr, *transformInfo = nullptr;

    // Of players.
    std::wstring name;
    uint16_t team = 0;
    Constants::ClassType classType = Constants::Duz;
    Outfit outfit;
    Held<Display::IEffect> teamMarker;

    // Of projectiles. For a lob the launch velocity is the point to reach.
    const ProjectileInfo* projectileInfo = nullptr;
    uint32_t target = 0;
    Vector3 launchVelocity;
    float flyHeight = 0;

    const ItemInfo* itemInfo = nullptr;
    const MiscInfo* miscInfo = nullptr;
};

}
