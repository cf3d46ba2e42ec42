#include "runtime/input/IInputSystem.h"
#include "platform/window/Keyboard.h"
#include "platform/window/Window.h"
#include "tests/support/Network.h"
#include "tests/support/Screen.h"
#include "tests/support/Support.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace Kesk::Input {

class InputTest : public testing::Test, protected IInputListener {
protected:
    InputTest() { input->AddListener(L"K_INPUT", this); }

    void Load(const std::string& bindings) {
        Tests::WriteFile("Walk.xml", "<KeyInputs>" + bindings + "</KeyInputs>");
        input->LoadLayout(L"Walk.xml");
    }

    void Send(SDL_Scancode key, bool down, bool taken = false) {
        uint32_t scanCode = Platform::FindKey(key).scanCode;
        input->OnKey(int(scanCode & 0x7F) | int(scanCode >> 8) << 7, down, taken);
    }

    // What is told in a frame in which these keys are held.
    std::wstring Hold(const std::vector<SDL_Scancode>& keys) {
        for (SDL_Scancode key : std::exchange(held, keys))
            if (!std::ranges::count(keys, key)) Send(key, false);
        for (SDL_Scancode key : keys) Send(key, true);
        buffer.Clear();
        input->Fill(buffer);
        return std::exchange(heard, L"");
    }

    void OnInputEvent(const std::wstring& set, const std::wstring& text) override {
        heard += set + L": " + text + L", ";
    }

    Tests::TemporaryFolder folder;
    Platform::Window window{L"input", 320, 200};
    com_ptr<IInputSystem> input = CreateInputSystem(window);
    InputBuffer buffer;
    std::vector<SDL_Scancode> held;
    std::wstring heard;
};

TEST_F(InputTest, TurnsKeysIntoTheCommandsOfItsLayouts) {
    Load(R"(<KeyInput Code="KEY_A" Phase="" Group="K_INPUT" CommandLine="L pressed"/>
            <KeyInput Code="KEY_A" Phase="Released" Group="K_INPUT" CommandLine="L released"/>
            <KeyInput Code="KEY_F1" Phase="" Group="GLOBAL_INPUT" CommandLine="xscript layersystem1.show lobby"/>
            <KeyInput Code="" Phase="" Group="K_INPUT" CommandLine="Nothing"/>)");
    EXPECT_EQ(Hold({SDL_SCANCODE_A}), L"K_INPUT: L pressed, ");
    EXPECT_EQ(Hold({SDL_SCANCODE_A}), L"") << "a held key tells nothing new";
    EXPECT_EQ(Hold({}), L"K_INPUT: L released, ");

    EXPECT_EQ(Hold({SDL_SCANCODE_F1}), L"") << "another set";
    std::wstring script;
    buffer.Visit([&](const InputAction& action) { script += action.name + L"|" + action.parameter; });
    EXPECT_EQ(script, L"xscript|layersystem1.show lobby");

    input->ResetLayout();
    EXPECT_EQ(Hold({SDL_SCANCODE_A}), L"");
}

TEST_F(InputTest, LosesNoTapBetweenTwoFrames) {
    Load(R"(<KeyInput Code="KEY_A" Group="K_INPUT" CommandLine="down"/>
            <KeyInput Code="KEY_A" Phase="Released" Group="K_INPUT" CommandLine="up"/>)");
    input->AddListener(L"K_INPUT", this);
    for (bool down : {true, false, true}) Send(SDL_SCANCODE_A, down);
    EXPECT_EQ(Hold({}), L"K_INPUT: down, K_INPUT: up, K_INPUT: down, ");
    input->Reacquire();
    for (bool down : {false, true}) Send(SDL_SCANCODE_A, down);
    EXPECT_EQ(Hold({}), L"K_INPUT: up, ");
}

TEST_F(InputTest, WhoTakesAPressHasItsRelease) {
    Load(R"(<KeyInput Code="KEY_A" Group="K_INPUT" CommandLine="down"/>
            <KeyInput Code="KEY_A" Phase="Released" Group="K_INPUT" CommandLine="up"/>
            <KeyInput Code="KEY_A" Group="ALWAYS_INPUT" CommandLine="always"/>)");
    input->AddListener(L"ALWAYS_INPUT", this);
    Send(SDL_SCANCODE_A, true, true);
    Send(SDL_SCANCODE_A, false);
    EXPECT_EQ(Hold({}), L"ALWAYS_INPUT: always, ");
    Send(SDL_SCANCODE_A, true);
    Send(SDL_SCANCODE_A, false, true);
    EXPECT_EQ(Hold({}), L"K_INPUT: down, ALWAYS_INPUT: always, K_INPUT: up, ");
}

