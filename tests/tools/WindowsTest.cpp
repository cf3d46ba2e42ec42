/*
 * Drives the dialogs of the options tool inside the test process, calling the widgets' callbacks
 * and event handlers directly instead of sending real mouse and keyboard input. A dialog is built
 * from files in a temporary folder and read back as lines of text, which are compared with stored
 * texts or searched for a phrase. What Apply writes is checked by loading the files again.
 * Configuration, locale and FLTK's event state are global to the process, so the fixture and the
 * tests set them before a widget is used.
 */
#include "runtime/resource/Resource.h"
#include "tests/support/ShownText.h"
#include "tools/options/windows/CKeyBoardDlg.h"
#include "tools/options/windows/DynamicOptionsDlg.h"
#include "tools/options/windows/MainDialog.h"

#include <FL/Fl_Hor_Nice_Slider.H>
#include <FL/Fl_Image_Surface.H>
#include <FL/x.H>
#include <gtest/gtest.h>

namespace Kesk::Options {

class WindowsTest : public testing::Test {
protected:
    // The files have to be there before LoadConfiguration reads them. The locale outlives a single
    // test, so it is emptied here; otherwise the language of an earlier test could carry over.
    WindowsTest() {
        Tests::WriteFile("SystemConfig.xml", Tests::ReadFile(Tests::SourceFolder() / "data/SystemConfig.xml"));
        Tests::WriteFile("config.xml", R"(<config><graphics width="1280" height="720" fullscreen="1" profile="2"/>
            <option masterVolume="0.5" bgmVolume="0.25" effectVolume="0.75"/><VorxenGUI Showfps="1"/></config>)");
        LoadConfiguration();
        Resource::ResourceInstance().AddSearchPath((Tests::SourceFolder() / "data").wstring());
        Locale::LocaleInstance() = {};
    }

    // Looks at direct children only and keeps their order, which the tests rely on when they pick
    // a part by index. Parts inside a page are found by passing that page as the group.
    template <class Part> static std::vector<Part*> FindAll(Fl_Group& group) {
        std::vector<Part*> found;
        for (Fl_Widget* child : std::span(group.array(), size_t(group.children())))
            if (auto* part = dynamic_cast<Part*>(child)) found.push_back(part);
        return found;
    }

    static void ExpectShown(Fl_Window& window, const std::string& name) {
        // An FLTK window stays the current group after its constructor, and widgets made later
        // would become its children. Ending it here keeps the next dialog out of this one.
        window.end();
        Tests::ExpectShown(ReadShown(window), name);
    }

    // A line for each part that says something, as one reads them.
    static std::string ReadShown(Fl_Widget& part) {
        std::string line = part.label() && !part.as_window() ? part.label() : "";
        // The more specific kinds overwrite the label, so a list is read by its chosen entry and a
        // slider by its position. Titles of windows were left out above, though their children are
        // still read.
        if (auto* list = dynamic_cast<Fl_Choice*>(&part)) line = list->text();
        if (auto* slider = dynamic_cast<BitmapSlider*>(&part)) line = Format("slider at %d", slider->GetPos());
        if (auto* slider = dynamic_cast<Fl_Hor_Nice_Slider*>(&part))
            line = Format("slider at %g from %g to %g", slider->value(), slider->minimum(), slider->maximum());
        // FLTK puts the style in the first character of a font's name, and B stands for bold.
        if (!line.empty() && Fl::get_font(part.labelfont())[0] == 'B') line += " (bold)";
        if (auto* check = dynamic_cast<Check*>(&part)) line += check->value() ? " [x]" : " [ ]";
        if (!line.empty() && !part.active()) line += " off";
        if (auto* button = dynamic_cast<Fl_Button*>(&part); button && button->shortcut() == FL_Enter)
            line += " (Enter)";
        if (part.tooltip()) line += Format(" tip: %s", part.tooltip());
        if (!line.empty()) line += '\n';
        std::vector<Fl_Widget*> parts;
        if (Fl_Group* group = part.as_group()) parts = FindAll<Fl_Widget>(*group);
        // Children are kept in the order of their creation, not of their place. Sorting by y and
        // then x gives the order of reading, and the stable sort leaves parts at the same spot in
        // their old order.
        std::ranges::stable_sort(parts, {}, [](Fl_Widget* part) { return std::pair(part->y(), part->x()); });
        for (Fl_Widget* inner : parts) line += ReadShown(*inner);
        return line;
    }

