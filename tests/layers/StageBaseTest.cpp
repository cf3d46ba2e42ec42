/*
 * Plays a stage layer against a practice server: the fixture connects, presses keys and waits, and
 * the tests compare what the client shows (gui, state) with what the server holds (Me()). Between
 * two stages gui is null, so a test waits for the hero's arrival before it reads the scene. The
 * road is a row of steps that one test plays to its end and another cuts off after each step. The
 * strings in requests tell how a visit ended.
 */
#include "layers/StageBase.h"

#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/item/Inventory.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Party.h"
#include "stagerenderer/Object.h"
#include "stagerenderer/StageRenderer.h"
#include "tests/stage/StageTest.h"

namespace Kesk::Vorxen::Mirvo::Layers {

struct StageBaseTest : Tests::StageTest {
    Math::Vector3 GetPosition() { return gui->scene.GetObjectPosition(state->player.serial); }
    void RenderLoadingFrame() override { ++loadingFrames; }
    bool HasArrived() { return gui && state->player.IsCreated(); }

    // Walks by the keys of the four directions until the hero is that near in both.
    void WalkTo(const std::function<Math::Vector3()>& target, float nearX, float nearZ) {
        // The way is measured anew at each step, as the target may move. With nearX 60 and nearZ
        // 14, a way of x 100 and z 20 gives U until z is at most 14, then R until x is at most 60,
        // then one last tap towards the target.
        for (int steps = 0; steps < 400; ++steps) {
            Math::Vector3 way = target() - GetPosition();
            if (std::abs(way.z) > nearZ) Tap(way.z > 0 ? L"U" : L"D");
            else if (std::abs(way.x) > nearX) Tap(way.x > 0 ? L"R" : L"L");
            else return Tap(way.x > 0 ? L"R" : L"L");
        }
        // This ends only WalkTo itself; a caller goes on until a check of its own fails or the
        // ASSERT_NO_FATAL_FAILURE around the step sees it.
        FAIL() << "he doesn't get there";
    }

    void WinAFight() {
        // Whoever is no monster counts as 1e9 away, so the minimum is the nearest monster as long
        // as there is one.
        auto distance = [&](const Practice::Actor* actor) {
            return actor->team == Practice::Seat::Monsters && actor->type == Constants::NonPlayer
                       ? Math::Length(actor->position - Me().position)
                       : 1e9f;
        };
        const uint32_t monster = std::ranges::min(Me().stage.GetActors(), {}, distance)->serial;
        auto isAlive = [&] { return Me().stage.Find(monster) && Me().stage.Find(monster)->IsAlive(); };
        for (int blows = 0; blows < 60 && isAlive(); ++blows) {
            WalkTo([&] { return gui->scene.GetObjectPosition(monster); }, 60, 14);
            Tap(L"A");
            Run(0.3f);
        }
        ASSERT_TRUE(Comes([&] { return !state->objects.Find(monster); }));
    }

    void PickUpADrop() {
        const uint32_t item = StringUtil::Hash(L"HealingPotion"), before = state->inventory.GetItemCount(item);
        Me().stage.peaceful = true;
        // The drop lies 90 to the left, beyond the 15 that WalkTo accepts, so he has to walk to
        // get it.
        Me().stage.drops.Add({item, {}, 1}, Me().position + Math::Vector3{-90, 0, 0});
        const auto drop = Me().stage.drops.GetAll().back();
        ASSERT_TRUE(Comes([&] { return state->objects.Find(drop.serial); }));
        WalkTo([&] { return drop.position; }, 15, 15);
        ASSERT_TRUE(Comes([&] { return !state->objects.Find(drop.serial); }));
        EXPECT_GT(state->inventory.GetItemCount(item), before);
    }

    int loadingFrames = 0;

