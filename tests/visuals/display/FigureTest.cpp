/*
 * Draws figures into a texture shown in a GUI window and checks single pixels and the total light
 * of the screen. Preview passes the texture's updates and drawing on to a stage of its own, while
 * the test changes the figures on that stage between runs of the screen.
 */
#include "tests/screen/Light.h"
#include "visuals/display/IStage.h"
#include "visuals/mirvocegui/VirtualTexture.h"

#include <CEGUI/Window.h>
#include <gtest/gtest.h>

namespace Kesk::Vorxen::Display {

class Preview : public MirvoCEGUI::VirtualTexture {
public:
    explicit Preview(Framework::System& system)
        : VirtualTexture(MakeName(L"Preview"), {1024, 400}), stage(IStage::Create(system)) {
        // The texture is 1024 by 400, and 1024 / 400 = 2.56; another ratio would stretch the
        // figures.
        stage->GetCamera().SetAspectRatio(2.56f);
        stage->SetFocus({0, 11, 0}, 0.25f, 0.4f);
    }

    void Update(float seconds) override { stage->Update(seconds); }
    void DrawContent() override { stage->Draw(); }

    com_ptr<IStage> stage;
};

TEST(Figures, StandDressedInPreviews) {
    Tests::GameScreen screen;
    CEGUI::Window* window = MirvoCEGUI::CreateWindowFromLookNFeel(L"VirtualTexture/Template");
    window->setArea(CEGUI::URect({0, 0}, {0, 0}, {0, 1024}, {0, 400}));
    screen.widgets->GetRoot().addChild(window);
    Preview preview(screen.system);
    preview.ShowIn(*window);

    std::vector<com_ptr<ICharacter>> heroes;
    // The last name has no figure of its own, yet it must still give one with an animation.
    for (const wchar_t* name : {L"warden", L"breaker", L"strider", L"sage", L"lancer", L"tinker", L"missing"}) {
        heroes.push_back(preview.stage->CreateObject(std::wstring(L"Scene/figures/") + name + L".xml"));
        // The size already counts the new figure, so the seven stand from 50 - 175 = -125 to 350 -
        // 175 = 175.
        heroes.back()->SetPosition({float(heroes.size()) * 50 - 175, 0, 0});
        heroes.back()->SetDirection({0, 0, -1});
        EXPECT_GT(heroes.back()->GetAnimationLength(), 0);
    }
    heroes[2]->SetPart(L"FoxBody", true);
    heroes[3]->PlayAnimation(L"Greeting");
    heroes[4]->SetDirection({-1, 0, 0});
    screen.Run(0.5f);
    uint32_t dressed = screen.GetPixel(455, 230);
    screen.Save(L"figures");

    heroes[2]->SetPart(L"FoxBody", false);
    screen.Run(0.1f);
    EXPECT_NE(screen.GetPixel(455, 230), dressed) << "taking a mesh off brings back what it covered";

    // Pausing keeps the pose alike in both readings. At half alpha the light must halve to within
    // a fiftieth of the whole. Were overlapping parts blended one by one, two layers would cover 1
    // - 0.5 * 0.5 = 0.75 and the sum would come out too high.
    auto getLight = [&](float alpha) {
        for (const auto& hero : heroes) hero->SetAlpha(alpha), hero->Pause(9);
        screen.Run(0.05f);
        return Tests::GetLight(screen);
    };
    const int whole = getLight(1);
    EXPECT_NEAR(getLight(0.5f), whole / 2, whole / 50) << "no part shines through another";
}

}
