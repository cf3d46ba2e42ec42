/*
 * Measures busy scenes against a bare drawing of the same scene: 200 figures with the renderer
 * alone, then a fight and a crowded square in the whole client with a server. Each has a function
 * for the frame, which is measured, and one for the world, which moves things on between frames.
 * Visit brings the client into a stage, fills it and waits until all is visible. Each scene runs
 * in a process of its own.
 */
#include "Framework/LayerSystem.h"
#include "Info/InfoDatabase.h"
#include "bench/BareScene.h"
#include "bench/Bench.h"
#include "bench/Engine.h"
#include "bench/Game.h"
#include "displaydata/DisplayDatabase.h"
#include "layers/StageBase.h"
#include "practice/stage/Mind.h"
#include "practice/stage/Stage.h"
#include "runtime/config/Config.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Bench {

using namespace Vorxen;
using Math::Vector3, StringUtil::Hash;
using Clock = std::chrono::steady_clock;
using Work = std::function<void()>;

// Only the frame is measured, not what the world does between two.
static void Measure(const char* name, const char* asked, Display::IStage& scene, const Work& frame, const Work& world) {
    BareScene bare;
    // Copy comes before world, so that the bare side gets the scene as the engine's frame left it.
    Print(name,
        CompareMedians(
            frame, [&] { bare.Draw(); }, [&] { bare.Copy(scene), world(); }),
        asked);

    constexpr int Frames = 60;
    double busy = 0;
    std::vector<int> allocations;
    auto begin = Clock::now();
    // The processor time covers the frame alone, but the clock started above also runs while the
    // world moves on. So the frames a second include the world, and the milliseconds do not.
    for (int i = 0; i < Frames; ++i, world()) busy += Time([&] { allocations.push_back(CountAllocations(frame)); });
    // Sorted, so that the middle one can be printed; a few frames that load something do not shift
    // it.
    std::ranges::sort(allocations);
    std::printf("    %.0f frames a second, %.1f ms of processor time and %d allocations each\n",
        Frames / std::chrono::duration<double>(Clock::now() - begin).count(), 1000 * busy / Frames,
        allocations[Frames / 2]);
}

static Vector3 Scatter(Vector3 middle, float across, float deep) {
    static Random random(1);
    // From -reach to +reach in steps of a hundredth: 50 with a reach of 330 gives -165. The fixed
    // seed makes the places the same in each run.
    auto within = [](float reach) { return reach * (float(random.Next(201)) / 100 - 1); };
    return middle + Vector3{within(across), 0, within(deep)};
}

// They run to and fro, with nothing but the renderer.
static void MeasureFigures() {
    Config::ConfigInstance().Set(L"stagerenderer", L"enableEffect", L"1");
    Engine engine;
    const auto* stage = Database::DatabaseInstance().stageInfoManager.Retrieve(L"000101");
    MirvoBase::DisplayDatabase::Instance().LoadStageInfo(stage->Id.hash);
    Mirvo::StageRenderer::StageRenderer renderer(engine.system, stage);
    constexpr uint32_t Count = 200;
    // Serials start at 1. The first stands right at the camera position and becomes the local
    // player; the others are scattered round it. The classes repeat after seven.
    for (uint32_t serial = 1; serial <= Count; ++serial)
        renderer.CreatePlayer(serial, Constants::ClassType((serial - 1) % 7), 1, L"",
            serial > 1 ? Scatter(stage->CameraPosition, 330, 150) : stage->CameraPosition, {1, 0, 0}, {}, true);
    renderer.SetLocalPlayer(1);
    renderer.ResetCamera(1);

    uint32_t frame = 0;
    // Each figure turns every 30 frames, and the 7 staggers them, so that a few turn in each frame
    // rather than all at once. Serial 1 has time 30 at frame 23 and runs to +x, then time 60 at
    // frame 53 and runs to -x.
    auto steer = [&] {
        for (uint32_t serial = 1; serial <= Count; ++serial)
            if (uint32_t time = frame + serial * 7; time % 30 == 0)
                for (uint32_t action : {Hash(L"Stand"), Hash(L"Run")})
                    renderer.ChangeAction(
                        serial, action, renderer.GetObjectPosition(serial), {time % 60 ? 1.0f : -1.0f, 0, 0}, 0);
        ++frame;
    };
    auto step = [&] { renderer.Update(1 / 60.0f); };
    while (frame < 160) steer(), step(); // all have faded in
    Measure(
        "200 moving figures / their quads, bare", "at most 0.75", renderer.GetScene(), [&] { step(), engine.Draw(); },
        steer);

    // The two qualities take turns, so the profile is applied in each frame, and both sides bear
    // the cost of that.
    auto draw = [&](int profile) {
        engine.graphics->GetAdapter().ApplyProfile(profile);
        step();
        engine.Draw();
    };
    Print("the same in Low / in Medium quality", CompareMedians([&] { draw(1); }, [&] { draw(2); }, steer),
        "at most 0.9");
}

