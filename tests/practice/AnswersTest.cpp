/*
 * Plays short scenes on a practice server in memory and checks a written record of what the
 * listening players hear. A scene builds its characters, lets them join a stage and calls Listen,
 * because messages sent to a player before that aren't recorded for him. Ask then notes a request,
 * delivers it and steps the server, and the handlers set by Listen add the answers to the same
 * text. Falls, removals and loading are called directly and leave only the messages they cause.
 * ExpectShown closes the record under the scene's name, so the order of requests is part of what
 * is checked.
 */
#include "net/protocol/AllMessages.h"
#include "practice/stage/Match.h"
#include "practice/stage/Mind.h"
#include "tests/practice/Minutes.h"
#include "tests/practice/TopicTest.h"
#include "tests/support/ShownText.h"

namespace Kesk::Vorxen::Practice {

namespace {

constexpr ToServer::Command Right{ToServer::Command::Move, 6};

// All that players are told, by whatever one of them does.
class AnswersTest : public TopicTest {
protected:
    // Fixes the day before a test's own body runs, so that answers that depend on it read the same
    // on each run.
    AnswersTest() {
        server.getToday = [] { return DateTime::Date{2026, 5, 31}; };
    }

    // They hear all that comes now.
    void Listen(std::initializer_list<Player*> players) {
        // Steps before the handlers are set, so what this step still brings these players stays
        // out of the minutes.
        server.Step(0.1f);
        for (Player* player : players) HearAll(*player, FromServer::All());
    }

    // The request is noted before it is delivered, so it stands above its answers, even those sent
    // from within Request itself. With the default of 0 the server still steps once; a longer time
    // is one single step of that length, not many frames.
    template <class Message> void Ask(Player& player, const Message& request, float seconds = 0) {
        minutes.Ask(player.GetName(), request);
        player.Request(request);
        server.Step(seconds);
    }

    void ExpectShown(const char* name) { Tests::ExpectShown(minutes.text, name); }

private:
    // The list is passed only for its type: the fold makes one Hear call for each message type in
    // it. The handlers refer to the player and to this fixture, so none may run after either is
    // gone.
    template <class... Messages> void HearAll(Player& player, Net::Protocol::MessageList<Messages...>) {
        (player.Hear<Messages>([&](const Messages& message) { minutes.Hear(player.GetName(), message); }), ...);
    }

