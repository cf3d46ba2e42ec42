/*
 * Joins client states to a practice stage in memory and checks that both sides hold the same
 * health, magic, money and goods. Connect seats a character and fills its client, Run lets server
 * and clients take turns in short frames, and ExpectAlike compares them. What either side sends
 * lies on its end of the line until Exchange hands it over, so a check made before Run or Exchange
 * still sees the old values. The stage uses the clients' far ends, so it has to go before they do.
 */
#include "base/Random.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/QuickSlots.h"
#include "gui/clientlogic/SkillBook.h"
#include "gui/clientlogic/item/Bank.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/clientlogic/item/TradeState.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Trade.h"
#include "practice/stage/Mind.h"
#include "tests/fakeserver/FakeServer.h"
#include "tests/practice/TopicTest.h"

// A client's state and the server's stage, joined in memory, count alike.
namespace Kesk::Vorxen::Practice {

namespace {

namespace GUI = VorxenUIForCEGUI::GUI;

// What a side sends gathers in its own sent list until Exchange parses it at the other end. The
// state is built from line and session, so these are declared before it and outlive it.
struct Client {
    Tests::FakeServer line, far; // its end of the connection, and the server's
    Vorxen::Session session;
    GUI::StageState state{line, session};
    Player* player = nullptr;

    // Hands on what lies on the line, and whatever that causes.
    void Exchange() {
        // The list is emptied before it is walked, so answers sent while parsing wait for a later
        // pass instead of changing the loop's list. The server's frames go first. It calls itself
        // until both ends are empty, so it returns only if the two sides stop answering each
        // other.
        for (auto [from, to] : {std::pair{&far, &line}, {&line, &far}})
            for (auto& frame : std::exchange(from->sent, {})) to->GetParser().Parse(frame);
        if (!line.sent.empty() || !far.sent.empty()) Exchange();
    }
};

class BothSidesTest : public TopicTest {
protected:
    // The stage's players were given pointers to the clients' far ends. The clients are members of
    // this class and would be destroyed before the base class's stage, so the stage is let go
    // first.
    ~BothSidesTest() { stage.reset(); }

    // The order counts: numbers and skills wait on the line until BeginStage has made the client
    // ready, Exchange then hands them over, and Enter follows when the client knows its own
    // values. Only the first call opens a stage; later ones join it and ignore their group.
    Client& Connect(Character& character, const wchar_t* group = IslandGroup) {
        if (!stage) stage = server.OpenStage({Hash(group), 0});
        Client& client = *clients.emplace_back(std::make_unique<Client>());
        client.player = &stage->Join(character, {}, &client.far);
        client.player->SendNumbers();
        FromServer::ListSkill skills;
        for (auto [skill, level] : character.Skills) skills.listskill.push_back({skill, uint8_t(level)});
        client.player->Send(skills);
        EXPECT_TRUE(client.state.BeginStage(character.Info.CharacterName, stage->location));
        client.line.Send(ToServer::ListItem{});
        client.Exchange();
        stage->Enter(*client.player);
        Run(0.1f);
        return client;
    }

    // Within a frame the server steps first, its news is handed over, and then the client updates.
    // What that update sends is delivered in the next frame, or after the loop for the last one.
    // The time is rounded up to whole frames, so 0.02 seconds make two.
    void Run(float seconds) {
        constexpr float Frame = 1 / 60.f;
        for (; seconds > 0; seconds -= Frame) {
            server.Step(Frame);
            for (auto& client : clients) client->Exchange(), client->state.Update(Frame);
        }
        for (auto& client : clients) client->Exchange();
    }

    // Health and magic of all who are there, and what lies in the bags.
    void ExpectAlike(const char* when) {
        SCOPED_TRACE(when);
        for (auto& client : clients) {
            for (const Actor* actor : stage->GetActors()) {
                const auto* seen = client->state.objects.Find<GUI::CharacterData>(actor->serial);
                // Whoever this client hasn't been shown is passed over.
                if (!seen) continue;
                SCOPED_TRACE(StringUtil::ToUtf8(seen->name));
                EXPECT_EQ(seen->maxHp, uint32_t(actor->status.maxHp));
                // The server keeps health as a share and the client reports points, so rounding
                // may set them one apart: half of 101 is 50.5, shown as 50 or 51. The extra 0.01
                // allows for float error.
                EXPECT_NEAR(seen->GetHp(), actor->hp * actor->status.maxHp, 1.01f);
                // Magic is compared only for the client's own player, and only while he lives.
                if (actor != client->player || !actor->IsAlive()) continue;
                EXPECT_EQ(seen->maxMp, uint32_t(actor->status.maxMp));
                EXPECT_NEAR(seen->GetMp(), actor->mp * actor->status.maxMp, 1.01f);
            }
            Character& character = client->player->character;
            EXPECT_EQ(client->state.player.money, character.Money);
            // An empty place is a null pointer on the server and hash 0 with count 0 on the
            // client, and the two count as equal.
            auto compare = [](const ItemSlot* held, const auto& shown, ItemPosition at) {
                EXPECT_TRUE(shown.GetHash() == (held ? held->Id : 0) && shown.count == (held ? held->Stacked : 0))
                    << int(at.Bag) << " " << int(at.Position);
            };
            for (uint8_t bag = 0; bag <= BagCount; ++bag)
                for (uint8_t place = 0; place < WornPlaces; ++place) {
                    const ItemPosition at{bag, place};
                    compare(character.Items.Find(at), client->state.inventory.At(at), at);
                    // The bank is compared only while the client is in a shop.
                    if (client->state.doing.shopping) compare(character.Bank.Find(at), client->state.bank.At(at), at);
                }
        }
    }

