/*
 * Checks that a key or a click reaches just the expected taker while several things are open. Open
 * brings up each thing by name, and Look records what a player can see as a map from names to
 * short texts. A key is judged by comparing Look before and after it: the names whose text has
 * changed are those that heard it.
 */
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/clientlogic/item/TradeState.h"
#include "gui/slots/Cursor.h"
#include "tests/hostile/WholeStageTest.h"

#include <CEGUI/InputEvent.h>

namespace Kesk::Tests {

using namespace Vorxen::VorxenUIForCEGUI;

// Who hears of a key or a click while several things are open.
struct OneTakerTest : WholeStageTest {
    // What a player can tell apart, by name.
    std::map<std::string, std::wstring> Look() {
        std::map<std::string, std::wstring> seen;
        auto is = [](bool yes) { return std::wstring(yes ? L"yes" : L"no"); };
        int questions = 0;
        // Counted by the start of the name, so several questions at once can be told from one.
        for (size_t i = 0; i < gui->GetRoot().Get()->getChildCount(); ++i)
            questions += View(gui->GetRoot().Get()->getChildAtIdx(i)).GetProperty(L"Name").starts_with(Question);
        seen["box"] = GetBoxText();
        seen["question"] = std::to_wstring(questions);
        // Two answers in one text: "yesno" is an open trade not yet agreed to. Agreeing therefore
        // shows as a change of "trade" even though the window stays.
        seen["trade"] = is(state->doing.trading) + is(state->trade.own.ready);
        seen["line"] = is(At(L"ChattingDlg/ChattingEdit").IsVisible());
        seen["carried"] = is(Cursor::Get());
        for (auto [name, layout] : std::initializer_list<std::pair<const char*, const wchar_t*>>{
                 {"bag", L"MirvoInventory"}, {"quests", L"QuestList"}, {"hero", L"CharacterInfo"},
                 {"chart", L"MirvoStageSelectBase"}, {"store", L"PlayerStore"}, {"menu", L"MenuPopup"}})
            seen[name] = is(At(layout).IsVisible());
        seen["quick menu"] = is(state->doing.quickPopup);
        seen["money"] = is(FindMoneyDialog().IsVisible());
        return seen;
    }

    View FindMoneyDialog() {
        for (size_t i = 0; i < GetScreen().Get()->getChildCount(); ++i)
            if (View child = GetScreen().Get()->getChildAtIdx(i);
                child.IsVisible() && child.GetProperty(L"Name").starts_with(L"MirvoMoneyDlg"))
                return child;
        return {};
    }

    // "money" and "aside" click inside the trade window, so "trade" must be opened before them. A
    // name found in no branch opens nothing.
    void Open(const std::string& what) {
        static const std::map<std::string, const wchar_t*> commands{{"bag", L"Inventory"}, {"quests", L"MissionInfo"},
            {"hero", L"StateInfo"}, {"chart", L"SelectStage"}, {"quick menu", L"QuickMotion"}, {"line", L"Enter"}};
        if (auto* command = Find(commands, what)) gui->ProcessCommand(*command);
        else if (what == "box") state->notices.Box(L"NotEnoughMoney");
        else if (what == "question") Say(L".ask team");
        else if (what == "trade") {
            Say(L".ask trade");
            // Waits for the other side's money and until agreeing is allowed, so that a later F1
            // can take effect.
            EXPECT_TRUE(Comes([&] { return state->trade.other.money && state->trade.MayAgree(); }));
        } else if (what == "money") Click(At(L"Trade/MyTradeWindow/MoneySettingButton"));
        else if (what == "aside") Click(At(L"Trade/MyTradeWindow/Name"));
        else if (what == "store") state->store.ListPlayerStore(state->objects.FindPlayer(L"Bram")->serial);
        Run(0.3f);
    }
};

TEST_F(OneTakerTest, OfEveryKey) {
    constexpr int I = CEGUI::Key::I, Five = Event::One + 4;
    const struct {
        std::vector<std::string> open;
        std::vector<std::pair<int, std::string>> keys; // and who has heard each, one after the other
    } cases[] = {
        {{"trade", "question", "box"}, {{Event::F1, "box"}, {Event::F1, "trade"}}},
        {{"question", "trade"}, {{Event::F2, "bagboxtrade"}, {Event::F1, "box"}, {Event::F1, "question"}}},
        {{"trade", "money"}, {{Five, ""}, {I, ""}, {Event::Escape, "money"}}},
        {{"trade", "money", "aside"}, {{I, ""}, {Event::Escape, "money"}}},
        {{"trade", "line"}, {{I, ""}, {Event::Escape, "line"}, {Event::Enter, "line"}}},
        {{"bag", "line"}, {{I, ""}, {Event::Enter, "line"}, {I, "bag"}}},
        {{"quests", "box"}, {{I, ""}, {Event::Enter, "box"}, {Event::Enter, "line"}}},
        {{"quests", "quick menu"}, {{Event::Escape, "quick menu"}, {Event::Escape, "quests"}, {Event::Escape, "menu"}}},
        {{"store", "chart"}, {{Event::Escape, "chart"}, {Event::Escape, ""}}},
    };
    for (const auto& [open, keys] : cases) {
        // Each case starts from a fresh arrival, so nothing opened before can take its keys.
        Arrive(L"square", 1);
        std::string situation;
        for (const std::string& what : open) Open(what), situation += what + " ";
        for (auto [key, taker] : keys) {
            auto before = Look();
            Press(key);
            std::string heard;
            // The map is sorted by name, so takers are joined alphabetically: bag, box and trade
            // changing together give "bagboxtrade", whatever order they were opened in.
            for (const auto& [name, look] : Look())
                if (look != before[name]) heard += name;
            EXPECT_EQ(heard, taker) << situation << "key " << key;
        }
        Save(L"taker-" + StringUtil::FromUtf8(open.back()));
    }
}

TEST_F(OneTakerTest, OfEveryClick) {
    Arrive();
    int clicks = 0;
    auto heard = gui->clicked.Connect([&](const auto&) { ++clicks; });
    Open("bag");
    // A point on the hero himself, 30 below his head.
    const Math::Vector2 him = gui->ToScreen(Me().serial, L"Head") + Math::Vector2{0, 30};
    Drag(Middle(At(L"MirvoInventory/IconSlotGroup/Slot1")), him);
    Save(L"taker-click");
    EXPECT_FALSE(Cursor::Get());
    // The release of a dragged item must not count as a click on the player under it as well.
    EXPECT_EQ(clicks, 0) << "he only hears of the item";
    Press(Event::Escape);
    // The same point with nothing carried: the click now counts, which proves that the zero above
    // was not due to a missed target.
    Click(him);
    EXPECT_EQ(clicks, 1);
}

}
