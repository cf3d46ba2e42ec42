/*
 * Hangs effects on objects for quest marks, the selected familiar and a carried PvP item. Each
 * lasting effect is held in an entry or a field, and replaced or emptied when it no longer
 * applies. Effects played without being held accompany single moments, such as gaining or losing
 * the item.
 */
#include "stagerenderer/wrapper/Marks.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

void QuestEffect::SetQuestMark(Object& object, uint8_t mark) {
    static const std::map<uint8_t, std::wstring> marks{
        {1, L"ExGray"}, {2, L"ExRed"}, {3, L"ExGreen"}, {4, L"QuGray"}, {5, L"QuGray"}, {6, L"QuGreen"}};
    if (object.IsPlayer() && mark == 7) scene.PlayOn(L"Display/Effect/Congratulation/Congratulation.xml", object);
    if (!object.npcInfo && !object.miscInfo) return;
    const std::wstring* name = Find(marks, mark);
    // A number that has no name, such as 0, clears the mark.
    Of(object) = name ? scene.PlayOn(L"Display/Effect/Mark/NPC_Mark/" + *name + L".xml", object) : nullptr;
}

void FamiliarEffect::SelectFamiliar(Object& familiar, bool selected) {
    // There is one selection for all familiars, so deselecting any of them clears it.
    serial = familiar.serial;
    selection = selected ? scene.PlayOn(L"Display/Effect/Vire/NpcSelect/NpcSelect.xml", familiar) : nullptr;
}

void FamiliarEffect::Remove(Object& object) {
    if (object.serial == serial) selection = {};
}

void PvpItemEffect::AddPvpItem(Object& player) {
    if (!player.IsPlayer()) return;
    auto& lasting = Of(player) = scene.PlayOn(Scene::GetSimpleEffect(L"HavingPvpItem"), player);
    if (!lasting) return;
    // An invisible carrier still gets the lasting effect, but stopped, so that ChangeState can
    // start it once he is seen again.
    if (player.states.Has(StateInfo::INVISIBLE)) lasting->Stop();
    else scene.PlayOn(Scene::GetSimpleEffect(L"AddPvpItem"), player);
}

void PvpItemEffect::Lose(Object& player, const wchar_t* effect) {
    Of(player) = {};
    if (player.IsPlayer() && !player.states.Has(StateInfo::INVISIBLE))
        scene.PlayOn(Scene::GetSimpleEffect(effect), player);
}

void PvpItemEffect::Dead(Object& object, bool dead) {
    if (dead) Of(object) = {};
}

void PvpItemEffect::ChangeState(Object& object, const StateBundleInfo&, bool) {
    auto& lasting = Of(object);
    if (!lasting) return;
    // Changes of other states come here too, so IsPlaying keeps an effect that is already shown
    // from starting again.
    if (object.states.Has(StateInfo::INVISIBLE)) lasting->Stop();
    else if (!lasting->IsPlaying()) lasting->Start();
}

}
