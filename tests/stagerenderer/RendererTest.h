/*
 * Gives the renderer tests a screen, input, audio, the databases and short helpers around one
 * StageRenderer. A test calls Load for an empty stage or Enter for one with the hero, adds objects
 * under fixed serials, sets them going and lets time pass with Run. The renderer is empty until
 * Load, and the other helpers reach through it, so one of the two comes first, unless a test
 * emplaces the renderer itself. Settings changed through Set are put back when the test ends.
 */
#pragma once

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "runtime/config/Config.h"
#include "runtime/input/IInputSystem.h"
#include "stagerenderer/Object.h"
#include "stagerenderer/StageRenderer.h"
#include "tests/screen/GameScreen.h"
#include "tests/support/Support.h"
#include "visuals/display/IStage.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Mirvo::StageRenderer {

// The coordinates are variadic because the preprocessor splits them at their commas: EXPECT_AT(p,
// 700, 0, 400) compares with Vector3{700, 0, 400}.
#define EXPECT_AT(point, ...) EXPECT_TRUE(IsNear(point, Vector3{__VA_ARGS__}))

inline testing::AssertionResult IsNear(Vector3 is, Vector3 wanted) {
    if (Math::Length(is - wanted) < 0.1f) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "at " << is.x << ", " << is.y << ", " << is.z;
}

// The renderer alone, with the shipped data and no server.
class RendererTest : public testing::Test {
protected:
    // Serials begin at 1, which leaves 0 to mean nobody, as in the default target of Fire.
    enum : uint32_t { Hero = 1, Other, Monster, Shot, Thing };
    static constexpr Vector3 Middle{700, 0, 400}, East{1, 0, 0}, West{-1, 0, 0};
    static constexpr float Frame = 0.02f;
    static constexpr auto Steps = L"000101", Kiln = L"000102", Hushwood = L"000103";

    RendererTest() {
        screen.system.input = input.Get();
        screen.system.audio = audio.Get();
        for (auto group : {L"Sounds/Music.xml", L"Sounds/Stage.xml"}) audio->LoadSoundGroup(group);
        Set(L"stagerenderer", L"enableEffect", L"1");
    }

    ~RendererTest() override {
        // Backwards, so that for a key set several times the value given with its first Set is
        // written last and stays.
        for (auto& [section, key, value] : std::views::reverse(former))
            Config::ConfigInstance().Set(section, key, value);
    }

    void Set(const wchar_t* section, const wchar_t* key, const wchar_t* value, const wchar_t* usual = L"0") {
        // Keeps the pointers and not the text until the destructor runs, so pass literals. What
        // comes back is usual, not a value read from the configuration: name it wherever it isn't
        // 0.
        former.emplace_back(section, key, usual);
        Config::ConfigInstance().Set(section, key, value);
    }

    void Load(const std::wstring& id = Steps, bool spectator = false) {
        display.LoadStageInfo(Hash(id));
        renderer.reset();
        renderer.emplace(screen.system, game.stageInfoManager.Retrieve(id), spectator);
    }

    // With the hero, a Warden of team 1 who looks east, when he has faded in.
    void Enter(const std::wstring& id = Steps, Vector3 at = Middle) {
        Load(id);
        AddPlayer(Hero, at);
        renderer->SetLocalPlayer(Hero);
        renderer->ResetCamera(Hero);
        renderer->ResetLocalPlayerSpeed();
        Run(2.1f);
    }

    const Object& AddPlayer(
        uint32_t serial, Vector3 at, uint16_t team = 1, Constants::ClassType type = Constants::Duz) {
        renderer->CreatePlayer(serial, type, team, L"Wren", at, East, {}, true);
        return Get(serial);
    }

    const Object& AddMonster(Vector3 at, const wchar_t* name = L"Thornback", uint32_t serial = Monster) {
        renderer->CreateNonPlayer(serial, *game.npcInfoManager.Retrieve(name), at, West);
        return Get(serial);
    }

    const Object& Fire(const wchar_t* name, Vector3 from, Vector3 goal = {}, uint32_t target = 0) {
        // Shots share one serial, so a new one takes the place of the last.
        renderer->CreateProjectile(Shot, *game.projectileInfoManager.Retrieve(name), from, East, goal, target);
        return Get(Shot);
    }

    void Act(uint32_t serial, const wchar_t* action, float up = 0) {
        renderer->ChangeAction(serial, Hash(action), Get(serial).position, Get(serial).direction, up);
    }

    void Hit(uint32_t target, uint32_t cause, const wchar_t* byWhat, bool dead = false) {
        renderer->ChangeStatus(target, Get(target).position, Get(target).direction, cause, Hash(byWhat), dead, 1);
    }

    void Switch(uint32_t serial, const wchar_t* bundle, bool on) {
        renderer->ChangeState(serial, *game.stateBundleInfoManager.Retrieve(bundle), on);
    }

    void Run(float seconds) {
        // Rounded rather than cut off, since a quotient such as 0.24f / 0.02f may come out just
        // below 12 and would lose a frame.
        for (int frames = int(std::lround(seconds / Frame)); frames > 0; --frames) {
            renderer->Update(Frame);
            audio->Update(Frame);
        }
    }

    void Draw() { screen.graphics->GetRasterizer().RenderFrame(true); }
    // The object must exist; ask HasObject or FindObject where it may be gone.
    const Object& Get(uint32_t serial) { return *renderer->FindObject(serial); }
    Display::ICharacter& Figure(uint32_t serial) { return *Get(serial).display; }
    Display::IStage& Scene() { return renderer->GetScene(); }
    Vector3 LookAt() { return Scene().GetCamera().GetTarget(); }

    // "hit" is one of the plain effects, "Shots.xml|Spark" stands in Display/Effect/.
    int Effects(const std::wstring& name) {
        // So "hit" becomes "Scene/effects/effects.xml|hit", and "Actions.xml|Swing" becomes
        // "Display/Effect/Actions.xml|Swing".
        return Scene().CountEffects(
            (name.find(L".xml") == name.npos ? L"Scene/effects/effects.xml|" : L"Display/Effect/") + name);
    }

    // The order matters: input needs the window of screen, and members go in reverse, so the
    // renderer is destroyed before the audio, input and screen it works with.
    Tests::TemporaryFolder folder;
    Tests::GameScreen screen;
    com_ptr<Input::IInputSystem> input = Input::CreateInputSystem(screen.window);
    com_ptr<Audio::IAudio> audio = Audio::CreateAudio();
    const Database::InfoDatabase& game = Database::DatabaseInstance();
    MirvoBase::DisplayDatabase& display = MirvoBase::DisplayDatabase::Instance();
    std::optional<StageRenderer> renderer;

private:
    std::vector<std::tuple<const wchar_t*, const wchar_t*, const wchar_t*>> former;
};

}
