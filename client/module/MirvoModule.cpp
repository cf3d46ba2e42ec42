#include "client/module/MirvoModule.h"

#include "Framework/Profiler.h"
#include "Framework/VorxenScript.h"
#include "base/fileio/FileIO.h"
#include "graphics/Adapter.h"
#include "graphics/IGraphics.h"
#include "gui/core/Ask.h"
#include "gui/core/GUIManager.h"
#include "gui/guild/GuildGUI.h"
#include "gui/partyguimodule/PartyGUI.h"
#include "gui/stageguimodule/all/CreateStageGUI.h"
#include "layers/Lobby3.h"
#include "layers/PvP.h"
#include "layers/StageBase.h"
#include "net/protocol/ClientHolder.h"
#include "publisher/GarnoManager.h"
#include "runtime/audio/IAudio.h"
#include "runtime/config/Config.h"
#include "runtime/input/IInputSystem.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"

#include <thread>

namespace Kesk::Vorxen::Mirvo {

using Layers::Lobby3, Layers::PvP, Layers::StageBase;
using VorxenUIForCEGUI::GUIManager, VorxenUIForCEGUI::ScreenFade;

constexpr float FadeSeconds = 1;

static std::wstring Translate(std::wstring_view text) { return Locale::LocaleInstance().Translate(text); }

MirvoModule::MirvoModule(std::wstring passport, Timer<double> clock) : passport(std::move(passport)), clock(clock) {}

void MirvoModule::Initialize(Framework::IApplication& owner) {
    if (FileIO::Exists(L"CrashCallStack.log")) FileIO::DeleteFile(L"CrashCallStack.log");
    Log(Level::Info, L"[MirvoModule::Initialize] Start Mirvo Module Initialize...");
    application = &owner;
    Graphics::IGraphics& graphics = owner.GetGraphics();
    system = {
        &graphics.GetRender(), &graphics, &inputBuffer, &owner.GetInputSystem(), &owner, nullptr, &owner.GetAudio()};
    graphics.GetRasterizer().AddQueueListener(this);
    LogIn();
    AddDataForChildren();
    Render(); // so that the window isn't blank while the rest loads

    GUIManager& gui = GUIManager::Instance();
    gui.InitFont(system);
    widgets = MirvoCEGUI::CreateMirvoCEGUI(system);
    gui.Init(system);
    partyGUI = std::make_unique<VorxenUIForCEGUI::GUI::PartyGUI>();
    guildGUI = std::make_unique<VorxenUIForCEGUI::GUI::GuildGUI>();
    layers = std::make_unique<Framework::LayerSystem>(L"layersystem1", system);
    system.layerSystem = layers.get();
    LoadSounds();
    CreateLayers();
    inLobby = true;
    clock.Tick(); // the first frame isn't as long as the start
    Profile::Profiler::Instance().Initialize();
    CheckScreenSize();
}

void MirvoModule::LogIn() {
    auto& publisher = GarnoManager::GarnoManager::Instance();
    publisher.authText = passport;
    if (publisher.isLoginOff || publisher.isAttached) return;
    if (int failure = publisher.AttachAuth())
        throw GarnoManagerLoginFailedException(Translate(GarnoManager::GetLoginFailure(failure)));
}

void MirvoModule::AddDataForChildren() {
    uint32_t age = Setting(L"Test", L"Age", 18u);
    if (int known = GarnoManager::GarnoManager::Instance().GetUserAge()) age = uint32_t(known);
    if (age < Setting(L"resource", L"KidAge", 12u))
        Resource::ResourceInstance().AddSearchPath(Setting(L"resource", L"KidPath", L"./Data_Kids"));
    Log(Level::Trace, L"Age = %d", age);
}

void MirvoModule::LoadSounds() {
    std::wstring file =
        Setting(L"database", L"forceXmlData", L"1") == L"1" ? L"Sounds/SoundGroups.xml" : L"Sounds/SoundGroups.b";
    if (!Resource::ResourceInstance().Exists(file)) return;
    std::vector<Locator> groups;
    try {
        groups = Resource::ResourceInstance().OpenReader(file)->Read<std::vector<Locator>>(L"SoundGroups");
    } catch (const Exception&) { Log(Level::Fallback, L"the game is silent without %s", file); }
    for (const Locator& group : groups) try {
            system.audio->LoadSoundGroup(group.ToWString());
        } catch (const Exception&) { Log(Level::Fallback, L"the sounds of %s stay silent", group.ToWString()); }
}

void MirvoModule::CreateLayers() {
    layers->Add(std::make_unique<PvP>(L"pvp", system, *this));
    layers->Hide(L"pvp");
    layers->Add(std::make_unique<Lobby3>(L"lobby", system, *this));
    layers->Hide(L"lobby");
    layers->Add(std::make_unique<StageBase>(L"stage", system, *this, VorxenUIForCEGUI::GUI::CreateStageGUI));
    layers->Hide(L"stage");
    layers->Show(L"lobby");
}

void MirvoModule::CheckScreenSize() const {
    const auto& screen = system.graphics->GetAdapter().GetOriginalWindowsScreenMode();
    if (screen.width >= Setting(L"graphics", L"width", 1024) && screen.height >= Setting(L"graphics", L"height", 768))
        return;
    Log(Level::Info, L"MirvoModule initialize failed : GameScreenResolutionException.");
    throw GameScreenResolutionException(Translate(L"$UI.Global.Label.Exception_GameScreenResolutionException$"));
}

MirvoModule::~MirvoModule() {
    if (!application) return;
    Log(Level::Info, L"[MirvoModule::Initialize]  Start Mirvo Module Release...");
    Profile::Profiler::Instance().Close();
    system.graphics->GetRasterizer().RemoveQueueListener(this);
    Log(Level::Info, L"Delete LayerSystem");
    layers.reset();
    guildGUI.reset();
    partyGUI.reset();
    if (widgets) {
        Log(Level::Info, L"Delete MirvoCEGUI");
        MirvoCEGUI::RemoveAllFadeElements();
        GUIManager::Instance().Release();
        widgets.Reset();
    }
    Log(Level::Info, L"Cache Free Everyting");
    Resource::ResourceInstance().GetCacheRegistry().FreeAll(0, 0);
    Log(Level::Info, L"Complete Mirvo Module Release");
}

void MirvoModule::Run() {
    double passed = clock.Tick();
    frameTime = 0.8 * frameTime + 0.2 * passed;
    if (std::abs(passed - frameTime) > 1) frameTime = passed;
    auto seconds = float(frameTime);

    UpdateServices(seconds);
    GUIManager& gui = GUIManager::Instance();
    ScreenFade ended = gui.GetFadeState();
    if (pending != Switch::None) {
        system.input->Reacquire(); // what is pressed between two screens is meant for neither
        if (ended == ScreenFade::Darken) {
            gui.ShowLoading(VorxenUIForCEGUI::GUI::LoadingPage::PageType::Stage);
            CarryOut(pending);
            if (pending == Switch::ToPvpLobby) pending = Switch::None; // which may send its visitor back at once
            gui.FadeScreen(ScreenFade::Brighten, FadeSeconds);
        } else if (ended == ScreenFade::Brighten) pending = Switch::None;
    } else if (std::exchange(stageEnds, false)) {
        Log(Level::Info, L"MirvoMoudle::Run() - StageEnd");
        if (auto* stage = Get<StageBase>(L"stage")) stage->StageEnd();
        Log(Level::Info, L"Stage Closed  by bStageDeleteFlag==true ");
        return;
    } else if (std::exchange(stageBegins, false)) {
        Log(Level::Info, L"MirvoMoudle::Run() - NewStage");
        Log(Level::Info, L"MirvoMoudle::StageConnectPeriodTime From Lobby::JoinStage() : %d",
            (std::chrono::steady_clock::now() - gameStarted) / std::chrono::milliseconds(1));
        if (auto* stage = Get<StageBase>(L"stage"))
            stage->StageStart(stageServer.address, stageServer.port, stageServer.key);
        layers->Show(L"stage");
        return;
    } else RunFrame(seconds);
    gui.UpdateFade(seconds);
    Render();
}

void MirvoModule::UpdateServices(float seconds) {
    Profile::Profiler::Instance().Update(seconds);
    system.audio->Update(seconds);
    GUIManager::Instance().ResetDepth();
    GUIManager::Instance().Update();
    widgets->Update(seconds);
    Resource::ResourceInstance().Update();
    Net::ClientHolder::Instance().Update();
    partyGUI->Update(seconds);
    // An answer may fail to come while another layer covers the one that waits, too.
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->UpdateWait(seconds);
    if (auto* pvp = Get<PvP>(L"pvp")) pvp->UpdateWait(seconds);
}

void MirvoModule::RunFrame(float seconds) {
    inputBuffer.Clear();
    system.input->Fill(inputBuffer);
    Framework::VorxenScript::Instance().Update();
    layers->Update(seconds);
}

void MirvoModule::Render() {
    const Platform::Window& window = system.graphics->GetWindow();
    if (!window.IsVisible() || window.IsMinimized()) system.graphics->CheckDevice(false); // lets old texts go
    else if (system.graphics->GetRasterizer().RenderFrame(true)) return;
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    system.input->Reacquire();
}

void MirvoModule::OnRenderQueue() {
    if (layers) layers->Render();
    if (widgets) GUIManager::Instance().DrawFade();
}

bool MirvoModule::OnMessage(const Platform::Message& message) {
    GarnoManager::GarnoManager::Instance().OnWindowMessage(message.message, message.wParam, message.lParam);
    if (!widgets) return false;
    if (widgets->OnMessage(message)) return true;
    GUIManager::Instance().OnWindowMessage(message);
    return false;
}

void MirvoModule::Request(Switch wanted) {
    if (pending != Switch::None) return;
    pending = wanted;
    GUIManager::Instance().FadeScreen(ScreenFade::Darken, FadeSeconds);
}

void MirvoModule::CarryOut(Switch wanted) {
    if (wanted == Switch::ToStage) {
        stageEnds = !inLobby;
        stageBegins = true;
        inLobby = false;
    } else if (wanted == Switch::WithinStage) {
        if (auto* stage = Get<StageBase>(L"stage")) stage->LoadStage();
    } else {
        // The lobby's connection may be lost on the way to PvP, where nobody can stay without it.
        bool toLobby = wanted == Switch::ToLobby || !Net::ClientHolder::Instance().GetLobbyClient().IsConnected();
        stageEnds = layers->GetLayer(L"stage");
        stageBegins = false; // a way there that is called off
        layers->Hide(L"stage");
        layers->Hide(toLobby ? L"pvp" : L"lobby");
        layers->Show(toLobby ? L"lobby" : L"pvp");
        inLobby = toLobby;
        ShowSwitchMessage();
        auto* pvp = Get<PvP>(L"pvp");
        if (toLobby && pvp && pvp->IsConnected()) pvp->Disconnect();
        GUIManager::Instance().HideLoading();
    }
}

void MirvoModule::ShowSwitchMessage() {
    std::wstring message = std::exchange(switchMessage, L"");
    auto* lobby = Get<Lobby3>(L"lobby");
    if (message.empty() || !lobby) return;
    const std::wstring text = L"$UI.Global.MessageBox." + message + L"$";
    if (!inLobby) {
        if (IsInPvp()) VorxenUIForCEGUI::Ask(Translate(text));
    } else if (message == L"SelectCharacter") lobby->QuitSelectStage();
    else lobby->ShowMessage(text);
}

bool MirvoModule::IsInPvp() const {
    auto* pvp = Get<PvP>(L"pvp");
    return pvp && pvp->IsConnected();
}

void MirvoModule::GameStart(const std::string& address, int port, const std::string& key) {
    Log(Level::Info, L"MirvoMoudle::GameStarted(Fade이팩트시작)");
    layers->Hide(L"lobby");
    layers->Hide(L"pvp");
    stageServer = {address, port, key};
    gameStarted = std::chrono::steady_clock::now();
    pending = Switch::ToStage; // in place of any other
    GUIManager::Instance().FadeScreen(ScreenFade::Darken, FadeSeconds);
}

void MirvoModule::CloseGame() {
    if (inLobby && pending != Switch::ToStage) return;
    Log(Level::Info, L"MirvoMoudle::CloseGame(로비오류로 인한 호출)");
    if (auto* stage = Get<StageBase>(L"stage")) stage->Leave(L"LobbyError");
    if (auto* pvp = Get<PvP>(L"pvp")) pvp->Disconnect();
    pending = Switch::ToLobby; // in place of any other
    GUIManager::Instance().FadeScreen(ScreenFade::Darken, FadeSeconds);
    inLobby = true;
    switchMessage.clear();
}

void MirvoModule::ShowStageNotice(const std::wstring& text) {
    if (auto* stage = Get<StageBase>(L"stage")) stage->ShowNotice(text);
}

void MirvoModule::SetPvpChannelList(const std::vector<PvpChannelInfo>& channels) {
    if (auto* pvp = Get<PvP>(L"pvp")) pvp->SetChannelList(channels);
}

void MirvoModule::ConnectPvpServer(const std::string& address, int port, const std::wstring& key) {
    if (auto* pvp = Get<PvP>(L"pvp")) pvp->ConnectServer(address, port, key);
}

void MirvoModule::EnterPvPLobby() {
    Request(Switch::ToPvpLobby);
    switchMessage.clear();
}

void MirvoModule::ReturnToLobby(const std::wstring& reason) {
    Request(Switch::ToLobby);
    switchMessage = reason;
}

void MirvoModule::CallBackAllPlayer() {
    if (auto* stage = Get<StageBase>(L"stage")) stage->CallBackAllPlayer();
}

void MirvoModule::GameOver(const std::wstring& message) {
    Log(Level::Info, L"MirvoMoudle::GameOver(%s)", message);
    if (inLobby) return;
    switchMessage = message;
    if (pending == Switch::WithinStage) pending = Switch::None; // which would never end
    if (pending != Switch::None) return;
    inLobby = !IsInPvp();
    Request(inLobby ? Switch::ToLobby : Switch::ToPvpLobby);
}

void MirvoModule::MoveStage(const std::string& address, int port, const std::string& key) {
    Log(Level::Info, L"MirvoModule::MoveStage() - GameStart()..");
    GameStart(address, port, key);
}

void MirvoModule::QuickJoinStage(const StageLocation& stage) {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->QuickJoinStage(stage);
}

void MirvoModule::CreateStage(const StageLocation& stage, const std::wstring& password) {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->CreateStage(stage, password);
}

void MirvoModule::JoinStage(const std::wstring& name) {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->JoinStage(name);
}

// From the PvP lobby, too, whose server is left then.
void MirvoModule::JoinSquare(const std::wstring& name) {
    if (auto* pvp = Get<PvP>(L"pvp"); pvp && pvp->IsConnected()) pvp->Disconnect();
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->JoinSquare(name);
}

void MirvoModule::Whisper(const std::wstring& name, const std::wstring& text) {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->Whisper(name, text);
}

void MirvoModule::UpdateCharacter() {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->RequestUpdateCharacter();
}

void MirvoModule::ListSquareStatus() {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->ListSquareStatus();
}

void MirvoModule::CharacterSlotsChanged(int count) {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->CharacterSlotsChanged(count);
}

void MirvoModule::CharacterLicenseAcquired() {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->CharacterLicenseAcquired();
}

void MirvoModule::ListPvpChannels() {
    if (auto* lobby = Get<Lobby3>(L"lobby")) lobby->ListPvpChannels();
}

void MirvoModule::JoinPvPChannel(const std::wstring& name) {
    auto* lobby = Get<Lobby3>(L"lobby");
    if (IsInPvp() || !lobby) return;
    channelName = name;
    lobby->JoinPvPChannel(name);
}

}
