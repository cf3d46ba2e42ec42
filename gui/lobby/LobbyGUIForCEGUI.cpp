#include "gui/lobby/LobbyGUIForCEGUI.h"

#include "Info/InfoDatabase.h"
#include "base/cryption/Encrypt.h"
#include "base/fileio/UserFile.h"
#include "displaydata/DHtmlPopup.h"
#include "displaydata/DisplayDatabase.h"
#include "graphics/IGraphics.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "gui/lobby/CharacterMakeWindow.h"
#include "gui/lobby/CharacterSelectWindow.h"
#include "gui/lobby/ServerSelectWindow.h"
#include "gui/lobby/SquareSelectWindow.h"
#include "gui/lobby/StartLogoPage.h"
#include "net/protocol/Constants.h"
#include "platform/device/IDirect3DDevice9.h"
#include "platform/window/Window.h"
#include "runtime/config/Config.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using MirvoBase::DisplayDatabase;
using enum ILobbyGUI::PageType;

std::unique_ptr<ILobbyGUI> CreateLobbyGUI(Framework::System& system, ILobbyGUI::IEventListener& listener) {
    return std::make_unique<LobbyGUIForCEGUI>(system, listener);
}

// The patcher then looks at every file again.
static void ResetPatchList() {
    std::wstring list = L"patches._";
    bool isPatcher = false;
    constexpr auto Settings = L"Patch.ini";
    std::string text = FileIO::LoadUserFile(Settings, [](std::string_view bytes) { return std::string(bytes); });
    for (std::wstring line : StringUtil::Split(StringUtil::ToWide(text), L'\n')) {
        std::erase(line, L'\r');
        if (line.starts_with(L'[')) isPatcher = StringUtil::EqualNoCase(line, L"[PATCHER]");
        else if (isPatcher && StringUtil::EqualNoCase(line.substr(0, 5), L"LIST=")) list = line.substr(5);
    }
    FileIO::Discard(list);
}

void LobbyGUIForCEGUI::ShowMessageBox(const std::wstring& text, MsgType type) {
    std::wstring shown = Locale::LocalizeText(text);
    Log(Level::Info, L"ShowErrorMessageBox(%d): %s", type, shown);
    auto quit = [&window = system.graphics->GetWindow(), type] {
        if (type == MsgType::ClientVersionMismatch) ResetPatchList();
        window.PostQuitMessage();
    };
    if (type < MsgType::ClientVersionMismatch) Boxes().Show({.text = shown});
    else Boxes().Show({.text = shown, .answers = {{.act = quit}}});
}

void LobbyGUIForCEGUI::ShowTimerMessageBox(const std::wstring& text, float seconds) {
    HideTimerMessageBox();
    timerMessageBox = Boxes().Show({.text = Locale::LocalizeText(text), .seconds = seconds});
}

void LobbyGUIForCEGUI::HideTimerMessageBox() { Boxes().Hide(timerMessageBox); }
void LobbyGUIForCEGUI::HideEveryMessageBox() { Boxes().HideAll(); }

static std::unique_ptr<LobbyPage> MakePage(LobbyGUIForCEGUI& lobby, ILobbyGUI::PageType page) {
    switch (page) {
    case StartLogo: return std::make_unique<StartLogoPage>(lobby);
    case SelectServer: return std::make_unique<ServerSelectWindow>(lobby);
    case SelectCharacter: return std::make_unique<CharacterSelectWindow>(lobby);
    case CreateCharacter: return std::make_unique<CharacterMakeWindow>(lobby);
    case SelectSquare: return std::make_unique<SquareSelectWindow>(lobby);
    }
    throw Fail(L"cannot find lobby page/ %d", page);
}

bool LobbyGUIForCEGUI::HasMovies() { return Setting(L"Lobby", L"Flash", 1) != 0; }

void LobbyGUIForCEGUI::ShowPage() {
    onTheWay = false;
    movies.Clear();
    page.reset();
    MirvoCEGUI::LoadScheme(L"Lobby");
    page = MakePage(*this, currentPage);
    if (page->GetRoot()) return page->Show(); // which may lead to the next one
    // Its file is damaged.
    if (currentPage == SelectSquare) return listener.QuitSelectStage();
    if (std::exchange(currentPage, SelectCharacter) == CreateCharacter) ShowPage();
    else ShowMessageBox(L"$Exception.DamagedFile$", MsgType::Fatal);
}

