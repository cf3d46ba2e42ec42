/*
 * Tells a client's state what a server would, and checks how its table of players, monsters and
 * items follows. A test enters a stage, sends messages through server.Tell, then reads
 * state.objects and state.player or what their signals have reported. The hero is in that table as
 * state.player itself, so a message under the serial Me shows in both. Effects come from bundles
 * put into the shared database first, which a ChangeStage message then names by hash. Where
 * something should recover, heal or hurt by itself, state.Update moves the clock between messages.
 */
#include "gui/clientlogic/ObjectTable.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/SkillBook.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Guild.h"
#include "net/protocol/stage/Items.h"
#include "tests/fakeserver/FakeServer.h"
#include "tests/support/Support.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Database::Info::StateInfo, Database::Info::StateBundleInfo;

// The vectors stand before the connections because members are destroyed in reverse order: the
// handlers that write to them are let go first. What Enter announces lands in added too, the hero
// included, so a test clears the list or reckons with him.
struct ObjectTableTest : Tests::StateTest {
    // One of the test's own, in the database.
    uint32_t MakeBundle(const wchar_t* name, StateBundleInfo::State effect) {
        // The name serves as the category as well, so two bundles of different names never share
        // one.
        StateBundleInfo bundle{.name = name, .level = 1, .categoryName = name, .duration = 60, .states = {effect}};
        // Read before the bundle is moved from. The caller needs the same number again, since
        // ChangeStage names a bundle by it.
        uint32_t hash = bundle.name.hash;
        Database::DatabaseInstance().stateBundleInfoManager.stateBundles.Put(hash, std::move(bundle));
        return hash;
    }

    std::vector<uint32_t> added, counted;
    std::shared_ptr<void> heard[2] = {
        state.objects.added.Connect([this](auto& object) { added.push_back(object.serial); }),
        state.objects.destroyed.Connect([this](uint32_t hash) { counted.push_back(hash); })};
};

// Enter has already brought a hero, so the stage is begun once more without one and his
// announcement is cleared. Of the four who come early, 6 and 8 leave before Alice arrives. Her
// arrival then announces herself first and the remaining two in the order they came: 9, 5, 7.
TEST_F(ObjectTableTest, AnnouncesNothingBeforeTheLocalPlayerAndNobodyWhoHasLeftMeanwhile) {
    Enter();
    state.BeginStage(L"Alice", state.place.location);
    added.clear();
    AddPlayer(5, L"Early");
    AddPlayer(6, L"Gone");
    AddNpc(7, L"Murkle");
    AddNpc(8, L"Murkle");
    server.Tell(FromServer::DestroyObject{6, Constants::Player});
    server.Tell(FromServer::DestroyObject{8, Constants::NonPlayer});
    EXPECT_TRUE(added.empty());
    AddPlayer(9, L"Alice");
    EXPECT_EQ(added, (std::vector<uint32_t>{9, 5, 7}));
    // The third field marks a defeat, and that is what the destroyed signal passes on, with the
    // hash of the monster's name and not its serial. Number 8 left without the mark and so is
    // missing from counted.
    server.Tell(FromServer::DestroyObject{7, Constants::NonPlayer, true});
    EXPECT_EQ(counted, std::vector{StringUtil::Hash(L"Murkle")}) << "the silent one doesn't count";
    AddNpc(7, L"Murkle");
    // Clears away the monster but keeps player 5, and it must not look like a defeat: counted
    // stays at the one entry from before.
    state.objects.RemoveNonPlayers();
    EXPECT_TRUE(!state.objects.Find(7) && state.objects.Find(5));
    EXPECT_EQ(counted.size(), 1u) << "nobody has defeated it";
}

