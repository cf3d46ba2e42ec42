/*
 * Drives dialogs, their message boxes and row lists with simulated keys and clicks, then checks
 * what the callbacks wrote, which window has focus and which is modal. Callbacks append to or
 * overwrite a string, so both the choice and the number of calls can be read from it. ServerWindow
 * and HeroWindow show the two usual shapes of a derived dialog: bindings go to the base
 * constructor, while the members they use are built after it. Later tests cover redrawing, log
 * lines for missing resources and memory.
 */
#include "gui/core/Dialog.h"
#include "base/MemProfiler.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/RowList.h"
#include "tests/gui/core/GuiTest.h"
#include "visuals/display/IStage.h"
#include "visuals/mirvocegui/VirtualTexture.h"

#include <CEGUI/GUIContext.h>
#include <CEGUI/InputEvent.h>
#include <CEGUI/System.h>
#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

class DialogTest : public Tests::GuiTest {};

TEST_F(DialogTest, Asks) {
    std::wstring heard;
    Dialog window(L"Servers");
    window.Ask(
        L"Do you want to leave the island?\nYour lantern will go out.", [&] { heard += L"left "; },
        [&] { heard += L"stayed "; });
    screen.Run(0.1f);
    screen.Save(L"ask");
    // A question with two answers ignores Return, while F1 accepts it.
    screen.Press(CEGUI::Key::Return); // may belong to a chat
    EXPECT_EQ(heard, L"");
    screen.Press(CEGUI::Key::F1);
    EXPECT_EQ(heard, L"left ");
    for (int key : {int(CEGUI::Key::F2), int(CEGUI::Key::Escape)}) {
        window.Ask(
            L"Do you want to leave?", [&] { heard = L"left "; }, [&] { heard = L"stayed "; });
        screen.Press(key);
        // Both F2 and Escape mean no. The exchange also puts "left " back into the string, and the
        // text question further down appends to it.
        EXPECT_EQ(std::exchange(heard, L"left "), L"stayed ");
    }

    const auto& boxes = screen.widgets->GetMessageBoxManager();
    // A box with nothing to decide closes on Return as well as on Escape, unlike the question
    // above.
    for (int key : {CEGUI::Key::Return, CEGUI::Key::Escape}) {
        window.Ask({.text = L"The lantern is out."});
        EXPECT_EQ(boxes.GetActiveMessageBoxCount(), 1);
        screen.Press(key);
        EXPECT_EQ(boxes.GetActiveMessageBoxCount(), 0);
    }

    // The limit is 4 characters: five are typed, the last is dropped, and Return hands over the
    // other four.
    window.Ask(TextQuestion(L"What is the island's name?", 4, [&](const std::wstring& typed) { heard += typed; }));
    screen.Type(L"등불섬이다");
    screen.Run(0.1f);
    screen.Save(L"ask-text");
    screen.Press(CEGUI::Key::Return);
    EXPECT_EQ(heard, L"left 등불섬이");
    EXPECT_EQ(boxes.GetActiveMessageBoxCount(), 0);
}

TEST_F(DialogTest, StaysModalBehindAQuestion) {
    Dialog window(L"Servers");
    // The dialog is either still open or already hidden when its last box goes. Modality and focus
    // must come back in the first case and stay away in the second.
    for (bool isOpen : {true, false}) {
        window.ShowModal();
        EXPECT_TRUE(window.At(L"/Id").HasFocus());
        // Showing the dialog focuses /Id, so moving to /Password lets the later check tell
        // restored focus from the default one.
        window.At(L"/Password").Focus();
        int first = window.Ask({.text = L"one"});
        window.Ask({.text = L"two"});
        // The older box goes first, out of order, while the newer one is still up. Return then
        // closes the second.
        screen.widgets->GetMessageBoxManager().Hide(first);
        if (!isOpen) window.Hide();
        screen.Press(CEGUI::Key::Return);
        EXPECT_EQ(window.GetRoot().Get()->getModalState(), isOpen);
        EXPECT_EQ(window.At(L"/Password").HasFocus(), isOpen);
    }
    auto closed = std::make_unique<Dialog>(L"Servers");
    closed->ShowModal();
    // The box belongs to another dialog but opens over the modal one, which is destroyed beneath
    // it. Hiding the box must not make the dead window modal again.
    int box = window.Ask({.text = L"The server isn't responding."});
    closed.reset();
    screen.Run(0.02f);
    // New dialogs are likely to reuse the freed address, so a remembered raw pointer could match
    // one of them by accident.
    const Dialog later[] = {Dialog(L"Servers"), Dialog(L"Servers"), Dialog(L"Servers")}; // one lies where that one did
    screen.widgets->GetMessageBoxManager().Hide(box);
    EXPECT_FALSE(CEGUI::System::getSingleton().getDefaultGUIContext().getModalWindow()) << "nobody is locked out";
}

