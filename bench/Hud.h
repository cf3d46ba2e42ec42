/*
 * Fills the screen with a made-up game interface and keeps part of it moving. The constructor adds
 * the widgets once and keeps handles to those that change. Change is to be called once a frame and
 * moves the gauge and the cool-downs, while the map moves by the seconds that its own Update gets.
 */
#pragma once

#include "graphics/IGraphics.h"
#include "graphics/IRender.h"
#include "gui/core/View.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"
#include "visuals/mirvocegui/VirtualTexture.h"

namespace Kesk::Bench {

using namespace Vorxen;
using Graphics::Vertex::MakeQuad, VorxenUIForCEGUI::View;

// A dot that moves, as on a map.
struct Map : MirvoCEGUI::VirtualTexture {
    Map() : VirtualTexture(L"Map", {160, 120}) {}

    // One pixel a frame at 60 frames a second. x stays below 150, so the dot, 8 wide, does not
    // leave the 160 of the map.
    void Update(float seconds) override { x = std::fmod(x + 60 * seconds, 150.0f); }
    void DrawContent() override {
        Framework::System& system = MirvoCEGUI::MirvoCEGUIInstance().GetSystem();
        auto solid = system.graphics->GetMaterial(L"Shaders/GUI/Materials.xml|Solid");
        // The ground goes first, as the dot is drawn over it.
        system.render->Draw({.quads = MakeQuad({0, 0, 160, 120}, 0xC0203040), .material = solid});
        system.render->Draw({.quads = MakeQuad({x, 50, x + 8, 58}), .material = solid});
    }

    float x = 0;
};

// 140 widgets along the edges. A gauge, ten cool-downs and the map change in every frame.
class Hud {
public:
    Hud() {
        Add(L"Image/HudPanel", {8, 8, 268, 228});
        // Eight rows, with y from 12 to 194. Each assigns gauge, which therefore ends up as the
        // upper bar of the last row.
        for (float y = 12; y < 220; y += 26) {
            Add(L"Image/Well", {12, y, 36, y + 24});
            Add(L"Template/OutlinedText", {40, y, 140, y + 24}).SetText(L"Heron of Amber");
            (gauge = Add(L"ProgressBar/Health", {144, y, 264, y + 10})).SetProgress(0.7f);
            Add(L"ProgressBar/Health", {144, y + 12, 264, y + 22}).SetProgress(0.4f);
        }
        Add(L"Image/HudPanel", {8, 520, 348, 690});
        for (float y = 524; y < 680; y += 18)
            Add(L"Template/Text", {12, y, 344, y + 18}).SetText(L"Wren: Who comes along to the Hushwood?");
        Add(L"Image/HudPanel", {0, 704, 1024, 768});
        // 42 apart: the last one starts at 976 and ends at 1016, within the window.
        for (int i = 0; i < 24; ++i) {
            float x = float(10 + i * 42);
            Add(L"Image/Well", {x, 716, x + 40, 756});
            Add(L"Image/Picture", {x + 2, 718, x + 38, 754}).SetImage(L"Mirvo/item-sword");
            Add(L"Template/OutlinedText", {x, 716, x + 20, 732}).SetText(std::to_wstring(i));
            if (i >= 10) continue;
            coolDowns.push_back(Add(L"Image/Picture", {x + 2, 718, x + 38, 754}));
            coolDowns.back().SetImage(L"Mirvo/solid");
            coolDowns.back().SetColor(0xA0000000);
        }
        for (float x = 560; x < 1000; x += 35) Add(L"Button/BasicButton", {x, 672, x + 32, 700}).SetText(L"B");
        // The area is 160 x 120, the size given to the texture.
        map.ShowIn(*Add(L"VirtualTexture/Template", {856, 8, 1016, 128}).Get());
    }

    void Change() {
        ++frame;
        gauge.SetProgress(float(frame % 100) / 100);
        // The height goes from 1 to 36 and starts over: 36 at frame 35, 1 at frame 36. The loop
        // copies the View, which is a handle to the same widget.
        for (View coolDown : coolDowns) coolDown.SetSize(36, float(frame % 36 + 1));
    }

private:
    static View Add(const std::wstring& look, const Math::Rect& area) {
        View view = VorxenUIForCEGUI::GetScreen().Add(look);
        view.SetPosition(area.left, area.top);
        view.SetSize(area.Width(), area.Height());
        return view;
    }

    Map map;
    View gauge;
    std::vector<View> coolDowns;
    int frame = 0;
};

}
