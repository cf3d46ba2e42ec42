#include "layers/StageBase.h"

#include "stagerenderer/StageRenderer.h"
#include "tests/stage/StageTest.h"

namespace Kesk::Vorxen::Mirvo::Layers {

struct StageBaseTest : Tests::StageTest {
    Math::Vector3 GetPosition() { return gui->scene.GetObjectPosition(state->player.serial); }
};

TEST_F(StageBaseTest, WalksOverTheSquareAmongOthers) {
    Enter();
    EXPECT_TRUE(state->objects.FindPlayer(L"Tova"));
    Math::Vector3 start = GetPosition();
    Key(L"R pressed");
    Run(0.5f);
    Key(L"R released");
    EXPECT_GT(GetPosition().x, start.x + 20);
    EXPECT_LT(Math::Length(GetPosition() - Me().position), 1);
    Save(L"stage-square");
}

}