// Each message here must leave the table as Enter made it. The first four name a monster, an item,
// an object and a class that the data don't have; the others would put a monster in the hero's
// place, give him a shield at place 24 or remove him.
TEST_F(ObjectTableTest, DropsWhatTheDataLackOrWhatWouldReplaceThePlayer) {
    Enter();
    Tests::LogLines log;
    AddNpc(5, L"Nobody");
    server.Tell(FromServer::CreateItem{6, 12345});
    server.Tell(FromServer::CreateStaticObject{7, 12345, Constants::Misc});
    server.Tell(FromServer::CreatePlayer{.playerserial = 8, .classtype = 7, .charactername = L"Odd"});
    AddNpc(Me, L"Murkle");
    server.Tell(FromServer::EquipItem{Me, StringUtil::Hash(L"OakShield"), 24});
    server.Tell(FromServer::DestroyObject{Me});
    EXPECT_EQ(added, std::vector{Me});
    // Compares addresses: the table must still hand out the hero's own object, not a monster that
    // took over his serial.
    EXPECT_EQ(state.objects.Find(Me), &state.player);
    EXPECT_TRUE(state.player.equipment.empty());
    for (auto kind : {L"npc", L"item", L"misc"}) EXPECT_TRUE(log.Count(Format(L"unalbe to find %s information", kind)));
}

// Extra maximum health brings the same number of points along. With a maximum of 200 and half of
// it left, the buff would turn 100 of 200 into 200 of 300. The tolerance of one allows for
// rounding between ratio and points.
TEST_F(ObjectTableTest, ABuffOfHealthCountsOnceAndBringsItsPointsAlong) {
    Enter();
    uint32_t max = state.player.maxHp;
    uint32_t buff = MakeBundle(L"TestVigour", {StateInfo::INCSTAT, {{L"category", L"MAXHP"}, {L"value", L"100"}}});
    server.Tell(FromServer::ChangeStatus{.objectserial = Me, .hp = 0.5f, .mp = 1});
    uint32_t hp = state.player.GetHp();
    server.Tell(FromServer::ChangeStage{Me, buff, 1});
    EXPECT_NEAR(state.player.GetHp(), hp + 100, 1);
    // The last field puts the bundle on with 1 and takes it off with 0. A repeated 1 must not
    // stack, or the maximum would be 200 higher and a single 0 would not bring it back.
    server.Tell(FromServer::ChangeStage{Me, buff, 1});
    EXPECT_EQ(state.player.maxHp, max + 100);
    server.Tell(FromServer::ChangeStage{Me, buff, 0});
    EXPECT_EQ(state.player.maxHp, max);

    uint32_t strength = MakeBundle(L"TestStrength", {StateInfo::INCSTAT, {{L"category", L"STR"}, {L"value", L"50"}}});
    const StatusLines weak = state.player.GetStatusLineValues();
    server.Tell(FromServer::ChangeStage{Me, strength, 1});
    const StatusLines strong = state.player.GetStatusLineValues();
    // The whole 50 belongs in the first status line; the second must not move.
    EXPECT_EQ(std::pair(strong[0] - weak[0], strong[1] - weak[1]), std::pair(50, 0));
    // Measured against strong, which already holds the 50 of the buff, so the difference is what
    // the robe adds. The 5 points hang on the instance number, in which a single bit is set.
    server.Tell(FromServer::EquipItem{Me, StringUtil::Hash(L"FestivalRobe"), 12, 1ll << 38});
    EXPECT_EQ(state.player.GetStatusLineValues()[0] - strong[0], 5) << "what was bought on top of a costume";
}

TEST_F(ObjectTableTest, ANewcomerIsAllThatTheServerSays) {
    Enter();
    // Gives nearly every field a value of its own, so that two mixed up on the way to PlayerData
    // would show. The mana is left out and must come out as full, and the state flag 1 must arrive
    // as pcRoom.
    server.Tell(FromServer::CreatePlayer{.playerserial = 5,
        .classtype = 3,
        .charactername = L"Nils",
        .level = 12,
        .pvpLevel = 4,
        .hp = 0.5f,
        .team = 6,
        .Equipments = {{6, StringUtil::Hash(L"OakShield")}},
        .shopping = true,
        .stageLicenses = {{StringUtil::Hash(L"Sandbank"), 2}},
        .lives = 7,
        .CharacterStateFlags = 1});
    // The name was sent as Nils: the search by name doesn't mind upper or lower case.
    const PlayerData& nils = *state.objects.FindPlayer(L"nils");
    EXPECT_EQ(std::tuple(nils.serial, int(nils.classType), nils.level, nils.pvpLevel, nils.hpRatio, nils.mpRatio),
        std::tuple(5, 3, 12, 4, 0.5f, 1.f));
    EXPECT_EQ(std::tuple(nils.team, nils.shopping, nils.stageLicenses.size(), nils.lives, nils.pcRoom, nils.dead),
        std::tuple(6, true, 1u, 7, true, false));
    EXPECT_TRUE(nils.FindEquipped(6));
    server.Tell(FromServer::CreatePlayer{.playerserial = 6, .charactername = L"Ida", .level = 1, .hp = 0});
    EXPECT_TRUE(state.objects.FindPlayer(6)->dead) << "she came while she lay there";
}

