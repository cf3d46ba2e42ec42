/*
 * Tries out the widgets behind View, Dialog, RowList and the message boxes by acting as a player
 * would: clicking, typing, dragging and turning the wheel on a simulated screen. Most tests work
 * on the Gallery window of the fixture, whose handlers append words to one string, so comparing
 * that string checks which events came, how often and in which order. Where a change takes effect
 * only in the next frame, a short screen.Run has to stand between the action and the look at its
 * result.
 */
#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "gui/core/PartyLabels.h"
#include "gui/core/RowList.h"
#include "gui/core/SquareRows.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/support/Shown.h"

#include <CEGUI/Window.h>
#include <SDL.h>
#include <set>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Each test gets a Gallery of its own, already shown, and an empty string to note events in.
class ViewTest : public Tests::GuiTest {
protected:
    ViewTest() { window.Show(); }

    void Click(View view) { screen.Click(*view.Get()); }
    // Keeps the pointer and not a copy of the text, so it should be given literals, which outlive
    // every handler.
    auto Note(const wchar_t* what) {
        return [this, what] { heard += what; };
    }

    Dialog window{L"Gallery"};
    std::wstring heard;
};

TEST_F(ViewTest, KnowsChoicesByIdAndNumber) {
    for (const wchar_t* path : {L"/Combo", L"/Tabs", L"/Radios"}) {
        View view = window.At(path);
        for (int id : {10, 20, 30}) view.AddChoice(Format(L"[Number] %d", id), id);
        EXPECT_EQ(view.CountChoices(), 3);
        view.Choose(30);
        EXPECT_EQ(view.GetChoiceIndex(), 2);
        view.ChooseIndex(0);
        EXPECT_EQ(view.GetChoice(), 10);
        // Bound after the choices made by code, so the string holds only what the mouse changes
        // below.
        view.Bind(On::Change, [this, view] { heard += std::to_wstring(view.GetChoice()) + L' '; });
    }
    const View tabs = window.At(L"/Tabs");
    EXPECT_EQ(
        View(GetScreen().Get()->getTargetChildAtPosition({tabs.GetArea().left + 50, tabs.GetArea().bottom - 5}, true)),
        tabs)
        << "a page lets the mouse through";
    // Button 1 is the second tab, with the id 20.
    Click(tabs.GetTabButton(1));
    Click(window.At(L"/Radios/Picture"));
    Math::Rect combo = window.At(L"/Combo").GetArea();
    // The first click opens the list of the combo box; the second, 90 pixels below its top, falls
    // on the entry 30.
    screen.Click(int(combo.left) + 40, int(combo.top) + 12);
    screen.MoveMouse(int(combo.left) + 40, int(combo.top) + 90);
    screen.Run(0.02f);
    screen.Save(L"gallery-choices");
    screen.Click(int(combo.left) + 40, int(combo.top) + 90);
    EXPECT_EQ(heard, L"20 20 30 ");
    EXPECT_FALSE(IsTyping());

    for (const wchar_t* path : {L"/Combo", L"/Radios"}) {
        // No choice has the id 7, and asking for it takes away the one that was there.
        window.At(path).Choose(7);
        EXPECT_EQ(window.At(path).GetChoice(), -1) << "there is none";
    }
    EXPECT_EQ(window.At(L"/Combo").GetText(), L"");
    for (const wchar_t* path : {L"/Combo", L"/Tabs"}) {
        window.At(path).ClearChoices();
        EXPECT_EQ(window.At(path).GetChoice(), -1);
    }
}

TEST_F(ViewTest, KeepsValuesInTheirRange) {
    for (const wchar_t* path : {L"/Spinner", L"/Slider", L"/Bar"}) {
        View view = window.At(path);
        view.SetRange(0, 9);
        // Bound after SetRange, so only the change by SetValue is heard, once for each of the
        // three: 12 is cut to 9.
        view.Bind(On::Change, Note(L"changed "));
        view.SetValue(12);
        EXPECT_EQ(view.GetValue(), 9);
    }
    EXPECT_EQ(heard, L"changed changed changed ");
    // One step down from the 9 it was cut to.
    Click(window.At(L"/Spinner/__auto_decbtn__"));
    EXPECT_EQ(window.At(L"/Spinner").GetValue(), 8);
}