    // One record for all listeners of a test, so answers to several players stand in the order in
    // which they were heard.
    Minutes minutes;
};

}

TEST_F(AnswersTest, ToWhomTheSquareIsNew) {
    stage = server.OpenStage({Hash(SquareGroup), 0});
    Player& ori = stage->Join(Hero());
    // Comes between Join and Enter, so that what the entering itself tells is recorded.
    Listen({&ori});
    stage->Enter(ori);
    ExpectShown("answers-arrival");
}

TEST_F(AnswersTest, OfBagsBankAndShops) {
    Character& hero = Hero();
    Player& ori = Enter(hero, SquareGroup);
    // Una asks for nothing here; she listens so that the minutes also show which answers reach a
    // bystander.
    Listen({&ori, &Enter(Hero(L"Una"), SquareGroup)});
    const uint32_t potion = Hash(Potion), tonic = Hash(L"MagicPotion");
    Ask(ori, ToServer::MoveItem{0, 5, 1, 7});
    Ask(ori, ToServer::MoveItem{1, 7, 0, 5});
    // From here to DropBankItem the requests build on each other: two pieces go from place 0 to
    // place 3 of bag 1, that stack goes to place 2 of the bank, and from there to place 4.
    // Changing one request changes the answers to those after it.
    Ask(ori, ToServer::StackItem{1, 0, 1, 3, 2});
    Ask(ori, ToServer::Bank{{1, 3}, {0, 2}});
    Ask(ori, ToServer::StackBank{1, 0, 0, 2, true, 2});
    Ask(ori, ToServer::MoveBankItem{{0, 2}, {0, 4}});
    Ask(ori, ToServer::StackBankItem{{.tpos = 5, .count = 1}});
    Ask(ori, ToServer::StackBankItem{{.spos = 4, .tpos = 5, .count = 2}});
    Ask(ori, ToServer::StackBank{1, 0, 0, 5, false, 1});
    Ask(ori, ToServer::ListBankItem{});
    Ask(ori, ToServer::DropBankItem{{0, 5}});
    Ask(ori, ToServer::EnterShop{2});
    Ask(ori, Right, 0.1f);
    for (uint16_t count : {uint16_t(3), uint16_t(2)}) Ask(ori, ToServer::Buy{tonic, count});
    Ask(ori, ToServer::Buy{potion, 98});
    Ask(ori, ToServer::Sell{1, 0});
    Ask(ori, ToServer::LeaveShop{});
    Ask(ori, ToServer::DropItem{{1, 1}, 2});
    // Health and magic are shares of the maximum, so 0.2 is a fifth. Both are lowered just before
    // the item is used, so that it has something to restore.
    ori.hp = ori.mp = 0.2f;
    Ask(ori, ToServer::Use{{1, 1}});
    Ask(ori, ToServer::QuickSlot{3, tonic});
    Ask(ori, ToServer::MoveQuickSlot{3, 0});
    Ask(ori, ToServer::ListQuickSlot{});
    // Ends with the whole list and the numbers, so the minutes show what all the changes add up
    // to. SendNumbers is called directly and so has no request above it.
    Ask(ori, ToServer::ListItem{});
    ori.SendNumbers();
    ExpectShown("answers-goods");
}

TEST_F(AnswersTest, OfTheCashShopAndItsItems) {
    Character& hero = Hero();
    // Gives the hero the skill whose hash ForgetfulTea is handed below.
    hero.Skills = {{Hash(L"Tough"), 2}};
    Player& ori = Enter(hero, SquareGroup);
    Listen({&ori, &Enter(Hero(L"Una"), SquareGroup)});
    for (bool presents : {false, true}) Ask(ori, ToServer::ListCashItems{1, presents});
    Ask(ori, ToServer::ListCashItems{2});
    for (int order : {1, 99}) Ask(ori, ToServer::CashItemMove{order});
    Ask(ori, ToServer::CashItemStorage::Push{{1, 1}, {2, 3}});
    // Names the place that the first Push has just asked for, so the answer for a place already
    // claimed is shown too.
    Ask(ori, ToServer::CashItemStorage::Push{{1, 2}, {2, 3}});
    Ask(ori, ToServer::CashItemStorage::List{2});
    Ask(ori, ToServer::CashItemStorage::Pop{{2, 3}, {1, 9}});
    // Uses each item from the same place, bag 1, place 14. The Take afterwards clears what a
    // refused use may leave there, so that the next item finds it free.
    auto use = [&](const wchar_t* item, const std::vector<std::wstring>& arguments) {
        hero.Items.Put({Hash(item), {1, 14}});
        Ask(ori, ToServer::UseItemEx{{1, 14}, arguments});
        hero.Items.Take({1, 14}, 1);
    };
    use(L"HeroPermit", {});
    use(L"Megaphone", {L"ahoy"});
    use(L"Megaphone", {});
    use(L"ForgetfulTea", {Format(L"%u", Hash(L"Tough"))});
    use(L"OblivionTea", {});
    use(L"PedlarsBell", {});
    use(L"SoakedLetter", {});
    use(L"VigilScantCoin", {});
    ExpectShown("answers-cash");

    // Made after the minutes were compared and without Ask, so neither the request nor its answers
    // are in the shown text; the permit's Instance is only checked for not being 0.
    ori.Request(ToServer::CashItemMove{3});
    EXPECT_NE(hero.Items.FindItem(Hash(L"MarketPermit"))->Instance, 0) << "until when it lasts";
}

TEST_F(AnswersTest, OfTheAnvil) {
    Character& hero = Hero();
    hero.Money = 100'000;
    // Replaces all that Hero() put in the bags, so the places named below are known: sword, chest
    // and helm at 0 to 2, grit, oil and putty at 3 to 5.
    hero.Items.slots = {{Hash(L"SteelSword"), {1, 0}}, {Hash(L"TideChest"), {1, 1}}, {Hash(L"LanternHelm"), {1, 2}},
        {Hash(L"RosyMeltGrit"), {1, 3}, 99}, {Hash(L"SmithsOil"), {1, 4}, 9}, {Hash(L"SmithsPutty"), {1, 5}, 9}};
    Player& ori = Enter(hero, SquareGroup);
    Listen({&ori});
    Ask(ori, ToServer::Identify{{1, 1}});
    Ask(ori, ToServer::Identify{{1, 0}});
    // Three tries offer 20 grit each and the light one 10, so 70 of the 99 are asked for. The oil
    // goes 0, 1, 2, which makes 3 of the 9.
    for (uint8_t oil = 0; oil < 3; ++oil) Ask(ori, ToServer::Reinforce{{1, 0}, {{{1, 3}, 20}}, {{{1, 4}, oil}}});
    Ask(ori, ToServer::LightReinforce{{1, 0}, {{{1, 3}, 10}}});
    Ask(ori, ToServer::UseItemEx{{1, 5}, {L"1", L"0"}});
    Ask(ori, ToServer::Alchemy{{1, 0}});
    for (uint8_t place = 0; place < 3; ++place) Ask(ori, ToServer::Extract{{1, place}});
    Ask(ori, ToServer::ListItem{});
    ori.SendNumbers();
    ExpectShown("answers-anvil");
}

TEST_F(AnswersTest, OfStoresAndTrades) {
    Character &hero = Hero(), &guest = Hero(L"Una");
    hero.Items.Put({Hash(L"StallPermit"), {1, 9}});
    hero.Items.Put({Hash(L"BrassRing"), {1, 4}});
    Player &ori = Enter(hero, SquareGroup), &una = Enter(guest, SquareGroup);
    Listen({&ori, &una});
    // After the title come bag, place and price for each piece: 1, 4, 70 offers the ring in bag 1,
    // place 4, for 70. That is why una's bid of 60 below is followed by one of 70.
    Ask(ori, ToServer::UseItemEx{{1, 9}, {L"Rings and cures", L"1", L"0", L"30", L"1", L"4", L"70"}});
    Ask(una, ToServer::PlayerStore::List{ori.serial});
    Ask(una, ToServer::PlayerStore::Buy{ori.serial, {Hash(L"BrassRing"), 1, 0, 60}});
    Ask(una, ToServer::PlayerStore::Buy{ori.serial, {Hash(L"BrassRing"), 1, 0, 70}});
    // Asked while ori's store is still open, with six seconds for whatever follows late; the store
    // is closed only afterwards.
    Ask(una, ToServer::RequestTrade{ori.serial}, 6);
    Ask(ori, ToServer::PlayerStore::Close{});

    // Serial 0 and her own come before ori's, so these odd cases are answered before a trade with
    // him is open.
    for (uint32_t serial : {0u, una.serial, ori.serial}) Ask(una, ToServer::RequestTrade{serial});
    Ask(una, ToServer::AddTradeItem{{1, 0}});
    Ask(una, ToServer::AddTradeItem{{1, 0}});
    Ask(ori, ToServer::AddTradeMoeny{2000});
    // Reads the purse when the request is made, so the sum includes whatever the store has brought
    // in by then.
    Ask(ori, ToServer::AddTradeMoeny{hero.Money});
    Ask(ori, ToServer::ReadyToTrade{}, 1);
    Ask(ori, ToServer::ReadyToTrade{});
    Ask(una, ToServer::ReadyToTrade{});
    Ask(una, ToServer::RequestTrade{ori.serial});
    Ask(ori, ToServer::CancelTrade{});
    for (Player* player : {&ori, &una}) player->SendNumbers();
    ExpectShown("answers-trade");
}

TEST_F(AnswersTest, OfGuilds) {
    namespace Asks = ToServer::KeskGuild;
    Character& hero = Hero();
    hero.Money = 60'000;
    hero.Items.Put({Hash(L"GuildCharter"), {1, 9}});
    Player &ori = Enter(hero, SquareGroup), &una = Enter(Hero(L"Una"), SquareGroup);
    Listen({&ori, &una});
    // Wim plays on another stage of the same server, so the invitations below also try someone who
    // isn't where ori is.
    auto island = server.OpenStage({Hash(IslandGroup), 0});
    Player& wim = island->Join(Hero(L"Wim"));
    island->Enter(wim);
    Listen({&wim});
    for (const wchar_t* name : {L"lanterns", L"Gulls"}) Ask(ori, Asks::ValidateName{name});
    Ask(una, Asks::Create{L"Gulls", L"too poor"});
    for (const wchar_t* name : {L"Lanterns", L"Sea Gulls", L"Gulls", L"Terns"}) Ask(ori, Asks::Create{name, L"ahoy"});
    for (const wchar_t* name : {L"Nobody", L"Tova", L"Wim", L"Una"}) Ask(ori, Asks::Invite{name});
    for (int guild : {2, 2}) Ask(una, Asks::Join{guild});
    Ask(ori, Asks::ListMembers{});
    // Una, who was invited, goes through all requests before ori, who asked for the guild's
    // founding, so the answers to the two can be compared. Master and Kick name Ori, which for him
    // means himself.
    for (Player* player : {&una, &ori}) {
        Ask(*player, Asks::MessageChange{L"all aboard"});
        Ask(*player, Asks::ChangeGradeName{3, L"Gull"});
        Ask(*player, Asks::ChangeGradeAuth{3, 5});
        Ask(*player, Asks::ChangeGrade{L"Una", 3});
        Ask(*player, Asks::ChangeGuildMaster{L"Ori"});
        Ask(*player, Asks::Kick{L"Ori"});
        Ask(*player, Asks::Remove{});
    }
    Ask(ori, ToServer::UseItemEx{{1, 9}});
    Ask(una, Asks::RefreshMyInfo{});
    Ask(ori, Asks::Kick{L"Una"});
    Ask(ori, Asks::Invite{L"Una"});
    Ask(una, Asks::Join{2});
    // Ori asks to leave twice, once before and once after he hands the guild to una.
    Ask(ori, Asks::Leave{});
    Ask(ori, Asks::ChangeGuildMaster{L"Una"});
    Ask(ori, Asks::Leave{});
    Ask(ori, Asks::Invite{L"Una"});
    Ask(una, Asks::Invite{L"Ori"});
    Ask(ori, Asks::InviteReply{L"Una", Asks::InviteReply::Declined});
    Ask(una, Asks::Remove{});
    ExpectShown("answers-guild");
}

TEST_F(AnswersTest, OfQuests) {
    Character& hero = Hero();
    Player& ori = Enter(hero, SquareGroup);
    Listen({&ori});
    const uint32_t jelly = Hash(L"JellyOnTheSteps"), kiln = Hash(L"TheLockedKiln");
    for (uint32_t quest : {1u, jelly, jelly}) Ask(ori, ToServer::Quest::Accept{quest});
    Ask(ori, ToServer::Quest::Complete{jelly});
    // Fills in the progress by hand instead of playing it. Index 0 counts on jelly being first in
    // the list, and further down on kiln having taken its place once jelly is finished.
    hero.Quests[0].Params = {4};
    for (int again = 0; again < 2; ++again) Ask(ori, ToServer::Quest::Complete{jelly});
    Ask(ori, ToServer::Quest::Accept{jelly});
    Ask(ori, ToServer::Quest::Accept{kiln});
    hero.Quests[0].Params = {1};
    Ask(ori, ToServer::Quest::Complete{kiln});
    // The key is put in the bag only after one try without it, so both answers are shown.
    hero.Items.Put({Hash(L"HarbourKey"), {1, 9}});
    for (uint32_t choice : {3, 1}) Ask(ori, ToServer::Quest::Complete{kiln, choice});
    Ask(ori, ToServer::Quest::Accept{Hash(L"NetsToMend")});
    Ask(ori, ToServer::Quest::Drop{Hash(L"NetsToMend")});
    ori.SendNumbers();
    ExpectShown("answers-quests");
}

TEST_F(AnswersTest, OfAnIsland) {
    Character& hero = Hero();
    Player& ori = Enter(hero);
    // Clears the stage of all but ori, so that no one else's doings get into the minutes; the
    // mudgrim is added afterwards and doesn't fight.
    for (Actor* other : stage->GetActors())
        if (other != &ori) stage->Remove(*other, true);
    Actor& mudgrim = *stage->Spawn(L"Mudgrim", ori.position + Math::Vector3{50, 0, 0}, Seat::Monsters);
    mudgrim.mind->fights = false;
    Listen({&ori});
    Player& una = Enter(Veteran(Constants::Dod));
    Listen({&una});
    una.Kill(&mudgrim);
    Ask(una, ToServer::Revive{}, 2);
    for (auto blow : {ToServer::Command::AttackA, ToServer::Command::AttackB}) Ask(ori, ToServer::Command{blow}, 2);
    for (int spell = 0; spell < 2; ++spell) Ask(una, ToServer::Cast{Hash(L"Fireball")}, 1.2f);
    Ask(ori, ToServer::DropItem{{1, 0}, 2}, 1);
    for (int coin = 0; coin < 2; ++coin) {
        // Stands inside the loop because una must have fallen again before each coin.
        una.Kill();
        Ask(una, ToServer::InstantCoinRevive{});
    }
    hero.Items.Put({Hash(L"VigilScantCoin"), {1, 9}, 2});
    for (int coin = 0; coin < 2; ++coin) Ask(ori, ToServer::UseItemEx{{1, 9}, {std::to_wstring(una.serial)}});
    // Puts ori there directly; the step that follows gives the stage the chance to notice where he
    // is.
    ori.position = stage->info.LocationCenters.at(0);
    server.Step(0.1f);
    ExpectShown("answers-island");
}

TEST_F(AnswersTest, OfABattleground) {
    stage = server.OpenStage({Hash(L"Breakwater"), 0});
    // The rules are set before anyone joins. Ori and Una are named to the match; Wim, and later
    // Ada, are not, and take seats marked true.
    stage->rules = std::make_unique<Match>(*stage, Match::Limits{3, 60}, std::set<std::wstring>{L"Ori", L"Una"});
    auto join = [&](const std::wstring& name, Seat seat) {
        Player& player = stage->Join(Hero(name), seat);
        Listen({&player});
        return &player;
    };
    Player *ori = join(L"Ori", {1}), *una = join(L"Una", {2}), *wim = join(L"Wim", {1, true});
    // All are reported half loaded before the first is done, and una is the last of the three to
    // finish.
    for (float progress : {0.5f, 1.f})
        for (Player* player : {wim, ori, una}) stage->rules->Loading(*player, progress);
    server.Step(3.1f);
    una->Kill(ori);
    Ask(*una, ToServer::Revive{}, 1);
    ori->Kill();
    server.Step(10.5f);
    stage->rules->Loading(*join(L"Ada", {2, true}), 1);
    stage->Remove(*wim);
    // The comma keeps both calls in the loop, so 10.5 seconds pass after each fall. With the one
    // above, una falls to ori three times, as many as the first of the match's limits.
    for (int fall = 0; fall < 2; ++fall) una->Kill(ori), server.Step(10.5f);
    ExpectShown("answers-battleground");
}

TEST_F(AnswersTest, OfVotesAndInvitations) {
    using enum ToServer::RequestVoting::Kind;
    Player &ori = Enter(Hero()), &una = Enter(Hero(L"Una")), &wim = Enter(Hero(L"Wim"));
    stage->peaceful = true;
    Listen({&ori, &una, &wim});
    Ask(ori, ToServer::RequestVoting{ChangeStage, {Hash(IslandGroup), 1}});
    Ask(una, ToServer::RequestVoting{MissionClear, {Hash(IslandGroup), 0}});
    // Una votes twice before wim votes at all, so a doubled vote is answered too.
    for (Player* player : {&una, &una, &wim}) Ask(*player, ToServer::Vote{1});
    Ask(una, ToServer::RequestVoting{Kick, {}, L"Wim"});
    Ask(ori, ToServer::Vote{0});
    // The same request with the name in small letters; this time ori votes 1 instead of 0.
    Ask(una, ToServer::RequestVoting{Kick, {}, L"wim"});
    Ask(ori, ToServer::Vote{1});
    stage->Remove(wim);
    SayWord(ori, L"ask team");
    // The second Accept comes when the invitation has already been answered.
    for (int time = 0; time < 2; ++time) Ask(ori, ToServer::Accept{1});
    SayWord(ori, L"ask vote");
    Ask(ori, ToServer::Vote{0}, 1);
    ExpectShown("answers-votes");
}

}
