#include "gui/lobby/HallPage.h"

#include "displaydata/DisplayDatabase.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Looking to the right; each third of a turn shows another side.
constexpr float FirstRotation = -60, Third = 120;

std::wstring GetClassName(const TeamMember& character) {
    const auto* info = Find(MirvoBase::DisplayDatabase::Instance().CharacterInfos, uint32_t(character.ClassType));
    return info ? Locale::LocalizeText(info->CharacterClassName) : L"";
}

std::wstring GetLevelText(const TeamMember& character) {
    return Locale::LocalizeText(L"$Lobby.Level$", {{L"Runtime.Level", std::to_wstring(character.Level)}});
}

HallPage::HallPage(LobbyGUIForCEGUI& lobby, const std::wstring& layout, const std::vector<Binding>& bindings)
    : LobbyPage(layout, bindings), lobby(lobby), hero(lobby.system, L"LobbyCharacterDisplay", {480, 520}) {
    if (View window = At(L"/CharacterDisplayWindow/VT")) hero.ShowIn(*window.Get());
    At(L"/CharacterDisplayWindow/MotionChangeLeftButton").Bind(On::Click, [this] { Turn(Third); });
    At(L"/CharacterDisplayWindow/MotionChangeRightButton").Bind(On::Click, [this] { Turn(-Third); });
}

void HallPage::Turn(float degrees) { hero.SetRotation(rotation += degrees); }

void HallPage::ShowHero(int32_t classType, const std::wstring& name, const std::wstring& info) {
    hero.SetCharacter(classType);
    rotation = FirstRotation;
    At(L"/Sign/CharacterName").SetText(name);
    At(L"/Sign/CharacterInfoText").SetText(info);
}

void HallPage::ShowHero(const TeamMember* character) {
    for (const wchar_t* path : {L"/CharacterDisplayWindow", L"/Sign"}) At(path).SetVisible(character);
    if (!character) return hero.ClearCharacter();
    ShowHero(
        character->ClassType, character->CharacterName, GetClassName(*character) + L" · " + GetLevelText(*character));
    std::vector<uint32_t> items;
    for (const ItemSlot& slot : character->Equipments) items.push_back(slot.Id);
    hero.Equip(items);
}

}