TEST(SquareRows, NobodyGetsIntoAClosedOrAFullOne) {
    using enum SquareInfo::Crowd;
    for (auto [crowd, refusal] :
        {std::pair(Closed, L"InvalidSquareNumber"), {Quiet, L""}, {Busy, L""}, {Full, L"UnableToJoinSquare"}}) {
        // Null means that nothing is in the way; it becomes an empty text here to be comparable.
        const wchar_t* told = GUI::GetSquareRefusal({.Status = crowd});
        EXPECT_EQ(std::wstring(told ? told : L""), refusal) << crowd;
    }
}

TEST_F(ViewTest, WhoIsOnlineStandsOutInAList) {
    View row = window.GetRoot().Add(L"Template/Text");
    std::set<uint32_t> colors;
    for (bool isOnline : {true, false}) {
        // The same row is filled twice, so what the first call set must be undone by the second:
        // the bold font goes and the colour changes.
        FillPresenceRow(row, isOnline, {{L"", L"Wren"}});
        EXPECT_EQ(row.GetText(), L"Wren");
        EXPECT_EQ(row.GetProperty(L"Font").ends_with(L"BoldFont"), isOnline);
        colors.insert(GetColor(row));
    }
    EXPECT_EQ(colors.size(), 2u);
}

TEST_F(ViewTest, AGaugeShowsTheLeastThatIsLeft) {
    View gauge = MirvoCEGUI::CreateWindowFromLookNFeel(L"ProgressBar/Health");
    window.GetRoot().Get()->addChild(gauge.Get());
    gauge.SetSize(60, 12);
    auto look = [&](float value) {
        gauge.SetProgress(value);
        screen.Run(0.02f);
        return screen.GetPixels();
    };
    // The first frame only requests the picture, so its pixels are thrown away; otherwise a late
    // picture would pass for a difference.
    look(0); // asks for the picture
    // 0.0001 of 60 pixels is far less than one pixel, and still something must be seen of it.
    const auto empty = look(0), sliver = look(0.0001f);
    EXPECT_TRUE(sliver != empty);
    EXPECT_TRUE(look(0) == empty);
}

