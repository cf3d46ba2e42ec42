#include "gui/lobby/CharacterMakeWindow.h"

#include "displaydata/DisplayDatabase.h"
#include "displaydata/ForbiddenWords.h"
#include "gui/core/BoxOwner.h"
#include "net/protocol/Constants.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText, MirvoBase::DisplayDatabase;

constexpr size_t MotionButtons = 5;

CharacterMakeWindow::CharacterMakeWindow(LobbyGUIForCEGUI& lobby)
    : HallPage(lobby, L"LobbyCharacterMake",
          {
              {L"", On::Accept, [this] { AskName(); }},
              {L"/CreateButton", On::Click, [this] { AskName(); }},
              {L"/Classes/BackButton", On::Click,
                  [this] { this->lobby.ChangePage(ILobbyGUI::PageType::SelectCharacter); }},
              {L"/Classes/CharacterSelectPane", On::Change, [this] { ShowSelected(); }},
          }),
      classes(At(L"/Classes/CharacterSelectPane"), L"ItemEntry/CharacterMakeItem") {
    for (size_t i = 0; i < MotionButtons; ++i)
        At(Format(L"/MotionButton%d", i + 1)).Bind(On::Click, [this, i] { PlayMotion(i); });
    list = At(L"/Classes/CharacterSelectPane");
    Refresh();
}

void CharacterMakeWindow::Refresh() {
    std::vector<int32_t> types;
    for (auto& [type, info] : DisplayDatabase::Instance().CharacterInfos) types.push_back(int32_t(type));
    if (types.size() > 1) std::swap(types[0], types[1]); // the Breaker comes first
    classes.Show(types, std::identity(), [&](View row, int32_t type) {
        bool isAvailable = Constants::IsCreatableClass(type) || session.characterLicenses.contains(type);
        const auto& look = DisplayDatabase::Instance().CharacterInfos.at(uint32_t(type));
        row.At(L"/Frame").SetImage(isAvailable ? L"Mirvo/rim" : L"Mirvo/slot-empty");
        row.At(L"/Face").SetImage(isAvailable ? look.CharacterFaceImage : L"");
        row.At(L"/Lock").SetVisible(!isAvailable);
        row.At(L"/Name").SetText(isAvailable ? LocalizeText(look.CharacterName) : L"???");
        row.SetEnabled(isAvailable);
    });
    if (!classes.GetSelected() && !types.empty()) classes.Select(types.front());
}

void CharacterMakeWindow::ShowSelected() {
    auto type = classes.GetSelected();
    if (!type) return;
    const auto& look = DisplayDatabase::Instance().CharacterInfos.at(uint32_t(*type));
    ShowHero(*type, LocalizeText(look.CharacterName), LocalizeText(look.CharacterDescription));
}

void CharacterMakeWindow::PlayMotion(size_t motion) {
    auto type = classes.GetSelected();
    if (!type) return;
    const auto& motions = DisplayDatabase::Instance().CharacterInfos.at(uint32_t(*type)).LobbyActionLists;
    if (motion < motions.size()) hero.PlayAnimations(motions[motion]);
}

// Why a name is not possible, as the name of a message, or null.
static const wchar_t* GetRefusal(const std::wstring& name) {
    if (name.find(L' ') != name.npos) return L"Lobby_CreateCharacter_Failed_HaveSpaceInName";
    if (!MirvoBase::IsAllowedName(name) || !MirvoBase::IsAllowedCharacters(name, MirvoBase::AllCharacters))
        return L"Lobby_CreateCharacter_Failed_WrongInputName";
    if (!MirvoBase::IsValidTextLength(name, 4, int(MaxNameLength)))
        return L"Lobby_CreateCharacter_Failed_WrongLimitCountOfName";
    return nullptr;
}

void CharacterMakeWindow::AskName() {
    auto type = classes.GetSelected();
    if (!type) return;
    Log(Level::Info, L"CreateButton Clicked");
    auto create = [this, type = *type](const std::wstring& name) {
        typedName = name;
        if (const wchar_t* refusal = GetRefusal(name))
            return void(Ask({.text = Message(refusal), .answers = {{.act = [this] { AskName(); }}}}));
        Log(Level::Trace, L" Creating Character .... %s (%d) ", name, type);
        lobby.recentCharacters[1] = name;
        lobby.listener.CreateCharacter(name, type);
    };
    MirvoCEGUI::MessageBox box = TextQuestion(LocalizeText(L"$Lobby.AskName$"), MaxNameLength, create);
    box.input = typedName;
    Ask(std::move(box));
}

}