TEST_F(InputTest, HearsARealKeyboardOnlyWhileItHasTheFocus) {
    Load(R"(<KeyInput Code="KEY_A" Group="K_INPUT" CommandLine="down"/>
            <KeyInput Code="KEY_A" Phase="Released" Group="K_INPUT" CommandLine="up"/>)");
    std::wstring typed;
    auto await = [&](const std::function<bool()>& done) {
        Tests::PollUntil([&] {
            while (auto message = window.PeekMessage())
                if (message->message == WM_CHAR) typed += wchar_t(message->wParam);
                else if (message->message == WM_KEYDOWN || message->message == WM_KEYUP)
                    input->OnKey(int(message->lParam >> 16 & 0xFF), message->message == WM_KEYDOWN);
            input->Fill(buffer);
            return done();
        });
    };
    SDL_SetWindowInputFocus(window.GetHandle());
    await([&] { return window.IsActive(); });
    ASSERT_EQ(system("xdotool key a"), 0);
    await([&] { return heard == L"K_INPUT: down, K_INPUT: up, "; });

    window.SetCaret(Math::Rect{0, 0, 2, 16});
    ASSERT_EQ(system("xdotool key b keydown a"), 0);
    await([&] { return typed.starts_with(L"ba"); });
    EXPECT_TRUE(heard.ends_with(L"down, "));

    Platform::Window other(L"other", 100, 100);
    SDL_SetWindowInputFocus(other.GetHandle());
    await([&] { return heard.ends_with(L"up, "); });
    EXPECT_EQ(system("xdotool keyup a"), 0);
}

TEST_F(InputTest, APadMayComeAndGo) {
    Load(R"(<KeyInput Code="JO0" Group="K_INPUT" CommandLine="down"/>
            <KeyInput Code="JO0" Phase="Released" Group="K_INPUT" CommandLine="up"/>)");
    SDL_SetWindowInputFocus(window.GetHandle());
    auto await = [&](const std::function<bool()>& done) {
        Tests::PollUntil([&] {
            while (window.PeekMessage()) {}
            input->Fill(buffer);
            return done();
        });
    };
    await([&] { return window.IsActive(); });
    for (int i = 0; i < 2; ++i) {
        const int number = SDL_JoystickAttachVirtual(
            SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0);
        SDL_Joystick* pad = SDL_JoystickOpen(number);
        SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTX, 32767);
        await([&] { return input->GetPadDirection().x == 1; });
        SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTY, -32768);
        await([&] { return input->GetPadDirection().y == -1; });
        SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_DPAD_LEFT, 1);
        await([&] { return input->GetPadDirection().x == -1; });
        SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_A, 1);
        await([&] { return heard == L"K_INPUT: down, "; });
        SDL_JoystickDetachVirtual(number);
        await([&] { return heard == L"K_INPUT: down, K_INPUT: up, "; });
        EXPECT_EQ(input->GetPadDirection().x, 0);
        SDL_JoystickClose(pad);
        heard.clear();
    }
}

TEST_F(InputTest, KnowsKeysByTheirNames) {
    const std::pair<std::string, SDL_Scancode> keys[] = {
        {"KEY_LSHIFT", SDL_SCANCODE_LSHIFT},
        {"KEY_RCTRL", SDL_SCANCODE_RCTRL},
        {"KEY_ENTER", SDL_SCANCODE_RETURN},
        {"KEY_NUM_0", SDL_SCANCODE_0},
        {"KEY_NUM_9", SDL_SCANCODE_9},
        {"KEY_PAD_0", SDL_SCANCODE_KP_0},
        {"KEY_PAD_1", SDL_SCANCODE_KP_1},
        {"KEY_F10", SDL_SCANCODE_F10},
        {"KEY_F12", SDL_SCANCODE_F12},
        {"KEY_Z", SDL_SCANCODE_Z},
    };
    for (const auto& [name, key] : keys) {
        Load("<KeyInput Code='" + name + "' Group='K_INPUT' CommandLine='go'/>");
        EXPECT_EQ(Hold({key}), L"K_INPUT: go, ") << name;
        Hold({});
    }
    Tests::LogLines log;
    for (const char* unknown : {"KEY_PAD_X", "KEY_F13"}) Load("<KeyInput Code='" + std::string(unknown) + "'/>");
    EXPECT_EQ(log.Count(L"unknown key "), 2);
}

TEST_F(InputTest, AListenerMayEndAnother) {
    struct : IInputListener {
        void OnInputEvent(const std::wstring&, const std::wstring&) override { end(); }
        std::function<void()> end;
    } first;
    first.end = [&] { input->RemoveListener(L"K_INPUT", this); };
    input->RemoveListener(L"K_INPUT", this);
    for (IInputListener* listener : std::initializer_list<IInputListener*>{&first, this})
        input->AddListener(L"K_INPUT", listener);
    Load("<KeyInput Code='KEY_Z' Group='K_INPUT' CommandLine='go'/>");
    EXPECT_EQ(Hold({SDL_SCANCODE_Z}), L"");
}

}