    // Held by pointer so that a client keeps its address when the vector grows: the stage points
    // to its far end, and tests keep references to it while they connect others.
    std::vector<std::unique_ptr<Client>> clients;
};

}

TEST_F(BothSidesTest, WhatRaisesHealthBringsItAlong) {
    Character& warden = Veteran();
    warden.Skills[Hash(L"Tough")] = 5;
    Client& client = Connect(warden);
    stage->peaceful = true;
    Player& player = *client.player;
    EXPECT_EQ(player.hp, 1);
    ExpectAlike("at the start");

    std::vector<int> blows;
    auto heard = client.state.objects.hit.Connect([&](const GUI::Hit& hit) { blows.push_back(hit.hpChange); });
    player.Change(-10, 0);
    client.Exchange();
    EXPECT_EQ(blows, std::vector{-10});

    // Takes half of the health that is left, so that the changes of the maximum below are tried on
    // a share that isn't full.
    player.Change(-player.hp * player.status.maxHp / 2, -20);
    for (bool off : {true, false}) {
        // Moves five worn pieces to the same places of bag 5, and in the second round back again,
        // so the maximum changes both ways.
        for (uint8_t place = 0; place < 5; ++place)
            client.line.Send(off ? ToServer::MoveItem{0, place, 5, place} : ToServer::MoveItem{5, place, 0, place});
        Run(0.1f);
        ExpectAlike(off ? "with the armour off" : "with it on again");
    }
    // Taken before the buffs, with Tough already counted. After the fall the maximum must be
    // exactly this again: the buffs gone, the passive skill kept.
    const float most = player.status.maxHp;
    for (const wchar_t* bundle : {L"Guard", L"Might"}) player.AddBundle(bundle, player);
    Run(3);
    ExpectAlike("with buffs");

    Connect(Hero(L"Una"));
    ExpectAlike("for who comes later");
    player.Kill();
    Run(0.1f);
    ExpectAlike("fallen");
    EXPECT_EQ(player.status.maxHp, most) << "passive skills stay";
    player.Revive(0);
    Run(0.1f);
    ExpectAlike("revived");
}

TEST_F(BothSidesTest, ReagentsAreTakenFromTheFirstStack) {
    Character& lancer = Veteran(Constants::Vire);
    const ItemPosition treats = lancer.Items.FindItem(Hash(L"HoundTreat"))->Position, first{1, 0};
    // Empties place 0 of bag 1, so that the five treats sent there below make a stack that comes
    // before the one they were taken from.
    lancer.Items.Take(first, lancer.Items.Find(first)->Stacked);
    Client& client = Connect(lancer);
    stage->peaceful = true;
    client.line.Send(ToServer::StackItem{treats.Bag, treats.Position, first.Bag, first.Position, 5});
    Run(0.1f);
    for (int cast = 0; cast < 3; ++cast) {
        client.line.Send(ToServer::Cast{Hash(L"Tame")});
        // Gives each cast eight seconds before the next. Three casts at one treat each leave 2 of
        // the 5 in the first stack; taken from the other stack, they would leave all 5.
        Run(8);
    }
    EXPECT_EQ(lancer.Items.Find(first)->Stacked, 2);
    ExpectAlike("after three hounds");
}

TEST_F(BothSidesTest, WhatComesOutOfABoxJoinsItsKind) {
    Client& client = Connect(Hero(), L"Square");
    Bags& bags = client.player->character.Items;
    for (int bottle = 0; bottle < 10; ++bottle) {
        client.player->Give(Hash(L"DriftBottle"));
        Run(0.1f);
    }
    for (const wchar_t* item : {L"HealingPotion", L"RosyMeltGrit"}) {
        EXPECT_GT(bags.Count(Hash(item)), 0);
        // Counts the places that hold the item, not the pieces: one place means that later finds
        // were added to the first stack.
        EXPECT_EQ(std::ranges::count(bags.slots, Hash(item), &ItemSlot::Id), 1);
    }
    ExpectAlike("after ten bottles");
}

TEST_F(BothSidesTest, QuickSlotsComeBackAsTheyWereLeft) {
    Client& client = Connect(Veteran());
    GUI::QuickSlots& quick = client.state.quickSlots;
    auto list = [&] {
        client.line.Send(ToServer::ListQuickSlot{});
        Run(0.1f);
        std::vector<uint32_t> held;
        // Adding the two hashes gives whichever the slot holds, since the other one is 0.
        for (int number = 0; number < 8; ++number)
            held.push_back(quick.GetSkill(number) + quick.GetItem(number).GetHash());
        return held;
    };
    const std::vector<uint32_t> before = list();
    const uint32_t first = quick.GetSkill(1), second = quick.GetSkill(2), potion = Hash(L"HealingPotion");
    ASSERT_TRUE(first && second) << "a veteran's skills";
    quick.RequestMoveQuickSlot(1, 2);
    // Slot 6 gets a skill and then a potion over it, slot 7 a potion and then nothing, so in both
    // the last request must win. The list expected below has slots 1 and 2 exchanged, the potion
    // in 6 and 0 in 7.
    quick.RequestSkillQuickSlot(first, 6);
    for (int number : {6, 7}) quick.CheckAddQuickSlot(client.state.inventory.GetItemSlots(potion).at(0).stack, number);
    quick.RequestClearQuickSlot(7);
    Run(0.1f);
    std::vector<uint32_t> after = before;
    std::swap(after[1], after[2]);
    after[6] = potion;
    after[7] = 0;
    EXPECT_EQ(list(), after);

    // Each of two equal pieces keeps its slot when it is first worn, and when one is appraised.
    const uint32_t sword = Hash(L"LanternSword");
    client.player->Give(sword, 2);
    Run(0.1f);
    for (int number : {6, 7}) quick.CheckAddQuickSlot(client.state.inventory.GetItemSlots(sword).at(0).stack, number);
    Run(0.1f);
    auto expectKept = [&](const char* when) {
        // The second round asks the server for the list first, so it tests what the server
        // remembers and not only what the client still holds.
        for (bool again : {false, true}) {
            if (again) list();
            // Returns to 6 after 7, to show that wearing the second sword hasn't cost the first
            // one its slot.
            for (int number : {6, 7, 6}) {
                quick.UseQuickSlot(number);
                Run(0.1f);
                EXPECT_EQ(client.state.inventory.At({Bags::Worn, Bags::WeaponPlace}), quick.GetItem(number)) << when;
            }
        }
    };
    expectKept("worn");
    GUI::EnchantSystem& anvil = client.state.shop.enchant;
    anvil.SetMode(GUI::EnchantSystem::Appraisal);
    anvil.SetTagetItem(client.state.inventory.GetItemSlots(sword).at(0));
    anvil.RequestEnchant();
    Run(0.1f);
    anvil.SetMode(GUI::EnchantSystem::None);
    EXPECT_NE(quick.GetItem(6).instance, quick.GetItem(7).instance);
    expectKept("appraised");

    const GUI::HeldItem calendar = client.state.inventory.GetItemSlots(Hash(L"LanternCalendar")).at(0);
    quick.CheckAddQuickSlot(calendar.stack, 7);
    Run(0.1f);
    // The same item in the same place with an instance one higher; slot 7 must follow it to the
    // new value.
    client.player->Give(ItemSlot{calendar.stack.GetHash(), calendar.position, 1, calendar.stack.instance + 1});
    Run(0.1f);
    EXPECT_EQ(quick.GetItem(7).instance, calendar.stack.instance + 1) << "with the date of the last present";
}

TEST_F(BothSidesTest, AThousandMovesOfGoodsCountAlike) {
    Client& client = Connect(Veteran(), L"Square");
    GUI::StageState& state = client.state;
    client.line.Send(ToServer::ListBankItem{});
    state.shop.RequestEnterShop(Constants::ComponentShop);
    Run(1);
    // Without this, ExpectAlike would leave out the bank, which half of the moves below may touch.
    ASSERT_TRUE(state.doing.shopping);
    // A fixed seed gives the same moves on each run, so the step number in a failure can be
    // reached again.
    Random random(3);
    // Draws from two neighbouring bags and their first eight places only, so that moves often meet
    // places already in use.
    auto draw = [&](uint8_t bag) { return ItemPosition{uint8_t(bag + random.Next(2)), uint8_t(random.Next(8))}; };
    const wchar_t* goods[] = {L"HealingPotion", L"MagicPotion", L"RosyMeltGrit", L"BrassRing"};
    for (int step = 0; step < 1000; ++step) {
        const ItemPosition own = draw(random.Next(2) ? 1 : 0), other = draw(1), stored = draw(0), next = draw(0);
        const int count = 1 + int(random.Next(9));
        switch (random.Next(8)) {
        case 0: state.inventory.Move(own, other, count); break;
        case 1: state.bank.Deposit(own, stored, count); break;
        case 2: state.bank.Withdraw(stored, own, count); break;
        case 3: state.bank.Move(stored, next, count); break;
        case 4:
            state.shop.SendBuyItem(*GetData().itemInfoManager.Retrieve(goods[random.Next(4)]), uint16_t(count));
            break;
        case 5: state.shop.RequestSell(state.inventory.Hold(other)); break;
        case 6: state.inventory.SendDropItem(state.inventory.Hold(other), 1); break;
        case 7: state.inventory.Use(own); break;
        }
        Run(0.02f);
        ExpectAlike("in between");
        // Stops at the first difference, since the steps after it would only repeat it.
        ASSERT_FALSE(HasFailure()) << step;
    }
}

TEST_F(BothSidesTest, MonstersGrowWithTheParty) {
    Client& client = Connect(Hero());
    stage->peaceful = true;
    auto actors = stage->GetActors();
    Actor& monster = **std::ranges::find(actors, Constants::NonPlayer, &Actor::type);
    monster.Change(-monster.status.maxHp / 2, 0);
    // The share must stay while the maximum grows by a tenth: a monster with 500 of 1000 would
    // then have 550 of 1100.
    const float alone = monster.status.maxHp, share = monster.hp;
    SayWord(*client.player, L"bring Tova");
    Run(0.1f);
    EXPECT_NEAR(monster.status.maxHp, alone * 1.1f, 1);
    EXPECT_NEAR(monster.hp, share, 0.02f);
    ExpectAlike("with Tova");
    stage->Remove(*stage->FindPlayer(Tova.name));
    Run(0.1f);
    EXPECT_EQ(monster.status.maxHp, alone);
    ExpectAlike("alone again");
}

TEST_F(BothSidesTest, WhoStillLoadsOrHasForgottenIsKeptInNoShop) {
    Character& hero = Veteran();
    Client& client = Connect(hero);
    stage->peaceful = true;
    // Una has joined but not entered, so she counts as still loading and her request must not
    // occupy her.
    Player& late = stage->Join(Hero(L"Una"));
    late.Request(ToServer::EnterShop{Constants::RemoteShop});
    EXPECT_FALSE(late.occupied);
    // Goes straight to the server, past the client, which therefore doesn't know that it asked.
    // Once Run brings it the answer it must leave the shop again, and that frees the player on the
    // server.
    client.player->Request(ToServer::EnterShop{Constants::RemoteShop});
    EXPECT_TRUE(client.player->occupied);
    Run(0.1f);
    EXPECT_FALSE(client.player->occupied);
    EXPECT_FALSE(client.state.player.shopping);
}

TEST_F(BothSidesTest, TradesLeaveNothingBehind) {
    Client& client = Connect(Veteran(), L"Square");
    Character& hero = client.player->character;
    const Character& tova = stage->FindPlayer(Tova.name)->character;
    const size_t held = tova.Items.slots.size();
    GUI::TradeState& trade = client.state.trade;
    for (bool settles : {false, true}) {
        trade.RequestTrade(stage->FindPlayer(Tova.name)->serial);
        Run(2);
        ASSERT_EQ(trade.other.items.size(), 1);
        // The answers come late, and something else ends the wait for the first one.
        int offered = 0;
        // Nothing is exchanged inside this loop, so both offers stay on the line and can be
        // counted. Answered is called by hand to end the wait after each, and the second offer
        // must still go out.
        for (const wchar_t* item : {L"HealingPotion", L"MagicPotion"}) {
            trade.RequestAddTradeItem(client.state.inventory.Hold(hero.Items.FindItem(Hash(item))->Position));
            client.state.link.Answered();
            EXPECT_EQ(client.line.sent.size(), ++offered);
        }
        Run(2);
        settles ? trade.RequestReadyToTrade() : trade.Cancel();
        Run(2);
        EXPECT_FALSE(client.state.doing.trading);
        ExpectAlike(settles ? "settled" : "called off");
        // Holds for both ways of ending: Tova has as many places filled after a settled trade as
        // before it.
        EXPECT_EQ(tova.Items.slots.size(), held);
    }
}

}