// Both stages get the same player with the same charm, so the stage alone decides. The hero
// carries none, and his answer stays false on either, which shows that the bonus belongs to the
// wearer and not to the stage.
TEST_F(ObjectTableTest, ACharmGivesALifeOnTheIslandsOnly) {
    for (auto [stage, counts] : {std::pair(L"000101", true), {L"Tidering", false}}) {
        Enter(stage);
        server.Tell(FromServer::CreatePlayer{.playerserial = 5,
            .charactername = L"Nils",
            .level = 1,
            .hp = 1,
            .PassiveItems = {StringUtil::Hash(L"LanternCharm")}});
        EXPECT_EQ(state.objects.FindPlayer(5)->HasLifeBonus(), counts);
        EXPECT_FALSE(state.player.HasLifeBonus());
    }
}

TEST_F(ObjectTableTest, AnInvisibleOneIsSeenByHisTeamInTheRing) {
    // Made once for all three rounds: the database outlives the stage that Enter replaces.
    const uint32_t cloak = MakeBundle(L"TestCloak", {StateInfo::INVISIBLE});
    for (auto [stage, team, seen] :
        {std::tuple(L"Tidering", 1, true), {L"Tidering", 2, false}, {L"000101", 1, false}}) {
        Enter(stage);
        AddPlayer(5, L"Nils", uint16_t(team));
        const PlayerData& nils = *state.objects.FindPlayer(5);
        EXPECT_TRUE(state.objects.IsSeen(nils));
        // With the cloak on, team 1 is still seen in Tidering while team 2 is not. On 000101
        // belonging to team 1 doesn't help.
        server.Tell(FromServer::ChangeStage{5, cloak, 1});
        EXPECT_EQ(state.objects.IsSeen(nils), seen) << StringUtil::ToUtf8(stage) << ", " << team;
        // The cloak has to come off first, so that shopping alone is what hides him. That holds in
        // the ring as well, even for the team.
        server.Tell(FromServer::ChangeStage{5, cloak, 0});
        state.objects.SetShopping(5, true);
        EXPECT_FALSE(state.objects.IsSeen(nils));
    }
}

TEST_F(ObjectTableTest, WhatBecomesOfAPlayerIsShownAtOnce) {
    Enter();
    AddPlayer(5, L"Bram");
    int shown = 0;
    // Two signals feed one counter: playerChanged is filtered to serial 5, and changed speaks for
    // the hero. Each step needs just one of them to fire.
    auto other = state.objects.playerChanged.Connect([&](auto& player) { shown += player.serial == 5; });
    auto own = state.player.changed.Connect([&] { ++shown; });
    std::string turns; // that are celebrated or mourned
    auto rises = state.objects.levelUp.Connect([&](auto&, bool story) { turns += story ? "level " : "ring "; });
    auto falls = state.objects.died.Connect([&](auto&, uint32_t) { turns += "fall "; });
    auto rescues = state.objects.revived.Connect([&](auto&) { turns += "rescue "; });
    KeskGuildInfo gulls;
    gulls.GuildName = L"Gulls";
    // The steps build on each other: a guild is joined before it is left, and a fall comes before
    // the new life. Whoever adds a step that levels, kills or revives must also extend the string
    // that turns is compared with.
    for (uint32_t serial : {5u, Me})
        for (const auto& [what, tell] : std::initializer_list<std::pair<const char*, std::function<void()>>>{
                 {"a level",
                     [&] {
                         server.Tell(FromServer::LevelUp{serial, 20, true});
                     }},
                 {"a PvP level",
                     [&] {
                         server.Tell(FromServer::LevelUp{serial, 20, false});
                     }},
                 {"a shield",
                     [&] {
                         server.Tell(FromServer::EquipItem{serial, StringUtil::Hash(L"OakShield"), 6});
                     }},
                 {"a guild",
                     [&] {
                         server.Tell(FromServer::KeskGuild::SetPlayer{serial, gulls});
                     }},
                 {"none",
                     [&] {
                         server.Tell(FromServer::KeskGuild::Leave{0, serial});
                     }},
                 {"a fall",
                     [&] {
                         server.Tell(FromServer::PlayerDied{serial, 0});
                     }},
                 {"new life",
                     [&] {
                         server.Tell(FromServer::Revive{serial, 0.5f, 0.25f, 3});
                     }},
                 {"a shop", [&] { state.objects.SetShopping(serial, true); }},
             }) {
            shown = 0;
            tell();
            EXPECT_GT(shown, 0) << what << " of " << serial;
        }
    // One half for player 5 and one for the hero. The last field of LevelUp tells the story level
    // from that of the ring; shield, guild and shop must leave no word here.
    EXPECT_EQ(turns, "level ring fall rescue level ring fall rescue ");
    for (uint32_t serial : {5u, Me}) {
        const PlayerData& risen = *state.objects.FindPlayer(serial);
        // These are the numbers from Revive. The shop that was opened afterwards must not have
        // touched them.
        EXPECT_EQ(std::tuple(risen.hpRatio, risen.mpRatio, risen.lives, risen.dead), std::tuple(0.5f, 0.25f, 3, false));
    }
}

