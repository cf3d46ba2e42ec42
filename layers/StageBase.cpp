#include "layers/StageBase.h"

#include "Framework/IApplication.h"
#include "Info/InfoDatabase.h"
#include "base/net/NetworkSystem.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/EarlyMessages.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/StageState.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "layers/PublisherReports.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/Errors.h"
#include "net/protocol/lobby/Places.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Trade.h"
#include "stagerenderer/StageRenderer.h"
#include "visuals/display/IStage.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using VorxenUIForCEGUI::GUIManager;

StageBase::StageBase(const std::wstring& name, const Framework::System& system, IJourney& journey, CreateGUI createGUI)
    : name(name), system(system), journey(journey), createGUI(std::move(createGUI)),
      client(Net::ClientHolder::Instance().GetStageClient()), bindings(client.GetParser()),
      statistics(client.GetParser()) {
    client.SetListener(this);
    Resource::ResourceInstance().AddListener(*this);
    Bind();
}

StageBase::~StageBase() {
    Resource::ResourceInstance().RemoveListener(*this);
    client.Close();
    Release();
}

void StageBase::Bind() {
    bindings.On<FromServer::LoadEnd>([this](const auto& m) {
        GUIManager::Instance().SetPlayerLoadProgress(m.charName, m.progress);
        journey.Loading();
    });
    bindings.On<FromServer::DestroyObject>([this](const auto& m) {
        if (auto* player = state && state->place.IsPvp() ? state->objects.FindPlayer(m.Serial) : nullptr)
            GUIManager::Instance().RemoveLoadingUser(player->name);
    });
    bindings.On<FromServer::Error>([this](const auto& m) { Errored(m.errorcode, m.errorstring); });
    bindings.On<FromServer::StageMove>([this](const auto& m) {
        journey.MoveTo({m.serverAddress, int(m.portNumber), m.keyCode});
    });
    bindings.On<FromServer::Terminate>([this](const auto&) {
        Log(Level::Info, L"StageBase::Terminate() - 서버와 접속이 성공적으로 해제되었습니다.");
        sentAway = state && !terminateAfterLoad && !journey.IsLeaving();
    });
    bindings.On<FromServer::CharacterSlot>([this](const auto& m) {
        this->system.session->characterSlots = int(m.NumberOfSlots);
        if (state) state->notices.Box(L"Stage_Add_CharacterSlot");
    });
    bindings.On<FromServer::AcquireCharacterLicense>(
        [this](const auto& m) { this->system.session->characterLicenses.insert(int(m.CharacterClass)); });
}

void StageBase::OnShow() { Log(Level::Info, L"Stage Layer Shown"); }

bool StageBase::Update(Framework::System&, float seconds) {
    if (std::exchange(loadRequested, false) && state) try {
            LoadStageData();
        } catch (const Exception& error) {
            Log(Level::Error, L"the stage %s can't be loaded: %s", state->place.info->Id.text, error.What());
            play.reset();
            GiveUp(L"GameOver_Damaged_File");
        }
    if (play) {
        play->SetLeaving(journey.IsLeaving());
        play->Update(seconds);
    }
    return false;
}

void StageBase::Render(Framework::System&) {
    if (play) play->Draw();
}

void StageBase::StageStart(const StageServer& server) {
    Release();
    lastProgress = std::chrono::steady_clock::now();
    GUIManager::Instance().ShowLoading(GUI::LoadingPage::PageType::Stage);
    journey.RenderLoadingFrame();
    Log(Level::Trace, L"connection  %s : %d", StringUtil::ToWide(server.address), server.port);
    Log(Level::Info, L"StageBase::StageStart() - 스테이지에 접속합니다.");
    begun = true;
    client.Connect(server.address, server.port, server.key);
}

void StageBase::Connected() {
    Database::DatabaseInstance().ClearLoadedInfos();
    state = std::make_unique<GUI::StageState>(client, *system.session);
    state->early.SetLoading(true);
    state->list.Add<PublisherReports>(*state);
    heardArrival = state->objects.added.Connect([this](const GUI::ObjectData& object) {
        if (state->objects.IsLocal(object.serial)) Arrived();
    });
    journey.Reached(IJourney::Connect);
}

void StageBase::WayReceived() { journey.Reached(IJourney::Greet); }

void StageBase::StageStarted(const std::wstring& characterName, const StageLocation& stage) {
    if (!state || journey.IsLeaving()) return;
    Log(Level::Info, L"StageStarted : %d-%d", stage.StageGroupHash, stage.Level);
    play.reset();
    bool isNext = state->place.info;
    state->early.SetLoading(true);
    if (!state->BeginStage(characterName, stage)) {
        Log(Level::Error, L"Error:GUI LoadStage, can not found stage info");
        return GiveUp(L"GameOver_Connect_Failed");
    }
    GUIManager::Instance().SetLoadingPvp(state->place.IsPvp());
    Log(Level::Info, isNext ? L"StageStarted NextStage" : L"StageStarted LoadStage");
    journey.StageBegun();
    Log(Level::Info, L"StageStarted End (%d)", state->place.GetStageHash());
    Log(Level::Info, L"Local Player Name %s", characterName);
}

void StageBase::LoadStage() {
    if (!state || !state->place.info) return;
    loadRequested = true;
    renderer.reset();
    GUIManager::Instance().ShowLoading(GUI::LoadingPage::PageType::Stage);
    GUIManager::Instance().SetLoadingPlace(Locale::LocalizeText(state->place.info->Title));
}

