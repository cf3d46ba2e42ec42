#include "gui/drawing/FlashBase.h"
#include "gui/drawing/ScreenSprite.h"
#include "gui/drawing/SlotCoolDown.h"
#include "gui/drawing/Text.h"
#include "runtime/mirvocegui/VirtualTexture.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/support/Support.h"

#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Tests::GuiTest;

TEST_F(GuiTest, EndsMoviesAndFreesThem) {
    Tests::TemporaryFolder folder;
    Tests::WriteFile("Test.swf", "<movie width='512' height='512' length='0.2'/>");
    auto movies = std::make_unique<FlashBase>();
    int ends = 0;
    for (int id : {1, 2, 3}) EXPECT_TRUE(movies->LoadFile(id, L"Test.swf", {.stopped = [&] { ++ends; }}));
    EXPECT_FALSE(movies->LoadFile(4, L"Missing.swf"));
    movies->ShowAll();
    movies->Play();
    EXPECT_TRUE(movies->IsPlaying(2));
    movies->Stop(2);
    screen.Run(0.1f);
    EXPECT_TRUE(movies->IsPlaying());
    screen.Run(0.2f);
    EXPECT_FALSE(movies->IsPlaying());
    EXPECT_EQ(ends, 2) << "the second one had not begun to move";

    // The first that ends takes all with it.
    for (int id : {1, 2, 3}) movies->LoadFile(id, L"Test.swf", {.stopped = [&] { movies.reset(); }});
    movies->Play();
    screen.Run(0.3f);
    EXPECT_FALSE(movies);
}

}
