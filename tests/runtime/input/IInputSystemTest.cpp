#include "runtime/input/IInputSystem.h"
#include "platform/window/Window.h"
#include "tests/support/Screen.h"
#include "tests/support/Support.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace Kesk::Input {

static void Hold(SDL_Scancode key, bool isDown) { const_cast<uint8_t*>(SDL_GetKeyboardState(nullptr))[key] = isDown; }

TEST(IInputSystem, TurnsKeysIntoTheCommandsOfItsLayouts) {
    Tests::TemporaryFolder folder;
    Tests::WriteFile("Walk.xml", R"(<kesk><KeyInputs>
        <KeyInput Code="KEY_A" Phase="" Group="K_INPUT" CommandLine="L pressed"/>
        <KeyInput Code="KEY_A" Phase="Released" Group="K_INPUT" CommandLine="L released"/>
        <KeyInput Code="KEY_F1" Phase="" Group="GLOBAL_INPUT" CommandLine="xscript layersystem1.show lobby"/>
        <KeyInput Code="" Phase="" Group="K_INPUT" CommandLine="Nothing"/></KeyInputs></kesk>)");

    struct Listener : IInputListener {
        void OnInputEvent(const std::wstring& set, const std::wstring& text) override {
            heard.push_back(set + L": " + text);
        }
        std::vector<std::wstring> heard;
    } listener;
    Platform::Window window(L"input", 320, 200);
    SDL_SetWindowInputFocus(window.GetHandle());
    while (window.PeekMessage()) {}
    if (!window.IsActive()) GTEST_SKIP() << "this screen gives no window the keys";

    com_ptr<IInputSystem> input = CreateInputSystem(window);
    input->LoadLayout(L"Walk.xml");
    input->AddListener(L"K_INPUT", &listener);
    InputBuffer buffer;
    auto takeAfter = [&](SDL_Scancode key, bool isDown) {
        Hold(key, isDown);
        input->Fill(buffer);
        input->Fill(buffer); // a held key tells nothing new
        return std::exchange(listener.heard, {});
    };
    using Texts = std::vector<std::wstring>;
    EXPECT_EQ(takeAfter(SDL_SCANCODE_A, true), Texts{L"K_INPUT: L pressed"});
    EXPECT_EQ(takeAfter(SDL_SCANCODE_A, false), Texts{L"K_INPUT: L released"});

    buffer.Clear();
    EXPECT_EQ(takeAfter(SDL_SCANCODE_F1, true), Texts{}) << "another set";
    std::wstring script;
    buffer.Visit([&](const InputAction& action) { script += action.name + L"|" + action.parameter; });
    EXPECT_EQ(script, L"xscript|layersystem1.show lobby");

    input->ResetLayout();
    EXPECT_EQ(takeAfter(SDL_SCANCODE_A, true), Texts{});
    Hold(SDL_SCANCODE_A, false);
    Hold(SDL_SCANCODE_F1, false);
}

}
