/*
 * Starts the game's services in a fixed order, drives the frames and takes everything down again.
 * Initialize fills the shared `system`, through which windows, layers and the journey reach the
 * services, and builds the layers last. Each Run updates the services, lets the journey decide
 * whether the layers may move, and draws. Drawing comes back through OnRenderQueue, which is
 * registered before the first Render and so has to cope with widgets and layers that don't exist
 * yet.
 */
#include "client/module/MirvoModule.h"

#include "Framework/Profiler.h"
#include "Framework/VorxenScript.h"
#include "base/fileio/UserFile.h"
#include "graphics/Adapter.h"
#include "graphics/IGraphics.h"
#include "gui/core/BoxOwner.h"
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
using VorxenUIForCEGUI::GUIManager;

static std::wstring Translate(std::wstring_view text) { return Locale::LocaleInstance().Translate(text); }

MirvoModule::MirvoModule(std::wstring passport, Timer<double> clock) : passport(std::move(passport)), clock(clock) {}

void MirvoModule::Initialize(Framework::IApplication& owner) {
    FileIO::Discard(L"CrashCallStack.log");
    Log(Level::Info, L"[MirvoModule::Initialize] Start Mirvo Module Initialize...");
    // The destructor takes a null here to mean that there is nothing to undo, so this is set
    // before the first step that may throw.
    application = &owner;
    Graphics::IGraphics& graphics = owner.GetGraphics();
    // The layer system is still null, because it is itself built from this struct; it is filled in
    // below, before CreateLayers hands `system` on. The journey holds a reference to the same
    // struct and sees both changes.
    system = {&graphics.GetRender(), &graphics, &inputBuffer, &owner.GetInputSystem(), &owner, nullptr,
        &owner.GetAudio(), &session};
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
    clock.Tick(); // the first frame isn't as long as the start
    Profile::Profiler::Instance().Initialize();
    CheckScreenSize();
}

// The passport is handed over even if no log-in follows. A nonzero result is a failure and ends
// Initialize with a translated text.
void MirvoModule::LogIn() {
    auto& publisher = GarnoManager::GarnoManager::Instance();
    publisher.authText = passport;
    if (publisher.isLoginOff || publisher.isAttached) return;
    if (int failure = publisher.AttachAuth())
        throw GarnoManagerLoginFailedException(Translate(GarnoManager::GetLoginFailure(failure)));
}

// An age that the publisher knows replaces the one from the settings; zero means that it knows
// none. If KidAge is 12, a player of 11 gets the additional search path and one of 12 doesn't.
void MirvoModule::AddDataForChildren() {
    uint32_t age = Setting(L"Test", L"Age", 18u);
    if (int known = GarnoManager::GarnoManager::Instance().GetUserAge()) age = uint32_t(known);
    if (age < Setting(L"resource", L"KidAge", 12u))
        Resource::ResourceInstance().AddSearchPath(Setting(L"resource", L"KidPath", L"./Data_Kids"));
    Log(Level::Trace, L"Age = %d", age);
}

// A missing list means no sounds and no error. The `try` stands inside the loop, so one broken
// group doesn't cost the groups after it.
void MirvoModule::LoadSounds() {
    std::wstring file =
        Setting(L"database", L"forceXmlData", L"1") == L"1" ? L"Sounds/SoundGroups.xml" : L"Sounds/SoundGroups.b";
    if (!Resource::ResourceInstance().Exists(file)) return;
    for (const Locator& group : Resource::ResourceInstance().TryRecord<std::vector<Locator>>(file, L"SoundGroups"))
        try {
            system.audio->LoadSoundGroup(group.ToWString());
        } catch (const Exception&) { Log(Level::Fallback, L"the sounds of %s stay silent", group.ToWString()); }
}

// Each layer is hidden as soon as it is added, then the lobby alone is shown, which is also where
// the journey starts. UpdateServices finds the lobby by this name and casts it without a check, so
// name and type must change together.
void MirvoModule::CreateLayers() {
    layers->Add(std::make_unique<PvP>(L"pvp", system, journey));
    layers->Hide(L"pvp");
    layers->Add(std::make_unique<Lobby3>(L"lobby", system, journey));
    layers->Hide(L"lobby");
    layers->Add(std::make_unique<StageBase>(L"stage", system, journey, VorxenUIForCEGUI::GUI::CreateStageGUI));
    layers->Hide(L"stage");
    layers->Show(L"lobby");
}