    // A button, or the words beside a check box.
    static void Click(Fl_Group& window, std::string_view name) {
        // The callback runs without a hit test or a real click. A name that fits nothing does
        // nothing, which the test of the message box uses for a box closed without an answer.
        for (Fl_Button* button : FindAll<Fl_Button>(window))
            if (button->label() && button->label() == name) button->do_callback();
        for (Fl_Box* words : FindAll<Fl_Box>(window))
            if (words->label() == name) words->handle(FL_PUSH);
    }

    // Draws the part off screen and gives its raw bytes, row by row. Drawing is redirected while
    // the surface is current, so the display is made current again before the surface goes. The
    // bytes are copied into the string before the picture is freed.
    static std::string Draw(Fl_Widget& part) {
        Fl_Image_Surface surface(part.w(), part.h());
        surface.set_current();
        surface.draw(&part);
        std::unique_ptr<Fl_RGB_Image> picture(surface.image());
        Fl_Display_Device::display_device()->set_current();
        return {picture->data()[0], size_t(picture->w() * picture->h() * picture->d())};
    }

    // What the player's file holds by now.
    static std::string GetSaved() {
        // Loads the file into a fresh store, so the result shows what was written and not what the
        // process holds in memory. A key without an entry is left out, so its absence from an
        // expected text is part of the check.
        Config::Store saved;
        saved.Load(L"config.xml");
        std::wstring values;
        for (auto [section, key] : {std::pair{L"graphics", L"width"}, {L"graphics", L"height"},
                 {L"graphics", L"fullscreen"}, {L"graphics", L"profile"}, {L"option", L"masterVolume"},
                 {L"option", L"bgmVolume"}, {L"option", L"effectVolume"}, {L"VorxenGUI", L"Showfps"}})
            if (const std::wstring* value = saved.Find(section, key)) values += Format(L"%s %s, ", key, *value);
        return StringUtil::ToUtf8(values);
    }