TEST_F(DialogTest, ComesAndGoesWithItsGroup) {
    CEGUI::Window& group = MirvoCEGUI::GetWindowGroup(L"Stage");
    Dialog open(L"Servers", {}, &group), closed(L"Servers", {}, &MirvoCEGUI::GetWindowGroup(L"Stage"));
    open.Show();
    // Hiding the group hides the open dialog, and showing it brings that dialog back. The one that
    // was never shown stays hidden both times.
    for (bool shown : {false, true}) {
        group.setVisible(shown);
        EXPECT_EQ(open.GetRoot().Get()->isEffectiveVisible(), shown);
        EXPECT_FALSE(closed.GetRoot().Get()->isEffectiveVisible());
    }
    screen.Click(*open.At(L"/Password").Get());
    EXPECT_TRUE(open.At(L"/Password").HasFocus());
    // The group dies before the two dialogs inside it, so their destructors run after their
    // windows' parent is gone.
    MirvoCEGUI::DestroyWindow(&group);
}

struct Server {
    int code;
    std::wstring name;
    float load;
};

// A list whose rows hold gauges, two fields and two buttons.
struct ServerWindow : Dialog {
    // Connect is enabled according to the selection because its click handler dereferences
    // GetSelected. The handlers reach rows through this, and rows is built after the base class,
    // so they may run only once construction is over.
    explicit ServerWindow(std::function<void(int server, const std::wstring& id)> connect)
        : Dialog(L"Servers",
              {
                  {L"/List", On::Change, [this] { At(L"/Connect").SetEnabled(bool(rows.GetSelected())); }},
                  {L"/Connect", On::Click, [this, connect] { connect(*rows.GetSelected(), At(L"/Id").GetText()); }},
              }) {}

    // Rows are keyed by the server's code, which lets a selection survive a refill. A load of 1 or
    // more is Full and disables the row, above 0.5 is Busy, and exactly 0.5 is still Quiet.
    void Fill(const std::vector<Server>& servers) {
        rows.Show(servers, &Server::code, [](View row, const Server& server) {
            bool isFull = server.load >= 1;
            row.At(L"/Name").SetText(server.name);
            row.At(L"/Bar").SetProgress(server.load);
            row.At(L"/Bar").SetProperty(L"FillImage", isFull ? L"Mirvo/fill-red" : L"Mirvo/fill-xp");
            row.At(L"/Word").SetText(isFull ? L"Full" : server.load > 0.5f ? L"Busy" : L"Quiet");
            row.SetEnabled(!isFull);
        });
    }

    // Initialised after the Dialog base, because At needs the loaded layout.
    RowList<int> rows{At(L"/List"), L"ItemEntry/ServerItem"};
};