void LobbyGUIForCEGUI::ChangePage(PageType next) {
    static const std::map<std::pair<PageType, PageType>, const wchar_t*> Movies{
        {{SelectCharacter, SelectServer}, L"UI_server_character_opposite"},
        {{SelectServer, SelectCharacter}, L"UI_server_character"},
        {{SelectCharacter, SelectCharacter}, L"UI_character_square_opposite"},
        {{SelectSquare, SelectCharacter}, L"UI_character_square_opposite"},
        {{CreateCharacter, SelectCharacter}, L"UI_character_select_choice_opposite"},
        {{SelectCharacter, CreateCharacter}, L"UI_character_select_choice"},
        {{CreateCharacter, CreateCharacter}, L"UI_character_select_choice"},
        {{SelectCharacter, SelectSquare}, L"UI_character_square"},
        {{SelectSquare, SelectSquare}, L"UI_character_square"},
    };
    Log(Level::Info, L"ChangePage %d", next);
    PageType former = std::exchange(currentPage, next);
    // A server may send its list of heroes any number of times.
    bool isShownOrComing = page ? !HasMovies() : onTheWay;
    if (hidden || (next == SelectCharacter && former == next && isShownOrComing)) return;
    auto movie = Movies.find({former, next});
    if (movie == Movies.end() || !HasMovies() ||
        !movies.LoadFile(0, Format(L"Flash/Lobby/%s.swf", movie->second), {.stopped = [this] {
            Log(Level::Trace, L"OnMovieStop");
            ShowPage();
        }}))
        return ShowPage();
    Log(Level::Trace, L"Creating Flash: Flash/Lobby/%s.swf", movie->second);
    page.reset();
    onTheWay = true;
    movies.ShowAll();
    movies.Play();
}

void LobbyGUIForCEGUI::Show() {
    Log(Level::Info, L"Show Lobby");
    hidden = false;
    ChangePage(currentPage);
}

void LobbyGUIForCEGUI::Hide() {
    Log(Level::Info, L"Hide Lobby");
    if (!std::exchange(hidden, true)) HideEveryMessageBox();
    onTheWay = false;
    movies.Clear();
    page.reset();
    MirvoCEGUI::UnloadScheme(L"Lobby");
}

void LobbyGUIForCEGUI::Update(float seconds) {
    if (page) page->Update(seconds);
    // The heroes come while the player chooses a server.
    if (currentPage == StartLogo || unloadedClasses.empty()) return;
    if (const auto* info = Find(DisplayDatabase::Instance().CharacterInfos, uint32_t(unloadedClasses.back())))
        figures.push_back(Display::LoadFigure(*system.graphics->GetDevice(), info->Character3DFIle));
    unloadedClasses.pop_back();
}

void LobbyGUIForCEGUI::Preload() {
    Log(Level::Info, L"ShowLoading");
    page.reset();
    std::vector<std::function<void()>> tasks;
    if (Setting(L"Database", L"LobbyPreload", true)) {
        tasks.push_back([] { Database::DatabaseInstance(), DisplayDatabase::Instance(); });
        if (Setting(L"dev", L"preloadcharacter", true))
            for (int32_t type = Constants::Duz; type < Constants::ClassCount; ++type) unloadedClasses.push_back(type);
    }
    GUIManager::Instance().Load(std::move(tasks), [this] { ChangePage(PageType::SelectServer); });
}

void LobbyGUIForCEGUI::OpenAccountPage() {
    const std::wstring host = Setting(L"web", L"accountHost", L""), key = Setting(L"web", L"queryKey", L"");
    if (host.empty() || key.empty()) return;
    std::wstring query =
        Cryption::Encrypt(Format("accountname=%s&passwd=%s", system.session->account, system.session->passwordDigest),
            StringUtil::ToNarrow(key));
    DHtmlPopup::OpenHTMLPopup(StringUtil::ToNarrow(L"https://" + host + L"/Change/Mirvochange.aspx?" + query));
}

}
