#pragma once

#include "gui/clientlogic/StageState.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/View.h"
#include "gui/stageguimodule/frame/IStageGUI.h"
#include "runtime/System.h"

#include <set>

namespace Kesk::Vorxen::Mirvo::StageRenderer {
class StageRenderer;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A click beside the windows, with what was under the mouse both at its press and at its release, or 0.
struct WorldClick {
    Event::Button button = Event::NoButton;
    Math::Vector2 position = {};
    uint32_t player = 0, npc = 0, object = 0;
    bool guildOffice = false; // which that non-player or object keeps
};

// The frame that a stage's features plug into. It knows none of them.
class StageGUIBase : public IStageGUI, public BoxOwner, Feature {
public:
    enum Pass { Labels, Balloons, Hud, Top, Passes };

    StageGUIBase(const Framework::System& system, StageState& state, Mirvo::StageRenderer::StageRenderer& scene,
        IEventListener& listener);
    ~StageGUIBase() override;

    template <class T> T& Add(auto&&... others) {
        return list.Add<T>(*this, std::forward<decltype(others)>(others)...);
    }

    void Update(float seconds) override;
    void Draw() override;
    void OnInput(const std::wstring& command, bool always) override;
    void ProcessCommand(const std::wstring& command) override;
    void EventRaised(const MirvoBase::EventManager::EventInfo& event) override { eventRaised(event); }
    [[nodiscard]] std::shared_ptr<void> LockInput() override { return lock; }
    bool IsInputLocked() const override;

    // Of the keys "LShift", "RShift" and "LCtrl".
    bool IsHeld(const std::wstring& key) const { return heldKeys.contains(key); }

    // The parent of the stage's windows. Without the HUD they are out of sight, and only the pass Top is drawn.
    View GetRoot() const { return root; }
    void SetHudShown(bool shown);

    // In the widgets' space: a point of the world, and the point "Head" or "root" of an object.
    Math::Vector2 ToScreen(Math::Vector3 point) const;
    Math::Vector2 ToScreen(uint32_t serial, std::wstring_view point) const;

    const Framework::System& system;
    using Feature::state;
    Mirvo::StageRenderer::StageRenderer& scene;
    IEventListener& listener;

    // By first word: "QuickSlot 3" gives "3". Beside those of the key layouts there is "Menu"; the square's areas give
    // "SelectStage", "SelectPvP", "SelectSquare" and "OpenShopArea 2", a spectator's keys "SpectatorMove 8",
    // "SpectatorStop" and "SpectatorView".
    std::map<std::wstring, Signal<const std::wstring&>> commands;
    Signal<bool&> esc; // that no window took: set it when you ended something, or the menu comes
    Signal<> updated, draw[Passes];
    Signal<const WorldClick&> clicked;
    Signal<const MirvoBase::EventManager::EventInfo&> eventRaised;
    Signal<const std::wstring&, bool> windowShown; // by layout, for the tutorial

private:
    bool Run(const std::wstring& command); // whether anybody heard it
    WorldClick Pick(const Event& event) const;
    void OnMouseUp(const Event& event);

    const bool enabled;
    const View root;
    const std::shared_ptr<void> lock = std::make_shared<char>();
    std::set<std::wstring> heldKeys;
    WorldClick pressed;
    FeatureList list;
};

}
