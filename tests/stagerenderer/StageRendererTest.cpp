/*
 * Tests the renderer as a whole: every stage drawn and checked for holes, picking under the mouse,
 * stage events, ambience and music, missing data, preloading and developer commands. Results are
 * read from pixels, counted sounds and effects, and log lines collected while a LogLines object
 * lives. One test calls the interface in random order and then looks for leftovers. Another counts
 * heap allocations, for which the global operators new and delete are replaced here, for the whole
 * program and not just for this test.
 */
#include "runtime/resource/Resource.h"
#include "stagerenderer/Preloader.h"
#include "tests/screen/Pixels.h"
#include "tests/stagerenderer/RendererTest.h"

// One counter per thread, so that allocations of other threads, such as an audio thread, don't
// disturb the count.
static thread_local size_t allocations = 0;

// The array forms of new forward here by default, so they are counted too. Zero bytes become 1
// because malloc(0) may return null, while new has to return a pointer that isn't.
[[gnu::noinline]] void* operator new(size_t bytes) { return ++allocations, std::malloc(bytes ? bytes : 1); }
void* operator new(size_t bytes, const std::nothrow_t&) noexcept { return operator new(bytes); }
// Has to match the malloc above: replacing one of the pair alone would free memory with the wrong
// allocator.
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { operator delete(memory); }