TEST_F(ViewTest, AListOfAnyLengthHasWindowsOnlyForTheRowsInSight) {
    // The handler gets the number of the row's item and not a window, since the windows serve
    // other items after scrolling.
    RowList<int> rows(window.At(L"/List"), L"ItemRow.layout",
        {{L"/Take", On::Click, [&](int number) { heard += Format(L"took %d ", number); }}});
    window.At(L"/List").Bind(On::Change, [&] { heard += Format(L"%d ", rows.GetSelected().value_or(-1)); });
    int filled = 0;
    auto show = [&](int first, int last) {
        // Counts each time a row is filled, which tells how many windows the list really works on.
        rows.Show(std::views::iota(first, last), std::identity(), [&filled](View row, int number) {
            ++filled;
            row.At(L"/Name").SetText(std::to_wstring(number));
            // Multiples of ten are disabled, which is why 500 and 1000 are passed over further
            // down.
            row.SetEnabled(number % 10);
        });
    };
    // The list lays out and fills its rows in a frame, so changes are looked at only after one.
    auto run = [&] { screen.Run(0.01f); };
    auto getText = [&](int number) { return rows.Find(number).Find(L"/Name").GetText(); };
    View list = window.At(L"/List"), bar = list.At(L"/__auto_vscrollbar__");

    window.Hide();
    show(0, 3000);
    run();
    EXPECT_EQ(filled, 0) << "nobody sees it";
    window.Show();
    run();
    // Takes the count and sets it back to 0, so that the check after the wheel sees only the new
    // rows.
    int inSight = std::exchange(filled, 0);
    EXPECT_TRUE(inSight >= 4 && inSight <= 6) << inSight;
    EXPECT_EQ(getText(1), L"1");
    EXPECT_FALSE(rows.Find(1000));

    for (bool isOver : {true, false, true}) {
        // 100 pixels in lies on row 1; 20 to the left lies outside the list.
        screen.MoveMouse(int(list.GetArea().left) + (isOver ? 100 : -20), int(list.GetArea().top) + 60);
        EXPECT_EQ(rows.Find(1).GetProperty(L"Hovered"), isOver ? L"true" : L"false");
    }
    screen.TurnWheel(-1);
    run();
    EXPECT_FALSE(rows.Find(0));
    EXPECT_LT(filled, 6) << "only those that came into sight";
    // Four steps of ten pixels stop at different places within a row, so that in some the last row
    // is cut by the edge.
    for (int part = 0; part < 4; ++part) {
        bar.SetValue(bar.GetValue() + 10);
        run();
        // Searches down from a number well out of sight to the last row that has a window; its
        // bottom must reach the inner edge, 4 pixels above the list's own.
        int last = 100;
        while (!rows.Find(last)) --last;
        EXPECT_GE(rows.Find(last).GetArea().bottom, list.GetArea().bottom - 4) << "half a row is seen, too";
    }
    // Far more than the range holds, so the bar stops at its end.
    bar.SetValue(1e6);
    run();
    EXPECT_EQ(getText(2999), L"2999");
    Click(rows.Find(2998).At(L"/Take"));
    Click(rows.Find(2998));
    screen.Save(L"gallery-rows");

    // The same one stays selected wherever it goes, and the keys go on from there.
    show(990, 3000);
    run();
    bar.SetValue(0);
    run();
    // The selection belongs to the item 2998 and not to a place or a window: with 990 rows gone
    // from the front, no other row may have inherited it.
    EXPECT_FALSE(rows.Find(991).IsSelected());
    list.Focus();
    // Row 2998 is far out of sight now, yet the key goes on from it and brings 2999 into sight.
    screen.Press(Event::Down);
    run();
    EXPECT_TRUE(rows.Find(2999).IsSelected());
    rows.Select(999);
    screen.Press(Event::Down);
    run();
    EXPECT_TRUE(rows.Find(1001).IsSelected()) << "1000 can't be chosen";
    EXPECT_EQ(heard, L"took 2998 2998 2999 999 1001 ");

    // What the player looks at stays where it is while the list changes.
    auto getPlace = [&](int number) { return rows.Find(number).GetArea().top; };
    // First the selected row is the one that must not move; then it is scrolled out of sight, and
    // the first visible row after it takes its part.
    for (bool isChosenInSight : {true, false}) {
        if (!isChosenInSight) bar.SetValue(30000);
        run();
        int looksAt = 1001;
        while (!isChosenInSight && !rows.Find(looksAt)) ++looksAt;
        const float place = getPlace(looksAt);
        // Going from 990 to 0 puts 990 rows in above, going on to 500 takes 500 away; the scroll
        // position has to follow by as much.
        for (int first : {990, 0, 500}) {
            show(first, 3000);
            run();
            EXPECT_EQ(getPlace(looksAt), place) << first;
        }
    }
    screen.Press(Event::Home);
    run();
    EXPECT_EQ(rows.GetSelected(), 501) << "500 can't be chosen";
    screen.Press(Event::PageDown);
    EXPECT_TRUE(*rows.GetSelected() > 502 && *rows.GetSelected() < 507) << *rows.GetSelected();
    screen.Press(Event::End);
    EXPECT_EQ(rows.GetSelected(), 2999);
    screen.Press(Event::PageUp);
    EXPECT_TRUE(*rows.GetSelected() > 2992 && *rows.GetSelected() < 2998) << *rows.GetSelected();
    // At the very top the rule is turned round: 500 rows come in above, and the list shows them
    // instead of holding on to row 500.
    bar.SetValue(0);
    run();
    show(0, 3000);
    run();
    EXPECT_TRUE(rows.Find(0)) << "the beginning stays in sight";

    show(5, 7);
    run();
    // The selected row is no longer among the items, so nothing is selected.
    EXPECT_FALSE(rows.GetSelected());
    // The frame takes 4 pixels on each side, so a row is 8 narrower than the list.
    EXPECT_EQ(rows.Find(5).GetArea().top, list.GetArea().top + 4);
    EXPECT_EQ(rows.Find(5).GetSize().x, list.GetSize().x - 8);
    EXPECT_FALSE(rows.Find(7));
    rows.Select(5);
    screen.Press(Event::Down);
    EXPECT_EQ(rows.GetSelected(), 6);
}

