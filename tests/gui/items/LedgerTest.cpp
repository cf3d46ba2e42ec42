/*
 * Plays two clients at random against one practice stage and checks after each round that client
 * and server hold the same goods. What a client and the stage send lies in a pair of fake servers
 * until Exchange carries it across, so both clients act on news that may be stale. A single random
 * generator drives the choices, and what a client is doing at the moment decides which of them are
 * open to it. The loop empties the lines, compares, acts, then advances time. A separate test
 * checks that the shop's lists of goods survive the clearing of loaded records.
 */
#include "Info/InfoDatabase.h"
#include "Info/Loader.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/clientlogic/item/TradeState.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/PlayerStore.h"
#include "net/protocol/stage/Trade.h"
#include "practice/stage/Stage.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"
#include "tests/fakeserver/FakeServer.h"
#include "tests/gui/items/Goods.h"
#include "tests/support/Support.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

namespace {

// A client's rules, joined to its player on the server by a line that carries something only when it is told to.
struct Client {
    // The stage gets the address of far while player is being initialized. That works because
    // members are built in the order of their declaration, and far stands before player.
    Client(Practice::Stage& stage, Practice::Character& character)
        : character(character), player(stage.Join(character, {}, &far)) {
        state.BeginStage(character.Info.CharacterName, stage.location);
        near.Tell(FromServer::CharacterInfo{
            .classtype = uint32_t(character.Info.ClassType), .level = 20, .pvpLevel = 1, .money = character.Money});
        // Both requests wait in near until the first Exchange, by which time the player has
        // entered the stage.
        state.link.Send(ToServer::ListItem{});
        state.link.Send(ToServer::ListBankItem{});
        stage.Enter(player);
    }

    // The body runs before the members are destroyed, so the player leaves the stage while far
    // still exists. The stage must outlive its clients.
    ~Client() {
        player.stage.Remove(player);
        player.stage.Sweep();
    }

    // Takes the frames out before parsing them, so whatever is sent meanwhile waits for the next
    // call. Returns whether there was anything to carry.
    static bool Carry(Tests::FakeServer& from, Tests::FakeServer& to) {
        auto frames = std::exchange(from.sent, {});
        for (auto& frame : frames) to.GetParser().Parse(frame);
        return !frames.empty();
    }

    // A single | carries both ways even when the first had something; || would skip the second.
    bool Exchange() { return Carry(near, far) | Carry(far, near); }

    Tests::FakeServer near, far;
    Session session;
    StageState state{near, session};
    Practice::Character& character;
    Practice::Player& player;
    // Declared last and so destroyed first: the handler is gone before the state it refers to.
    std::shared_ptr<void> bell =
        state.inventory.uses[L"Store"].Connect([this](const HeldItem& item) { state.shop.CallRemoteShop(item); });
};

// Two players who do with their goods whatever comes into their heads.
class LedgerTest : public Tests::StateTest {
protected:
    // From 0 to count - 1, so !Draw(6) is true one time in six. A count of 0 would divide by zero.
    int Draw(int count) { return int(random() % count); }

    ItemPosition AnyPlace() {
        return Draw(8) ? ItemPosition{uint8_t(1 + Draw(3)), uint8_t(Draw(16))} : ItemPosition{0, uint8_t(Draw(12))};
    }
    // Draw(8) / 7 is 1 only for a 7, so one place in eight lies in the second part.
    ItemPosition AnyBankPlace() { return {uint8_t(Draw(8) / 7), uint8_t(Draw(6))}; }

    // One time in ten, or when nothing fits, this takes a random place instead, without asking
    // wanted. The result may then be empty or of another kind, so that callers also try requests
    // that ought to be refused.
    HeldItem AnyItem(StageState& own, std::function<bool(const ItemInfo&)> wanted = {}) {
        auto items = own.inventory.GetItemSlots();
        if (wanted) std::erase_if(items, [&](const HeldItem& item) { return !wanted(*item.stack.info); });
        return items.empty() || !Draw(10) ? own.inventory.Hold(AnyPlace()) : items[Draw(int(items.size()))];
    }

    HeldItem Find(StageState& own, const wchar_t* id) {
        return AnyItem(own, [=](const ItemInfo& item) { return item.Id.text == id; });
    }

    // The order of the questions matters: Enchant gets whatever shopping is neither with a
    // merchant nor at the bank, and Roam only those with nothing else under way. Leaving the shop
    // and moving an item come on top, so goods also shift in the middle of a trade or an
    // enchantment.
    void Act(Client& client, Client& other) {
        StageState& own = client.state;
        if (own.doing.trading) Trade(own);
        else if (own.store.GetRole() != PlayerStore::None) KeepStore(own);
        else if (own.shop.IsMerchant()) Shop(own);
        else if (own.shop.GetType() == Constants::Bank) Bank(own);
        else if (own.doing.shopping) Enchant(own);
        else Roam(client, other);
        if (own.doing.shopping && !Draw(15)) own.shop.RequestLeaveShop();
        if (!Draw(6)) own.inventory.Move(AnyItem(own).position, AnyPlace(), Draw(2) ? 99 : 1 + Draw(9));
    }

