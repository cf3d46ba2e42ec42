#pragma once

#include "gui/stageguimodule/frame/IStageGUI.h"
#include "layers/SquareAreas.h"
#include "layers/StageWorld.h"
#include "runtime/System.h"
#include "runtime/input/IInputSystem.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using CreateGUI = std::function<std::unique_ptr<GUI::IStageGUI>(
    const Framework::System&, GUI::StageState&, StageRenderer::StageRenderer&, GUI::IStageGUI::IEventListener&)>;

// One loaded stage: its figures, windows, keys and scripted events, and the order in which they get their frame.
class StagePlay : public GUI::Feature, public Input::IInputListener {
public:
    StagePlay(const Framework::System& system, GUI::StageState& state, StageRenderer::StageRenderer& scene,
        const CreateGUI& createGUI, GUI::IStageGUI::IEventListener& listener);
    ~StagePlay() override;

    void Update(float seconds) override;
    void Draw();
    void OnInputEvent(const std::wstring& set, const std::wstring& text) override;
    void RaiseLocalEvent();
    StageRenderer::StageRenderer& GetScene() const { return scene; }

    // No keys count while the player is on his way elsewhere.
    void SetLeaving(bool on) { leaving = on ? gui->LockInput() : nullptr; }

private:
    void LoadKeyLayout();
    void InputCommand(StageInput::Code code, const std::wstring& text);
    void PlayEvent(int32_t id);
    void UpdateEvents(float seconds);
    void UpdateAreas();
    bool IsShown() const;
    bool IsPlaying() const;

    const Framework::System& system;
    StageRenderer::StageRenderer& scene;
    Locale::Parameters keyNames; // "$Key.Inventory$" in a text is the player's own key
    StageInput input{std::bind_front(&StagePlay::InputCommand, this)};
    StageWorld world{state, scene, input};
    std::unique_ptr<GUI::IStageGUI> gui;
    MirvoBase::EventManager eventManager;
    SquareAreas areas;
    std::shared_ptr<void> beforeMatch, inEvent, leaving; // locks of the input
};

}
