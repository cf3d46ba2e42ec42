/*
 * Plays short scenes of server messages and checks that the client's state ends up the same when
 * one of them comes earlier, later or twice. A Play is one client with its fake server, and Scenes
 * lists what it is told. The last test runs a scene in its own order, has Play::Describe write out
 * the state, and compares that text with the text of each changed run. The tests before it set the
 * bounds: how long a message waits for its subject, when it is forgotten, and when a later one
 * counts as something new. Scenes don't move the clock between their messages, so these count as
 * lying close together.
 */
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/QuestSystem.h"
#include "gui/clientlogic/QuickSlots.h"
#include "gui/clientlogic/item/Bank.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/clientlogic/item/TradeState.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Familiars.h"
#include "net/protocol/stage/Guild.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Match.h"
#include "net/protocol/stage/Party.h"
#include "net/protocol/stage/PlayerStore.h"
#include "net/protocol/stage/Quests.h"
#include "net/protocol/stage/Trade.h"
#include "tests/fakeserver/FakeServer.h"

// The same messages in another order make the same state.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using StringUtil::Hash;

namespace {

// One run of a scene, with all that the server has told it by now.
struct Play : Tests::StateTest {
    // Describe looks at the serials below 20, so a newcomer to the scenes must stay below that
    // too, or differences in him would go unnoticed.
    static constexpr uint32_t Hero = Me, Bram = 5, Finn = 6, Murkle = 7;

    // The fixture's body is pure virtual in GoogleTest. With an empty one, a test can create as
    // many plays as it needs, each with a state of its own; the framework runs neither this body
    // nor SetUp for them.
    void TestBody() override {}

    // Without a hero the scene creates him.
    void Begin(const wchar_t* stage, const wchar_t* otherwise) {
        // A null stage means that the messages of the scene bring the hero. Enter has already
        // created one, so the stage is begun again for Alice, and whatever comes before her record
        // meets a state without a hero.
        Enter(stage ? stage : otherwise);
        if (!stage) state.BeginStage(L"Alice", state.place.location);
    }

    StageState& GetState() { return state; }
    auto& GetParser() { return server.GetParser(); }
    void Tell(const auto& message) { server.Tell(message); }