TEST_F(DialogTest, ListsRowsWithGauges) {
    std::wstring heard;
    ServerWindow window([&](int server, const std::wstring& id) { heard = Format(L"%d %s", server, id); });
    window.Fill({{4, L"Heron", 0.3f}, {7, L"Amber", 0.6f}, {2, L"Old Kiln", 1}, {9, L"은하수", 0.05f},
        {1, L"Saltwind", 0.2f}, {3, L"Moonrise", 0.7f}});
    window.Show();
    // Typing starts in /Id and Tab moves on to /Password. The callback later reports "wren" from
    // the first field.
    window.TakeKeyboard();
    screen.Type(L"wren");
    screen.Press(CEGUI::Key::Tab);
    screen.Type(L"secret");
    screen.Click(*window.rows.Find(7).Get());
    screen.MoveMouse(430, 340);
    screen.Run(0.1f);
    screen.Save(L"servers");
    EXPECT_EQ(window.At(L"/Password").GetText(), L"secret");

    // The same one stays selected wherever it goes.
    window.Fill({{9, L"은하수", 0.1f}, {4, L"Heron", 0.3f}, {7, L"Amber", 0.5f}});
    screen.Click(*window.At(L"/Connect").Get());
    EXPECT_EQ(heard, L"7 wren");
    // Server 7 is missing from this list, so its selection has to go with its row.
    window.Fill({{4, L"Heron", 0.3f}});
    EXPECT_FALSE(window.rows.GetSelected());

    Tests::LogLines log;
    // A path that leads nowhere gives a view that can still be used: setting its text does nothing
    // but leave one log line.
    window.At(L"/Back/Title").SetText(L"nobody sees this");
    EXPECT_EQ(log.Count(L"Servers has no /Back/Title"), 1);
    // First the list window is missing, then the look of its rows. In both cases Show has to get
    // through without creating a row that Find could return.
    for (auto [list, look] : {std::pair(L"/Missing", L"ItemEntry/ServerItem"), {L"/List", L"ItemEntry/Missing"}}) {
        RowList<int> rows(window.At(list), look);
        rows.Show(std::vector{1, 2}, std::identity(), [](View row, int) { row.SetText(L"nor this"); });
        screen.Run(0.01f);
        EXPECT_FALSE(rows.Find(2));
    }

    CEGUI::Vector2f before = window.GetRoot().Get()->getPixelPosition();
    // The drag goes 100 pixels left and 100 up, and the window must follow by exactly that much.
    screen.Drag(400, 292, 300, 192);
    EXPECT_EQ(window.GetRoot().Get()->getPixelPosition(), before - CEGUI::Vector2f(100, 100));
    screen.Press(CEGUI::Key::Escape);
    EXPECT_FALSE(window.IsVisible());

    // The player is told once, and goes on without it.
    for (int boxes : {1, 0}) {
        // Each round builds a new Dialog for the same missing layout. The first ShowModal puts up
        // a box and the second doesn't, so the memory of having told the player outlasts the
        // object. Hide must also cope with a dialog that never appeared.
        Dialog missing(L"Missing");
        missing.ShowModal();
        EXPECT_FALSE(missing.IsVisible());
        EXPECT_EQ(Boxes().GetActiveMessageBoxCount(), boxes);
        screen.Press(CEGUI::Key::F1);
        missing.Hide();
    }
}

TEST_F(DialogTest, HearsOfEachThingOnceAndOfNothingAtItsEnd) {
    std::wstring heard;
    auto hear = [&](const wchar_t* what) { return [&heard, what] { heard += what; }; };
    auto window = std::make_unique<Dialog>(L"Servers", std::vector<Dialog::Binding>{
                                                           {L"/List", On::Change, hear(L"choice ")},
                                                           {L"/List", On::MouseLeave, hear(L"leave ")},
                                                           {L"/Id", On::Blur, hear(L"blur ")},
                                                           {L"/Id", On::Change, hear(L"text ")},
                                                           {L"", On::Blur, hear(L"back ")},
                                                       });
    auto rows = std::make_unique<RowList<int>>(window->At(L"/List"), L"ItemEntry/ServerItem");
    rows->Show(std::vector{1, 2}, std::identity(), [](View, int) {});
    window->Show();
    // The pointer rests over the window, so tearing it down could produce a leave event. Whatever
    // was heard while showing and moving is cleared before the selection is counted.
    screen.MoveMouse(400, 450);
    heard.clear();
    rows->Select(2);
    EXPECT_EQ(heard, L"choice ");

    heard.clear();
    // The rows go before the window they were built on. The frame afterwards gives delayed
    // destruction and late events their chance to reach the callbacks, which must stay silent.
    rows.reset();
    window.reset();
    screen.Run(0.02f);
    EXPECT_EQ(heard, L"");
}

TEST_F(DialogTest, DrawsNothingAnewForWhatIsThereAlready) {
    Dialog window(L"Hero");
    window.Show();
    View picture = window.At(L"/Sign"), text = window.At(L"/Sign/Class"), button = window.At(L"/Left"),
         box = window.At(L"/Helmet"), bar = MirvoCEGUI::CreateWindowFromLookNFeel(L"ProgressBar/Health");
    picture.Get()->addChild(bar.Get());
    // Each setter runs twice with the same value: the first call must mark the context dirty, the
    // second must not. The cases share windows and depend on their order, since clearing the icon
    // is a change only after the case before has set one.
    struct {
        const char* name;
        std::function<void()> set;
    } cases[] = {
        {"text", [&] { text.SetText(L"Level 34"); }},
        {"colour of a text", [&] { text.SetColor(0xFF40C0FF); }},
        {"colour of a picture", [&] { picture.SetColor(0xFF40C0FF); }},
        {"picture", [&] { picture.SetImage(L"Mirvo/item-sword"); }},
        {"icon", [&] { button.SetImage(L"Mirvo/item-sword"); }},
        {"no icon", [&] { button.SetImage(L""); }},
        {"hidden", [&] { text.SetVisible(false); }},
        {"enabled", [&] { button.SetEnabled(false); }},
        {"alpha", [&] { text.SetAlpha(0.3f); }},
        {"progress", [&] { bar.SetProgress(0.3f); }},
        {"selected", [&] { box.SetSelected(true); }},
        {"size", [&] { picture.SetSize(100.5f, 20); }},
    };
    const auto& context = CEGUI::System::getSingleton().getDefaultGUIContext();
    // A first frame clears the dirt left by showing the dialog, so the first case starts from a
    // clean context.
    screen.Run(0.01f);
    for (const auto& [name, set] : cases) {
        set();
        EXPECT_TRUE(context.isDirty()) << name;
        screen.Run(0.01f);
        set();
        EXPECT_FALSE(context.isDirty()) << name;
    }
}

