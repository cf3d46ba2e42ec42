/*
 * Stages fights at the practice server and checks what the client's scene makes of them: motions,
 * effects, camera and places. Meet sets up a duel with a passive monster, the tests then act
 * through keys or directly on the server's actors, and Film lets time pass while it saves
 * pictures. Shown and GetLag join the two sides by the actor's serial, so the actor must already
 * have reached the client. Where something is too short for a picture, eachFrame looks for it in
 * each frame and is emptied before the results are read.
 */
#include "layers/StageBase.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/PlayerStore.h"
#include "practice/stage/Mind.h"
#include "runtime/config/Config.h"
#include "stagerenderer/Object.h"
#include "stagerenderer/StageRenderer.h"
#include "tests/stage/StageTest.h"
#include "visuals/display/IStage.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using Math::Vector3;

// Fights against the practice server, as they are seen. Each leaves a strip of pictures.
struct FightsTest : Tests::StageTest {
    // The settings are shared by the whole program, so the destructor turns the effects off again
    // for the tests that follow.
    FightsTest() { Config::ConfigInstance().Set(L"stagerenderer", L"enableEffect", L"1"); }
    ~FightsTest() override { Config::ConfigInstance().Set(L"stagerenderer", L"enableEffect", L"0"); }

    // Alone with a monster that stands still and lasts.
    Practice::Actor& Meet(int classType, const wchar_t* name, Vector3 offset) {
        Enter(L"000101", Veteran(classType));
        // Another team makes it an enemy. The result is used without a check, so the name must be
        // one that can be spawned.
        Practice::Actor& monster = *Me().stage.Spawn(name, Me().position + offset, Me().team + 1);
        for (Practice::Actor* other : Me().stage.GetActors())
            if (other != &Me() && other != &monster) Me().stage.Remove(*other, true);
        // Without a mind it does nothing of its own accord; a test that wants a deed of it calls
        // Act.
        monster.mind.reset();
        monster.status.maxHp = 1e6;
        Run(2);
        return monster;
    }

    void Film(
        const std::wstring& name, int pictures, float pause, const std::function<void()>& each = [] {}) {
        // What each does comes before the pause, so its outcome is in the picture: seven pictures
        // at 0.03 with a tap each are seven taps within 0.21 seconds, saved as fight-combo-0 to
        // fight-combo-6.
        for (int i = 0; i < pictures; ++i) {
            each();
            Run(pause);
            Draw();
            screen.Save(Format(L"fight-%s-%d", name, i));
        }
    }

    const StageRenderer::Object& Shown(const Practice::Actor& actor) { return *gui->scene.FindObject(actor.serial); }
    float GetLag(const Practice::Actor& actor) {
        return Math::Length(Shown(actor).display->GetPosition() - actor.position);
    }
    int Count(const std::wstring& effect) { return gui->scene.GetScene().CountEffects(effect); }
};

TEST_F(FightsTest, AComboEndsInAKnockDown) {
    Practice::Actor& monster = Meet(Constants::Duz, L"Reedling", {65, 0, 0});
    std::set<std::wstring> seen;
    // Gathers the motions of both fighters as they pass, since one may begin and end between two
    // pictures. All six must have been seen once the monster stands again.
    eachFrame = [&](float) {
        for (auto motion : {L"AtkA1", L"AtkA2", L"AtkB1", L"Hit", L"Down", L"Rise"})
            if (Shown(Me()).display->IsPlaying(motion) || Shown(monster).display->IsPlaying(motion))
                seen.insert(motion);
        EXPECT_LT(GetLag(Me()), 16);
    };
    Film(L"combo", 7, 0.03f, [&] { Tap(L"A"); });
    Film(L"down", 3, 0.45f);
    Run(2);
    // Stops the watching, which would otherwise go on through the death below, where the monster
    // may vanish from the scene that Shown reads.
    eachFrame = {};
    EXPECT_EQ(seen.size(), 6u) << Tests::Join({seen.begin(), seen.end()});
    EXPECT_TRUE(Shown(monster).display->IsPlaying(L"Stand"));
    EXPECT_LT(GetLag(monster), 5);

    monster.Kill(&Me());
    ASSERT_TRUE(Comes([&] { return gui->scene.GetScene().CountJewels() > 0; }));
    Film(L"death", 3, 0.2f);
}

TEST_F(FightsTest, AHomingShotEndsAtItsTarget) {
    Practice::Actor& monster = Meet(Constants::Dod, L"Thornback", {220, 0, 90});
    // Drawing a serial uses it up, so the next thing made gets the following one. This holds as
    // long as the shot is the first thing made after it.
    uint32_t shot = Me().stage.MakeSerial() + 1;
    Vector3 last;
    // Keeps the last place while the shot exists; when it is gone, last stays where it ended.
    eachFrame = [&](float) { last = gui->scene.HasObject(shot) ? gui->scene.GetObjectPosition(shot) : last; };
    Tap(L"A");
    Film(L"homing", 6, 0.13f);
    eachFrame = {};
    EXPECT_LT(monster.hp, 1);
    EXPECT_LT(Math::Length(last - monster.position), 65);
}

