/*
 * Checks who gets a key when windows, text fields and the commands of a key layout all want it.
 * The fixture loads a small layout, hooks it to the shared screen and listens to it, so commands
 * and window answers land in one string in the order they happen. Keys arrive as Windows messages
 * through Send, through the screen's helpers or as SDL events.
 */
#include "gui/core/BoxOwner.h"
#include "gui/core/Dialog.h"
#include "runtime/input/IInputSystem.h"
#include "tests/gui/core/GuiTest.h"

#include <CEGUI/InputEvent.h>
#include <SDL.h>
#include <list>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using CEGUI::Key;

// Windows before the commands of a key layout.
class KeysTest : public Tests::GuiTest, Input::IInputListener {
protected:
    KeysTest() {
        Tests::WriteFile("Keys.xml", R"(<KeyInputs>
            <KeyInput Code="KEY_F1" Group="UI_INPUT" CommandLine="yes"/>
            <KeyInput Code="KEY_NUM_5" Group="UI_INPUT" CommandLine="potion"/>
            <KeyInput Code="KEY_TAB" Group="UI_INPUT" CommandLine="board"/>
            <KeyInput Code="KEY_TAB" Phase="Released" Group="UI_INPUT" CommandLine="released"/>
            <KeyInput Code="KEY_ENTER" Group="UI_INPUT" CommandLine="chat"/>
            <KeyInput Code="KEY_ESC" Group="UI_INPUT" CommandLine="menu"/>
            <KeyInput Code="KEY_LSHIFT" Group="ALWAYS_INPUT" CommandLine="shift"/></KeyInputs>)");
        input->LoadLayout(L"Keys.xml");
        for (const wchar_t* set : {L"UI_INPUT", L"ALWAYS_INPUT"}) input->AddListener(set, this);
        screen.system.input = input.Get();
        ReleaseKeyboard();
    }
    // The screen outlives the fixture, while the input system goes with it, so the pointer is
    // cleared first.
    ~KeysTest() override { screen.system.input = nullptr; }

    // The chat command focuses a field, as a chat box would, so keys that follow it meet someone
    // who is typing.
    void OnInputEvent(const std::wstring&, const std::wstring& command) override {
        heard += command + L' ';
        if (command == L"chat") window.At(L"/Field").Focus();
    }

    // The scan code starts at bit 16 of the parameter. Bit 30 says that the key was down already,
    // which marks a repeat.
    void Send(uint32_t message, int scanCode, bool repeated = false) {
        screen.widgets->OnMessage({message, 0, int64_t(scanCode) << 16 | int64_t(repeated) << 30});
    }

    Tests::TemporaryFolder folder;
    com_ptr<Input::IInputSystem> input = Input::CreateInputSystem(screen.window);
    Dialog window{L"Gallery"};
    std::wstring heard;
};

TEST_F(KeysTest, KnowsWhatIsHeldBesideAKey) {
    const auto& event = screen.widgets->GetEvent();
    auto getHeld = [&] { return std::tuple(event.shift, event.control, event.alt); };
    for (auto [key, held] : {std::pair(Key::LeftShift, std::tuple(true, false, false)),
             {Key::RightControl, {false, true, false}}, {Key::LeftAlt, {false, false, true}}}) {
        Send(WM_KEYDOWN, key);
        screen.Press(Key::A);
        EXPECT_EQ(getHeld(), held);
        Send(WM_KEYUP, key);
        EXPECT_EQ(getHeld(), std::tuple(false, false, false));
    }
}

