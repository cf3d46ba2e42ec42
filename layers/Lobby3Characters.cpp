#include "base/Log.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"
#include "layers/LobbyRequest.h"
#include "net/protocol/lobby/Characters.h"
#include "publisher/GarnoManager.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace Net::Protocol::Lobby;
using VorxenUIForCEGUI::GetParty;
using PageType = Lobby3::GUI::PageType;

namespace {

constexpr LobbyRequest CreateRequest{
    4, 15, L"$UI.Global.MessageBox.Lobby_CreateCharacter_Waiting$", L"CreateCharacter : 전송"},
    DeleteRequest{5, 15, L"$UI.Global.MessageBox.Lobby_DeleteCharacter_Waating$", L"DeleteCharacter : 전송"},
    SelectRequest{6, 15, L"$UI.Global.MessageBox.Lobby_SelectCharacter_Waiting$", L"SelectCharacter : 전송"},
    DeselectRequest{
        7, 15, L"$UI.Global.MessageBox.Lobby_DeSelectCharacter_Waiting$", L"DeselectCharacter : 전송", true};

constexpr ResultText CreateTexts[] = {
    {FromServer::CreateCharacter::NameTaken, L"$UI.Global.MessageBox.Lobby_Failed_CreateCharacter_ExistCharacterName$"},
    {FromServer::CreateCharacter::NameBuried,
        L"$UI.Global.MessageBox.Lobby_Failed_CreateCharacter_ExistDeletedCharacterName$"},
    {FromServer::CreateCharacter::NameNotAllowed,
        L"$UI.Global.MessageBox.Lobby_Failed_CreateChracter_WrongCharacterName$"},
    {AnyOther, L"$UI.Global.MessageBox.Lobby_Failed_CreateCharacter$"},
};

constexpr ResultText DeleteTexts[] = {
    {FromServer::DeleteCharacter::NoCharacter,
        L"$UI.Global.MessageBox.Lobby_Failed_DeleteCharacter_NotExistingCharacter$"},
    {FromServer::DeleteCharacter::GuildMaster,
        L"$UI.Global.MessageBox.Lobby_Failed_DeleteCharcater_GuildMasterCouldNotBeDeleted$"},
    {FromServer::DeleteCharacter::GuildMember,
        L"$UI.Global.MessageBox.Lobby_Failed_DeleteCharcater_GuildMemberCouldNotBeDeleted$"},
    {FromServer::DeleteCharacter::NoResponse, L"$UI.Global.MessageBox.Lobby_Failed_DeleteCharcater_NoResponse$"},
};

constexpr ResultText SelectTexts[] = {
    {FromServer::SelectCharacter::Blocked, L"$UI.Global.MessageBox.Lobby_Failed_SelectCharacter_Blocked$"}};

}

void Lobby3::CreateCharacter(const std::wstring& character, int32_t classType) {
    Ask(CreateRequest, ToServer::CreateCharacter{character, classType});
}

void Lobby3::DeleteCharacter(const std::wstring& character) {
    Ask(DeleteRequest, ToServer::DeleteCharacter{character});
}

void Lobby3::SelectCharacter(const std::wstring& character) {
    if (!session.characters.empty()) Ask(SelectRequest, ToServer::SelectCharacter{character});
}

void Lobby3::QuitSelectStage() { Ask(DeselectRequest, ToServer::DeselectCharacter{}); }

void Lobby3::RequestUpdateCharacter() { client.Send(ToServer::UpdateCharacter{}); }