TEST_F(ViewTest, DragsFromSlotToSlotAndOntoTheScene) {
    View from = window.At(L"/From"), to = window.At(L"/To");
    from.Bind(On::ButtonDown, [&](const Event& event) { heard += event.button == Event::LeftButton ? L"lift " : L""; });
    // Writes only when the mouse is over the slot, so a release elsewhere would not count as a
    // drop.
    to.Bind(On::ButtonUp, [&] { heard += to.IsUnderMouse() ? L"drop " : L""; });
    // mouseUp hears a release that no window took and anyMouseUp hears both kinds: the first drag
    // ends in the slot, the second on the scene at x = 50.
    auto thrown =
        GetScreenEvents().mouseUp.Connect([&](const Event& event) { heard += Format(L"%g ", event.position.x); });
    auto ended = GetScreenEvents().anyMouseUp.Connect([&](const Event&) { heard += L"end "; });
    int x = int(from.GetArea().left) + 9, y = int(from.GetArea().top) + 9;
    screen.Drag(x, y, x + 48, y);
    screen.Drag(x, y, 50, 60);
    EXPECT_EQ(heard, L"lift drop end lift 50 end ");
}

TEST_F(ViewTest, LeavesTheKeyboardWhereThePlayerPutIt) {
    View field = window.At(L"/Field");
    field.Bind(On::KeyDown, [&](const Event& event) {
        if (event.key == Event::Up) field.SetText(L"again"), field.MoveCaretToEnd();
    });
    Click(field);
    // A window that opens, goes to the back and comes to the front again must not take the
    // keyboard from the field.
    Dialog popup(L"Servers");
    popup.Show();
    popup.GetRoot().SendToBack();
    popup.GetRoot().BringToFront();
    // Up writes "again" and puts the caret at its end; two marks follow and Backspace takes one
    // back.
    screen.Press(Event::Up);
    screen.Type(L"!!");
    screen.Press(Event::Backspace);
    EXPECT_EQ(field.GetText(), L"again!");
    screen.MoveMouse(500, 400);
    EXPECT_TRUE(popup.GetRoot().IsUnderMouse());
    screen.Click(50, 60);
    EXPECT_FALSE(IsTyping());

    popup.Hide();
    Click(field);
    // The first Escape only leaves the field; the second, with nobody typing, closes the window.
    screen.Press(Event::Escape);
    EXPECT_FALSE(IsTyping());
    EXPECT_TRUE(window.IsVisible());
    screen.Press(Event::Escape);
    EXPECT_FALSE(window.IsVisible());
}

TEST_F(ViewTest, LetsAnInputMethodComposeOnlyInAField) {
    screen.Run(0.01f);
    EXPECT_FALSE(SDL_IsTextInputActive());
    View field = window.At(L"/Field");
    Click(field);
    screen.Type(L"달빛 ");
    screen.Run(0.01f);
    EXPECT_TRUE(SDL_IsTextInputActive());

    // What an input method sends while a syllable is unfinished; it belongs to no text yet and is
    // shown in a window of its own.
    SDL_Event event{SDL_TEXTEDITING};
    strcpy(event.edit.text, "여");
    SDL_PushEvent(&event);
    screen.Run(0.01f);
    screen.Save(L"composition");
    View syllable = GetScreen().At(L"Composition/Text");
    EXPECT_EQ(syllable.GetText(), L"여");
    // The syllable stands where the text of the field ends, give or take the 12 pixels.
    EXPECT_NEAR(syllable.GetArea().left, field.GetArea().left + field.GetTextWidth(), 12);

    ReleaseKeyboard();
    screen.Run(0.01f);
    EXPECT_FALSE(SDL_IsTextInputActive());
    EXPECT_FALSE(GetScreen().Find(L"Composition"));
}

TEST_F(ViewTest, BreaksLinesAndCountsQuickClicks) {
    View lines = window.At(L"/Lines"), check = window.At(L"/Check");
    lines.Bind(On::Accept, Note(L"accept "));
    // The line break counts: "one", the break and "two" make 7, so " more" is refused.
    lines.SetMaxLength(7);
    Click(lines);
    screen.Type(L"one");
    screen.Press(Event::Enter);
    screen.Type(L"two more");
    EXPECT_EQ(lines.GetText(), L"one\ntwo");
    // After SelectText, typing would replace the word; Right drops the selection and leaves the
    // caret at the end, in the field of many lines as in that of one.
    for (View field : {lines, window.At(L"/Field")}) {
        field.SetText(L"Wren");
        field.Focus();
        field.SelectText();
        screen.Press(Event::Right); // keeps it, and goes on behind it
        screen.Type(L"s");
        EXPECT_EQ(field.GetText(), L"Wrens");
    }
    check.Bind(On::Change, Note(L"check "));
    // Quick clicks in a row could be taken for double or triple ones; each has to switch the box.
    // That "accept " is missing shows that Enter only broke the line.
    for (int i = 0; i < 3; ++i) Click(check);
    EXPECT_EQ(heard, L"check check check ");
}