// Both sides must reach their minimum: with 1024 and 768, a screen of 1280 by 720 is refused for
// its height.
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
    // These three are reset by hand, since members would otherwise be destroyed only after this
    // body, when the GUI manager is already released.
    layers.reset();
    guildGUI.reset();
    partyGUI.reset();
    // Null when Initialize threw before the widgets were made, as after a refused log-in.
    if (widgets) {
        Log(Level::Info, L"Release WindowManager");
        Log(Level::Info, L"Delete MirvoCEGUI");
        MirvoCEGUI::RemoveAllFadeElements();
        GUIManager::Instance().Release();
        widgets.Reset();
    }
    Log(Level::Info, L"Delete System");
    Log(Level::Info, L"Cache Free Everyting");
    Resource::ResourceInstance().GetCacheRegistry().FreeAll(0, 0);
    Log(Level::Info, L"Complete Mirvo Module Release");
}

void MirvoModule::Run() {
    double passed = clock.Tick();
    // A fifth of each new time counts: after steady frames of 0.016 s, one of 0.116 s is taken as
    // 0.036 s, so a single hitch doesn't make everything jump.
    frameTime = 0.8 * frameTime + 0.2 * passed;
    // After a long stall the average would lag for many frames. From 0.02 s, a frame of 3 s gives
    // 0.616 s, more than a second off, so 3 s is taken; the next short frame drops back in the
    // same way.
    if (std::abs(passed - frameTime) > 1) frameTime = passed;
    auto seconds = float(frameTime);

    UpdateServices(seconds);
    if (journey.Update(seconds)) RunFrame(seconds);
    else system.input->Reacquire(); // what is pressed between two screens is meant for neither
    // Outside the branch above, so the fade goes on while the journey holds the layers still.
    GUIManager::Instance().UpdateFade(seconds);
    Render();
}

// Goes on between two screens too, unlike RunFrame, so whatever must continue on the way belongs
// here. Widgets, party window and layers are used unchecked: Initialize must have finished.
void MirvoModule::UpdateServices(float seconds) {
    Profile::Profiler::Instance().Update(seconds);
    system.audio->Update(seconds);
    GUIManager::Instance().Update();
    widgets->Update(seconds);
    Resource::ResourceInstance().Update();
    Net::ClientHolder::Instance().Update();
    partyGUI->Update(seconds);
    // In every frame, since the lobby also waits for answers behind another layer.
    if (auto* lobby = layers->GetLayer(L"lobby")) static_cast<Lobby3*>(lobby)->UpdateWait(seconds);
}

void MirvoModule::RunFrame(float seconds) {
    inputBuffer.Clear();
    system.input->Fill(inputBuffer);
    Framework::VorxenScript::Instance().Update();
    layers->Update(seconds);
}

// The journey also calls this for its loading frames, so it draws without advancing the game. When
// nothing could be drawn, the pause keeps the loop from spinning.
void MirvoModule::Render() {
    const Platform::Window& window = system.graphics->GetWindow();
    if (!window.IsVisible() || window.IsMinimized()) system.graphics->CheckDevice(false); // lets old texts go
    else if (system.graphics->GetRasterizer().RenderFrame(true)) return;
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    system.input->Reacquire();
}

void MirvoModule::OnRenderQueue() {
    if (layers) layers->Render();
    // Last, so that the fade covers the layers.
    if (widgets) GUIManager::Instance().DrawFade();
}

// The publisher sees every message, even before the widgets exist; the GUI manager gets only what
// the widgets leave.
bool MirvoModule::OnMessage(const Platform::Message& message) {
    GarnoManager::GarnoManager::Instance().OnWindowMessage(message.message, message.wParam, message.lParam);
    if (!widgets) return false;
    if (widgets->OnMessage(message)) return true;
    GUIManager::Instance().OnWindowMessage(message);
    return false;
}

}