    void Roam(Client& client, Client& other) {
        StageState& own = client.state;
        constexpr const wchar_t* Finds[] = {L"HealingPotion", L"TideChest", L"LanternHelm", L"IronSword",
            L"RosyMeltGrit", L"MurkleJelly", L"StallPermit", L"DriftBottle"};
        switch (Draw(9)) {
        case 0: own.inventory.Use(AnyItem(own).position); break;
        case 1: own.inventory.SendDropItem(AnyItem(own), 1 + Draw(3)); break;
        case 2: own.trade.RequestTrade(other.player.serial); break;
        case 3: own.inventory.Use(Find(own, L"StallPermit").position); break;
        case 4:
        case 5: own.store.ListPlayerStore(other.player.serial); break;
        case 6: own.shop.RequestEnterShop(std::array{0, 1, 5, 8}[Draw(4)]); break;
        default:
            // The gift is made on the server's side, and the client learns of it only through the
            // line. The stack made here serves to read MaxCnt: things that don't stack come
            // singly, others 1 to 20 at a time.
            const uint32_t found = StringUtil::Hash(Finds[Draw(std::size(Finds))]);
            client.player.Give(found, MakeStack(found, 1, 0).info->MaxCnt > 1 ? 1 + Draw(20) : 1);
        }
    }

    // Of twelve draws, 0 to 3 add an item, 4 offers money, 5 to 10 declare readiness and 11
    // cancels. Readiness weighs most because a trade needs it from both players before one of them
    // cancels.
    void Trade(StageState& own) {
        int choice = Draw(12);
        if (choice < 4) own.trade.RequestAddTradeItem(AnyItem(own));
        else if (choice < 5) own.trade.RequestTradeMoney(Draw(3000));
        else if (choice < 11) own.trade.RequestReadyToTrade();
        else own.trade.Cancel();
    }

    // An owner closes one time in 25 and others one time in 5, so a store stays open long enough
    // to be stocked, priced and visited.
    void KeepStore(StageState& own) {
        PlayerStore& store = own.store;
        const size_t slot = Draw(3);
        const HeldItem item = AnyItem(own);
        if (!Draw(store.IsOwn() ? 25 : 5)) store.ClosePlayerStore();
        else if (store.GetRole() == PlayerStore::Visiting) store.Buy(PlayerStore::Good(store.GetGoods()[slot]));
        else if (!Draw(5)) store.OpenPlayerStore(L"Odds");
        else if (!Draw(5)) store.DropItem(slot);
        else if (store.AddSellItem(slot, item, item.stack.count)) store.SetPrice(slot, Draw(2000));
    }

    void Shop(StageState& own) {
        // Before ::, the name Shop means the class, although this method bears it too. The list
        // must not be empty, as its size goes to Draw.
        const auto& goods = Shop::GetGoods(Draw(3) ? Shop::Remote : 0);
        if (Draw(2)) own.shop.SendBuyItem(*goods[Draw(int(goods.size()))], 1);
        else own.shop.RequestSell(AnyItem(own));
    }

    void Bank(StageState& own) {
        const int count = Draw(2) ? 99 : 1 + Draw(9), choice = Draw(3);
        if (choice == 0) own.bank.Deposit(AnyItem(own).position, AnyBankPlace(), count);
        if (choice == 1) own.bank.Withdraw(AnyBankPlace(), AnyPlace(), count);
        if (choice == 2) own.bank.Move(AnyBankPlace(), AnyBankPlace(), count);
    }

    void Enchant(StageState& own) {
        using enum EnchantSystem::Mode;
        // The mode is set first, since the choice of target reads it back.
        EnchantSystem& anvil = own.shop.enchant;
        anvil.SetMode(std::array{Reinforcement, Reinforcement, LightReinforcement, Extraction, Appraisal, Alchemy,
            RestoreAppraisal}[Draw(7)]);
        anvil.SetTagetItem(
            anvil.GetMode() == Alchemy ? Find(own, L"MurkleJelly") : AnyItem(own, [](const ItemInfo& item) {
                return item.ItemType == ItemInfo::Equipment;
            }));
        // Draw(3) may give 0, so an attempt without oil is played too.
        anvil.AddCatalystItem(Find(own, L"SmithsOil"), Draw(3));
        anvil.AddRestoreItem(Find(own, L"SmithsPutty"), 1);
        anvil.RequestEnchant();
    }