namespace Kesk::Vorxen::Mirvo::StageRenderer {

struct StageRendererTest : RendererTest {};

TEST_F(StageRendererTest, ShowsEveryStage) {
    for (const auto& [hash, stage] : game.stageInfoManager.stages) {
        // Lives for one round of the loop, so troubles are counted for this stage alone.
        Tests::LogLines log;
        Enter(stage.Id.text, stage.CameraPosition);
        uint32_t serial = 10;
        for (auto type : {Constants::Dore, Constants::Vazuz, Constants::Dod})
            AddPlayer(
                ++serial, stage.CameraPosition + Vector3{-80.0f * float(type), 0, 40.0f * float(type) - 100}, 1, type);
        // Shows every NPC whose figure the stage preloads. The players took serials 11 to 13, so
        // the first NPC is 14 and stands 70 * (14 - 12) = 140 to the east and 60 to the front; the
        // next, 15, stands at 210 and 60 to the back. The two rows keep neighbours apart.
        for (const std::wstring& model : stage.PreloadModels)
            for (const auto& [name, npc] : game.npcInfoManager.Npcs)
                if (npc.AnimationPath == model)
                    ++serial, AddMonster(stage.CameraPosition +
                                             Vector3{70.0f * float(serial - 12), 0, serial % 2 ? 60.f : -60.f},
                                  npc.Name.text.c_str(), serial);
        Run(2.1f);
        Draw();
        screen.Save(L"stage-" + stage.Id.text);

        std::vector<uint32_t> pixels = screen.GetPixels();
        // A pixel without any colour counts as a place where nothing was drawn. The mask leaves
        // out the top byte, and fewer than 100 such pixels are tolerated.
        EXPECT_LT(std::ranges::count_if(pixels, [](uint32_t pixel) { return !(pixel & 0xFFFFFF); }), 100) << "holes";
        EXPECT_EQ(audio->CountPlaying(stage.BGM), 1);
        for (auto trouble : {L"no effect", L"no figure", L"failed"}) EXPECT_EQ(log.Count(trouble), 0);
        EXPECT_EQ(Resource::ResourceInstance().done, Resource::ResourceInstance().total);
    }
}

TEST_F(StageRendererTest, EveryEffectFileCanBeRead) {
    Load();
    auto data = Tests::SourceFolder() / "data";
    for (const auto& file : std::filesystem::recursive_directory_iterator(data / "Display/Effect"))
        if (file.is_regular_file()) {
            // Paths are made relative to data, which gives the form the rest of the program uses,
            // "Display/Effect/...". A broken file doesn't end the loop, so one run reports them
            // all.
            EXPECT_NO_THROW(Scene().PreloadEffect(file.path().lexically_relative(data).wstring())) << file.path();
        }
    // The other direction: a path written in the sources must have its file, which the loop above
    // can't notice.
    for (const auto& [path, source] : Tests::FindInSources(R"(Display/Effect/\w+/[\w/]+\.xml)"))
        EXPECT_TRUE(std::filesystem::exists(data / path)) << path << " of " << source;
}

TEST_F(StageRendererTest, FindsWhatIsUnderTheMouse) {
    Enter();
    AddMonster({820, 0, 400});
    renderer->CreateMisc(Thing, *game.miscInfoManager.Retrieve(L"Crate"), {500, 0, 300}, East);
    // The middle between head and root, in fractions of the screen, which is what the finders
    // take. It moves with the figure, so it is computed anew for each question.
    auto belly = [&](uint32_t serial) {
        Vector3 place =
            (renderer->GetObjectPointPosition(serial, L"Head") + renderer->GetObjectPointPosition(serial, L"root")) *
            0.5f;
        return Vector2{place.x, place.y};
    };
    // The camera looks at the hero, so he is at 512, the middle of 1024 pixels. The place is 120
    // units east of him at 1.25 pixels a unit, which makes 662.
    EXPECT_NEAR(renderer->ProjectToScreen({820, 0, 400}).x * 1024, 512 + 120 * 1.25f, 1);
    EXPECT_EQ(renderer->FindPlayerByDisplayObject(belly(Hero)), Hero);
    EXPECT_EQ(renderer->FindPlayerByDisplayObject(belly(Monster)), 0u);
    EXPECT_EQ(renderer->FindNonPlayerByDisplayObject(belly(Monster)), Monster);
    EXPECT_EQ(renderer->FindMiscByDisplayObject(belly(Thing)), Thing);
    EXPECT_EQ(renderer->FindPlayerByDisplayObject({0.5f, 0.9f}), 0u);
    // At z 390 he is nearer to the viewer than the monster at 400 and covers it.
    AddPlayer(Other, {820, 0, 390});
    EXPECT_EQ(renderer->FindPlayerByDisplayObject(belly(Monster)), Other) << "who stands before another";
    AddMonster(Middle);
    const Vector3 feet = renderer->GetObjectPointPosition(Hero, L"root");
    EXPECT_EQ(renderer->FindNonPlayerByDisplayObject({feet.x, feet.y}), Monster) << "the hero covers nobody";
}

TEST_F(StageRendererTest, DuskFallsOnTheSkyToo) {
    Enter(Steps, {2050, 0, 450});
    // Draws first, so that the pixel belongs to the current state; the shift by 8 takes the green
    // byte. The pixel lies in the second row from the top edge, where the sky is.
    auto green = [&] { return Draw(), screen.GetPixel(900, 2) >> 8 & 255; };
    uint32_t byDay = green();
    renderer->EventRaised({.Type = 12, .DataPath = L"Dusk"});
    Run(2);
    EXPECT_LT(green(), byDay - 20);
    screen.Save(L"stage-dusk");
}

TEST_F(StageRendererTest, EventsSwitchDecorationsAndMusic) {
    Enter(Hushwood, {1700, 0, 300});
    const struct {
        int type;
        const wchar_t *name, *effect;
    } switches[] = {{5, L"Murk3", L"Murk"}, {13, L"Gate", L"Gate"}, {6, L"Campfire", L"Campfire"}};
    for (auto [type, name, effect] : switches) {
        auto count = [&](int on) {
            // Each event is followed by one with an unknown name, which must neither fail nor
            // change the number of effects.
            renderer->EventRaised({.Type = type, .DisplayType = on, .DataPath = name});
            renderer->EventRaised({.Type = type, .DisplayType = on, .DataPath = L"Unknown"});
            return Effects(L"Places.xml|" + std::wstring(effect));
        };
        // The stage may hold more effects of the same kind, so the count with this one switched
        // off is the base. Switching on twice must not add a second one, and a single off must
        // take it away.
        int without = count(0);
        for (int on : {1, 1, 0, 1}) EXPECT_EQ(count(on), without + on) << type;
    }
    const auto& info = display.StageInfo;
    // The three event types find their names in three different tables of the stage, for fog,
    // lights and map objects.
    for (auto [type, name, place] : {std::tuple(5, L"Murk3", info.FogObject.at(L"Murk3").Position),
             {13, L"Gate", info.LightObject.at(L"Gate").Position},
             {6, L"Campfire", info.MapObject.at(L"Campfire").Position}}) {
        renderer->FreeCamera(place);
        Run(Frame);
        auto look = [&](int on) {
            renderer->EventRaised({.Type = type, .DisplayType = on, .DataPath = name});
            Draw();
            const Vector3 at = renderer->ProjectToScreen(place + Vector3{0, 10, 0});
            const float x = at.x * 1024, y = at.y * 768;
            // A square of 18 by 18 pixels around a point 10 units above the place. It is small, so
            // a decoration that appeared somewhere else would leave it unchanged.
            return Tests::ReadPixels(screen, {x - 9, y - 9, x + 9, y + 9});
        };
        // Each call sets the state it wants before it draws, so it doesn't matter which side is
        // evaluated first.
        EXPECT_TRUE(look(0) != look(1)) << type << " is at its place";
    }
    renderer->EventRaised({.Type = 8});

    renderer->EventRaised({.Type = 12, .DataPath = L"Dusk"});
    Run(2);
    Draw();
    screen.Save(L"stage-campfire");

    auto crickets = [&] { return audio->CountPlaying(L"Ambience.Crickets"); };
    renderer->StopAmbienceSounds();
    EXPECT_EQ(crickets(), 0);
    renderer->ResumeAmbienceSounds();
    EXPECT_EQ(crickets(), 1);
    // This event ends one sound by its name, unlike StopAmbienceSounds above, which can be taken
    // back.
    renderer->EventRaised({.Type = 7, .DataPath = L"Ambience.Crickets"});
    EXPECT_EQ(crickets(), 0);

    renderer->EventRaised({.Type = 1, .DataPath = L"Bgm.Kiln"});
    EXPECT_EQ(audio->CountPlaying(L"Bgm.Hushwood"), 0);
    renderer->StopBgm();
    // The music brought by the event is remembered under this name and can be started again after
    // a stop.
    renderer->PlayBgm(L"Event");
    EXPECT_EQ(audio->CountPlaying(L"Bgm.Kiln"), 1);

    AddMonster(Middle);
    // The objects are still there after the call and go with the next update, so whoever holds a
    // serial may use it until then.
    renderer->ResetStageObjects();
    EXPECT_TRUE(renderer->HasObject(Monster));
    Run(Frame);
    EXPECT_FALSE(renderer->HasObject(Monster));
    renderer.reset();
    EXPECT_EQ(audio->CountPlaying(L"Bgm.Kiln"), 0);
}

TEST_F(StageRendererTest, AnOwlCallsNowAndThen) {
    Enter(Hushwood, {1700, 0, 300});
    int calls = 0;
    for (int second = 0; second < 120; ++second) {
        const bool before = audio->CountPlaying(L"Ambience.Owl") > 0;
        renderer->Update(1);
        // Counts beginnings: the owl was silent before this update and is heard after it. The
        // audio moves on afterwards, so that a call shorter than a second isn't lost before it is
        // counted.
        calls += !before && audio->CountPlaying(L"Ambience.Owl") > 0;
        audio->Update(1);
    }
    // Four to thirteen calls in 120 seconds, that is one in about 9 to 30 seconds on average. The
    // margin is wide because the pauses vary.
    EXPECT_TRUE(calls >= 4 && calls <= 13) << calls;
}

TEST_F(StageRendererTest, TheHeroHearsWhatIsNearHim) {
    Enter();
    const std::wstring& music = game.stageInfoManager.Retrieve(Steps)->BGM;
    // A length of 999 seconds is meant to be longer than the music, which must still be playing.
    for (float seconds : {0.0f, 999.0f}) {
        audio->Update(seconds);
        EXPECT_EQ(audio->CountPlaying(music), 1) << "over and over";
    }
    EXPECT_AT(audio->GetListenerPosition(), 700, 0, 400);
    Act(Hero, L"Run");
    Run(1);
    EXPECT_AT(audio->GetListenerPosition(), 830, 0, 400);
    // Held until the check is over, so both effects exist in the frame where their one sound is
    // counted.
    Held<Display::IEffect> blasts[2];
    for (auto& blast : blasts) blast = renderer->CreateEffect(L"Scene/effects/effects.xml|explosion", Middle);
    Run(Frame);
    EXPECT_EQ(audio->CountPlaying(L"Effect.explosion"), 1) << "once for both";
}

TEST_F(StageRendererTest, WhatIsMissingCostsALogLine) {
    // There is no stage at all here, and the renderer still has to create and move objects.
    renderer.emplace(screen.system, nullptr);
    Tests::LogLines log;
    ProjectileInfo lost = *game.projectileInfoManager.Retrieve(L"Arrow");
    lost.AnimationPath = L"Scene/figures/lost.xml";
    lost.EffectPath = L"Display/Effect/Shots.xml|Lost";
    renderer->CreateProjectile(Shot, lost, Middle, East, {}, 0);
    Run(0.5f);
    // The shot flies on without figure or effect: 700 + 480 * 0.5 = 940. The log has a line for
    // each of them after 25 frames, not one for every frame.
    EXPECT_AT(renderer->GetObjectPosition(Shot), 940, 0, 400);
    EXPECT_EQ(log.Count(L"no figure Scene/figures/lost.xml"), 1);
    EXPECT_EQ(log.Count(L"no effect Display/Effect/Shots.xml|Lost"), 1);

    EXPECT_THROW(AddPlayer(Hero, Middle, 1, Constants::ClassType(7)), Exception);
    // The class was refused with an exception, and no half-made player may remain under the
    // serial.
    EXPECT_FALSE(renderer->HasObject(Hero));
    // A serial without an object still gets an answer, a fixed direction, while the camera
    // position throws in this state.
    EXPECT_AT(renderer->GetObjectDirection(Hero), 0, 0, -1);
    EXPECT_THROW(renderer->GetCameraPosition(), Exception);
    // Before lost goes, which is a local here while the renderer is a member of the fixture.
    renderer.reset();
}

// For the sanitizers: few serials, so that they are used again and again by objects of other kinds.
TEST_F(StageRendererTest, TakesAnythingInAnyOrder) {
    Set(L"stagerenderer", L"Diagram", L"1");
    Load(Kiln);
    size_t decorations = Scene().CountObjects();
    // A fixed seed, so that a failing step comes back in the next run. The order in which function
    // arguments are evaluated is up to the compiler, so another one may produce a different
    // sequence.
    Random random(15);
    // Returns the entry itself and not a copy. The table must not be empty, since there would be
    // nothing to choose from.
    auto any = [&](const auto& table) -> auto& {
        return std::next(table.begin(), random.Next(uint32_t(table.size())))->second;
    };
    // From 0 to 6, so serials that belong to nobody turn up as well. As a class it stays below 7,
    // the value that CreatePlayer refuses in the test above.
    auto who = [&] { return random.Next(7); };
    auto flag = [&] { return random.Next(2) == 1; };
    auto where = [&] { return Middle + Vector3{float(random.Next(200)), 0, float(random.Next(100))}; };
    auto action = [&] {
        // Arrow is a shot and no action of a figure, and the question mark is unknown, so the
        // renderer also meets hashes it can't find among the actions.
        const wchar_t* names[] = {L"Stand", L"Run", L"Dash", L"AtkA1", L"DownAtk", L"HitDown", L"Fall", L"Arrow", L"?"};
        return Hash(names[random.Next(std::size(names))]);
    };
    auto item = [&] { return flag() ? &any(game.itemInfoManager.Items) : nullptr; };
    StageRenderer& r = *renderer;
    const std::function<void()> steps[] = {[&] {
                                               r.CreatePlayer(who(), Constants::ClassType(who()), uint16_t(who()), L"A",
                                                   where(), East, {{Hash(L"FoxHood")}}, flag());
                                           },
        [&] { r.CreateNonPlayer(who(), any(game.npcInfoManager.Npcs), where(), West); },
        [&] { r.CreateProjectile(who(), any(game.projectileInfoManager.Projectiles), where(), East, where(), who()); },
        [&] { r.CreateItem(who(), any(game.itemInfoManager.Items), where(), East); },
        [&] { r.CreateMisc(who(), any(game.miscInfoManager.MISCs), where(), {}); },
        [&] { r.CreateTombstone(who(), flag() ? Constants::Tombstone : Constants::Misc, where(), East); },
        [&] { r.DestroyObject(who()); },
        [&] { r.ChangeAction(who(), action(), where(), flag() ? West : Vector3(), flag() ? 80 : 0); },
        [&] { r.ChangeStatus(who(), where(), East, who(), action(), flag(), who()); },
        [&] { r.ChangeState(who(), any(game.stateBundleInfoManager.stateBundles), flag()); },
        [&] { r.ChangeEquipment(who(), item(), item(), 0, int64_t(random.Next())); },
        [&] { r.PvpPlayerDie(who(), flag(), flag(), true), r.HideObject(who(), flag()), r.SetHp(who(), 0); },
        [&] {
            r.AddPvpItem(who(), item()), r.DropPvpItem(who()), r.SetQuestMark(who(), uint8_t(who())),
                r.SelectFamiliar(who(), true);
        },
        [&] { r.SetLocalPlayer(who()), r.ResetCamera(who()); },
        [&] {
            // The serial runs from -1 to 5, which includes a negative one.
            r.EventRaised({.Type = 8,
                .Serial = int(who()) - 1,
                .DisplayType = int(random.Next(2)),
                .DataPath = flag() ? L"90" : L""});
        },
        [&] { flag() ? r.ResetStageObjects() : r.FlushEquipment(who()); }, [&] { r.Update(flag() ? Frame : 0); },
        [&] { r.Update(0.2f); }};
    for (int step = 1; step <= 6000; ++step) {
        steps[random.Next(std::size(steps))]();
        if (step % 1000 == 0) Draw();
        const Object* object = r.FindObject(who());
        // One infinite or undefined coordinate makes the whole length so, which lets a single test
        // cover all three. Without an object the camera's target is checked instead. ASSERT stops
        // at the first bad step, before the error spreads, and prints its number.
        ASSERT_TRUE(std::isfinite(Math::Length(object ? object->display->GetPosition() : LookAt()))) << step;
    }
    for (uint32_t serial = 0; serial < 7; ++serial) r.DestroyObject(serial);
    // Time for whatever still fades or lingers after the destruction. If more objects than the
    // stage's own are left then, something was not released.
    Run(5);
    EXPECT_EQ(Scene().CountObjects(), decorations);
}

TEST_F(StageRendererTest, AFrameThatCreatesNothingAllocatesNothing) {
    Enter(Kiln);
    AddMonster({800, 0, 400}, L"Colossus");
    Switch(Monster, L"Burn", true);
    Fire(L"Wisp", {770, 0, 400}, {}, Hero);
    Act(Hero, L"Run");
    // The first half second may still allocate, for example for containers that grow to their
    // size. What is measured is the state after that.
    Run(0.5f);
    size_t before = allocations;
    Run(0.5f);
    EXPECT_EQ(allocations, before);
}

TEST_F(StageRendererTest, PreloadsByMemoryAndOnlyOnce) {
    const std::vector<Preloader::Level> levels{{L"", 0}, {L"", 512}, {L"", 1024}};
    // A level needs more memory than its number: 512 is still level 0, 800 exceeds 512 and gives
    // 1, and 2000 exceeds 1024 and gives 2. With 0 megabytes the first level remains.
    for (auto [megabytes, level] : {std::pair{0, 0}, {512, 0}, {800, 1}, {2000, 2}})
        EXPECT_EQ(Preloader::FindLevel(levels, megabytes), level);

    Set(L"Database", L"isDonePreload", L"0");
    Set(L"Statistics", L"Preload", L"1");
    Set(L"StageRenderer", L"Preload", L"0", L"1");
    const struct {
        const wchar_t *id, *level;
        int global, own;
    } loads[] = {
        {Steps, L"0", 0, 0}, {L"square", L"2", 0, 1}, {Steps, L"9", 0, 1}, {Steps, L"1", 1, 0}, {Kiln, L"2", 0, 1}};
    for (auto [id, level, global, own] : loads) {
        Tests::LogLines log;
        Set(L"StageRenderer", L"PreloadLevel", level);
        Load(id);
        EXPECT_EQ(log.Count(L"Global Preloading End"), global);
        EXPECT_EQ(log.Count(L"Stage Preloading End"), own);
    }
    std::string statistics = Tests::ReadFile("Preload.csv");
    EXPECT_TRUE(statistics.starts_with("Date,Time,Total Used,"));
    // The heading and one line for each of the five loads, including the one that preloaded
    // nothing.
    EXPECT_EQ(std::ranges::count(statistics, '\n'), 6);
}

TEST_F(StageRendererTest, TheLoadingBarMovesWithEachStep) {
    struct Bar : Resource::IEventListener {
        // Notes the value at the moment of the call, as done keeps changing afterwards.
        void OnProgress() override { told.push_back(Resource::ResourceInstance().done); }
        void OnResourceChanged(const std::wstring&) override {}
        std::vector<int> told;
    } bar;
    // With the global part marked as done, the steps below come from the stage alone.
    Set(L"Database", L"isDonePreload", L"1");
    Set(L"StageRenderer", L"Preload", L"0", L"1");
    Set(L"StageRenderer", L"PreloadLevel", L"2");
    Resource::ResourceInstance().AddListener(bar);
    Load(Kiln);
    // The listener is a local, so it has to be taken out before the test ends.
    Resource::ResourceInstance().RemoveListener(bar);

    const StageInfo& kiln = *game.stageInfoManager.Retrieve(Kiln);
    // Computed from the stage's data, so it stays right when that changes. With 3 models, 2
    // effects and 4 events it would be 0, 10, then 11 to 15 one by one, and 19, because the events
    // count as a single step of their number.
    std::vector<int> steps{0, 10};
    for (size_t read = kiln.PreloadModels.size() + kiln.PreloadEffects.size(); read; --read)
        steps.push_back(steps.back() + 1);
    steps.push_back(steps.back() + int(kiln.Events.size()));
    EXPECT_EQ(bar.told, steps);
    EXPECT_EQ(steps.back(), Resource::ResourceInstance().total);
}

TEST_F(StageRendererTest, ObeysDevelopers) {
    Set(L"stagerenderer", L"Diagram", L"1");
    Enter();
    Draw();
    // The same pixel before the blow, as a base for the red byte. It lies 85 pixels right of the
    // hero, at 1.25 pixels a unit 68 units to the east, where he looks.
    uint32_t grass = screen.GetPixel(512 + 85, 422);
    Act(Hero, L"DownAtk");
    Run(Frame);
    Draw();
    EXPECT_GT(screen.GetPixel(512 + 85, 422) >> 16 & 255, grass >> 16 & 255) << "the blow's fan is red";
    screen.Save(L"stage-diagram");

    constexpr Vector3 Elsewhere{300, 0, 300};
    // Hands out the address of a local, which therefore has to live as long as positions are taken
    // from this source.
    renderer->SetLogicPositionSource([&](uint32_t) { return &Elsewhere; });
    EXPECT_EQ(renderer->Command(L"logicposition", L"2"), L"unknown parameter");
    EXPECT_EQ(renderer->Command(L"logicposition", L"1"), L"Using Logic position on");
    Run(Frame);
    // The figure is shown where the source says. Its object stays at 700, and the figure returns
    // there once the mode is off.
    EXPECT_AT(Figure(Hero).GetPosition(), 300, 0, 300);
    renderer->Command(L"logicposition", L"0");
    Run(Frame);
    EXPECT_AT(Figure(Hero).GetPosition(), 700, 0, 400);

    renderer->Command(L"TestLayer", L"TurnUp");
    EXPECT_AT(Get(Hero).direction, 0, 0, 1);
    EXPECT_EQ(renderer->Command(L"cameramove", L"1"), L"Camera move mode on");
    renderer->Command(L"b", L"");
    EXPECT_TRUE(display.ObjectInfos.ProjectileInfos.Find(Hash(L"Arrow")));
}

}
