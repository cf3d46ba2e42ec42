/*
 * Lets a monkey act on an open stage or shop and then checks that a player could go on. Each round
 * opens windows, acts up to 100 times, closes everything with CloseAll, and compares the state
 * with the hero by GUI::Agree. A round in which the monkey has left the place is not compared, and
 * the next one enters again.
 */
#include "gui/clientlogic/item/Shop.h"
#include "tests/gui/items/Goods.h"
#include "tests/hostile/WholeStageTest.h"

namespace Kesk::Tests {

using namespace Vorxen;
using VorxenUIForCEGUI::Event;

struct MonkeyTest : WholeStageTest {
    // The game would follow such a request into another place; here nobody does.
    bool HasLeft() {
        return !gui || std::ranges::any_of(requests, [](const std::wstring& request) {
            return request.starts_with(L"GameOver") || request.starts_with(L"GoTo") ||
                   request.starts_with(L"CreateStage") || request.find(L"Join") != request.npos;
        });
    }

    // Dereferences gui, so HasLeft must be asked first.
    bool IsFree() { return !gui->IsInputLocked() && !state->link.IsWaiting() && GetBoxText().empty(); }

    // As a player would who wants to play on.
    void CloseAll() {
        for (int tries = 0; tries < 30 && !HasLeft() && !IsFree(); ++tries) {
            // A box gets F1 and F2 by turns, as one answer may only lead to another box; without a
            // box it is always F2.
            Press(GetBoxText().empty() || tries % 2 ? Event::F2 : Event::F1);
            VorxenUIForCEGUI::ReleaseKeyboard();
            Run();
            if (!HasLeft() && !IsFree()) Press(Event::Escape);
            if (tries < 10) continue; // Esc does nothing while a player's store is open
            // The state is checked again before each click, since the one before may have closed
            // the last window or left the place.
            for (Math::Vector2 button : monkey.FindCloseButtons())
                if (!HasLeft() && !IsFree()) Click(button);
        }
    }
};

INSTANTIATE_TEST_SUITE_P(, MonkeyTest, testing::Values("square", "shop", "000101"));

TEST_P(MonkeyTest, LeavesTheKeysFreeAndTheBagsTrue) {
    const bool shops = GetParam() == std::string("shop");
    const std::wstring stage = shops ? L"square" : StringUtil::FromUtf8(GetParam());
    Arrive(stage);
    int checked = 0, actions = 0;
    for (int round = 0; round < Dice::Length(4); ++round) {
        SCOPED_TRACE(round);
        if (HasLeft()) {
            requests.clear();
            Enter(stage);
        }
        if (shops) gui->ProcessCommand(Format(L"OpenShopArea %d", std::array{0, 5, 1, 8}[round % 4]));
        else OpenWindows();
        Run();
        for (int count = 0; count < 100 && !HasLeft(); ++count, ++actions) Act();
        Draw();
        CloseAll();
        if (HasLeft()) continue;
        // The picture is saved only on failure, as the streamed part isn't evaluated otherwise.
        ASSERT_TRUE(IsFree()) << (Save(L"monkey-stuck"), StringUtil::ToUtf8(GetBoxText()));
        // Only waits for late replies; the assertion below asks again and decides.
        Comes([&] { return bool(GUI::Agree(*state, Veteran())); });
        ASSERT_TRUE(GUI::Agree(*state, Veteran()));
        ++checked;
    }
    std::cout << actions << " actions, " << checked << " rounds checked\n";
    // Fails if the monkey left in every round, since nothing would have been compared.
    EXPECT_GT(checked, 0);
}

}