// The whole client in a stage where nothing happens but what a measurement arranges.
class Visit {
public:
    explicit Visit(const wchar_t* group, uint16_t level)
        : stage(game.server.OpenStage({Hash(group), level})), hero(Arrive()) {}

    Practice::Player& AddPlayer(Vector3 position) {
        // The number of players so far makes the names differ and goes round the seven classes.
        size_t number = stage->players.size();
        Practice::Player& player =
            stage->Join(*game.server.characters.Create(L"crowd", Format(L"Heron%d", number), int(number % 7)));
        // Set before Enter, so that the player comes in at this place.
        player.position = position;
        stage->Enter(player);
        return player;
    }

    void Measure(const char* name, const char* asked, const Work& world) {
        const Framework::System& system = MirvoCEGUI::MirvoCEGUIInstance().GetSystem();
        system.graphics->GetAdapter().SetProperty(L"LockToRefreshRate", 0);
        // The server's work is kept out of the frame: it is polled in goOn, which is not measured.
        auto frame = [&] { game.module->Run(), FinishDrawing(); };
        auto goOn = [&] { world(), game.server.Poll(); };
        // Until all have their figures, and the stage's title has gone.
        auto end = Clock::now() + std::chrono::seconds(8);
        // Goes on until both are met, the eight seconds and two frames for each player: 200
        // players need at least 400 frames.
        for (size_t i = 0; i < 2 * stage->players.size() || Clock::now() < end; ++i) goOn(), frame();
        // The cast is not checked at run time: the layer called "stage" has to be a StageBase.
        auto* layer = static_cast<Mirvo::Layers::StageBase*>(system.layerSystem->GetLayer(L"stage"));
        Bench::Measure(name, asked, layer->GetPlay()->GetScene().GetScene(), frame, goOn);
    }

    // The order of these members matters. The folder is made before the client starts in it and
    // removed after the others have gone; the stage needs the game's server, and hero needs both.
    RunFolder folder;
    Game game;
    const std::shared_ptr<Practice::Stage> stage;
    Practice::Player& hero;

private:
    Practice::Player& Arrive() {
        // Plain rules replace those of the stage before the player arrives.
        stage->rules = std::make_unique<Practice::Rules>(*stage);
        return game.Travel(stage);
    }
};

// Four against six, and nobody falls.
static void MeasureFight() {
    Visit visit(L"NormalScenario", 1);
    visit.hero.position = visit.stage->info.CameraPosition;
    visit.hero.Report();
    auto somewhere = [&] { return Scatter(visit.hero.position, 280, 140); };
    while (visit.stage->players.size() < 4) visit.AddPlayer(somewhere());
    // Done once all four are there, and for the hero too, so that nobody is left without a mind.
    for (Practice::Player* player : visit.stage->players) player->mind = std::make_unique<Practice::Mind>(*player);
    for (const wchar_t* monster : {L"Colossus", L"Mudgrim", L"Mudgrim", L"Mudgrim", L"Lampwing", L"Lampwing"})
        visit.stage->Spawn(monster, somewhere(), Practice::Seat::Monsters);
    visit.Measure("a whole fight / its scene, bare", "at most 1.25", [&] {
        // Between frames everyone's hp is set again, so the blows do not add up over the
        // measurement.
        for (Practice::Actor* actor : visit.stage->GetActors()) actor->hp = 1, actor->status.maxHp = 1e4;
    });
}

// Half of them are in view. All turn round twice a second.
static void MeasureSquare() {
    // Has to be set before Visit starts the client.
    Config::ConfigInstance().Set(L"graphics", L"profile", L"2"); // no glow
    Visit visit(L"Square", 0);
    visit.hero.position = visit.stage->info.CameraPosition;
    visit.hero.Report();
    while (visit.stage->players.size() < 200) visit.AddPlayer(Scatter(visit.hero.position, 880, 230));
    visit.Measure("a whole square / its scene, bare", "at most 1.0", [&] {
        auto now = Clock::now().time_since_epoch() / std::chrono::milliseconds(1);
        // The phase depends on the serial, so they do not all turn at the same moment: serial 5 is
        // 585 milliseconds ahead. Each faces +x for half a second and then -x. The hero stays out
        // of it.
        for (Practice::Player* player : visit.stage->players)
            if (player != &visit.hero) player->Steer({(now + player->serial * 117) % 1000 < 500 ? 1.0f : -1.0f, 0, 0});
    });
}

void CompareStages() {
    // RunApart waits for its child, so they run one after the other, and no setting made in one
    // reaches the next.
    for (auto measure : {MeasureFigures, MeasureFight, MeasureSquare}) RunApart(measure);
}

}
