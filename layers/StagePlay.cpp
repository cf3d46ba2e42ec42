/*
 * Runs one loaded stage by tying together its world, windows, keys and scripted events. The
 * constructor registers for input last, because the handlers use `gui`. In a frame the input is
 * settled first, then events and areas, then the world and the shared state, and the windows
 * follow with the result. Keys go to StageInput, which calls InputCommand, which passes them to
 * the world.
 */
#include "layers/StagePlay.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "gui/core/GUIManager.h"
#include "net/protocol/stage/Display.h"
#include "runtime/input/KeyLayout.h"
#include "runtime/input/KeyNameTable.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::Mirvo::Layers {

constexpr const wchar_t* KeySets[] = {L"K_INPUT", L"GLOBAL_INPUT", L"UI_INPUT", L"OPEN_INPUT", L"ALWAYS_INPUT"};
constexpr uint32_t SecondSquareHash = 40145479;
constexpr int32_t Campfire = 1002; // an event
constexpr int32_t LocksInput = 3;  // the type of an event

StagePlay::StagePlay(const Framework::System& system, GUI::StageState& state, StageRenderer::StageRenderer& scene,
    const CreateGUI& createGUI, GUI::IStageGUI::IEventListener& listener)
    : Feature(state), system(system), scene(scene) {
    const std::wstring& id = state.place.info->Id.text;
    LoadKeyLayout();
    Log(Level::Info, L"Mirvo Client CreateGUI %s", id);
    gui = createGUI(system, state, scene, listener);
    Log(Level::Info, L"Mirvo Client EventManager Load %s", id);
    eventManager.Load(state.place.GetStageHash());
    Receive<FromServer::PlayEvent>([this](const auto& m) { PlayEvent(m.eventid); });
    // Drops the lock taken below for a match that has not started.
    Hear(state.match.began, [this] { beforeMatch.reset(); });

    // The `try` is the loop's body, so an object that fails is skipped and the rest are still
    // made.
    for (const auto& [name, object] : MirvoBase::DisplayDatabase::Instance().StageInfo.ClientObject) try {
            // The table's entry must come first: StaticObjectCreated looks up the object's info by
            // its serial.
            state.objects.CreateStaticObject(object.Serial, object.Hash, Constants::Misc);
            world.StaticObjectCreated({object.Serial, object.Hash, Constants::Misc, object.Position, object.Direction});
        } catch (const Exception&) {} // logged already

    if (state.place.IsPvp() && !state.place.spectator && !state.match.started) beforeMatch = gui->LockInput();
    for (const wchar_t* set : KeySets) system.input->AddListener(set, this);
}

StagePlay::~StagePlay() {
    for (const wchar_t* set : KeySets) system.input->RemoveListener(set, this);
}

void StagePlay::LoadKeyLayout() {
    bool square = state.place.GetStageHash() == GUI::Place::SquareHash;
    const std::wstring islands = L"KeyInput_MirvoClient.xml";
    const std::wstring layout = state.place.spectator ? L"KeyInput_MirvoSpectator.xml"
                                : square              ? L"KeyInput_MirvoSquare.xml"
                                                      : islands;
    if (layout == islands) Log(Level::Trace, L"Input Stage - 992");
    // Also the islands' keys: a letter in the square tells how to fight.
    for (const auto& lines : {system.input->LoadLayout(layout), Input::ReadKeyLayout(islands)})
        for (const Input::KeyBinding& line : lines) {
            std::wstring name = Input::KeyNameTable::GetDisplayName(line.Code);
            // "Inventory pressed" gives "Key.Inventory". Without " pressed" the find returns npos
            // and the whole line stays, so "Cast Slash" gives "Key.Cast Slash".
            std::wstring command = line.CommandLine.substr(0, line.CommandLine.find(L" pressed"));
            // The first binding of a command stays, so the stage's own layout wins over the
            // islands'.
            if (line.Phase != L"Released") keyNames.values.try_emplace(L"Key." + command, name.empty() ? L"–" : name);
        }
}

bool StagePlay::IsShown() const { return state.player.IsCreated() || state.place.spectator; }