    Tests::TemporaryFolder folder;
};

TEST_F(WindowsTest, EachPageOfTheOptionsShowsWhatHolds) {
    MainDialog main;
    ExpectShown(main, "options");
    CKeyBoardDlg keys(L"Tools/KeyOptions.xml");
    ExpectShown(keys, "options-keys");
    MainDlgConfig config(L"configsource.xml");
    config.Load();
    auto description = DynamicOptionInfo::Load(L"Tools/GameOptions.xml", L"GameOptions");
    // Adds a slider to the options read from the file, so that this kind of control is on the page
    // too.
    description.Options.push_back(
        {.Key = L"option.masterVolume", .Name = L"Loudness", .MaxValue = 1, .Type = DynamicOptionInfo::Option::Slider});
    DynamicOptionsDlg game(description, config.values);
    ExpectShown(game, "options-game");

    // The last check box of the first page is the one for the frame rate, which config.xml turned
    // on. Default must clear it, and Apply must then carry that into the values given to the
    // dialog.
    Check& frameRate = *FindAll<Check>(*FindAll<ScrollPage>(game).at(0)).back();
    Click(game, "Default");
    EXPECT_FALSE(frameRate.value());
    Click(game, "Apply");
    EXPECT_FALSE(StringUtil::ToInt(config.values.GetValue(L"VorxenGUI.Showfps", false)));
}

TEST_F(WindowsTest, EachControlSetsItsValueAndDefaultAllOfThem) {
    MainDialog main;
    main.end();
    List& resolutions = *FindAll<List>(main)[0];
    resolutions.value(0);
    // Setting the value of an FLTK list does not run its callback, so the choice is announced by
    // hand.
    resolutions.do_callback();
    Click(main, "Full screen");
    Click(main, "No glow, coarser pictures.\nFor old computers and laptops.");
    const std::vector<BitmapSlider*> sliders = FindAll<BitmapSlider>(main);
    // One key for each slider, in order. End moves the first, after which masterVolume has no
    // entry in the file; Home takes bgmVolume from 0.25 to 0; Page Down takes effectVolume from
    // 0.75 to 0.95.
    for (size_t i = 0; int key : {FL_End, FL_Home, FL_Page_Down}) {
        Fl::e_keysym = key;
        static_cast<Fl_Widget*>(sliders.at(i++))->handle(FL_KEYDOWN);
    }
    ExpectShown(main, "options-changed");
    Click(main, "Apply");
    EXPECT_EQ(GetSaved(), "width 800.000000, height 600.000000, profile 1, bgmVolume 0.000000, effectVolume 0.950000, "
                          "Showfps 1, ");
    Click(main, "Default");
    ExpectShown(main, "options-default");
    Click(main, "Apply");
    EXPECT_EQ(GetSaved(), "width 1024.000000, height 768.000000, Showfps 1, ") << "that one has a page of its own";

    Click(main, "Everything in High, plus smooth edges.\nFor the fastest computers.");
    Click(main, "Apply");
    // A second dialog reads the saved values, so it shows whether the profile survives the way
    // through the file.
    MainDialog again;
    again.end();
    EXPECT_NE(ReadShown(again).find("Ultra (bold) [x]"), std::string::npos);

    // Details opens a window and returns only when that is closed, so the click on its Apply has
    // to be queued beforehand. The timeout fires in the event loop of the new window, which is by
    // then the first one.
    Fl::add_timeout(0, [](void*) { Click(*Fl::first_window(), "Apply"); });
    Click(main, "Details");
    EXPECT_NE(ReadShown(main).find("Custom (bold) [x]"), std::string::npos) << "who has chosen details gets them";
}

TEST_F(WindowsTest, DefaultBringsTheShippedKeysBack) {
    const std::wstring file = L"KeyInput_MirvoClient.xml";
    // The shipped keys are read before the changed ones are written, since both go by the same
    // name. The dialog is made after that, so it starts from the changed key.
    const std::vector<KeyInput> shipped = ReadKeyInputs(file);
    std::vector<KeyInput> own = shipped;
    std::ranges::find(own, L"Inventory", &KeyInput::CommandLine)->Code = {L"KEY_J"};
    WriteKeyInputs(file, own);
    CKeyBoardDlg keys(L"Tools/KeyOptions.xml");
    Click(keys, "Default");
    Click(keys, "Apply");
    EXPECT_TRUE(ReadKeyInputs(file) == shipped);
}

TEST_F(WindowsTest, AFieldTakesOneKeyAfterEnterAndEachAfterAClick) {
    CKeyBoardDlg keys(L"Tools/KeyOptions.xml");
    auto& page = *FindAll<ScrollPage>(keys).at(0);
    const std::vector<Fl_Widget*> parts = FindAll<Fl_Widget>(page);
    auto isBag = [](const Fl_Widget* part) { return part->label() && part->label() == std::string_view(" Bag"); };
    const auto bag = std::ranges::find_if(parts, isBag);
    // The two key fields follow their label among the children of the page, so they are reached by
    // counting on from it.
    Fl_Widget &first = *bag[1], &second = *bag[2];
    auto press = [](Fl_Widget& field, int sign, unsigned scanCode) {
        XEvent event{};
        // X numbers a key 8 higher than its scan code, so Y with scan code 21 arrives as 29. The
        // event is local, so the global pointer to it is cleared before the function returns.
        event.xkey.keycode = scanCode + 8;
        fl_xevent = &event;
        Fl::e_keysym = sign;
        field.handle(FL_KEYDOWN);
        fl_xevent = nullptr;
    };
    // The first Y comes before Enter and is ignored. After Enter the field takes J and is done, so
    // the next Y changes nothing. The clicked field takes Y and then U in its place, which leaves
    // KEY_J and KEY_U.
    press(first, 'y', 21);
    press(first, FL_Enter, 28);
    press(first, 'j', 36);
    press(first, 'y', 21);
    second.handle(FL_PUSH);
    press(second, 'y', 21);
    press(second, 'u', 22);
    Click(keys, "Apply");
    const std::vector<KeyInput> saved = ReadKeyInputs(L"KeyInput_MirvoClient.xml");
    EXPECT_EQ(Tests::Join(std::ranges::find(saved, L"Inventory", &KeyInput::CommandLine)->Code), "KEY_J\nKEY_U\n");
}

TEST_F(WindowsTest, EachPartShowsThatItHasTheKeyboard) {
    MainDialog main;
    main.end();
    CKeyBoardDlg keys(L"Tools/KeyOptions.xml");
    keys.end();
    Fl::e_keysym = FL_Tab;
    int parts = 0;
    for (Fl_Group* group : {static_cast<Fl_Group*>(&main), static_cast<Fl_Group*>(FindAll<ScrollPage>(keys).at(0))})
        for (Fl_Widget* part : FindAll<Fl_Widget>(*group)) {
            // The first picture has to be taken without focus, so that focus is the only
            // difference to the second. Parts that refuse the focus are skipped, and the count
            // below keeps the test from passing with hardly a part compared.
            Fl::focus(nullptr);
            const std::string before = Draw(*part);
            if (!part->take_focus()) continue;
            EXPECT_TRUE(Draw(*part) != before) << typeid(*part).name();
            ++parts;
        }
    EXPECT_GT(parts, 80);
}

TEST_F(WindowsTest, TheArrowOfAListIsGreyWhileNothingCanBeChosen) {
    List list(0, 0, 80, 20, CreateFont({}));
    // Reads the first colour byte of the pixel at x 71, y 8 in a picture 80 wide with three bytes
    // to a pixel: 3 * (8 * 80 + 71) = 2133. The cast keeps bright values from turning negative
    // where char is signed.
    auto getArrow = [&] { return uint8_t(Draw(list)[3 * (8 * 80 + 71)]); };
    EXPECT_EQ(getArrow(), 0);
    list.deactivate();
    EXPECT_GT(getArrow(), 0);
}

TEST_F(WindowsTest, ABoxTellsWhatThePlayerAnswers) {
    Config::ConfigInstance().Set(L"Locale", L"Language", L"Korean");
    // Static, because the timeout takes a plain function pointer and its lambda can therefore
    // capture nothing.
    static const char* answer;
    static std::string shown;
    for (auto [button, asks, agrees] :
        {std::tuple{"예", true, true}, {"아니요", true, false}, {"확인", false, true}, {"none", true, false}}) {
        answer = button;
        // ShowBox returns only once its box is closed, so the answer is queued first. Hiding the
        // box after the click ends the case in which no button fits, and that must count as a no.
        Fl::add_timeout(0, [](void*) {
            Fl_Window& box = *Fl::first_window();
            shown = box.label() + (": " + ReadShown(box));
            Click(box, answer);
            box.hide();
        });
        EXPECT_EQ(ShowBox(L"Take the key from the bag?", asks ? L"Keys" : L"$Unknown$", asks), agrees) << button;
        EXPECT_EQ(shown, asks ? "Keys: Take the key from the bag?\n예 (Enter)\n아니요\n"
                              : "Mirvo: Take the key from the bag?\n확인 (Enter)\n");
    }
}

TEST_F(WindowsTest, TheDesktopListsAndFocusesTheWindow) {
    MainDialog main;
    main.end();
    static_cast<Fl_Window&>(main).show();
    Atom type;
    int format;
    unsigned long count = 0, left;
    unsigned char* hints = nullptr;
    // Reads the state written on the X window when it is shown. A hint that keeps the window out
    // of the taskbar would be an entry here, so the count has to be 0.
    XGetWindowProperty(fl_display, fl_xid(&main), XInternAtom(fl_display, "_NET_WM_STATE", false), 0, 9, false,
        AnyPropertyType, &type, &format, &count, &left, &hints);
    XFree(hints);
    EXPECT_EQ(count, 0u) << "the toolkit would have it left out";
}

}
