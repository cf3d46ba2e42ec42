/*
 * Runs the real client layer against a practice server in one process, one sixtieth of a second at
 * a time. To enter a stage, the player is admitted on the server, the layer is started with a port
 * and what Admit returned, and frames pass until the stage's gui exists and the loading window is
 * gone. Step gives server, line and client their turns in a fixed order, and Run and Comes are
 * loops over it. Stage changes that the layer asks for wait in due until the next Step.
 */
#include "tests/stage/StageTest.h"

#include "Info/InfoDatabase.h"
#include "graphics/IGraphics.h"
#include "gui/core/GUIManager.h"
#include "layers/StageBase.h"
#include "practice/stage/Words.h"
#include "runtime/audio/IAudio.h"
#include "tests/support/FindText.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <thread>

namespace Kesk::Tests {

using namespace Vorxen;
using VorxenUIForCEGUI::GUIManager;

constexpr float Frame = 1 / 60.f;

StageTest::StageTest(std::vector<Add> features, int width, int height)
    : screen(width, height), input(Input::CreateInputSystem(screen.window)), audio(Audio::CreateAudio()) {
    server.realTime = false;
    server.getToday = [today = DateTime::Now().date] { return today; }; // at midnight a present would open its window
    screen.system.input = input.Get();
    screen.system.audio = audio.Get();
    GUIManager::Instance().InitFont(screen.system);
    GUIManager::Instance().Init(screen.system);
    screen.graphics->GetRasterizer().AddQueueListener(this);

    // Tells when it goes.
    struct Watched : GUI::StageGUIBase {
        using StageGUIBase::StageGUIBase;
        std::shared_ptr<void> atEnd;
    };
    // The layer calls this when it loads a stage, after the constructor's parameters are gone, so
    // features is captured by value.
    layer = std::make_unique<Mirvo::Layers::StageBase>(L"stage", screen.system, static_cast<IJourney&>(*this),
        [this, features](auto& system, auto& stageState, auto& scene, auto& listener) {
            auto made = std::make_unique<Watched>(system, stageState, scene, listener);
            // A shared_ptr runs its deleter even for a null pointer, so gui becomes null when this
            // object is destroyed. state keeps its last value, hence gui is what tells whether a
            // stage is loaded.
            made->atEnd = {nullptr, [this](void*) { gui = nullptr; }};
            state = &stageState;
            gui = made.get();
            heardLines = state->notices.line.Connect([this](const auto& line) { lines.push_back(line.text); });
            heardSounds = state->notices.sound.Connect([this](const auto& sound) { sounds.push_back(sound); });
            for (const Add& add : features) add(*made);
            return made;
        });
}

StageTest::~StageTest() {
    // The end of the gui writes to this fixture through atEnd, so the layer goes first, while the
    // screen and the GUI manager are still there.
    layer.reset();
    screen.graphics->GetRasterizer().RemoveQueueListener(this);
    MirvoCEGUI::RemoveAllFadeElements();
    GUIManager::Instance().Release();
}

Practice::Character& StageTest::Veteran(int classType) {
    server.characters.GetAccount(Practice::VeteranAccount);
    return *server.characters.Find(Practice::Veterans[classType]);
}

Practice::Character& StageTest::Newcomer(const std::wstring& hero, int classType) {
    return *server.characters.Create(L"player", hero, classType);
}

// An Id's place in its group's list is its level: the third entry opens as level 2. The first
// match wins, and an unknown Id throws.
std::shared_ptr<Practice::Stage> StageTest::OpenStage(const std::wstring& stageId) {
    for (auto& [hash, group] : Database::DatabaseInstance().stageGroupManager.StageGroups)
        for (size_t level = 0; level < group.StageHashes.size(); ++level)
            if (group.StageHashes[level] == StringUtil::Hash(stageId))
                return server.OpenStage({group.Name.hash, uint16_t(level)});
    throw std::runtime_error("no stage " + StringUtil::ToUtf8(stageId));
}

void StageTest::Enter(const std::wstring& stageId, Practice::Character& character, Practice::Seat seat) {
    Enter(OpenStage(stageId), character, seat);
}

// Starts the connection without waiting for it; Enter does the waiting. Me finds the player by the
// name set here.
void StageTest::Connect(std::shared_ptr<Practice::Stage> stage, Practice::Character& character, Practice::Seat seat) {
    name = character.Info.CharacterName;
    // Another hero starts with blank local data, while the same one coming back keeps his.
    if (screen.session.hero.name != name) screen.session.hero = {.name = name};
    std::wstring account =
        server.characters.Find(Practice::VeteranAccount, name) ? Practice::VeteranAccount : L"player";
    layer->StageEnd();
    layer->StageStart({"127.0.0.1", line ? line->GetPort() : server.GetStagePort(),
        StringUtil::ToUtf8(server.Admit({account, name, stage, seat}))});
}

void StageTest::Enter(std::shared_ptr<Practice::Stage> stage, Practice::Character& character, Practice::Seat seat) {
    Connect(std::move(stage), character, seat);
    // Sixty seconds are about 3600 frames. A refusal arrives through StageFailed as an entry in
    // requests, so the exception shows it.
    if (!Comes([&] { return gui && !GUIManager::Instance().IsLoadingShown(); }, 60))
        throw std::runtime_error("the player did not arrive: " + Join(requests));
    Run(0.3f);
}

Practice::Player& StageTest::Me() { return *server.FindPlayer(name); }

void StageTest::Say(const std::wstring& word) {
    EXPECT_TRUE(Practice::SayWord(Me(), word)) << StringUtil::ToUtf8(word);
    Run();
}

void StageTest::Step() {
    // due is emptied before the call, so what the action itself puts there survives for the next
    // Step.
    if (due) std::exchange(due, {})();
    // A connection takes the time of the machine, not of the game.
    auto& client = Vorxen::Net::ClientHolder::Instance().GetStageClient();
    // Without the sleep the waiting frames could run out before a real connection is made; 3600 of
    // them now last at least 18 seconds.
    if (!gui && !client.IsConnected()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    server.Poll();
    if (line) line->Step();
    server.Step(Frame);
    server.Poll();
    GUIManager::Instance().Update();
    screen.widgets->Update(Frame);
    Vorxen::Net::ClientHolder::Instance().Update();
    if (eachFrame) eachFrame(Frame);
    layer->Update(screen.system, Frame);
    VorxenUIForCEGUI::GetScreenEvents().drawing(); // lists are filled, though most frames aren't drawn
}

void StageTest::Run(float seconds) {
    // Time goes in whole frames, rounded up: 0.04 takes three.
    for (float passed = 0; passed < seconds; passed += Frame) Step();
}

// done is asked before each frame and once more at the end, so asking must not change anything. If
// it already holds, no time passes.
bool StageTest::Comes(const std::function<bool()>& done, float seconds) {
    for (float passed = 0; passed < seconds && !done(); passed += Frame) Step();
    return done();
}

void StageTest::OnRenderQueue() { layer->Render(screen.system); }
void StageTest::Draw() { screen.graphics->GetRasterizer().RenderFrame(true); }

void StageTest::Save(const std::wstring& picture) {
    Run(0.04f); // what has just changed may show a frame later
    Draw();
    screen.Save(picture);
}

std::vector<Drawn> StageTest::ReadDrawn() {
    return Tests::ReadDrawn(screen, [this] { gui->Draw(); });
}

void StageTest::Key(const std::wstring& binding) {
    // The spelling picks the set, capitals included: "R pressed" goes to K_INPUT, "Shift Pressed"
    // to ALWAYS_INPUT and "Inventory" to UI_INPUT.
    bool moves = binding.ends_with(L" pressed") || binding.ends_with(L" released") || binding.starts_with(L"Cast ");
    bool isHeld = binding.ends_with(L" Pressed") || binding.ends_with(L" Released"); // Shift and Ctrl: never locked
    const wchar_t* set = moves ? L"K_INPUT" : isHeld ? L"ALWAYS_INPUT" : L"UI_INPUT";
    if (auto* play = layer->GetPlay()) play->OnInputEvent(set, binding);
    Run(0.05f);
}

void StageTest::Tap(const std::wstring& key) {
    Key(key + L" pressed");
    Key(key + L" released");
}

// Looks in the stage's gui first, then on the whole screen. A missing window fails the test but
// doesn't stop it: the caller gets an empty View.
View StageTest::At(const std::wstring& path) const {
    View found = gui ? gui->GetRoot().Find(path) : View();
    if (!found) found = VorxenUIForCEGUI::GetScreen().Find(path);
    EXPECT_TRUE(found) << "no window " << StringUtil::ToUtf8(path);
    return found;
}

Math::Vector2 StageTest::Middle(View view) {
    EXPECT_TRUE(view.IsOnScreen());
    Math::Rect area = view.GetArea();
    return {(area.left + area.right) / 2, (area.top + area.bottom) / 2};
}

void StageTest::Mouse(uint32_t message, Math::Vector2 at) {
    at = at * screen.widgets->GetScale();
    // x fills the low 16 bits and y those above: 300 and 200 give 13107500. A negative x would
    // overwrite y.
    Platform::Message sent{message, 0, int64_t(at.x) | int64_t(at.y) << 16};
    if (!screen.widgets->OnMessage(sent)) GUIManager::Instance().OnWindowMessage(sent);
}

void StageTest::Click(View view) { Click(Middle(view)); }
void StageTest::RightClick(View view) { Click(Middle(view), true); }

void StageTest::Click(Math::Vector2 point, bool right) {
    Mouse(WM_MOUSEMOVE, point);
    Mouse(right ? WM_RBUTTONDOWN : WM_LBUTTONDOWN, point);
    Mouse(right ? WM_RBUTTONUP : WM_LBUTTONUP, point);
    Run();
}

void StageTest::Drag(View from, View to) { Drag(Middle(from), Middle(to)); }

void StageTest::Drag(Math::Vector2 from, Math::Vector2 to) {
    Mouse(WM_MOUSEMOVE, from);
    Mouse(WM_LBUTTONDOWN, from);
    // The button stays down for two frames, half way and at the goal, so that the drag is seen
    // before the drop: from 100 to 300 the pointer stops at 200.
    for (float part : {0.5f, 1.f}) {
        Mouse(WM_MOUSEMOVE, from + (to - from) * part);
        Step();
    }
    Mouse(WM_LBUTTONUP, to);
    Run();
}

void StageTest::Hover(View view) {
    Mouse(WM_MOUSEMOVE, Middle(view));
    Run(0.5f);
}

void StageTest::Press(int scanCode) {
    screen.Press(scanCode);
    Run();
}

void StageTest::Type(const std::wstring& text) {
    screen.Type(text);
    Step();
}

std::wstring StageTest::GetBoxText() const { return VorxenUIForCEGUI::GetBoxText(); }

void StageTest::GoTo(const Destination& destination) {
    const auto& [place, text, stage] = destination;
    switch (place) {
    case Destination::Characters: return requests.push_back(L"Characters");
    case Destination::Square: return requests.push_back(L"Square " + text);
    case Destination::Stage: return requests.push_back(Format(L"Stage %d", stage.Level));
    case Destination::NewStage: return requests.push_back(Format(L"NewStage %d %s", stage.Level, text));
    case Destination::OpenStage: return requests.push_back(L"OpenStage " + text);
    default: return requests.push_back(L"PvpLobby");
    }
}

void StageTest::MoveTo(const Mirvo::Layers::StageServer& next) {
    // next is copied, as the reference needn't live until the next Step. There is room for one
    // action, and a later one replaces it.
    due = [=, this] { layer->StageStart(next); };
}

void StageTest::StageBegun() {
    due = [this] { layer->LoadStage(); };
}

}