TEST_F(DialogTest, TellsOfPicturesAndFontsThatAreMissing) {
    Dialog window(L"Hero");
    window.Show();
    Tests::LogLines log;
    // One window is a picture and the other a button. Together they must leave two log lines, one
    // per failed image.
    for (const wchar_t* path : {L"/Sign", L"/Left"}) {
        window.At(path).SetImage(L"Mirvo/missing");
        screen.Run(0.02f);
    }
    EXPECT_EQ(log.Count(L"Mirvo/missing"), 2);
    window.At(L"/Sign/Name").SetProperty(L"Font", L"White99Font");
    screen.Run(0.02f);
    EXPECT_EQ(log.Count(L"White99Font"), 1);
}

// A figure that can be turned and dressed.
struct HeroWindow : Dialog, MirvoCEGUI::VirtualTexture {
    // The click handlers use hero, which is built last, after both bases and the stage. That works
    // because they run on later events and not during construction.
    explicit HeroWindow(Framework::System& system)
        : Dialog(L"Hero",
              {
                  {L"/Left", On::Click,
                      [this] {
                          hero->SetDirection({-1, 0, 0});
                      }},
                  {L"/Right", On::Click,
                      [this] {
                          hero->SetDirection({1, 0, 0});
                      }},
                  {L"/Helmet", On::Change, [this] { hero->SetPart(L"FoxHead", At(L"/Helmet").IsSelected()); }},
              }),
          VirtualTexture(MakeName(L"Hero"), {480, 520}), stage(Display::IStage::Create(system)),
          hero(stage->CreateObject(L"Scene/figures/lancer.xml")) {
        stage->SetFocus({0, 11, 0}, 0.25f, 0.4f);
        At(L"/Sign/Name").SetText(L"달빛여우");
        At(L"/Sign/Class").SetText(L"Lancer · Level 34");
        ShowIn(*At(L"/Figure").Get());
    }

    void Update(float seconds) override { stage->Update(seconds); }
    void DrawContent() override { stage->Draw(); }

    // Declared before hero because the stage creates the character. Members go in reverse order,
    // so the hero is released first.
    com_ptr<Display::IStage> stage;
    com_ptr<Display::ICharacter> hero;
};

TEST_F(DialogTest, ShowsAFigure) {
    HeroWindow window(screen.system);
    window.Show();
    screen.Run(0.2f);
    screen.Save(L"hero");
    // The same pixel is read again after the helmet is put on and the figure turned, so it shows
    // that the picture changed but not which of the two did it.
    uint32_t bare = screen.GetPixel(640, 330);
    screen.Click(*window.At(L"/Helmet").Get());
    screen.Click(*window.At(L"/Left").Get());
    screen.Run(0.1f);
    screen.Save(L"hero-turned");
    EXPECT_NE(screen.GetPixel(640, 330), bare);
}

TEST_F(DialogTest, TenThousandWindowsLeaveNoMemory) {
    auto open = [&](int count) {
        for (int i = 0; i < count; ++i) {
            ServerWindow window([](int, const std::wstring&) {});
            window.Fill({{4, L"Heron", 0.3f}, {7, L"Amber", 0.6f}});
            window.Show();
            // A full frame runs for every 500th window, 20 times in 10,000, and the rest get just
            // a widget update. That keeps the test quick while still letting delayed work happen.
            i % 500 == 0 ? screen.Run(0.01f) : screen.widgets->Update(0.01f);
        }
        return Debugging::MemProfiler::GetUsedPhysicalMemory();
    };
    // The first 3,000 windows fill caches and pools, so the baseline already includes them. The
    // allowance of 4 << 20 is 4,194,304, about 419 for each of the next 10,000 windows.
    uint32_t before = open(3000);
    EXPECT_LT(open(10000), before + (4 << 20));
}

}