void Lobby3::BindCharacters() {
    bindings.On<FromServer::CharacterSlots>([&](const auto& m) {
        session.characterSlots = m.NumberOfSlots;
        session.characterLicenses = {m.CharacterLicenses.begin(), m.CharacterLicenses.end()};
        gui->Refresh();
    });
    bindings.On<FromServer::ListCharacter>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::CharacterListed(%d)", m.Characters.size());
        EndWait();
        session.characters = m.Characters;
        gui->Refresh();
        gui->ChangePage(PageType::SelectCharacter);
    });
    bindings.On<FromServer::CreateCharacter>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::CharacterCreated(%s)", m.CharacterInfo.CharacterName);
        EndWait();
        if (m.Result) return ShowError(FindText(CreateTexts, m.Result));
        MirvoBase::DisplayDatabase::Instance().TutorialInfoTable.ForgetCharacter(m.CharacterInfo.CharacterName);
        session.characters.push_back(m.CharacterInfo);
        gui->Refresh();
        gui->ChangePage(PageType::SelectCharacter);
    });
    bindings.On<FromServer::DeleteCharacter>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::CharacterDeleted(%s)", m.DeletedCharacter);
        EndWait();
        if (!m.Result) CharacterDeleted(m.DeletedCharacter);
        else if (auto* text = FindText(DeleteTexts, m.Result)) ShowError(text);
    });
    bindings.On<FromServer::SelectCharacter>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::CharacterSelected(%d)", m.Result);
        EndWait();
        if (!m.Result) CharacterSelected(m.SelectedCharacter);
        else if (auto* text = FindText(SelectTexts, m.Result)) ShowError(text);
    });
    bindings.On<FromServer::DeselectCharacter>([&](const auto& m) {
        Log(Level::Info, L"LobbyMessage : Lobby::CharacterDeselected(%d)", m.Result);
        EndWait();
        if (!m.Result) CharacterDeselected();
    });
    bindings.On<FromServer::UpdateCharacter>([&](const auto& m) { UpdateCharacter(m.RecentInfo); });
}

TeamMember* Lobby3::FindCharacter(const std::wstring& character) {
    auto found = std::ranges::find(session.characters, character, &TeamMember::CharacterName);
    return found == session.characters.end() ? nullptr : &*found;
}

void Lobby3::CharacterDeleted(const std::wstring& character) {
    if (TeamMember* known = FindCharacter(character)) {
        bool erased = GarnoManager::GarnoManager::Instance().RemoveMyVirtualUser(known->VirtualIdCode);
        if (erased) Log(Level::Trace, L"Garno Messanger Character Erase Complete");
        else Log(Level::Data, L"Garno Messager Character Erase Failed");
        session.characters.erase(session.characters.begin() + (known - session.characters.data()));
    }
    if (session.hero.name == character) session.hero = {}; // a new one may get the same name
    gui->Refresh();
}

void Lobby3::CharacterSelected(const std::wstring& character) {
    const TeamMember* known = FindCharacter(character);
    if (Hero& hero = session.hero; hero.name != character) {
        hero = {.name = character};
        if (known && known->Level == 1 && !known->Exp) hero.pendingLetter = uint8_t(1); // a new hero
    }
    VorxenUIForCEGUI::GUIManager::MakeScreenShotFolder(character);
    gui->ChangePage(PageType::SelectSquare);
    if (known) GetParty().SetCharacter(*known);
    if (session.MayListSquares()) ListSquareStatus();
}

// Keeps session.hero: the player may select the same one again.
void Lobby3::CharacterDeselected() {
    gui->ChangePage(PageType::SelectCharacter);
    LeaveCommunity();
}

void Lobby3::UpdateCharacter(const TeamMember& recent) {
    TeamMember* known = FindCharacter(recent.CharacterName);
    if (!known) return;
    *known = recent;
    std::wstring equipments, licenses;
    for (const ItemSlot& item : recent.Equipments) equipments += Format(L"[%d]", item.Id);
    for (const StageLocation& license : recent.Licenses)
        licenses += Format(L"[Hash : %d Level : %d]", license.StageGroupHash, license.Level);
    Log(Level::Info, L"Lobby::UpdateCharacter(%s)", recent.CharacterName);
    Log(Level::Info, L"Level - %d, Exp - %d, PVPLevel - %d, PVPExp - %d)", recent.Level, recent.Exp, recent.PvpLevel,
        recent.PvpExp);
    Log(Level::Info, L"Equipments List : %s", equipments);
    Log(Level::Info, L"Licenses List : %s", licenses);
    gui->Refresh();
}

}