bool StagePlay::IsPlaying() const {
    return IsShown() && !leaving && !VorxenUIForCEGUI::GUIManager::Instance().IsLoadingShown();
}

void StagePlay::Update(float seconds) {
    input.Disable(!IsPlaying() || gui->IsInputLocked());
    input.Update(seconds, system.input->GetPadDirection());
    UpdateEvents(seconds);
    UpdateAreas();
    world.Update(seconds);
    state.Update(seconds);
    if (IsShown()) gui->Update(seconds);
}

void StagePlay::Draw() {
    if (IsShown()) gui->Draw();
}

void StagePlay::OnInputEvent(const std::wstring& set, const std::wstring& text) {
    const bool playing = IsPlaying();
    // Repeated here because a key may arrive after a window has locked the input, but before the
    // next Update.
    input.Disable(!playing || gui->IsInputLocked());
    // K_INPUT goes to both the commands and the windows, GLOBAL_INPUT to the commands alone, and
    // the other three sets to the windows alone.
    const bool always = set == L"OPEN_INPUT" || set == L"ALWAYS_INPUT";
    if (!always && set != L"UI_INPUT") input.OnInputEvent(text); // it must always know which keys are held
    if (playing && set != L"GLOBAL_INPUT") gui->OnInput(text, always);
}

void StagePlay::InputCommand(StageInput::Code code, const std::wstring& text) {
    if (state.place.spectator) {
        // Holding right, digit 6, becomes "SpectatorMove 6".
        if (code == StageInput::Move) gui->ProcessCommand(L"SpectatorMove " + text);
        else if (code == StageInput::Stop) gui->ProcessCommand(L"SpectatorStop");
        else if (code == StageInput::DownAttack) gui->ProcessCommand(L"SpectatorView");
    }
    world.InputCommand(code, text);
}

void StagePlay::PlayEvent(int32_t id) {
    // If PrepareEvents returns false for Fight, the match starts here; otherwise UpdateEvents
    // starts it when the event comes up.
    if (!eventManager.PrepareEvents(id) && id == FromServer::PlayEvent::Fight) state.match.Start();
    // Zero seconds: an event that is due shows now, without moving the script's time on.
    UpdateEvents(0);
}

void StagePlay::RaiseLocalEvent() {
    // Scene and table are cleared together, so that neither keeps objects the other has lost.
    scene.ResetStageObjects();
    state.objects.RemoveNonPlayers();
    PlayEvent(Campfire);
}

void StagePlay::UpdateEvents(float seconds) {
    auto event = eventManager.Update(seconds);
    if (!event) return;
    gui->EventRaised(*event);
    scene.EventRaised(*event);
    // Returns before the lock below, so GetReady leaves `inEvent` as it is.
    if (event->EventId == FromServer::PlayEvent::GetReady) return Log(Level::Info, L"PvpStartEvent::Show(444) event");
    // An event with both Serial and DisplayType at 0 gives the lock back. For any other, the new
    // lock is taken before the old one goes, so the keys don't come free in between.
    if (event->Type == LocksInput) inEvent = event->Serial || event->DisplayType ? gui->LockInput() : nullptr;
    if (event->EventId == FromServer::PlayEvent::Fight && state.place.IsPvp()) {
        Log(Level::Info, L"PvpStartEvent::UnbindKeyAndHide(445) event");
        state.match.Start();
    }
}

void StagePlay::UpdateAreas() {
    uint32_t stage = state.place.GetStageHash();
    if (!state.player.IsCreated() || (stage != GUI::Place::SquareHash && stage != SecondSquareHash)) return;
    // The areas follow the hero even while he shops or leaves; what he enters meanwhile is dropped
    // by the next line.
    auto entered = areas.Update(*state.place.info, scene.GetObjectPosition(state.player.serial));
    if (!entered || state.doing.shopping || leaving) return;
    if (entered->isActivePoint) state.link.Send(ToServer::Command{StageInput::Stop, 2});
    input.StopMoving();
    gui->ProcessCommand(entered->command);
}

}