TEST_F(KeysTest, OnePressOfAKeyAnswersOneThing) {
    // A list keeps its elements in place, so the reference captured by each handler stays valid
    // while more windows are added.
    std::list<Dialog> windows;
    auto open = [&](const std::wstring& name, Turn turn = Turn::Window) {
        Dialog& opened = windows.emplace_back(L"Servers");
        opened.GetRoot().Bind(On::Yes, [this, name, &opened] {
            heard += name + L' ';
            opened.Hide();
        });
        opened.GetRoot().SetTurn(turn);
        opened.Show();
    };
    open(L"question", Turn::Question);
    open(L"back");
    open(L"lesson", Turn::Lesson);
    open(L"front");
    window.Ask(L"Sure?", [&] { heard += L"box "; });
    // Six presses meet five windows and one command, one answer each. The box comes first, then
    // the question, the ordinary windows from the front, the lesson and at last the layout.
    // Repeats of a held key must answer nothing, or the string would fill up before the sixth
    // press.
    for (int times = 0; times < 6; ++times) {
        Send(WM_KEYDOWN, Event::F1);
        for (int repeats = 0; repeats < 3; ++repeats) Send(WM_KEYDOWN, Event::F1, true);
        Send(WM_KEYUP, Event::F1);
    }
    EXPECT_EQ(heard, L"box question front back lesson yes ");
}

TEST_F(KeysTest, WhoWritesKeepsHisKeysAndHeldOnesAreReleased) {
    window.Show();
    // Tab goes down before the field has focus and comes up after it. Its release must still be
    // heard, or the command would stay held.
    Send(WM_KEYDOWN, Event::Tab);
    screen.Press(Event::Enter);
    Send(WM_KEYUP, Event::Tab);
    // One + 4 is the key for 5, which means potion in the layout. It stays silent while the field
    // has focus, but shift belongs to ALWAYS_INPUT and is heard.
    screen.Press(Event::One + 4);
    screen.Press(Key::LeftShift);
    EXPECT_EQ(heard, L"board chat released shift ");

    // A click on either arrow gives the spinner the keyboard, and the typed 5 replaces the number
    // instead of joining it.
    for (View part : {window.At(L"/Spinner/__auto_decbtn__"), window.At(L"/Spinner/__auto_incbtn__")}) {
        screen.Click(*part.Get());
        screen.Type(L"5");
        screen.Press(Event::One + 4);
        EXPECT_EQ(window.At(L"/Spinner").GetValue(), 5);
    }
    EXPECT_EQ(heard, L"board chat released shift ");
}

TEST_F(KeysTest, EscClosesAnOpenListBeforeAnythingElse) {
    window.Show();
    const View list = window.At(L"/Combo/__auto_droplist__");
    screen.Click(*window.At(L"/Combo/__auto_button__").Get());
    EXPECT_TRUE(list.IsOnScreen());
    screen.Press(Key::Escape);
    EXPECT_FALSE(list.IsOnScreen());
    EXPECT_EQ(heard, L"") << "the menu stays closed";
}

TEST_F(KeysTest, WhatIsTypedInTheFrameThatOpensAFieldStandsThere) {
    window.Show();
    screen.Run(0.01f);
    SDL_Event press{SDL_KEYDOWN}, text{SDL_TEXTINPUT};
    press.key.keysym.scancode = SDL_SCANCODE_RETURN;
    // Return runs the chat command, which focuses the field during the frame, and the text is
    // waiting in the same queue. It is pushed only if text input is active, so that must be on
    // before any field has focus.
    SDL_PushEvent(&press);
    strcpy(text.text.text, "hi");
    if (SDL_IsTextInputActive()) SDL_PushEvent(&text); // as the keyboard's driver does
    screen.Run(0.01f);
    EXPECT_EQ(window.At(L"/Field").GetText(), L"hi");
}

TEST_F(KeysTest, ABoxLeavesTheKeyboardToWhoAskedForItMeanwhile) {
    window.Show();
    window.At(L"/Field").Focus();
    int box = Boxes().Show({.text = L"The server is gone."});
    // The window that had the focus goes while the box is up, and another page asks for the
    // keyboard. Closing the box must give focus to that page and not to the old field.
    window.Hide();
    Dialog page(L"Servers");
    page.Show();
    page.TakeKeyboard();
    screen.Run(0.02f);
    EXPECT_FALSE(IsTyping());
    Boxes().Hide(box);
    EXPECT_TRUE(page.At(L"/Id").HasFocus());
}

}
