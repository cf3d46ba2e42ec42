/*
 * Takes the player from place to place in steps: leave the stage, ask the lobby for a server,
 * darken the screen, change the layers, connect, load and arrive. GoOn begins the next step, and
 * Await records it with its time limit. Events from outside, such as Reached, Admitted or
 * StageBegun, call GoOn if they fit the current step. Update moves on after a fade and turns a
 * missed limit into a failure. The steps' order in their enumeration matters, because they are
 * compared and subtracted.
 */
#include "client/module/Journey.h"

#include "Framework/LayerSystem.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "layers/Lobby3.h"
#include "layers/PvP.h"
#include "layers/StageBase.h"
#include "net/protocol/ClientHolder.h"

namespace Kesk::Vorxen::Mirvo {

using Layers::Lobby3, Layers::PvP, Layers::StageBase, Layers::StageServer;
using VorxenUIForCEGUI::GUIManager, VorxenUIForCEGUI::ScreenFade;

namespace {

constexpr float FadeSeconds = 1;

// "PvpDisconnected" becomes "$UI.Global.MessageBox.PvpDisconnected$". An empty message stays
// empty, and Say then shows nothing.
std::wstring Text(const std::wstring& message) {
    return message.empty() ? L"" : L"$UI.Global.MessageBox." + message + L'$';
}

void Say(const std::wstring& text, const std::wstring& notice = {}) {
    if (!text.empty())
        VorxenUIForCEGUI::Boxes().Show({.text = Locale::LocalizeText(text, {{L"Runtime.Notice", notice}})});
}

// Nothing happens when a script has deleted the layer.
template <class Layer> void Tell(const Framework::System& system, const wchar_t* name, auto act) {
    // The cast is not checked, so the name and the type given by the caller must belong together.
    if (auto* layer = system.layerSystem->GetLayer(name)) act(static_cast<Layer&>(*layer));
}

bool IsPvpLobbyOpen() {
    auto& clients = Net::ClientHolder::Instance();
    return clients.GetLobbyClient().IsConnected() && clients.GetPvpClient().IsConnected();
}

// The lobby's request that leads to a place, or null.
const wchar_t* GetWish(Destination::Place place) {
    switch (place) {
    case Destination::Square: return L"JoinSquare";
    case Destination::Stage:
    case Destination::OpenStage: return L"JoinStage";
    case Destination::NewStage: return L"CreateStage";
    default: return nullptr;
    }
}

struct LeaveReason {
    int wait; // its number in the log
    const wchar_t* name;
};

LeaveReason GetLeaveReason(Destination::Place place, bool knowsServer) {
    // The server is tested first, because MoveTo sets the place to Stage as well, which alone
    // would give 7.
    if (knowsServer) return {11, L"MoveStage"};
    switch (place) {
    case Destination::Stage: return {7, L"SelectQuickJoinStage"};
    case Destination::NewStage: return {8, L"SelectCreateStage"};
    case Destination::OpenStage: return {9, L"SelectJoinStage"};
    case Destination::Square: return {10, L"SelectJoinSquare"};
    default: return {6, L"GoToLobby"};
    }
}

}

Journey::Journey(const Framework::System& system, std::function<void()> renderFrame)
    : system(system), renderFrame(std::move(renderFrame)) {}

void Journey::GoOn() {
    const std::wstring silent = Text(L"GameOver_Connect_Failed");
    const Destination::Place to = destination.place;
    const bool isPvp = to == Destination::Channel || to == Destination::PvpLobby;
    // A next stage and the PvP places skip Leave and its pause. The first keeps the stage's layer,
    // while for the others ChangeLayers ends the stage.
    const bool leavesStage = place == InStage && to != Destination::NextStage && !isPvp;
    const bool wantsServer = !server && GetWish(to);
    // A case runs when what its step waited for has happened, and begins the next step or falls through to it.
    switch (step) {
    case AtRest:
        if (leavesStage) {
            const std::wstring wish = server ? L"MoveStage" : wantsServer ? GetWish(to) : L"GoToLobby";
            if (server || wantsServer)
                Log(Level::Info, L"%s : 전송 (%s)", wantsServer && to == Destination::Stage ? L"QuickJoin" : wish,
                    GetLeaveReason(to, !!server).name);
            ShowWaiting(VorxenUIForCEGUI::Message(wish));
            // Await comes before the call to the layer, here and in the later steps, so that an
            // answer given during the call already finds the new step.
            Await(Leave, 15, silent);
            return Tell<StageBase>(system, L"stage", [](StageBase& stage) { stage.Leave(); });
        }
        if (place == InPvpLobby && !server) {
            Tell<PvP>(system, L"pvp", [](PvP& pvp) { pvp.Disconnect(); });
            if (!isPvp) place = Nowhere;
        }
        [[fallthrough]];
    case Leave:
        if (leavesStage) {
            // From now on there is no place to stay in, so a refusal or failure has to bring the
            // player somewhere else.
            place = Nowhere;
            // This wait is a pause and not a limit: when its two seconds are over, Update calls
            // GoOn.
            return Await(Store, 2);
        }
        [[fallthrough]];
    case Store:
        if (place == Nowhere) Tell<StageBase>(system, L"stage", [](StageBase& stage) { stage.CloseWindows(); });
        [[fallthrough]];
    // Refused also enters here, to ask again without leaving again.
    case Lose:
        if (to == Destination::Channel) {
            ShowWaiting(Locale::LocalizeText(L"$UI.PvP.Label.Waiting_Connection$"), 10);
            Await(Ask, 10, L"$UI.PvP.Label.NoResponseServerMessage$");
            return Tell<Lobby3>(system, L"lobby", [this](Lobby3& lobby) { lobby.JoinPvPChannel(destination.name); });
        }
        if (wantsServer) {
            ShowWaiting(VorxenUIForCEGUI::Message(to == Destination::Square ? L"Lobby_Connect_Square_Waiting"
                                                                            : L"Lobby_Connect_Stage_Waiting"),
                15);
            Await(Ask, 15, Text(L"Lobby_TimeOut_DisConnected"));
            return Tell<Lobby3>(system, L"lobby", [this](Lobby3& lobby) { lobby.Join(destination); });
        }
        // What gets this far has its server already or needs none, so it goes on to the fade
        // without a request.
        if (server && place == Nowhere) Log(Level::Info, L"MirvoModule::MoveStage() - GameStart()..");
        [[fallthrough]];
    case Ask:
        VorxenUIForCEGUI::Boxes().Hide(std::exchange(box, 0));
        if (server) { // nobody shall choose anything else now
            for (const wchar_t* layer : {L"lobby", L"pvp"}) system.layerSystem->Hide(layer);
            Log(Level::Info, L"MirvoMoudle::GameStarted(Fade이팩트시작)");
        }
        admitted = Clock::now();
        GUIManager::Instance().FadeScreen(ScreenFade::Darken, FadeSeconds);
        fading = true;
        // Update goes on from here once the darkening has ended.
        return Await(Darken);
    case Darken:
        if (to != Destination::NextStage) ChangeLayers();
        GUIManager::Instance().FadeScreen(ScreenFade::Brighten, FadeSeconds);
        fading = place != InStage; // a stage loads while its page brightens
        if (server) {
            Await(Connect, 15, silent);
            Log(Level::Info, L"MirvoMoudle::Run() - NewStage");
            Log(Level::Info, L"MirvoMoudle::StageConnectPeriodTime From Lobby::JoinStage() : %d",
                (Clock::now() - admitted) / std::chrono::milliseconds(1));
            return Tell<StageBase>(system, L"stage", [this](StageBase& stage) { stage.StageStart(*server); });
        }
        if (to != Destination::NextStage) return End();
        // A next stage makes no new connection, so Connect and Greet are left out and loading
        // begins at once.
        step = Enter;
        return GoOn();
    case Connect: return Await(Greet, 15, silent);
    case Greet: return Await(Enter, 15, silent);
    case Enter: Await(Load); return Tell<StageBase>(system, L"stage", [](StageBase& stage) { stage.LoadStage(); });
    case Load: return Await(Arrive, 10, silent);
    // The square is remembered only while it is the last place arrived at. Refused uses it to send
    // the player back.
    case Arrive: square = to == Destination::Square ? destination.name : L""; return End();
    }
}

void Journey::Await(Step next, float seconds, const std::wstring& late) {
    step = next;
    lateText = late;
    // With 0 seconds the step has no limit, and one left over from the step before is ended.
    seconds > 0 ? wait.Begin(seconds) : wait.End();
}

void Journey::ChangeLayers() {
    auto& layers = *system.layerSystem;
    if (place != InLobby || !server) { // else there is no stage
        Log(Level::Info, L"MirvoMoudle::Run() - StageEnd");
        Tell<StageBase>(system, L"stage", [](StageBase& stage) { stage.StageEnd(); });
        Log(Level::Info, L"Stage Closed  by bStageDeleteFlag==true ");
    }
    const bool wantsPvp = destination.place == Destination::Channel || destination.place == Destination::PvpLobby;
    // A PvP destination turns into the lobby when one of its two connections is gone. The reason
    // goes into news, unless another message is waiting there.
    place = server ? InStage : wantsPvp && IsPvpLobbyOpen() ? InPvpLobby : InLobby;
    if (place == InLobby) {
        if (wantsPvp) {
            Log(Level::Data, L"Pvp::Show() - Already Disconnected. Trying to Return to Lobby.");
            if (news.empty()) news = Text(L"PvpDisconnected");
        }
        Tell<PvP>(system, L"pvp", [](PvP& pvp) { pvp.Disconnect(); });
    }
    // The values of InLobby, InStage and InPvpLobby must match the positions 1 to 3.
    const wchar_t* const names[] = {L"", L"lobby", L"stage", L"pvp"}; // by place
    for (int other : {InLobby, InStage, InPvpLobby})
        if (other != place) layers.Hide(names[other]);
    layers.Show(names[place]);
    if (destination.place == Destination::Characters)
        Tell<Lobby3>(system, L"lobby", [](Lobby3& lobby) { lobby.QuitSelectStage(); });
}

void Journey::End() {
    Await(AtRest);
    server.reset();
    VorxenUIForCEGUI::Boxes().Hide(std::exchange(box, 0));
    // news is held back until the journey is over, so that it appears at the new place, and is
    // emptied so that it appears once.
    Say(std::exchange(news, L""), notice);
}

void Journey::ShowWaiting(const std::wstring& text, float seconds) {
    VorxenUIForCEGUI::Boxes().Hide(box);
    box = VorxenUIForCEGUI::Boxes().Show({.text = text, .seconds = seconds, .busy = seconds == 0});
}

bool Journey::Update(float seconds) {
    ScreenFade ended = GUIManager::Instance().GetFadeState();
    if (ended == ScreenFade::Brighten) fading = false;
    if (step == Darken && ended == ScreenFade::Darken) GoOn();
    if (!wait.Update(seconds)) return !fading;
    // A wait has run out here. For Store that is the normal way on, for Lose it leads back with
    // the stored text, and at AtRest a wait left by LeaveRefused lapses without effect.
    if (step == Store) GoOn();
    else if (step == Lose) Return(lateText);
    else if (step != AtRest) {
        if (step == Ask && destination.place == Destination::Channel) {
            if (!IsPvpLobbyOpen()) Log(Level::Info, L"###PvP Server### Disonnect"); // the layer tells of open ones only
            Tell<PvP>(system, L"pvp", [](PvP& pvp) { pvp.Disconnect(); });
        } else if (step == Ask) {
            Log(Level::Info, L"Lobby Connect TimeOut : waitEvent(%d)",
                destination.place == Destination::Square ? 13 : 12);
            Tell<Lobby3>(system, L"lobby", [](Lobby3& lobby) { lobby.QuitSelectStage(); });
        } else {
            // After the connecting has begun, the number is the distance from Connect: 0 for
            // Connect itself, and at most 3.
            const LeaveReason reason = step == Leave ? GetLeaveReason(destination.place, !!server)
                                                     : LeaveReason{std::min(step - Connect, 3), L""};
            Log(Level::Warning, L"Stage Connect TimeOut : waitEvent(%d,%s)", reason.wait, reason.name);
        }
        Fail(lateText);
    }
    return !fading;
}

// A refused wish leaves the player where he is; after any other failure he is brought back.
void Journey::Fail(std::wstring text) {
    if (step != Ask || place == Nowhere) return Return(text);
    End();
    Say(text);
}

void Journey::Return(const std::wstring& text) {
    // "$UI.Global.MessageBox.PvpDisconnected$" is logged as "PvpDisconnected". Without a dot, npos
    // + 1 is 0, and the whole text is kept.
    std::wstring name = text.substr(text.rfind(L'.') + 1);
    std::erase(name, L'$');
    Log(Level::Info, L"MirvoMoudle::GameOver(%s)", name);
    news = text;
    place = Nowhere;
    destination = {IsPvpLobbyOpen() ? Destination::PvpLobby : Destination::Lobby};
    server.reset();
    if (step == Darken) return; // the screen brightens at the new destination
    // Entering at Ask skips the leaving and the request. With no server set, GoOn darkens the
    // screen at once.
    step = Ask;
    GoOn();
}

void Journey::SetOut(const Destination& wanted, std::optional<StageServer> known) {
    destination = wanted;
    server = std::move(known);
    attempts = 0;
    step = AtRest;
    GoOn();
}

void Journey::GoTo(const Destination& wanted) {
    // A wish made during a journey is dropped.
    if (step == AtRest) SetOut(wanted);
}

bool Journey::IsLeaving() const {
    // True from the first step of leaving until the screen is dark.
    return step != AtRest && step <= Darken && destination.place != Destination::NextStage;
}

void Journey::Reached(Step reached) {
    // An event that comes too late or too early for its step changes nothing.
    if (step == reached) GoOn();
}

void Journey::Admitted(const StageServer& admitting) {
    if (step != Ask || destination.place == Destination::Channel) return; // the wait for it is over
    if (destination.place == Destination::Square) GUIManager::Instance().SetLoadingPlace(destination.name);
    server = admitting;
    GoOn();
}

void Journey::AdmittedToPvp(const std::string& address, int port, const std::wstring& key) {
    if (step != Ask || destination.place != Destination::Channel) return;
    // The step stays Ask, so its ten seconds run on while the connection is made.
    Tell<PvP>(system, L"pvp", [&](PvP& pvp) { pvp.ConnectServer(address, port, key, destination.name); });
}

bool Journey::Refused(const std::wstring& text, bool forNow) {
    constexpr int MaxAttempts = 6;
    if (step != Ask) return false;
    // Only temporary refusals of a Stage count. The first five lead to another request, and the
    // sixth fails because 6 < 6 is false. SetOut starts the count anew.
    const bool again = forNow && destination.place == Destination::Stage && ++attempts < MaxAttempts;
    if (again) {
        Log(Level::Trace, L"Lobby::Join() - Error(%d번째 재시도입니다.)", attempts);
        step = Lose;
        GoOn();
    } else if (place != Nowhere || square.empty()) Fail(text);
    else {
        // The player has already left his place but came from a square, so he is sent back there
        // and reads the text on arrival. Emptying square makes a refusal there end in Return
        // instead of another attempt.
        news = text;
        SetOut({Destination::Square, std::exchange(square, L"")});
    }
    return again;
}

void Journey::MoveTo(const StageServer& next) {
    if (step == AtRest || step == Arrive) return SetOut({Destination::Stage}, next);
    // In Darken it is enough to replace the goal, since GoOn reads it only when the screen is
    // dark. In the other steps the move is dropped.
    if (step != Darken) return;
    Log(Level::Info, L"MirvoMoudle::GameStarted(Fade이팩트시작)");
    destination = {Destination::Stage}; // a match goes before any other place
    server = next;
}

// The player stays in the stage, but the wait runs on: until its end the server may let him go after all.
void Journey::LeaveRefused() {
    if (step != Leave) return;
    // Await would end the wait, so the step is set directly. StageLost takes a wait that still
    // runs at AtRest as a sign that the leaving was wanted, and completes it.
    step = AtRest;
    VorxenUIForCEGUI::Boxes().Hide(std::exchange(box, 0));
}

void Journey::StageBegun() {
    // Enter waits for this. At other times it means a further stage, which begins a journey of its
    // own, except in Darken, where nothing is done.
    if (step == Enter) GoOn();
    else if (step != Darken) SetOut({Destination::NextStage});
}

void Journey::StageFailed(const std::wstring& message, const std::wstring& written) {
    notice = written;
    Return(Text(message));
}

void Journey::Loading() {
    // Each call replaces what is left of the limit with a full sixty seconds and keeps its text.
    if (step == Arrive) wait.Begin(60);
}

void Journey::StageLost(const std::wstring& message) {
    if (step == AtRest && wait.IsOn()) step = Leave;
    Log(Level::Info, L"call : StageBase::Disconnected(msg:%s)",
        step == Leave ? GetLeaveReason(destination.place, !!server).name : message);
    // In Leave the loss of the connection is what the step waits for, and no failure.
    if (step == Leave) return GoOn();
    if (step == Connect || (step == Darken && destination.place == Destination::NextStage))
        return Return(Text(message));
    if (step == Darken) return; // the player has left the stage already
    // After seven seconds Update hands the message to Return. If Reached(Lose) comes sooner, GoOn
    // moves on without it.
    place = Nowhere;
    destination = {};
    ShowWaiting(VorxenUIForCEGUI::Message(L"SavingHero"));
    Await(Lose, 7, Text(message));
}

void Journey::PvpLost() {
    // During the request Fail can leave the player where he is. In the remaining steps the loss is
    // ignored, as ChangeLayers checks the connections itself.
    if (step == Ask && destination.place == Destination::Channel) Fail(L"$UI.PvP.Error.ConnectionFailed$");
    else if (step == AtRest) Return(Text(L"PvpDisconnected"));
}

void Journey::LobbyLost(const std::wstring& text) {
    if (place != InLobby) Log(Level::Info, L"MirvoMoudle::CloseGame(로비오류로 인한 호출)");
    Tell<PvP>(system, L"pvp", [](PvP& pvp) { pvp.Disconnect(); });
    // A player in the lobby can stay there as long as the screen has not begun to darken: End
    // drops the journey, and only the message appears.
    if (place != InLobby || step >= Darken) return Return(text);
    End();
    Say(text);
}

void Journey::ShowStageNotice(const std::wstring& text) {
    Tell<StageBase>(system, L"stage", [&](StageBase& stage) { stage.ShowNotice(text); });
}

void Journey::CallBackAllPlayer() {
    Tell<StageBase>(system, L"stage", [](StageBase& stage) { stage.CallBackAllPlayer(); });
}

}
