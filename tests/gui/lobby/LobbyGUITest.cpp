#include "gui/core/GUIManager.h"
#include "gui/lobby/ILobbyGUI.h"
#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/support/Support.h"

#include <CEGUI/InputEvent.h>
#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Page = ILobbyGUI::PageType;

// Plays the layer: notes what the player asks for.
class LobbyGUITest : public Tests::GuiTest, protected ILobbyGUI::IEventListener {
protected:
    LobbyGUITest() {
        SetLanguage(L"English");
        Config::ConfigInstance().Set(L"dev", L"showlogo", L"0");
        GUIManager::Instance().Init(screen.system);
        gui = CreateLobbyGUI(screen.system, *this);
    }

    static void SetLanguage(const std::wstring& language) {
        Config::ConfigInstance().Set(L"Locale", L"Language", language);
        Locale::LocaleInstance() = {};
    }

    void Run(float seconds) {
        for (float passed = 0; passed < seconds; passed += 1 / 60.0f) {
            GUIManager::Instance().Update();
            gui->Update(1 / 60.0f);
            screen.Run(0.001f);
        }
    }

    View At(const std::wstring& path) { return View(&screen.widgets->GetRoot()).At(path); }

    void Click(const std::wstring& path) {
        screen.Click(*At(path).Get());
        Run(0.05f);
    }

    void Save(const std::wstring& name) {
        Run(0.1f);
        screen.Save(name);
    }

    std::wstring TakeHeard() { return std::exchange(heard, L""); }

    void Auth(uint8_t server, const std::wstring& account, const std::string& password) override {
        heard += Format(L"log in %d %s %s", server, account, StringUtil::FromUtf8(password));
    }
    void Auth(const std::wstring&, const std::string&) override {}
    void Terminate() override { heard += L"terminate"; }
    bool IsConnected() const override { return connected; }
    void CreateCharacter(const std::wstring& name, int32_t type) override {
        heard += Format(L"create %s %d", name, type);
    }
    void DeleteCharacter(const std::wstring& name) override { heard += L"delete " + name; }
    void SelectCharacter(const std::wstring& name) override { heard += L"select " + name; }
    void QuitSelectStage() override { heard += L"back"; }
    void ListSquareStatus() override {}
    void JoinSquare(const std::wstring& name) override { heard += L"join " + name; }

    std::wstring heard;
    bool connected = false;
    std::unique_ptr<ILobbyGUI> gui;
};

static TeamMember MakeHero(const std::wstring& name, int32_t type, uint16_t level, std::vector<const wchar_t*> items) {
    TeamMember hero;
    hero.CharacterName = name;
    hero.ClassType = type;
    hero.Level = level;
    for (const wchar_t* item : items) hero.Equipments.push_back({StringUtil::Hash(item)});
    hero.Licenses = {{StringUtil::Hash(L"NormalScenario"), uint16_t(level / 10)}};
    return hero;
}

static const std::vector<TeamMember> Heroes{
    MakeHero(
        L"달빛여우", 5, 14, {L"LanternSpear", L"LanternHelm", L"LanternCuirass", L"LanternGreaves", L"PearlEarring"}),
    MakeHero(L"Oriel", 0, 8, {L"SteelSword", L"OakShield"}),
    MakeHero(L"Fenn", 2, 1, {L"OakBow", L"FoxHood"}),
};

TEST_F(LobbyGUITest, EveryPageInBothLanguages) {
    for (const wchar_t* language : {L"English", L"Korean"}) {
        SetLanguage(language);
        auto save = [&](const wchar_t* name) { Save(Format(L"lobby-%s-%s", name, language)); };
        gui->ChangePage(Page::SelectServer);
        save(L"server");
        Click(L"LobbyServerSelect/Menu/SelectButton");
        screen.Type(L"wren");
        screen.Press(CEGUI::Key::Tab);
        screen.Type(L"secret");
        save(L"login");
        gui->SetNumberOfSlots(8);
        gui->SetCharacterList(Heroes);
        gui->ChangePage(Page::SelectCharacter);
        save(L"character");
        screen.Press(CEGUI::Key::Return);
        gui->ChangePage(Page::CreateCharacter);
        save(L"make");
        gui->SetSquareList({{L"Lantern Quay 1", 1}, {L"Lantern Quay 2", 2}, {L"Lantern Quay 3", 3}, {L"Old Pier", 4},
            {L"달빛 광장", 0}});
        gui->ChangePage(Page::SelectSquare);
        save(L"square");
    }
}

}