TEST_F(ObjectTableTest, ABlowTellsWhatItTook) {
    Enter();
    std::pair<int, int> taken;
    auto heard = state.objects.hit.Connect([&](const Hit& hit) { taken = {hit.hpChange, hit.mpChange}; });
    uint32_t flags = 0;
    auto reported = state.objects.statusReported.Connect([&](const auto& m) { flags = m.flag; });
    // Taken as signed numbers before the blow, because the changes reported by a hit are negative
    // for a loss, and the unsigned points would wrap around when subtracted.
    const int hp = int(state.player.GetHp()), mp = int(state.player.GetMp());
    server.Tell(FromServer::ChangeStatus{.objectserial = Me, .hp = 0.5f, .mp = 0.25f});
    // Health falls by half of the maximum at once, which is enough for the flag. The second report
    // below takes a fifth, from 0.5 to 0.3, and must leave it at 0.
    EXPECT_EQ(flags, Hit::Critical) << "so much shakes the view";
    EXPECT_EQ(taken, std::pair(int(state.player.GetHp()) - hp, int(state.player.GetMp()) - mp));
    // Both numbers are negative, so this asks that the mana lost is more than a tenth of the
    // health lost. It would fail if the mana's change were missing.
    EXPECT_LT(taken.second, taken.first / 10);
    server.Tell(FromServer::ChangeStatus{.objectserial = Me, .hp = 0.3f, .mp = 0.25f});
    EXPECT_EQ(flags, 0u);
}

// The second round sets health to 0 but leaves the mana at half. There would be room to recover,
// yet neither may rise, because the dead don't regenerate.
TEST_F(ObjectTableTest, OnlyTheLivingRecoverBetweenTheServersReports) {
    Enter(L"000101");
    for (float left : {0.5f, 0.f}) {
        server.Tell(FromServer::ChangeStatus{.objectserial = Me, .hp = left, .mp = 0.5f});
        const uint32_t hp = state.player.GetHp(), mp = state.player.GetMp();
        for (int second = 0; second < 9; ++second) state.Update(1);
        EXPECT_EQ(state.player.GetHp() > hp, left > 0);
        EXPECT_EQ(state.player.GetMp() > mp, left > 0);
    }
}

