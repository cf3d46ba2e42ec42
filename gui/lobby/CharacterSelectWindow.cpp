#include "gui/lobby/CharacterSelectWindow.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/core/BoxOwner.h"

#include <ranges>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText, MirvoBase::DisplayDatabase;

CharacterSelectWindow::CharacterSelectWindow(LobbyGUIForCEGUI& lobby)
    : HallPage(lobby, L"LobbyCharacterSelect",
          {
              {L"", On::Accept, [this] { Enter(); }},
              {L"/RightButton", On::Click, [this] { Enter(); }},
              {L"/Heroes/CharacterList", On::Change, [this] { ShowSelected(); }},
              {L"/Heroes/CharacterMakeButton", On::Click,
                  [this] { this->lobby.ChangePage(ILobbyGUI::PageType::CreateCharacter); }},
              {L"/Heroes/CharacterDeleteButton", On::Click, [this] { Delete(); }},
              {L"/Heroes/LeftButton", On::Click, [this] { this->lobby.ChangePage(ILobbyGUI::PageType::SelectServer); }},
          }),
      places(At(L"/Heroes/CharacterList"), L"ItemEntry/CharacterSelectItem",
          {{L"", On::DoubleClick, [this](size_t) { Enter(); }}}) {
    list = At(L"/Heroes/CharacterList");
    Refresh();
}

const TeamMember* CharacterSelectWindow::GetCharacter(std::optional<size_t> place) const {
    return place && *place < characters.size() ? &characters[*place] : nullptr;
}

// The farthest stage that the character may enter, or nothing.
static std::wstring GetLicenseText(const TeamMember& character) {
    const DisplayDatabase& display = DisplayDatabase::Instance();
    int farthest = -1;
    uint16_t level = 0;
    for (const StageLocation& license : character.Licenses)
        if (int group = display.FindIdByStageGroupHash(license.StageGroupHash); group > farthest) {
            farthest = group;
            level = license.Level;
        }
    const auto* group = Find(display.SelectStageGroupInfoList, uint32_t(farthest));
    if (!group) return {};
    // A character that has won the last stage holds a licence beyond it.
    if (const auto* stages = Database::DatabaseInstance().stageGroupManager.Retrieve(group->StageGroupHash))
        level -= level && level == stages->StageHashes.size();
    return LocalizeText(
        Format(L"%s/$UI.Global.Label.SelectCharacter_Epsoide$%d/$UI.Global.Label.SelectCharacter_Stage$%d",
            group->StageGroupName, level / 10 + 1, level % 10 + 1));
}

// By class.
constexpr uint32_t ClassColors[] = {0xFF8DB4EE, 0xFFE89A80, 0xFF9CCB86, 0xFFBF9AE8, 0xFF6FD0BE, 0xFF6CC9C1, 0xFFEBC063};

static void FillRow(View row, const TeamMember* character) {
    const auto* look =
        character ? Find(DisplayDatabase::Instance().CharacterInfos, uint32_t(character->ClassType)) : nullptr;
    row.At(L"/Plus").SetVisible(!character);
    row.At(L"/Frame").SetImage(look ? L"Mirvo/rim" : L"Mirvo/slot-empty");
    row.At(L"/Face").SetImage(look ? look->CharacterFaceImage : L"");
    row.At(L"/Free").SetText(character ? L"" : LocalizeText(L"$Lobby.FreePlace$"));
    row.At(L"/Name").SetText(character ? character->CharacterName : L"");
    row.At(L"/Level").SetText(character ? GetLevelText(*character) : L"");
    row.At(L"/Class").SetText(character ? GetClassName(*character) : L"");
    if (look && size_t(character->ClassType) < std::size(ClassColors))
        row.At(L"/Class").SetColor(ClassColors[character->ClassType]);
    row.At(L"/License").SetText(character ? GetLicenseText(*character) : L"");
}

void CharacterSelectWindow::Refresh() {
    constexpr int MaxSlots = 100; // more than anybody has
    characters = session.characters;
    for (const std::wstring& name : lobby.recentCharacters) {
        auto recent = std::ranges::find(characters, name, &TeamMember::CharacterName);
        if (recent != characters.end()) std::rotate(characters.begin(), recent, recent + 1);
    }
    auto count = size_t(std::clamp(session.characterSlots, 0, MaxSlots));
    if (count == 0 || characters.size() > count) {
        Log(Level::Trace, L"NUMBER OF Slot is ZERO Or CharacterList size is less than numberOfSlots!! ");
        count = 0;
    }
    places.Show(std::views::iota(size_t(0), count), std::identity(),
        [this](View row, size_t place) { FillRow(row, GetCharacter(place)); });
    if (!GetCharacter(places.GetSelected())) places.Select(0);
    ShowSelected();
    At(L"/Heroes/Count").SetText(Format(L"%d / %d", characters.size(), count));
    At(L"/Heroes/CharacterMakeButton").SetEnabled(characters.size() < count);
}

void CharacterSelectWindow::ShowSelected() {
    const TeamMember* character = GetCharacter(places.GetSelected());
    ShowHero(character);
    At(L"/Equipment").SetVisible(character);
    At(L"/Heroes/CharacterDeleteButton").SetEnabled(character);
    At(L"/RightButton").SetText(LocalizeText(character ? L"$Lobby.Enter$" : L"$Lobby.MakeHero$"));
    if (!character) return;
    Log(Level::Info, L"changed to %s", character->CharacterName);
    ShowEquipment(*character);
}

void CharacterSelectWindow::ShowEquipment(const TeamMember& character) {
    constexpr const wchar_t* Grades[] = {L"common", L"fine", L"rare", L"heroic", L"relic"};
    for (int part = Constants::Weapon; part <= Constants::Earring; ++part) {
        View slot = At(Format(L"/Equipment/Slot%d", part));
        slot.SetProperty(L"SlotImage", L"Mirvo/slot-empty");
        slot.SetImage(L"");
        slot.SetTooltip(L"");
    }
    for (const ItemSlot& worn : character.Equipments) {
        const auto* item = Database::DatabaseInstance().itemInfoManager.Retrieve(worn.Id);
        if (!item || item->EquipParts > Constants::Earring) continue;
        View slot = At(Format(L"/Equipment/Slot%d", item->EquipParts));
        slot.SetProperty(L"SlotImage", std::wstring(L"Mirvo/slot-") + Grades[std::clamp(item->EquipLv, 0, 4)]);
        slot.SetImage(item->IconName);
        slot.SetTooltip(LocalizeText(item->DisplayName));
    }
}

void CharacterSelectWindow::Enter() {
    auto place = places.GetSelected();
    if (!place) return;
    const TeamMember* character = GetCharacter(place);
    if (!character) return lobby.ChangePage(ILobbyGUI::PageType::CreateCharacter);
    std::wstring name = character->CharacterName;
    Log(Level::Trace, L"Send SelectCharacter: %s", name);
    lobby.recentCharacters = {name};
    lobby.listener.SelectCharacter(name);
}

void CharacterSelectWindow::Delete() {
    const TeamMember* character = GetCharacter(places.GetSelected());
    if (!character) return;
    std::wstring name = character->CharacterName;
    auto remove = [this, name](const std::wstring& typed) {
        if (typed == name) lobby.listener.DeleteCharacter(name);
        else ShowMessage(L"Lobby_DelectCharacter_WrongInput");
    };
    Ask(TextQuestion(
        LocalizeText(L"$UI.Global.Label.Lobby_DeleteCharacter_InputMessage$", {{L"Runtime.CharacterName", name}}),
        MaxNameLength, remove));
}

}
