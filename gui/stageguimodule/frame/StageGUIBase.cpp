/*
 * Carries input, frames and drawing to a stage's features through signals, without knowing who
 * listens. Keys and buttons arrive as text commands, which Run splits and sends to the signal
 * named by the first word. Mouse presses and releases are compared by OnMouseUp and become one
 * WorldClick. Each frame the features update before the updated signal, on which the windows
 * refill.
 */
#include "gui/stageguimodule/frame/StageGUIBase.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/core/GUIManager.h"
#include "runtime/config/Config.h"
#include "stagerenderer/StageRenderer.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The scene answers in fractions of the screen: 0.5 across a width of 1280 is 640.
static Math::Vector2 ToWidgets(Math::Vector3 fraction) {
    Math::Vector2 size = GetScreen().GetSize();
    return {fraction.x * size.x, fraction.y * size.y};
}

StageGUIBase::StageGUIBase(const Framework::System& system, StageState& state,
    Mirvo::StageRenderer::StageRenderer& scene, IEventListener& listener)
    : Feature(state), system(system), scene(scene), listener(listener),
      enabled(Setting(L"VorxenGUI", L"Enabled", true)), root(&MirvoCEGUI::GetWindowGroup(L"Stage")) {
    SetHudShown(true);
    ReleaseKeyboard();
    Hear(state.notices.box, [this](const auto& text) { Ask({.text = text, .replaceable = true}); });
    Hear(state.link.timedOut, [this](auto) { this->state.notices.Box(L"NoResponse"); });
    Hear(state.notices.sound, [this](const auto& name) { this->system.audio->Play(L"UISound", name); });
    Hear(commands[L"Snapshot"],
        [this](const auto&) { this->state.notices.SystemMessage(GUIManager::Instance().TakeScreenShotForChat()); });
    Hear(commands[L"Esc"], [this](const auto&) {
        bool taken = false;
        esc(taken);
        if (!taken) ProcessCommand(L"Menu");
    });
    // The command's argument is the phase, and any other than "Pressed" counts as a release.
    for (const wchar_t* key : {L"LShift", L"RShift", L"LCtrl"})
        Hear(commands[key], [this, key](const auto& phase) {
            if (phase == L"Pressed") heldKeys.insert(key);
            else heldKeys.erase(key);
        });

    auto& screen = GetScreenEvents();
    Hear(screen.mouseDown, [this](const Event& event) { pressed = Pick(event); });
    Hear(screen.mouseUp, [this](const Event& event) { OnMouseUp(event); });
    // After a click on one of the stage's windows the keys still move the hero.
    Hear(screen.anyMouseDown, [this](const Event&) {
        if (root.HasFocus() && !IsTyping()) ReleaseKeyboard();
    });
}

StageGUIBase::~StageGUIBase() {
    // The features go first, while the signals and the root they use still exist. The flag
    // hudShown lies in the shared GUIManager, so a stage that ends with its HUD hidden has to put
    // it back.
    list.Clear();
    CloseQuestions();
    GUIManager::Instance().HideContextMenu();
    GUIManager::Instance().HideToolTip();
    GUIManager::Instance().hudShown = true;
}

void StageGUIBase::Update(float seconds) {
    list.Update(seconds);
    // Last, so that windows show what the features changed in this same frame.
    updated();
}

void StageGUIBase::Draw() {
    if (enabled && GUIManager::Instance().hudShown)
        for (Pass pass : {Labels, Balloons, Hud}) draw[pass]();
    draw[Top]();
}

void StageGUIBase::OnInput(const std::wstring& command, bool always) {
    if (always || !IsInputLocked()) Run(command);
}

void StageGUIBase::ProcessCommand(const std::wstring& command) {
    if (!Run(command)) Log(Level::Warning, L"nobody hears the command %s", command);
}

// "SpectatorMove 8" calls the signal "SpectatorMove" with "8". A command without a blank needs its
// own case, because npos + 1 wraps to 0 and would pass the whole command as its argument. Find is
// used since operator[] would add an entry for each unknown word.
bool StageGUIBase::Run(const std::wstring& command) {
    size_t blank = command.find(L' ');
    auto* signal = Find(commands, command.substr(0, blank));
    return signal && (*signal)(blank == command.npos ? std::wstring() : command.substr(blank + 1));
}

// This object holds one reference itself, so a count above 1 means that somebody still keeps what
// LockInput gave him. Dropping the last such copy unlocks the keys.
bool StageGUIBase::IsInputLocked() const { return lock.use_count() > 1 || IsTyping(); }

void StageGUIBase::SetHudShown(bool shown) {
    GUIManager::Instance().hudShown = shown;
    root.SetVisible(shown);
    if (shown && root) root.Get()->update(0); // slots are filled while they are in sight
}

Math::Vector2 StageGUIBase::ToScreen(Math::Vector3 point) const { return ToWidgets(scene.ProjectToScreen(point)); }

Math::Vector2 StageGUIBase::ToScreen(uint32_t serial, std::wstring_view point) const {
    return ToWidgets(scene.GetObjectPointPosition(serial, point));
}

// The scene searches by fractions of the screen, so the position is divided by its size.
WorldClick StageGUIBase::Pick(const Event& event) const {
    Math::Vector2 size = GetScreen().GetSize(), at{event.position.x / size.x, event.position.y / size.y};
    return {event.button, event.position, scene.FindPlayerByDisplayObject(at), scene.FindNonPlayerByDisplayObject(at),
        scene.FindMiscByDisplayObject(at)};
}

void StageGUIBase::OnMouseUp(const Event& event) {
    // The exchange empties the press, so a release without a press of its own finds NoButton and
    // is dropped.
    WorldClick press = std::exchange(pressed, {}), click = Pick(event);
    if (press.button != click.button || GUIManager::Instance().IsLoadingShown()) return;
    // A press on one creature and a release on another names neither, and an object that has gone
    // meanwhile is set to 0 as well. The lookup in isOffice relies on this: it follows the found
    // object without a test.
    for (auto picked : {&WorldClick::player, &WorldClick::npc, &WorldClick::object})
        if (press.*picked != click.*picked || !state.objects.Find(click.*picked)) click.*picked = 0;

    auto& looks = MirvoBase::DisplayDatabase::Instance().ObjectInfos;
    auto isOffice = [&](auto& table, uint32_t serial) {
        auto* look = serial ? table.Find(state.objects.Find(serial)->hash) : nullptr;
        return look && look->Event.Type == 1;
    };
    click.guildOffice = isOffice(looks.NonPlayerInfos, click.npc) || isOffice(looks.MiscInfos, click.object);
    clicked(click);
}

}