TEST_F(FightsTest, TheColossusShakesTheGround) {
    Practice::Actor& boss = Meet(Constants::Duz, L"Colossus", {150, 0, 20});
    float shake = 0;
    eachFrame = [&](float) {
        // The camera follows the hero, so the difference of the two is the shaking alone. The
        // largest is kept, as the value swings and a single look could fall on a quiet moment.
        float z = gui->scene.GetScene().GetCamera().GetTarget().z - Shown(Me()).display->GetPosition().z;
        shake = std::max(shake, z);
    };
    boss.Act(L"DownAtk");
    Run(0.3f);
    Film(L"quake", 6, 0.13f);
    eachFrame = {};
    EXPECT_GT(shake, 1);
}

TEST_F(FightsTest, WispsCircleAndAHexMorphs) {
    Practice::Actor& caller = Meet(Constants::Duz, L"Hushcaller", {190, 0, 0});
    caller.Act(L"Cast");
    ASSERT_TRUE(Comes([&] { return Shown(Me()).transformInfo; }));
    Film(L"hex", 3, 0.4f);
    // The spell has to end before the run begins, so that the hero walks in his own shape.
    EXPECT_TRUE(Comes([&] { return !Shown(Me()).transformInfo; }));

    // The caller stands 190 to the right, so holding R for 0.9 seconds takes the hero towards it
    // and what circles there.
    Key(L"R pressed");
    Run(0.9f);
    Key(L"R released");
    EXPECT_TRUE(Comes([&] { return gui->scene.HasReversedControls(Me().serial); }, 2));
    EXPECT_EQ(Count(L"Display/Effect/States.xml|Dazed"), 1);
}

TEST_F(FightsTest, WhatOthersDrinkAndTheirDeathAreSeen) {
    Enter(L"Tidering");
    Me().stage.peaceful = true;
    const uint32_t tova = Me().stage.Bring(Practice::Tova, {2}).serial;
    ASSERT_TRUE(Comes([&] { return gui->scene.HasObject(tova); }));
    Run(2);
    // Each piece that the client knows him to wear must also be a part of the figure that is
    // drawn.
    for (const auto& worn : state->objects.FindPlayer(tova)->equipment)
        EXPECT_TRUE(gui->scene.FindObject(tova)->display->HasPart(worn.info->MeshName))
            << StringUtil::ToUtf8(worn.info->Id.text);
    GUI::FromServer::UseItem potion;
    potion.playerserial = tova;
    potion.itemid = StringUtil::Hash(L"HealingPotion");
    Tell(potion);
    EXPECT_EQ(Count(L"Scene/effects/effects.xml|heal"), 1);
    auto& client = Net::ClientHolder::Instance().GetStageClient();
    // Both messages are given to the client directly with no frame between them, so the potion
    // meets a player who was only just announced. The inner assignment gives the potion the same
    // serial.
    client.DispatchLocally(GUI::FromServer::CreatePlayer{
        .playerserial = potion.playerserial = 9001, .charactername = L"Pim", .level = 1, .hp = 1});
    client.DispatchLocally(potion);
    EXPECT_EQ(Count(L"Scene/effects/effects.xml|heal"), 2) << "who has just come is made for it";
    auto sits = [&] { return gui->scene.FindObject(9001)->action == StringUtil::Hash(L"Campfire"); };
    Tell(GUI::FromServer::PlayerStore::Open{9001});
    EXPECT_TRUE(sits()) << "by the store";
    Tell(GUI::FromServer::PlayerStore::Close{9001});
    EXPECT_TRUE(Comes([&] { return !sits(); }, 3));
    Tell(GUI::FromServer::PlayerDied{tova});
    EXPECT_EQ(Count(L"Scene/effects/effects.xml|dies"), 1);
    auto isGhost = [&] { return gui->scene.FindObject(tova)->display->GetAlpha() < 0.5f; };
    Run(1.2f);
    EXPECT_TRUE(isGhost());
    // Counted after the pause, as the first effect may have ended by now. Reviving may let the
    // number fall but must not add one.
    const int deaths = Count(L"Scene/effects/effects.xml|dies");
    Tell(GUI::FromServer::Revive{tova});
    EXPECT_LE(Count(L"Scene/effects/effects.xml|dies"), deaths);
    Run(1.2f);
    EXPECT_FALSE(isGhost());
}

TEST_F(FightsTest, WhatWasPreloadedLastsIntoTheNextStage) {
    Enter(L"000101");
    // A weak pointer doesn't keep the library alive itself, so if it hasn't expired after the
    // change of stage, something in the client has held it.
    std::weak_ptr library = gui->scene.GetScene().GetLibrary();
    Me().stage.MoveOn({state->place.location.StageGroupHash, 1});
    ASSERT_TRUE(Comes([&] { return !gui; }));
    ASSERT_TRUE(Comes([&] { return gui; }));
    EXPECT_FALSE(library.expired());
}

TEST_F(FightsTest, TheKilnShowsItsGateAndGivesTheKeysBack) {
    Enter(L"000102");
    Say(L".win");
    auto& camera = gui->scene.GetScene().GetCamera();
    ASSERT_TRUE(Comes([&] { return camera.GetTarget().x > 1600; }));
    EXPECT_TRUE(gui->IsInputLocked());
    EXPECT_EQ(Count(L"Display/Effect/Places.xml|Gate"), 1);
    Film(L"gate", 1, 0);
    // The camera must come back to the hero before the key is tried; that he then moves at the
    // server shows that the lock is gone.
    ASSERT_TRUE(Comes([&] { return std::abs(camera.GetTarget().x - Me().position.x) < 1; }));
    float x = Me().position.x;
    Tap(L"R");
    EXPECT_GT(Me().position.x, x);
}

}