TEST_F(ObjectTableTest, WhoGathersMagicGetsItUntilHeDoesSomethingElse) {
    Enter(L"000101");
    Database::Info::ActionInfo gathering;
    gathering.States.emplace_back().type = StateInfo::REGENMP;
    gathering.States[0].params[L"speed"] = L"4";
    // The action goes into the list of class 0, which must be in the database already: the pointer
    // is used without a check.
    auto* actions = Database::DatabaseInstance().actionInfoManager.actionMap.Find(Constants::GetClassStr(0));
    actions->actions.Put(L"ManaGain", std::move(gathering));
    std::vector<int> gains;
    for (auto action : {L"ManaGain", L"Stand"}) {
        // Puts the mana back to a tenth, so both rounds start from the same point with room to
        // grow. The second action, Stand, also has to end what the first one began.
        server.Tell(FromServer::ChangeStatus{.objectserial = Me, .hp = 1, .mp = 0.1f});
        const uint32_t before = state.player.GetMp();
        server.Tell(FromServer::ChangeAction{.objectserial = Me, .animation = StringUtil::Hash(action)});
        for (int second = 0; second < 5; ++second) state.Update(1);
        gains.push_back(int(state.player.GetMp() - before));
    }
    // Standing gains mana too, so the comparison is with that gain and not with zero.
    EXPECT_GT(gains[0], gains[1] + 10);
}

TEST_F(ObjectTableTest, WhatHealsHimGoesOnAfterARescue) {
    Enter(L"000101");
    server.Tell(FromServer::ChangeStage{Me, MakeBundle(L"TestBalm", {StateInfo::REGENHP, {{L"speed", L"5"}}}), 1});
    // A reference, so the checks below see the list as it is at that moment. Death empties it, but
    // the bundle itself must survive, since Revive names no effects and the entry has to come back
    // from there.
    const auto& healing = state.player.status.hpRegenList;
    EXPECT_EQ(healing.size(), 1u);
    server.Tell(FromServer::PlayerDied{Me, 0});
    EXPECT_TRUE(healing.empty());
    server.Tell(FromServer::Revive{Me, 0.5f, 0.5f, 1});
    EXPECT_EQ(healing.size(), 1u);
}

// Each of the two states adds 50 to the maximum, and the second says not to fill. One state
// decides for the sum of 100: the monster follows the first and gains 100 points, the player
// follows the last and keeps what he had.
TEST_F(ObjectTableTest, OfTwoStatesTheFirstFillsAMonsterAndTheLastAPlayer) {
    Enter();
    AddNpc(5, L"Murkle");
    StateBundleInfo::State filling{StateInfo::INCSTAT, {{L"category", L"MAXHP"}, {L"value", L"50"}}};
    StateBundleInfo::State empty{
        StateInfo::INCSTAT, {{L"category", L"MAXHP"}, {L"value", L"50"}, {L"bFill", L"false"}}};
    uint32_t buff = MakeBundle(L"TestBulk", filling);
    // MakeBundle takes one effect, so the second is appended to the stored bundle. It must come
    // last, as the order is what this test is about.
    Database::DatabaseInstance().stateBundleInfoManager.stateBundles.Find(buff)->states.push_back(empty);
    for (uint32_t serial : {Me, 5u}) {
        server.Tell(FromServer::ChangeStatus{.objectserial = serial, .hp = 0.5f, .mp = 1});
        auto* character = state.objects.Find<CharacterData>(serial);
        const uint32_t hp = character->GetHp();
        server.Tell(FromServer::ChangeStage{serial, buff, 1});
        EXPECT_NEAR(character->GetHp(), serial == Me ? hp : hp + 100, 1);
    }
    const uint32_t alone = state.objects.FindNpc(5)->maxHp;
    state.objects.SetPartySize(3);
    EXPECT_GT(state.objects.FindNpc(5)->maxHp, alone) << "he is stronger against a party";
}

TEST_F(ObjectTableTest, WhoIsToldOfTwiceStaysAndTheHeroIsRenewed) {
    Enter();
    AddPlayer(5, L"Bram");
    const size_t before = added.size();
    // The same player once more: no second announcement, and he must be ready to take the shield
    // without waiting.
    AddPlayer(5, L"Bram");
    server.Tell(FromServer::EquipItem{5, StringUtil::Hash(L"OakShield"), 6});
    EXPECT_EQ(state.objects.FindPlayer(5)->equipment.size(), 1u) << "at once";
    uint32_t buff = MakeBundle(L"TestHaste", {StateInfo::FREEZE});
    server.Tell(FromServer::CreatePlayer{.playerserial = Me,
        .charactername = L"Alice",
        .level = 12,
        .pvpLevel = 1,
        .hp = 0.5f,
        .team = 2,
        .Equipments = {{6, StringUtil::Hash(L"OakShield")}},
        .stateflags = {{buff, 1}},
        .lives = 3});
    // The hero's second record isn't announced either, but unlike a mere repetition it brings new
    // values, and all that is checked below must come from it.
    EXPECT_EQ(added.size(), before);
    EXPECT_EQ(state.player.level, 12);
    EXPECT_EQ(state.player.hpRatio, 0.5f);
    EXPECT_EQ(state.player.team, 2);
    EXPECT_EQ(state.player.lives, 3);
    EXPECT_TRUE(state.player.FindEquipped(6));
    EXPECT_TRUE(state.player.HasState(StateInfo::FREEZE));
    // The freezing came with the record and not through ChangeStage. Trying a skill shows that it
    // works like any other: the refusal is the last line the player reads.
    state.skills.CheckUseSkill(StringUtil::Hash(L"Slash"));
    EXPECT_EQ(lines.back(), LabelText(L"NotUseSkillFreezeState"));
}