    // From the square over two islands.
    const std::vector<std::function<void()>> road = {
        [&] {
            // Each step needs the state that the one before has left. This one ends when the
            // server knows the player, the next when he stands in the square; kept apart, they let
            // a cut fall between the two.
            Connect(OpenStage(L"square"), Veteran()), Comes([&] { return server.FindPlayer(Practice::Veterans[0]); });
        },
        [&] { Comes([&] { return HasArrived(); }); },
        [&] { Say(L".go NormalScenario 0"); },
        [&] { Comes([&] { return HasArrived() && !state->place.IsSquare(); }); },
        [&] { WinAFight(); },
        [&] { PickUpADrop(); },
        [&] {
            // Ends while no stage is loaded, so that a cut can also fall between the islands.
            Me().stage.MoveOn({state->place.location.StageGroupHash, 1}), Comes([&] { return !gui; });
        },
        [&] { Comes([&] { return HasArrived(); }); },
    };
};

TEST_F(StageBaseTest, WalksOverTheSquareAmongOthers) {
    Enter();
    EXPECT_GT(loadingFrames, 1) << "one before the load, the others while it goes on";
    EXPECT_TRUE(state->objects.FindPlayer(L"Tova"));
    EXPECT_LT(Math::Length(gui->scene.GetCameraPosition() - GetPosition()), 1);
    Math::Vector3 start = GetPosition();
    Key(L"R pressed");
    Run(0.5f);
    Key(L"R released");
    EXPECT_GT(GetPosition().x, start.x + 20);
    EXPECT_LT(Math::Length(GetPosition() - Me().position), 1);
    Save(L"stage-square");
}

TEST_F(StageBaseTest, AHeroWithANewSerialIsThereOnce) {
    Enter();
    const uint32_t former = state->player.serial, next = 9001;
    // The name is the hero's own, so the message has to move him to the new serial instead of
    // adding a second figure.
    Tell(FromServer::CreatePlayer{
        .playerserial = next, .charactername = state->player.name, .level = 20, .position = Me().position, .hp = 1});
    EXPECT_TRUE(gui->scene.HasObject(next) && !gui->scene.HasObject(former));
}

TEST_F(StageBaseTest, WhoIsCreatedTwiceStandsWhereTheServerSays) {
    Enter();
    const uint32_t bram = state->objects.FindPlayer(L"Bram")->serial;
    // The freeze is set before the second CreatePlayer, which moves the figure but must leave its
    // states.
    Tell(FromServer::ChangeStage{bram, StringUtil::Hash(L"Frozen"), 1});
    const Math::Vector3 place = Me().position;
    Tell(FromServer::CreatePlayer{
        .playerserial = bram, .charactername = L"Bram", .level = 9, .position = place, .hp = 1});
    const StageRenderer::Object& figure = *gui->scene.FindObject(bram);
    EXPECT_LT(Math::Length(figure.position - place), 1);
    EXPECT_TRUE(figure.states.Has(Database::Info::StateInfo::FREEZE)) << "as before";
}

TEST_F(StageBaseTest, FightsOnAnIslandAndLeaves) {
    // Opened before the road so that it counts every StageStart: three stages are entered, but
    // only two lines may come, for the square and the first island.
    Tests::LogLines log;
    for (auto& step : road) ASSERT_NO_FATAL_FAILURE(step());
    EXPECT_EQ(state->place.location.Level, 1);
    EXPECT_EQ(log.Count(L"StageBase::StageStart()"), 2) << "the second island came on the first one's connection";
    layer->Leave();
    Comes([&] { return !requests.empty(); });
    EXPECT_EQ(Tests::Join(requests), Tests::Join({L"GameOver GameOver_Connection_Lost"})) << "unless he wished it";
}

TEST_F(StageBaseTest, WhereverTheConnectionIsCutThePlayerIsToldWhy) {
    // Round n plays the first n of the road's eight steps from a new connection and then cuts it;
    // the third round, for example, cuts right after the command to travel.
    for (size_t steps = 1; steps <= road.size(); ++steps) {
        SCOPED_TRACE(steps);
        for (size_t step = 0; step < steps; ++step) ASSERT_NO_FATAL_FAILURE(road[step]());
        server.stage.GetSessions().clear();
        server.spoil = [](auto) { return true; };
        Comes([&] { return !requests.empty(); }, 30);
        ASSERT_EQ(requests.size(), 1u);
        EXPECT_TRUE(requests[0].starts_with(L"GameOver GameOver_Connect")) << Tests::Join(requests);
        requests.clear();
        // Left in place, it would also meet the next round's connection.
        server.spoil = {};
    }
}

TEST_F(StageBaseTest, WhoMayNotStayReadsWhyFromTheServer) {
    auto expect = [&](const wchar_t* told) {
        EXPECT_TRUE(Comes([&] { return !requests.empty(); }));
        EXPECT_EQ(Tests::Join(std::exchange(requests, {})), Tests::Join({told}));
    };
    Connect(OpenStage(L"square"), Veteran());
    Comes([&] { return !server.stage.GetSessions().empty(); });
    // The text is joined to the notice's name without a blank, so its own colon parts the two.
    server.stage.GetSessions().back().Send(FromServer::Error{999, L": Closed for $repairs$."});
    expect(L"GameOver RunTimeNotice: Closed for $repairs$.");

    for (bool votedOut : {true, false}) {
        Enter(L"000101");
        Me().stage.peaceful = true;
        for (auto name : {L"Bram", L"Tova"}) Say(L".bring " + std::wstring(name));
        const ToServer::RequestVoting kick{ToServer::RequestVoting::Kick, {}, Me().GetName()};
        if (votedOut) Me().stage.FindPlayer(L"Tova")->Request(kick);
        else Me().dismissed = true;
        expect(votedOut ? L"GameOver GameOver_SentAway" : L"GameOver GameOver_StayEnded");
    }

    for (bool ended : {false, true}) {
        Enter(L"Tidering");
        // The flag is set on the client alone: with it the same dismissal gives a GameOver without
        // a reason, as the match was already over.
        state->mission.ended = ended;
        Me().dismissed = true;
        expect(ended ? L"GameOver " : L"GameOver GameOver_MatchEnded");
    }
    Connect(OpenStage(L"Tidering"), Veteran());
    layer->CallBackAllPlayer(); // another one has left before it began
    expect(L"GameOver GameOver_MatchCalledOff");
}

// By a server that doesn't wait for the client's LoadEnd.
TEST_F(StageBaseTest, WhatComesBeforeTheStageHasLoadedIsHandledAfterwards) {
    for (auto stageId : {L"square", L"Tidering"}) {
        SCOPED_TRACE(StringUtil::ToUtf8(stageId));
        auto stage = OpenStage(stageId);
        // As soon as the server knows the player, this lets him enter and sends Fight, and both
        // sides are polled at once so that the messages arrive while gui is still null.
        eachFrame = [&](float) {
            Practice::Player* player = server.FindPlayer(Practice::Veterans[0]);
            if (!player || player->entered) return;
            stage->Enter(*player);
            player->Send(FromServer::PlayEvent{FromServer::PlayEvent::Fight});
            server.Poll();
            Net::ClientHolder::Instance().Update();
            EXPECT_FALSE(gui) << "the next step loads it";
        };
        Connect(stage, Veteran());
        ASSERT_TRUE(Comes([&] { return HasArrived(); }));
        // In Tidering the input stays locked until Fight comes, so an open input shows that the
        // early message was kept.
        EXPECT_FALSE(gui->IsInputLocked());
    }
    // The hook refers to the loop's stage, which is gone here.
    eachFrame = {};
}

TEST_F(StageBaseTest, EscClosesWhatIsOpenBeforeItAsksForTheMenu) {
    Enter();
    std::wstring done;
    bool playing = true;
    auto menu = gui->commands[L"Menu"].Connect([&](auto&) { done += L"menu "; });
    // The first Escape is taken by the cinema, so the menu isn't asked for; after that playing is
    // false and the press goes through to the menu.
    auto cinema = gui->esc.Connect([&](bool& taken) {
        if ((taken = std::exchange(playing, false))) done += L"cinema ";
    });
    for (int times = 0; times < 2; ++times) Press(VorxenUIForCEGUI::Event::Escape), done += L"| ";
    EXPECT_EQ(done, L"cinema | menu | ");
}

TEST_F(StageBaseTest, ALockStopsWhoRunsAsLongAsItHoldsAndTakesTheWindowsKeys) {
    Enter();
    int asked = 0;
    auto heard = gui->commands[L"Inventory"].Connect([&](auto&) { ++asked; });
    Key(L"R pressed");
    auto lock = gui->LockInput();
    Key(L"Inventory");
    Run();
    float stopped = Me().position.x;
    Run(0.5f);
    EXPECT_NEAR(Me().position.x, stopped, 0.1f);
    lock.reset();
    Key(L"Inventory");
    Run(0.5f);
    EXPECT_EQ(asked, 1);
    EXPECT_GT(Me().position.x, stopped + 20) << "the key is still held";

    Tell(FromServer::Pause{true});
    Run();
    stopped = Me().position.x;
    Run(0.5f);
    EXPECT_NEAR(Me().position.x, stopped, 0.1f) << "a pause lets it go";
}

}