    Tests::TemporaryFolder folder;
    Practice::Realm realm{L"characters.xml"};
    // With the flag at its default of 0 the seed is 17, so a failure comes back at the same step.
    std::mt19937 random{unsigned(17 + GTEST_FLAG_GET(random_seed))}; // --gtest_random_seed plays another game
};

TEST_F(LedgerTest, ClientsAndServerAgreeAfterEveryStep) {
    auto stage = realm.OpenStage({StringUtil::Hash(Practice::SquareGroup), 0});
    stage->Remove(*stage->FindPlayer(L"Bram")); // he would buy the stores empty
    realm.characters.GetAccount(Practice::VeteranAccount);
    // The clients are built in place, never copied, because the stage keeps the address of each
    // one's far end.
    Client clients[] = {{*stage, *realm.characters.Find(L"Aldric")}, {*stage, *realm.characters.Find(L"Borga")}};

    // Counts only what reaches the first client. A kind enters the map when it first happens, so
    // sawAll asks for all 11 keys as well as for 3 of each; another counter here must raise that
    // number.
    std::map<std::string, int> seen;
    Kesk::Net::Bindings counting(clients[0].near.GetParser());
    counting.On<FromServer::Trade>([&](const auto& m) { ++seen[m.Result == 1 ? "trades" : "failed trades"]; });
    counting.On<FromServer::Buy>([&](const auto&) { ++seen["purchases"]; });
    counting.On<FromServer::Sell>([&](const auto&) { ++seen["sales"]; });
    counting.On<FromServer::StackItem>([&](const auto&) { ++seen["splits"]; });
    counting.On<FromServer::StackBank>([&](const auto&) { ++seen["deposits"]; });
    counting.On<FromServer::UseItem>([&](const auto&) { ++seen["uses"]; });
    counting.On<FromServer::EquipItem>([&](const auto&) { ++seen["changes of clothes"]; });
    counting.On<FromServer::PlayerStore::Buy>([&](const auto&) { ++seen["store sales"]; });
    auto enchanted = clients[0].state.shop.enchant.finished.Connect([&](const auto&) { ++seen["enchantments"]; });
    auto refused = clients[0].state.notices.box.Connect([&](const auto&) { ++seen["refusals"]; });

    auto sawAll = [&] {
        return seen.size() == 11 && std::ranges::all_of(seen, [](const auto& kind) { return kind.second >= 3; });
    };
    // Plays at least 6000 steps, then goes on until each kind has been seen three times. At 60,000
    // it gives up and prints the counts.
    for (int step = 0; step < 6000 || !sawAll(); ++step) {
        ASSERT_LT(step, 60'000) << testing::PrintToString(seen);
        // Repeats until neither client has anything to carry, as an answer may call forth another
        // message. Only then can the two sides be compared, and no request may still be waiting.
        while (clients[0].Exchange() | clients[1].Exchange()) {}
        for (Client& client : clients) {
            ASSERT_TRUE(Agree(client.state, client.character)) << "at step " << step;
            ASSERT_FALSE(client.state.link.IsWaiting()) << "at step " << step;
        }
        // Both act before either hears of the other, and sometimes twice.
        for (int turn = 2 + !Draw(4); turn--;) Act(clients[turn % 2], clients[1 - turn % 2]);
        for (Client& client : clients) client.state.Update(1);
        stage->Step(1);
    }
}

}

TEST(Shop, ItsGoodsOutlastTheRecordsOfAStage) {
    Tests::TemporaryFolder folder;
    Resource::ResourceInstance().AddSearchPath((Tests::SourceFolder() / "data").wstring());
    std::filesystem::create_directories("Database");
    std::filesystem::create_directories("Display/Database");
    // The records are read from XML and written out as caches first; the settings are switched off
    // only afterwards, for the lookups below.
    Database::Loader load(Database::Loader::Xml);
    Database::InfoDatabase(load).WriteCaches(L".");
    MirvoBase::DisplayDatabase().WriteCaches(L".");
    for (auto setting : {L"forceXmlData", L"fullLoading"}) Config::ConfigInstance().Set(L"database", setting, L"0");

    // Asks for the goods anew and follows their pointers, so a record that went away with the
    // clearing would show. The names are joined in order, which makes a changed order count as a
    // difference too.
    auto getNames = [] {
        std::wstring names;
        for (const ItemInfo* item : Shop::GetGoods(Shop::Remote)) names += item->Id.text + L' ';
        return names;
    };
    const std::wstring names = getNames();
    for (int stage = 0; stage < 3; ++stage) Database::DatabaseInstance().ClearLoadedInfos();
    EXPECT_EQ(getNames(), names);
    // Two empty lists would also be equal, so the comparison proves something only if there were
    // goods.
    EXPECT_FALSE(names.empty());
}

}