TEST_F(ViewTest, KeepsToItsEdgeAndSurvivesWhatALookLacks) {
    // The window keeps 12 pixels from the right edge of a screen 1024 wide.
    EXPECT_EQ(window.GetRoot().GetArea().right, 1012);
    // Being 600 by 400, it cannot begin at 900 or above the screen, and is moved to 424 and 0.
    window.GetRoot().PlaceOnScreen({900, -5});
    EXPECT_EQ(window.GetRoot().GetArea(), (Math::Rect{424, 0, 1024, 400}));

    Tests::LogLines log;
    // Neither look can do what is asked here; each call leaves a line in the log and goes on.
    window.At(L"/List").SetColor(0xFFFF0000);
    EXPECT_FALSE(window.At(L"/Button").IsSelected());
    EXPECT_EQ(log.Count(L"has no"), 2);

    // The window stands at 424, so the pixel 634, 370 is 210, 370 within it: the middle of the
    // small area, where 510, 310 of the image lies. The large picture begins at -300, 60, and 210
    // + 300 and 370 - 60 give the same place.
    auto lookAt = [&](const Math::Rect& area, const Math::Rect& piece) {
        View picture = window.GetRoot().Add(L"Image/Picture");
        picture.SetSize(area.Width(), area.Height());
        picture.SetPosition(area.left, area.top);
        picture.SetImage(DefineImage(L"ui2/Images/ArenaBackdrop.png", piece));
        screen.Run(0.02f);
        uint32_t pixel = screen.GetPixel(634, 370);
        picture.Destroy();
        // One more frame without the picture, or the last check would still see it.
        screen.Run(0.02f);
        return pixel;
    };
    const uint32_t shown = lookAt({200, 360, 220, 380}, {500, 300, 520, 320});
    EXPECT_EQ(lookAt({-300, 60, 724, 828}, {}), shown) << "there lies the same place of the whole";
    EXPECT_NE(screen.GetPixel(634, 370), shown) << "and goes again";
}

TEST_F(ViewTest, BoxesGoWithTheirOwnersAndKeepTheKeyboard) {
    // The dialog lives only for this statement and takes its question along; "late " must not be
    // heard, as the empty string further down confirms.
    Dialog(L"Servers").Ask(L"Sure?", Note(L"late "));
    EXPECT_EQ(Boxes().GetActiveMessageBoxCount(), 0);
    window.Ask(L"Sure?", Note(L"late "));
    // The same notice shown twice is one box with one number.
    EXPECT_EQ(Boxes().Show({.text = L"A notice"}), Boxes().Show({.text = L"A notice"}));
    GUIManager::Instance().FadeScreen(ScreenFade::Darken, 1);
    GUIManager::Instance().FadeScreen(ScreenFade::Off, 0);
    EXPECT_EQ(Boxes().GetActiveMessageBoxCount(), 1);
    // Clears the screen for the box below, again without calling a handler.
    Boxes().HideAll();

    MirvoCEGUI::MessageBox box = TextQuestion(L"Its name?", 20, [&](const std::wstring& typed) { heard += typed; });
    box.title = L"A new room";
    box.input = L"Wren";
    box.seconds = 0.1f;
    box.place = {0, 100};
    int id = window.Ask(box);
    // The box was to last 0.1 seconds; renewed, it is still there after the 0.2 that pass below.
    Boxes().Renew(id, L"Its name, please?", 10);
    Dialog page(L"LoadingPage_lobby");
    // A modal page that is always on top is the hardest rival for the keyboard, and the box has to
    // keep it.
    page.GetRoot().SetProperty(L"AlwaysOnTop", L"true");
    page.ShowModal();
    screen.Run(0.2f);
    screen.Save(L"box-titled");
    ExpectShown(GetScreen().At(Format(L"MessageBox%d", id)), "box-titled");
    screen.Type(L"Borga"); // in place of what stood there
    // Tab neither leaves the box nor answers it; only Enter hands over the text.
    screen.Press(Event::Tab);
    EXPECT_EQ(heard, L"");
    screen.Press(Event::Enter);
    EXPECT_EQ(heard, L"Borga");
}

}
