/*
 * Leads one hero through a trade, an invitation, a journey to an island, a potion and a quest, all
 * in one run of the client. Each step starts with input or with a word said on the server, then
 * waits for the windows to show the result, and several compare it with the server's own state.
 * The steps build on each other: the trade needs the second player, and the potion and the kill
 * need the island. Warnings are gathered over the whole run and must be none.
 */
#include "net/protocol/stage/Trade.h"
#include "practice/stage/Mind.h"
#include "runtime/locale/Locale.h"
#include "tests/client/PlayTest.h"
#include "tests/support/Warnings.h"

#include <SDL_events.h>

namespace Kesk::Vorxen::Mirvo {

using namespace Net::Protocol::Stage;
using StringUtil::Hash;

// The five roads of docs/stage.md, seen only from outside: by mouse and keys, in the windows and on the server.
class RoadsTest : public PlayTest {
protected:
    // Goes through SDL's queue and not through Send, so it counts the event in sent itself. The
    // frame after each event keeps press and release apart.
    void Tap(SDL_Scancode key) {
        for (SDL_EventType type : {SDL_KEYDOWN, SDL_KEYUP}) {
            SDL_Event event{type};
            event.key.keysym.scancode = key;
            SDL_PushEvent(&event);
            ++sent;
            Frame();
        }
    }

    bool Shows(const std::wstring& path, const std::wstring& text) {
        return Comes([&] { return bool(FindText(Find(path), text)); });
    }

    Practice::Player& APlayerComes(Practice::Player& me) {
        Practice::Character& character = *server->characters.Create(L"other", L"Fenn", Constants::Vire);
        // ATrade later offers the item at this place, {1, 0}.
        character.Items.slots = {{Hash(L"BrassRing"), {1, 0}, 1}};
        Practice::Player& other = me.stage.Join(character);
        other.position = me.position + Math::Vector3{90, 0, 0};
        me.stage.Enter(other);
        float right = 0;
        EXPECT_TRUE(Comes([&] { // wherever the camera shows the player
            if (FindText(Find(L"ContextMenuDlg"), L"Fenn")) return true;
            // The right click moves on by 20 each round, over x from 580 to 780, then back to 560,
            // until the menu names Fenn.
            right = std::fmod(right + 20, 240.f);
            Drag({560 + right, 370}, {560 + right, 370}, true);
            return false;
        }));
        return other;
    }

    void ATrade(Practice::Player& me, Practice::Player& other) {
        Click(
            FindText(Find(L"ContextMenuDlg"), Locale::LocalizeText(L"$UI.Stage.DlgButton.BtnSelectChar_OfferTrade$")));
        AwaitButton(L"Stage/Trade");
        // Place 7 counts from zero, so the potions show up in Slot8.
        me.Give({Hash(L"MagicPotion"), {1, 7}, 3});
        const std::wstring slot = L"Stage/MirvoInventory/IconSlotGroup/Slot8";
        ASSERT_TRUE(Shows(slot, L"3"));
        Drag(Middle(Find(slot)), Middle(Find(L"Stage/Trade/MyTradeWindow/Slots/Slot1")));
        ASSERT_TRUE(Shows(L"Stage/Trade/MyTradeWindow/Slots", L"3"));
        // The other player has no client; his requests go straight to the server.
        other.Request(ToServer::AddTradeItem{{1, 0}});
        // The button has to be seen disabled first, or the next wait could be met by its state
        // from before the offer changed.
        ASSERT_TRUE(Comes([] { return !Find(L"Stage/Trade/OKButton").IsEnabled(); })) << "he has to see it first";
        AwaitButton(L"Stage/Trade/OKButton");
        // He is ready first, so the click below completes the trade.
        other.Request(ToServer::ReadyToTrade{});
        Click(L"Stage/Trade/OKButton");
        ASSERT_TRUE(Comes([] { return !Find(L"Stage/Trade").IsVisible(); }));
        EXPECT_TRUE(AwaitMessage().starts_with(L"You traded with Fenn."));
        EXPECT_FALSE(Find(L"Stage/MirvoInventory").IsVisible());
        EXPECT_EQ(me.character.Items.Count(Hash(L"BrassRing")), 1u);
        EXPECT_EQ(other.character.Items.Count(Hash(L"MagicPotion")), 3u);
    }

    void AnInvitation(Practice::Player& me) {
        Practice::SayWord(me, L".ask team");
        Click(L"Stage/MirvoVoteApplicationPrograssPopup/OkButton");
        EXPECT_TRUE(Shows(L"Stage/MainPartyList", L"Tova"));
    }

    void APotion(Practice::Player& me) {
        const std::wstring slot = L"Stage/MainQuickSlot/NormalSlot10";
        ASSERT_TRUE(Shows(slot, L"5"));
        // Hurts him first, so that the potion has something to heal.
        me.Change(-me.status.maxHp * 0.7f, 0);
        const float hurt = me.hp;
        Tap(SDL_SCANCODE_0);
        EXPECT_TRUE(Shows(slot, L"4"));
        EXPECT_GT(me.hp, hurt + 0.2f);
    }

    void AKillEndsAQuest(Practice::Player& me) {
        const View title = AwaitButton(L"Stage/QuestProgressDlg/Quest0"),
                   lines = Find(L"Stage/QuestProgressDlg/Lines0");
        // Kept to compare with, as the end of the quest shows in a changed title.
        const std::wstring running = title.GetText();
        EXPECT_NE(lines.GetText().find(L"3 / 4"), std::wstring::npos) << StringUtil::ToUtf8(lines.GetText());
        Practice::Actor& prey = *me.stage.Spawn(L"Murkle", me.position + me.direction * 45, Practice::Seat::Monsters);
        // Without a mind and with hardly any life, the prey stands where it was put, in front of
        // the hero, and one blow is enough.
        prey.mind.reset();
        prey.hp = 0.01f;
        Tap(SDL_SCANCODE_Z);
        EXPECT_TRUE(Comes([&] { return title.GetText() != running; }));
        EXPECT_NE(lines.GetText().find(L"4 / 4"), std::wstring::npos) << StringUtil::ToUtf8(lines.GetText());
        EXPECT_EQ(me.character.Quests.at(0).Params[0], 4u);
    }
};

TEST_F(RoadsTest, AllFiveLeadThroughTheWholeClient) {
    Tests::Warnings warnings;
    Go(SquarePage);
    // The hero exists only after Go has created him, and the quest has to be there before he
    // enters. It starts at 3, so one kill makes 4 of 4.
    server->characters.Find(L"Wanderer")->Quests = {{Hash(L"JellyOnTheSteps"), 0, {3}}};
    GUIManager::Instance().GetSession().hero.tickedQuests = {Hash(L"JellyOnTheSteps")};
    Practice::Player& me = EnterSquare();
    Press(CEGUI::Key::Escape); // the letter that greets a new hero
    ASSERT_NO_FATAL_FAILURE(ATrade(me, APlayerComes(me)));
    AnInvitation(me);

    Practice::SayWord(me, L".go NormalScenario 0");
    // The hero still stands in the square at first, which would satisfy AwaitArrival at once.
    ASSERT_TRUE(Comes([&] { return FindHero() && !FindHero()->stage.IsSquare(); }));
    // Asked for anew, since the player on the island need not be the object from the square.
    Practice::Player& fighter = AwaitArrival();
    APotion(fighter);
    AKillEndsAQuest(fighter);
    Save(L"roads");
    EXPECT_EQ(Tests::Join(warnings.Take()), "");
}

}