void StageBase::LoadStageData() {
    const GUI::Place& place = state->place;
    const std::wstring& id = place.info->Id.text;
    play.reset();
    renderer.reset();

    Log(Level::Info, L"Mirvo Client DataBase Load %s", id);
    MirvoBase::DisplayDatabase::Instance().LoadStageInfo(place.GetStageHash());
    Log(Level::Info, L"Mirvo Client Renderer Load %s", id);
    system.input->ResetLayout();
    renderer = std::make_unique<StageRenderer::StageRenderer>(system, place.info, place.spectator);
    library = renderer->GetScene().GetLibrary();
    renderer->SetDisplaySettings(place.GetGameType());
    play = std::make_unique<StagePlay>(
        system, *state, *renderer, createGUI, static_cast<GUI::IStageGUI::IEventListener&>(*this));
    if (system.application) system.application->ChangeScreenState(true);

    Log(Level::Info, L"LoadStageData End %s", id);
    client.Send(ToServer::LoadEnd{1});
    if (terminateAfterLoad) client.Send(ToServer::Terminate{});
    journey.Reached(IJourney::Load);
    if (place.spectator) Arrived();
    state->early.SetLoading(false);
}

void StageBase::OnProgress() {
    const Resource::Library& steps = Resource::ResourceInstance();
    if (!steps.done || !steps.total) return;
    Kesk::Net::NetworkSystem::Instance().Update(0);
    float progress = float(steps.done) / float(steps.total);
    GUIManager::Instance().UpdateLoading(progress);
    auto now = std::chrono::steady_clock::now();
    if (progress < 1 && now - lastProgress >= std::chrono::milliseconds(2500)) {
        lastProgress = now;
        client.Send(ToServer::LoadEnd{progress});
    }
    if (now - lastLoadingFrame < std::chrono::milliseconds(100)) return;
    lastLoadingFrame = now;
    journey.RenderLoadingFrame();
}

void StageBase::Arrived() {
    if (!play) return;
    journey.Reached(IJourney::Arrive);
    GUIManager::Instance().HideLoading();
    if (!state->place.spectator && state->place.GetStageHash() == GUI::Place::SquareHash)
        client.Send(ToServer::ListBankItem{});
}

void StageBase::Errored(int32_t code, const std::wstring& text) {
    Log(Level::Data, L"Error from stage(%d):%s", code, text);
    if (!state) return;
    std::wstring key = Errors::ToString(code);
    if (key == L"UnIdentifiedError" && !text.empty()) key = L"RunTimeNotice";
    if (!state->place.info) return GiveUp(key, text);
    journey.LeaveRefused();
    std::wstring message = VorxenUIForCEGUI::Message(key, {{L"Runtime.Notice", text}});
    if (code == Errors::ErrorCode(L"InventoryFull")) state->notices.Info(message);
    else if (!state->notices.box(message))
        VorxenUIForCEGUI::Boxes().Show({.text = message, .replaceable = true}); // no window hears it between two stages
}

void StageBase::ShowNotice(const std::wstring& text) {
    if (state) state->notices.Chat(Constants::SystemChat, text, L"SystemInfoChat");
}

void StageBase::CallBackAllPlayer() {
    if (!begun || (state && (state->place.spectator || state->player.IsCreated()))) return;
    Log(Level::Info, L"StageLayer:Player Disconnect - in PvPGame");
    terminateAfterLoad = true;
    if (play) client.Send(ToServer::Terminate{});
}

void StageBase::ExitGame() { system.application->GetWindow().PostQuitMessage(); }

void StageBase::ListSquareStatus() {
    Net::ClientHolder::Instance().GetLobbyClient().Send(Net::Protocol::Lobby::ToServer::ListSquareStatus{});
}

void StageBase::Leave() { client.Send(ToServer::Terminate{}); }

void StageBase::Disconnected() {
    begun = loadRequested = false;
    const bool isPvp = state && state->place.IsPvp();
    const wchar_t* reason = !state                          ? L"GameOver_ConnectServer_Failed"
                            : terminateAfterLoad            ? L"GameOver_MatchCalledOff"
                            : isPvp && state->mission.ended ? L""
                            : !sentAway                     ? L"GameOver_Connection_Lost"
                            : isPvp                         ? L"GameOver_MatchEnded"
                            : state->party.IsVotedOut()     ? L"GameOver_SentAway"
                                                            : L"GameOver_StayEnded";
    journey.StageLost(reason);
}

// Leaves the windows to StageEnd: one of them may be calling this.
void StageBase::GiveUp(const std::wstring& message, const std::wstring& notice) {
    client.Close();
    begun = loadRequested = false;
    journey.StageFailed(message, notice);
}

void StageBase::CloseWindows() { play.reset(); }

void StageBase::StageEnd() {
    if (begun) {
        Log(Level::Info, L"StageBase::StageEnd() - 서버 접속을 해제합니다.");
        client.Send(ToServer::Terminate{});
    } else Log(Level::Info, L"StageBase::StageEnd() - 스테이지가 종료되었습니다.");
    client.Close();
    Release();
}

void StageBase::Release() {
    begun = loadRequested = terminateAfterLoad = sentAway = false;
    play.reset();
    renderer.reset();
    state.reset();
}

}
