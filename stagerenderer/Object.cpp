/*
 * Keeps an object's display in step with its state, as it hides, acts, moves to another place or
 * changes clothes.
 */
#include "stagerenderer/Object.h"

#include "Info/InfoDatabase.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

void Object::Hide(Hiding reason, bool hide) {
    // The reasons are bits: with ByItem and ByFade set, which is 5, taking ByItem away leaves 4,
    // and the object stays hidden.
    hidden = uint8_t(hide ? hidden | reason : hidden & ~reason);
    display->SetVisible(!hidden);
}

const ActionInfo* Object::FindAction(uint32_t hash) const {
    const auto& actions = Database::DatabaseInstance().actionInfoManager;
    // The form taken on goes before the own one, so a transformed player finds the actions of that
    // form's template, not those of his class.
    if (const NonPlayerInfo* form = transformInfo ? transformInfo : npcInfo)
        return actions.Retrieve(form->TemplateName.hash, hash);
    return IsPlayer() ? actions.RetrieveByClass(classType, hash) : nullptr;
}

void Object::Perform(uint32_t hash) {
    action = hash;
    actionInfo = FindAction(hash);
    // An unknown hash leaves the old animation running, with actionInfo null.
    if (actionInfo) display->PlayAnimation(actionInfo->animationName);
}

void Object::Restart(Vector3 at, Vector3 towards, float verticalSpeed) {
    actionTime = 0;
    animationCountdown.End();
    velocity = {0, verticalSpeed, 0};
    position = at;
    direction = towards;
}

// Of other forms only the slimes wear anything.
void Object::ApplyParts() {
    static const std::set<std::wstring> slimes{L"BigSlimeCharacter", L"MdSlimeCharacter", L"Big2SlimeCharacter",
        L"Md2SlimeCharacter", L"Small1SlimeCharacter", L"Small2SlimeCharacter"};
    if (IsPlayer() && (!transformInfo || slimes.contains(transformInfo->Name.text))) outfit.Apply(*display, classType);
}

void Object::ShowHands(bool weapon, bool support) {
    if (outfit.weaponShown == weapon && outfit.supportShown == support) return;
    outfit.weaponShown = weapon;
    outfit.supportShown = support;
    ApplyParts();
}

}