// Nine frames of a quarter second make 2.25 seconds. At 3 points a second that is 6 for the two
// full seconds, or 6.75 if counted evenly; the tolerance of one admits both.
TEST_F(ObjectTableTest, PoisonHurtsBetweenTheServersReports) {
    Enter();
    AddNpc(5, L"Murkle");
    server.Tell(
        FromServer::ChangeStage{5, MakeBundle(L"TestVenom", {StateInfo::DOT, {{L"dps", L"3"}, {L"type", L"6"}}}), 1});
    int lost = 0;
    // A loss is reported as a negative number, so subtracting it makes lost grow.
    auto numbers = state.objects.regenerated.Connect([&](auto&, int hp, int) { lost -= hp; });
    for (int frame = 0; frame < 9; ++frame) state.Update(0.25f);
    EXPECT_NEAR(lost, 6, 1);
    EXPECT_NEAR(state.objects.FindNpc(5)->GetHp(), state.objects.FindNpc(5)->maxHp - 6, 1);
}

TEST_F(ObjectTableTest, ALevelKeepsWhatWasGainedBeyondIt) {
    Enter();
    LocalPlayerData& player = state.player;
    uint32_t max = player.GetMaxExp(), pvpMax = player.GetPvpMaxXp();
    // The hero's level waits for the server: his experience is shown as one below the maximum
    // until LevelUp comes, and the 7 beyond it are then his start into level 11. The level of the
    // ring rises by the gain itself, with 3 left over.
    server.Tell(FromServer::XpGain{0, int32_t(max + 7), int32_t(pvpMax + 3)});
    EXPECT_EQ(player.GetExp(), max - 1);
    server.Tell(FromServer::ChangeStatus{.objectserial = Me, .hp = 0.5f, .mp = 0.5f});
    server.Tell(FromServer::LevelUp{Me, 11, true});
    EXPECT_EQ(std::pair(player.hpRatio, player.mpRatio), std::pair(1.f, 1.f)) << "and it heals";
    EXPECT_EQ(std::tuple(player.level, player.GetExp(), player.pvpLevel, player.pvpExp), std::tuple(11, 7u, 2, 3u));
    EXPECT_EQ(player.money, 1000u);
    // He already has 3 points, so this reaches the maximum exactly and not one beyond. Reaching it
    // must count as a level.
    server.Tell(FromServer::XpGain{0, 0, int32_t(player.GetPvpMaxXp() - 3)});
    EXPECT_EQ(player.pvpLevel, 3) << "the last point is enough";

    // With the hero's serial as the second number, the third is paid out as coins under either
    // kind: twice 10 on top of 1000.
    for (uint32_t kind : {0, 1}) server.Tell(FromServer::XpGain{kind, Me, 10});
    EXPECT_EQ(player.money, 1020u) << "the form that also means money";
    server.Tell(FromServer::PlayerDied{Me});
    // The level lies far beyond the table, so the maximum must be taken from its end and not read
    // past it. The healing that came with level 11 is withheld from the dead.
    server.Tell(FromServer::LevelUp{Me, 60000, true});
    EXPECT_EQ(player.hpRatio, 0) << "a ghost stays one";
    EXPECT_EQ(player.GetMaxExp(), Database::DatabaseInstance().statusInfoManager.ExpTable[1][10])
        << "of the last known level";
}

}