    // Two runs count as equal if these texts are equal, so what isn't written here isn't compared.
    // A new part of the state that messages can change needs a line of its own. Lists are written
    // in the order in which the state keeps them, so a different order counts as a difference too.
    std::string Describe() const {
        std::wstring text;
        auto line = [&](const auto&... parts) { ((text += parts, text += L' '), ...), text += L'\n'; };
        // Everything goes through a whole number, which would cut a ratio of 0.5 down to 0. That's
        // why health is written as points and not as hpRatio.
        auto n = [](auto number) { return std::to_wstring(int64_t(number)); };
        auto item = [&](const ItemStack& stack) {
            return stack ? stack.info->Id.text + L" x" + n(stack.count) + L" " + n(stack.instance) : L"-";
        };
        // Bag 0 is what the hero wears, hence the limit that includes BagCount. The bank is asked
        // for the same positions as the inventory.
        for (uint8_t bag = 0; bag <= BagCount; ++bag)
            for (uint8_t place = 0; place < WornPlaces; ++place) {
                const ItemPosition position{bag, place};
                if (state.inventory.At(position)) line(L"has", n(bag), n(place), item(state.inventory.At(position)));
                if (state.bank.At(position)) line(L"stores", n(bag), n(place), item(state.bank.At(position)));
            }
        // The key is set to one certain piece by Swords, so this shows whether it still finds that
        // piece after it was moved, worn or stored.
        line(L"key", item(state.quickSlots.GetItem(1)));
        line(L"free", n(state.inventory.GetEmptySlotCount()), n(state.bank.GetBags().IsOpen({1, 0})));
        const LocalPlayerData& player = state.player;
        line(L"money", n(player.money), L"exp", n(player.exp), n(player.pvpExp), L"day", n(player.weekday));
        const Doing& doing = state.doing;
        // Written without a line end; the next entry that begins with one closes the row. A vote
        // or trade that one order leaves open shows up here as a 1.
        for (bool is : {doing.trading, doing.shopping, doing.selling, doing.openingBox, doing.voting}) text += n(is);
        // Goes by serial and not through the table itself, so the order in which characters were
        // created doesn't reach the text.
        for (uint32_t serial = 1; serial < 20; ++serial) {
            const CharacterData* who = state.objects.Find<CharacterData>(serial);
            if (!who) continue;
            // The last word tells whether the character has been announced. Somebody still held
            // back for want of a hero would differ from the expected run even if all his values
            // were right.
            line(L"\nwho", n(serial), who->name, n(who->level), L"team", n(who->team), L"hp", n(who->GetHp()),
                n(who->maxHp), who->announced ? L"here" : L"coming");
            for (const auto& [hash, bundle] : who->stateBundles) line(L"bundle", bundle.info->name.text);
            for (uint32_t familiar : state.objects.GetTamedFamiliars(serial)) line(L"tamed", n(familiar));
            if (const PlayerData* one = who->AsPlayer()) {
                line(L"lives", n(one->lives), n(one->dead), n(one->shopping), n(one->pvpLevel),
                    one->guild ? one->guild->GuildName : L"");
                for (const auto& worn : one->equipment)
                    line(L"wears", n(worn.position), worn.info->Id.text, n(worn.instance));
                for (const StageLocation& license : one->stageLicenses)
                    line(L"license", n(license.StageGroupHash), n(license.Level));
            }
        }
        for (const auto& member : state.party.members) line(L"mate", member.name, n(member.serial));
        for (const auto& [hash, quest] : state.quests.GetWorkingQuests()) {
            line(L"quest", n(hash), n(quest.state));
            for (uint32_t count : quest.params) line(n(count));
        }
        for (const auto& [serial, sign] : state.store.GetSigns()) line(L"sign", n(serial), sign.title);
        line(L"store", n(state.store.GetRole()), L"trade", n(state.trade.other.money), n(state.trade.own.money));
        for (const ItemStack& stack : state.trade.other.items) line(L"offered", item(stack));
        const Mission::Statistics& sums = state.mission.statistics;
        line(L"won", n(sums.kills), n(sums.exp), n(sums.pvpExp), n(sums.money));
        // The match is described in the ring and on battlegrounds alone, so a scene about scores
        // must be played on such a stage.
        if (!state.place.IsPvp()) return StringUtil::ToUtf8(text);
        for (const std::wstring& name : state.match.spectators) line(L"watches", name);
        line(L"score", n(state.match.GetTeamScore(Match::Blue)), n(state.match.GetTeamScore(Match::Red)),
            n(state.match.started), n(state.match.goal));
        for (const auto& [serial, fighter] : state.match.fighters)
            line(L"fighter", n(serial), n(fighter.kills), n(fighter.deaths), n(fighter.money), n(bool(fighter.item)));
        return StringUtil::ToUtf8(text);
    }
};

// A function and not a bare message, because some steps also act for the hero, such as holding an
// item or using a permit, and need the state of the very run they are told to.
struct Told {
    std::function<void(Play&)> tell;
    bool adds = false; // then a second one does it once more
};

// True if the message's type is one of those listed. The types must match exactly, so a message
// derived from a listed one would not count.
template <class Message, class... Others> constexpr bool IsOneOf = (std::is_same_v<Message, Others> || ...);

// The message is copied into the function, since a scene is told many times over, each time to
// another Play. The four types listed have no mark by which a repetition could be known: a second
// XpGain is a second gain, and a second MoveItem moves again.
template <class Message> Told Say(Message message) {
    return {[=](Play& play) { play.Tell(message); },
        IsOneOf<Message, FromServer::XpGain, FromServer::MoveItem, FromServer::Bank, FromServer::AddTradeItem>};
}

// Full health, level 10 and team 1 unless told otherwise. Opponents in the ring are given team 2.
FromServer::CreatePlayer Player(uint32_t serial, const wchar_t* name, uint16_t team = 1) {
    return {
        .playerserial = serial, .charactername = name, .level = 10, .pvpLevel = 1, .hp = 1, .team = team, .lives = 2};
}

FromServer::CreateNonPlayer Monster(uint32_t serial) {
    return {.objectserial = serial, .charactername = Hash(L"Murkle"), .hp = 1, .team = 2};
}

constexpr uint32_t Hero = Play::Hero, Bram = Play::Bram, Finn = Play::Finn, Murkle = Play::Murkle;
constexpr uint32_t Sword = Hash(L"IronSword"), Steel = Hash(L"SteelSword"), Ring = Hash(L"BrassRing"),
                   Potion = Hash(L"HealingPotion");
// A bit that is set in the instance number of a worn piece. The sword with number 8 in the bag is
// reported as Bound + 8 once it's put on, so the same piece has two numbers, and the scenes check
// that it is still taken for one.
constexpr int64_t Bound = 1LL << 49;
// The common start: the iron sword is worn at place 5, the steel one lies first in bag 1, and key
// 1 points at the steel one by its number 8. Most scenes about places then move one of the two.
const Told Swords{[](Play& play) {
    play.Tell(FromServer::ListItem{{{Sword, {0, 5}, 0, Bound + 7}, {Steel, {1, 0}, 0, 8}}});
    play.Tell(FromServer::QuickSlot{1, Steel, false, 8});
}};

// Bram must be there already, as the trade is with him. The hero's offer needs both sides: the
// item is held and offered by the client first, then the server confirms it with AddTradeItem. At
// the end both are ready, and what is left to the scene is the trade's completion.
void OfferPotions(Play& play) {
    play.Tell(FromServer::ListItem{{{Potion, {1, 0}, 5}}});
    play.Tell(FromServer::RequestTrade{Bram});
    play.GetState().trade.RequestAddTradeItem(play.GetState().inventory.Hold({1, 0}));
    play.Tell(FromServer::AddTradeItem{Hero, Potion, 5});
    play.Tell(FromServer::ReadyToTrade{Hero});
    play.Tell(FromServer::ReadyToTrade{Bram});
}

// Bram gives more of the same back, into the same place.
void SwapPotions(Play& play) {
    // Bram's offer comes after both were ready, and the hero agrees once more. Bram's own answer
    // is missing on purpose: it is the first of the messages that the scene moves about.
    OfferPotions(play);
    play.Tell(FromServer::AddTradeItem{Bram, Potion, 9});
    play.Tell(FromServer::ReadyToTrade{Hero});
}

void OpenStall(Play& play) {
    play.Tell(FromServer::ListItem{{{Hash(L"StallPermit"), {1, 0}, 1}}});
    // Using the permit comes before naming the store. After that the store waits for the server's
    // Open, which without this preparation would begin nothing.
    play.GetState().inventory.Use({1, 0});
    play.GetState().store.OpenPlayerStore(L"Nets");
    // Checked here because a failed preparation would make every order of the scene end in the
    // same empty state, and the comparison would prove nothing.
    EXPECT_EQ(play.GetState().store.GetRole(), PlayerStore::Preparing);
}

const auto Stall = Say(FromServer::PlayerStore::Open{Hero, Hash(L"StallPermit"), L"Nets"});

// The messages of a scene come in this order, and then with each one earlier, later or twice.
const struct Scene {
    // Not just a label. For a scene without a stage, a name that ends with "ring" chooses
    // Tidering, and other names choose 000101. With a stage given, as in "a level of the ring",
    // the ending has no effect.
    const char* name;
    // Null where the hero's own record is among the messages or the steps before them.
    const wchar_t* stage;
    // What is in before keeps its order and its place. In the first scene, MoveItem brings the
    // steel sword from bag 1 to place 5 and EquipItem says that the hero wears it there. If
    // EquipItem comes first, the later move must not send the old sword back to the hand.
    std::vector<Told> before, messages;
} Scenes[] = {
    {"a sword is put on", L"square", {Swords},
        {Say(FromServer::MoveItem{1, 0, 0, 5}), Say(FromServer::EquipItem{Hero, Steel, 5, Bound + 8})}},
    {"one just like the old one", L"square",
        {Say(FromServer::ListItem{{{Sword, {0, 5}, 1, Bound}, {Sword, {1, 0}, 1, 8}}})},
        {Say(FromServer::MoveItem{1, 0, 0, 5}), Say(FromServer::EquipItem{Hero, Sword, 5, Bound + 8})}},
    {"the old one alone is bound", L"square",
        {Say(FromServer::ListItem{{{Sword, {0, 5}, 1, Bound}, {Sword, {1, 0}, 1, 0}}})},
        {Say(FromServer::MoveItem{1, 0, 0, 5}), Say(FromServer::EquipItem{Hero, Sword, 5, Bound})}},
    {"another like it stays in the bag", L"square",
        {Say(FromServer::ListItem{{{Steel, {0, 5}, 1, Bound}, {Sword, {1, 0}, 1, Bound}, {Sword, {1, 1}, 1, 0}}})},
        {Say(FromServer::MoveItem{1, 0, 0, 5}), Say(FromServer::EquipItem{Hero, Sword, 5, Bound})}},
    {"one just like the old one comes from the bank", L"square",
        {Say(FromServer::ListItem{{{Sword, {0, 5}, 1, Bound + 7}}}),
            Say(FromServer::ListBankItem{{{Sword, {0, 0}, 1, 9}}})},
        {Say(FromServer::Bank{{0, 5}, {0, 0}}), Say(FromServer::EquipItem{Hero, Sword, 5, Bound + 9})}},
    {"a ring goes to the other hand", L"square", {Say(FromServer::ListItem{{{Ring, {0, 7}, 1, 7}}})},
        {Say(FromServer::MoveItem{0, 7, 0, 8}), Say(FromServer::EquipItem{Hero, Ring, 8, Bound + 7})}},
    {"two rings of a kind change hands", L"square",
        {Say(FromServer::ListItem{{{Ring, {0, 7}, 1, Bound + 7}, {Ring, {0, 8}, 1, Bound + 8}}})},
        {Say(FromServer::MoveItem{0, 7, 0, 8}), Say(FromServer::EquipItem{Hero, Ring, 7, Bound + 8}),
            Say(FromServer::EquipItem{Hero, Ring, 8, Bound + 7})}},
    {"what is found is dropped", L"square", {Swords},
        {Say(FromServer::AcquireItem{Potion, 1, 3, 5}), Say(FromServer::DropItem{1, 3, 5, 0})}},
    {"some of what is found is dropped", L"square", {Say(FromServer::ListItem{{{Potion, {1, 0}, 2}}})},
        {Say(FromServer::AcquireItem{Potion, 1, 0, 5}), Say(FromServer::DropItem{1, 0, 2, 3})}},
    {"a place is freed and filled", L"square", {Swords},
        {Say(FromServer::MoveItem{1, 0, 1, 4}), Say(FromServer::AcquireItem{Potion, 1, 0, 5})}},
    {"a place is freed and filled with its like", L"square", {Swords},
        {Say(FromServer::MoveItem{1, 0, 1, 4}), Say(FromServer::AcquireItem{Steel, 1, 0, 1, 9})}},
    {"the server itself puts on a sword, and the old one comes back", L"square", {Swords},
        {Say(FromServer::EquipItem{Hero, Steel, 5, Bound + 9}),
            Say(FromServer::AcquireItem{Sword, 1, 3, 1, Bound + 7})}},
    {"what is stored makes room", L"square", {Swords},
        {Say(FromServer::Bank{{1, 0}, {0, 2}}), Say(FromServer::AcquireItem{Potion, 1, 0, 5})}},
    {"a dropped piece makes room", L"square", {Swords},
        {Say(FromServer::DropItem{1, 0, 1, 0}), Say(FromServer::AcquireItem{Potion, 1, 0, 1})}},
    {"a sword comes from the bank", L"square", {Swords, Say(FromServer::ListBankItem{{{Steel, {0, 0}, 1, 9}}})},
        {Say(FromServer::Bank{{0, 5}, {0, 0}}), Say(FromServer::EquipItem{Hero, Steel, 5, Bound + 9})}},
    {"a trade frees the place of what it brings", L"square", {Say(Player(Bram, L"Bram")), {OfferPotions}},
        {Say(FromServer::Trade{1}), Say(FromServer::AcquireItem{Potion, 1, 0, 9})}},
    {"a trade for more of the same", L"square", {Say(Player(Bram, L"Bram")), {SwapPotions}},
        {Say(FromServer::ReadyToTrade{Bram}), Say(FromServer::Trade{1}),
            Say(FromServer::AcquireItem{Potion, 1, 0, 9})}},
    {"a store opens and closes", L"square", {Say(Player(Bram, L"Bram")), {OpenStall}},
        {Stall, Say(FromServer::PlayerStore::Close{Hero}),
            Say(FromServer::PlayerStore::Open{Bram, Hash(L"StallPermit"), L"Nets"}),
            Say(FromServer::PlayerStore::Close{Bram})}},
    {"somebody looks into a shop", L"square", {Say(Player(Bram, L"Bram"))},
        {Say(FromServer::EnterShop{Bram, 1}), Say(FromServer::LeaveShop{Bram})}},
    {"somebody joins and leaves", L"square", {Say(Player(Bram, L"Bram"))},
        {Say(FromServer::Accept{Bram}), Say(FromServer::Leave{Bram})}},
    {"somebody tries a guild", L"square", {Say(Player(Bram, L"Bram"))},
        {Say(FromServer::KeskGuild::SetPlayer{Bram, {.GuildId = 3, .GuildName = L"Gulls"}}),
            Say(FromServer::KeskGuild::Leave{.Serial = Bram})}},
    {"bags are rented", L"square", {Swords, Say(FromServer::BagStates{{{2, DateTime::Infinite}}, {}})},
        {Say(FromServer::ChangeBagState{false, {3, DateTime::Infinite}}),
            Say(FromServer::ChangeBagState{true, {1, DateTime::Infinite}})}},
    {"a vote", L"square", {Say(Player(Bram, L"Bram"))},
        {Say(FromServer::VoteStart{Hero, Party::Proposal::ChangeStage}), Say(FromServer::VoteResult{1, 1})}},
    {"a trade begins with an offer", L"square", {Say(Player(Bram, L"Bram"))},
        {Say(FromServer::RequestTrade{Bram}), Say(FromServer::AddTradeItem{Bram, Potion, 1}),
            Say(FromServer::AddTradeMoeny{Bram, 100})}},
    {"somebody comes to the square", L"square", {},
        {Say(Player(Bram, L"Bram")), Say(FromServer::KeskGuild::SetPlayer{Bram, {.GuildId = 3, .GuildName = L"Gulls"}}),
            Say(FromServer::EquipItem{Bram, Sword, 5}), Say(FromServer::LevelUp{Bram, 11, true}),
            Say(FromServer::PlayerStore::Open{Bram, Hash(L"StallPermit"), L"Nets"}),
            Say(FromServer::ChangeStage{Bram, Hash(L"Burn"), 1}), Say(FromServer::Party{1, {Bram}})}},
    {"the hero comes last", nullptr, {},
        {Say(Player(Hero, L"Alice")), Say(Player(Bram, L"Bram", 2)), Say(Monster(Murkle)),
            Say(FromServer::KeskGuild::SetPlayer{Hero, {.GuildId = 3, .GuildName = L"Gulls"}}),
            Say(FromServer::Tame{Bram, Murkle, 1}), Say(FromServer::AcquireLicense{Bram, {77, 3}}),
            Say(FromServer::XpGain{0, int32_t(Hero), 50})}},
    {"a visitor leaves at once", L"square", {}, {Say(Player(Bram, L"Bram")), Say(FromServer::DestroyObject{Bram})}},
    {"licences of two islands", L"000101", {},
        {Say(FromServer::AcquireLicense{Hero, {77, 3}}), Say(FromServer::AcquireLicense{Hero, {77, 4}})}},
    {"a level", L"000101", {}, {Say(FromServer::XpGain{1, 100'000}), Say(FromServer::LevelUp{Hero, 11, true})}},
    {"a level of the ring", L"000101", {}, {Say(FromServer::XpGain{1, 0, 5000}), Say(FromServer::LevelUp{Hero, 2})}},
    {"a level of which the hero's own record tells", L"000101", {},
        {Say(FromServer::XpGain{1, 100'000, 5000}), Say(FromServer::LevelUp{Hero, 11, true}),
            Say(FromServer::LevelUp{Hero, 2}),
            Say(FromServer::CreatePlayer{
                .playerserial = Hero, .charactername = L"Alice", .level = 11, .pvpLevel = 2, .hp = 1, .team = 1})}},
    {"coins of a visitor", L"000101", {},
        {Say(Player(Bram, L"Bram")), Say(FromServer::XpGain{0, int32_t(Bram), 50}),
            Say(FromServer::DestroyObject{Bram})}},
    {"coins of an opponent in the ring", nullptr, {},
        {Say(Player(Hero, L"Alice")), Say(Player(Bram, L"Bram", 2)), Say(FromServer::XpGain{0, int32_t(Bram), 50})}},
    {"a fall and a rescue", L"000101", {Say(Player(Bram, L"Bram"))},
        {Say(FromServer::PlayerDied{Bram, Murkle}), Say(FromServer::Revive{Bram, 0.5f, 0.5f, 1})}},
    {"a kill for a quest", L"000101",
        {Say(Monster(Murkle)), Say(FromServer::Quest::WorkingList{{{Hash(L"JellyOnTheSteps"), 0, {2}}}})},
        {Say(FromServer::ChangeStatus{.objectserial = Murkle, .bywhom = Hero}), Say(FromServer::DestroyObject{Murkle}),
            Say(FromServer::Quest::Update{{Hash(L"JellyOnTheSteps"), 0, {3}}})}},
    {"a reward after the end", L"000101", {},
        {Say(FromServer::XpGain{0, int32_t(Hero), 50}), Say(FromServer::MissionClear{true, 60})}},
    {"a kill that two messages tell in the ring", nullptr, {Say(Player(Hero, L"Alice")), Say(Player(Bram, L"Bram", 2))},
        {Say(FromServer::PlayerDied{Bram, Hero}), Say(FromServer::Pvp::PlayerDie{Bram, Hero})}},
    {"an item and a guest come and go in the ring", nullptr, {Say(Player(Hero, L"Alice"))},
        {Say(FromServer::AcquirePvPItem{{Hero, Hash(L"RingSalve")}}), Say(FromServer::DropPvPItem{Hero}),
            Say(FromServer::Pvp::NotifySpectatorInOut{L"Finn", true}),
            Say(FromServer::Pvp::NotifySpectatorInOut{L"Finn", false})}},
    {"the score of a battleground", L"Breakwater", {Say(Player(Bram, L"Bram", 2))},
        {Say(FromServer::Pvp::NotifyBattleGroundInfo{{{1, 7}, {2, 2}}, 100}),
            Say(FromServer::Pvp::PlayerDie{Bram, Hero})}},
    {"a latecomer in the ring", nullptr, {},
        {Say(Player(Hero, L"Alice")), Say(Player(Bram, L"Bram", 2)),
            Say(FromServer::Pvp::MatchResultInfo{{{Bram, 1}}, {{Hero, 1}}})}},
};

}

// A vote whose result never comes, and a bag that the server no longer names.
TEST(OrderTest, WhatHasNoEndOfItsOwnEnds) {
    Play play;
    play.Begin(L"square", nullptr);
    StageState& state = play.GetState();
    play.Tell(FromServer::VoteStart{Hero, Party::Proposal::ChangeStage});
    EXPECT_TRUE(state.doing.voting);
    // The vote is kept open a little beyond its time, since an answer given in the last second
    // still has to travel. Three seconds more, and it ends without a result.
    state.Update(Party::VoteSeconds + 1);
    EXPECT_TRUE(state.doing.voting) << "the last answers are on their way";
    state.Update(3);
    EXPECT_FALSE(state.doing.voting);

    // The first list is for the inventory, the second for the bank. Naming bag 2 gives room for
    // two bags, so bag 1 of the inventory is open without being named. In the bank, bag 1 does
    // need to be named.
    play.Tell(FromServer::BagStates{{{2, DateTime::Infinite}}, {{1, DateTime::Infinite}}});
    EXPECT_EQ(state.inventory.GetEmptySlotCount(), 2 * BagSize);
    EXPECT_TRUE(state.bank.GetBags().IsOpen({1, 0}));
    // The lists are complete each time: a bag that is missing from them is closed, without a
    // message of its own.
    play.Tell(FromServer::BagStates{});
    EXPECT_EQ(state.inventory.GetEmptySlotCount(), BagSize);
    EXPECT_FALSE(state.bank.GetBags().IsOpen({1, 0}));

    play.Tell(FromServer::ChangeStatus{.objectserial = Play::Bram, .hp = 0.5f}); // who never comes
    // A message about somebody unknown waits for him, but not for good. After twelve seconds it
    // must be gone, or a later Bram would begin with half his health.
    for (int seconds = 0; seconds < 12; ++seconds) state.Update(1);
    play.Tell(Player(Play::Bram, L"Bram"));
    EXPECT_EQ(state.objects.FindPlayer(Play::Bram)->hpRatio, 1);
}

TEST(OrderTest, WhatComesAfterItsEndBeginsNothing) {
    Play play;
    play.Begin(L"square", nullptr);
    StageState& state = play.GetState();
    // The hero hasn't prepared a store, so this can only be the late echo of one that is over. It
    // must neither make him a seller nor put up a sign.
    play.Tell(FromServer::PlayerStore::Open{Play::Hero, Hash(L"StallPermit"), L"Nets"});
    EXPECT_TRUE(!state.doing.selling && state.store.GetSigns().empty());

    for (auto [serial, name] : {std::pair(Play::Bram, L"Bram"), {Play::Finn, L"Finn"}}) play.Tell(Player(serial, name));
    play.Tell(FromServer::RequestTrade{Play::Bram});
    // The trade with Bram is over, so his 100 belong to nothing. They could be kept as an offer
    // that came too early, and then the trade with Finn would open with them.
    play.Tell(FromServer::Trade{1});
    play.Tell(FromServer::AddTradeMoeny{Play::Bram, 100});
    play.Tell(FromServer::RequestTrade{Play::Finn});
    EXPECT_TRUE(state.doing.trading);
    EXPECT_EQ(state.trade.other.money, 0u);
    play.Tell(FromServer::AddTradeMoeny{Play::Finn, 50});
    play.Tell(FromServer::Trade{1});
    // The same for the hero's own side: 70 that arrive after the end must not appear in the next
    // trade, even though it is with the same partner.
    play.Tell(FromServer::AddTradeMoeny{Play::Hero, 70});
    play.Tell(FromServer::RequestTrade{Play::Finn});
    EXPECT_EQ(state.trade.own.money, 0u);
}

// So whoever hears such a message finds him.
TEST(OrderTest, WhatIsToldOfSomebodyWaitsForHim) {
    // Takes one message that names Bram before he exists. It must reach its listeners once, and
    // not before he has come.
    auto waits = [](const auto& message) {
        using Message = std::decay_t<decltype(message)>;
        Play play;
        play.Begin(L"square", nullptr);
        int heard = 0;
        // Listens at the parser, beside the state's own handlers. It therefore counts the delivery
        // itself: a state that took the message at once and remembered it privately would fail
        // here.
        Kesk::Net::Bindings counting(play.GetParser());
        counting.On<Message>([&](const auto&) { ++heard; });
        play.Tell(message);
        // Time alone must not let the message through; two seconds are well within what it waits.
        play.GetState().Update(2);
        // Reads the count and sets it back to 0 in one step, so the second number holds just what
        // came after Bram.
        const int tooEarly = std::exchange(heard, 0);
        play.Tell(Player(Bram, L"Bram"));
        // Gives a delivery that happens with the next update the chance to take place, and would
        // also show one that happens twice.
        play.GetState().Update(2);
        EXPECT_EQ(std::pair(tooEarly, heard), std::pair(0, 1)) << StringUtil::ToUtf8(Message::TypeName);
    };
    // The comma makes the messages run one after another, each in a Play of its own, so none can
    // release or hide another.
    auto wait = [&](const auto&... messages) { (waits(messages), ...); };
    // Apart from the serial the fields keep their defaults, as nothing but the waiting is looked
    // at. Tame and PlayerDie come in two forms because either of their two serials may be the one
    // who isn't there yet.
    wait(FromServer::DestroyObject{Bram}, FromServer::ChangeAction{Bram}, FromServer::ChangeColState{Bram},
        FromServer::ChangeStatus{Bram}, FromServer::ChangeStage{Bram}, FromServer::Cast{Bram},
        FromServer::UseItem{{Bram}}, FromServer::EquipItem{Bram}, FromServer::LevelUp{Bram},
        FromServer::AcquireLicense{Bram}, FromServer::PlayerDied{Bram}, FromServer::Revive{Bram},
        FromServer::Tame{Bram, Hero}, FromServer::Tame{Hero, Bram}, FromServer::EnterShop{Bram},
        FromServer::LeaveShop{Bram}, FromServer::PlayerStore::Open{Bram}, FromServer::PlayerStore::Close{Bram},
        FromServer::KeskGuild::SetPlayer{Bram}, FromServer::KeskGuild::Leave{.Serial = Bram}, FromServer::Voice{Bram},
        FromServer::Invite{Bram}, FromServer::Accept{Bram}, FromServer::Leave{Bram}, FromServer::Chat{Bram},
        FromServer::AcquirePvPItem{{Bram}}, FromServer::UsePvPItem{{Bram}}, FromServer::DropPvPItem{Bram},
        FromServer::Pvp::PlayerDie{Bram}, FromServer::Pvp::PlayerDie{Hero, Bram}, FromServer::Pvp::PlayerSave{Bram});
}

// What lies apart in time belongs to something else.
TEST(OrderTest, ALaterMessageStandsForItself) {
    Play play;
    play.Begin(L"000101", nullptr);
    StageState& state = play.GetState();
    constexpr uint32_t Quest = Hash(L"JellyOnTheSteps");
    // The quest starts with a count of 1. The update to 3 and the first monster's end come
    // together, so the end is taken as already counted and the 3 stays.
    play.Tell(FromServer::Quest::WorkingList{{{Quest, 0, {1}}}});
    for (uint32_t serial : {Murkle, Murkle + 1}) play.Tell(Monster(serial));
    play.Tell(FromServer::Quest::Update{{Quest, 0, {3}}}); // a companion's
    play.Tell(FromServer::DestroyObject{Murkle});
    EXPECT_EQ(state.quests.GetQuest(Quest)->params[0], 3u);
    // After two seconds the update no longer covers what follows, and the second monster's end
    // counts by itself: 3 becomes 4.
    state.Update(2);
    play.Tell(FromServer::DestroyObject{Murkle + 1});
    EXPECT_EQ(state.quests.GetQuest(Quest)->params[0], 4u);

    // The second round begins right after the first one's result, without any time between, and
    // the vote must open all the same. It also gets its result twice, which must do no more than
    // end it.
    for (int times : {1, 2}) {
        play.Tell(FromServer::VoteStart{Hero, Party::Proposal::ChangeStage});
        EXPECT_TRUE(state.doing.voting);
        for (int i = 0; i < times; ++i) play.Tell(FromServer::VoteResult{1, 1});
        EXPECT_FALSE(state.doing.voting);
    }
    // A result that comes before its vote would end that vote as soon as it starts, as the scene
    // of a vote requires. Two seconds later it must be forgotten, so that the next vote can begin.
    play.Tell(FromServer::VoteResult{2, 0}); // of no vote
    state.Update(2);
    play.Tell(FromServer::VoteStart{Hero, Party::Proposal::ChangeStage});
    EXPECT_TRUE(state.doing.voting);
}

TEST(OrderTest, TheHeroKeepsWhatIsHisUnderAnotherSerial) {
    Play play;
    play.Begin(L"Tidering", nullptr);
    StageState& state = play.GetState();
    play.Tell(FromServer::XpGain{0, int32_t(Hero), 50});
    // Alice comes back as number 9, and is told of twice. She is the hero by her name, so the hero
    // must take over the new serial instead of getting a second self.
    for (uint32_t serial : {9, 9}) play.Tell(Player(serial, L"Alice"));
    // The old serial goes after the new one is in use. This must not take the hero with it, nor
    // what he has earned.
    play.Tell(FromServer::DestroyObject{Hero});
    play.Tell(FromServer::XpGain{0, 9, 20});
    play.Tell(FromServer::ChangeStatus{.objectserial = 9, .hp = 0.5f});
    EXPECT_TRUE(state.player.IsCreated() && state.objects.IsLocal(9) && !state.objects.Find(Hero));
    EXPECT_EQ(state.player.hpRatio, 0.5f);
    // 1000 at the start, 50 under the old serial and 20 under the new one. The mission and the
    // fighter under number 9 must show the sum of both gains, 70, and not just the later one.
    EXPECT_EQ(state.player.money, 1070u);
    EXPECT_EQ(state.mission.statistics.money, 70);
    EXPECT_EQ(state.match.fighters.at(9).money, 70);
}

TEST(OrderTest, NobodysStateDependsOnWhoWasToldFirst) {
    for (const Scene& scene : Scenes) {
        SCOPED_TRACE(scene.name);
        // Plays a scene from the start and returns its description. With two stages the same Play
        // goes through everything twice, so whatever the first stage leaves behind would show in
        // the second.
        auto tell = [&](const std::vector<Told>& messages, int stages = 1) {
            Play play;
            while (stages--) {
                // Looks at the end of the scene's name, but Begin uses the answer only if the
                // scene has no stage.
                play.Begin(scene.stage, std::string_view(scene.name).ends_with("ring") ? L"Tidering" : L"000101");
                for (const Told& told : scene.before) told.tell(play);
                for (const Told& told : messages) told.tell(play);
                // Let pass between two stages and not after the last, so the state is described
                // right after the final message, as in the run that it is compared with.
                if (stages) play.GetState().Update(2);
            }
            return play.Describe();
        };
        // The order of the list is the measure. If it already led to a wrong state, the other
        // orders would be held to that one, so this test finds differences and not wrong results.
        const std::string expected = tell(scene.messages);
        EXPECT_EQ(tell(scene.messages, 2), expected) << "the next stage begins afresh";
        for (size_t from = 0; from < scene.messages.size(); ++from) {
            if (auto twice = scene.messages; !twice[from].adds) {
                // The copy goes directly before the original, so the two follow each other with
                // nothing between. Messages marked as adding are left out, since twice is rightly
                // more.
                twice.insert(twice.begin() + ptrdiff_t(from), scene.messages[from]);
                EXPECT_EQ(tell(twice), expected) << "message " << from << " twice";
            }
            // One message changes its place while the others keep their order. A, B, C with the
            // first moved to 2 gives B, C, A, because the place is counted after the removal. With
            // three messages this covers every order but the full reversal, and two can simply be
            // swapped.
            for (size_t to = 0; to < scene.messages.size(); ++to) {
                auto messages = scene.messages;
                messages.erase(messages.begin() + ptrdiff_t(from));
                messages.insert(messages.begin() + ptrdiff_t(to), scene.messages[from]);
                EXPECT_EQ(tell(messages), expected) << "message " << from << " as number " << to;
            }
        }
    }
}

}
