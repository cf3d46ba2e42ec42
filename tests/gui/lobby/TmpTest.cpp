/*
 * Builds and destroys dialogs alone, with rows, shown, and with one rooted in the other, the inner
 * or the outer going first, and prints after each step how many "Attempt to delete" lines were
 * logged. Nothing is asserted; the printed numbers are the result.
 */
#include "gui/core/Dialog.h"
#include "gui/core/RowList.h"
#include "runtime/mirvocegui/MirvoCEGUI.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/support/Support.h"
namespace Kesk::Vorxen::VorxenUIForCEGUI {
struct Tmp : Tests::GuiTest {};
TEST_F(Tmp, X) {
    Tests::LogLines log;
    // A frame runs before the count, so lines logged during it are included. The count is
    // cumulative: a step's own share is the difference from the number before.
    auto n = [&] { screen.Run(0.05f); return log.Count(L"Attempt to delete"); };
    { Dialog d(L"MirvoLoginWindow"); } std::printf("login %d\n", n());
    { Dialog d(L"LobbyServerSelect"); } std::printf("server %d\n", n());
    { Dialog d(L"LobbyServerSelect"); RowList<int> r(d.At(L"/Menu/Servers"), L"ItemEntry/ServerSelectItem"); std::vector<int> v{1,2}; r.Show(v, std::identity(), [](View,int){}); } std::printf("server rows %d\n", n());
    { Dialog d(L"LobbyServerSelect"); RowList<int> r(d.At(L"/Menu/Servers"), L"ItemEntry/ServerSelectItem"); std::vector<int> v{1,2}; r.Show(v, std::identity(), [](View,int){}); d.Show(); n(); } std::printf("server rows shown %d\n", n());
    { Dialog d(L"CharacterDisplayWindow"); } std::printf("display %d\n", n());
    { Dialog d(L"LobbyServerSelect"); Dialog e(L"MirvoLoginWindow", {}, d.GetRoot()); } std::printf("nested %d\n", n());
    { auto d = std::make_unique<Dialog>(L"LobbyServerSelect"); Dialog e(L"MirvoLoginWindow", {}, d->GetRoot()); d.reset(); } std::printf("nested other %d\n", n());
}
}
