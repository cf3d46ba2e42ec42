/*
 * Puts a hero on a stage with a chosen set of GUI features and fills it with figures by telling
 * the client the messages a server would send. Positions are taken relative to the hero in the
 * scene, so tests needn't know where he starts. Damage goes the same way, as a status message
 * rather than a change to the object. What can't be read from the widgets is checked by drawing
 * the screen before and after a change and counting the pixels that differ.
 */
#pragma once

#include "gui/drawing/Sprite.h"
#include "gui/stageguimodule/hud/AddHud.h"
#include "gui/stageguimodule/minimap/AddMinimap.h"
#include "gui/stageguimodule/objects/AddObjects.h"
#include "gui/stageguimodule/talk/AddTalk.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Objects.h"
#include "net/protocol/stage/Party.h"
#include "stagerenderer/StageRenderer.h"
#include "tests/screen/Painter.h"
#include "tests/stage/StageTest.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct HudTest : Tests::StageTest {
    static constexpr uint32_t Monster = 9000, Other = 9001;

    explicit HudTest(
        std::vector<Add> features = {AddObjects, AddHud, AddMinimap, AddTalk}, int width = 1024, int height = 768)
        : StageTest(std::move(features), width, height) {}

    // Measured from where the hero stands at the moment of the call, so the result doesn't follow
    // him when he moves later.
    Math::Vector3 Beside(float x, float z = 0) const {
        return gui->scene.GetObjectPosition(state->player.serial) + Math::Vector3{x, 0, z};
    }

    // Figures that the server doesn't know, so that they stand still.
    void AddMonster(const wchar_t* name, Math::Vector3 at, uint32_t serial = Monster, uint16_t team = 2) {
        FromServer::CreateNonPlayer message;
        message.objectserial = serial;
        message.charactername = StringUtil::Hash(name);
        message.position = at;
        message.direction = {-1, 0, 0};
        message.hp = 1;
        message.team = team;
        Tell(message);
    }

    void AddPlayer(const std::wstring& name, Math::Vector3 at, uint16_t team = 1) {
        FromServer::CreatePlayer message;
        message.playerserial = Other;
        message.charactername = name;
        message.classtype = 3;
        message.level = 12;
        message.position = at;
        message.direction = {1, 0, 0};
        message.hp = 1;
        message.team = team;
        Tell(message);
        // The lookup is dereferenced at once, so the object has to exist when Tell returns; what
        // is waited for is its announcement.
        Comes([&] { return state->objects.Find(Other)->announced; });
    }

    // Takes points of health. The attacker is the player, unless he is the one who is hurt.
    void Hurt(uint32_t serial, int points, uint32_t flags = 0, uint32_t airCombo = 0) {
        auto& target = *state->objects.Find<CharacterData>(serial);
        // The message carries a share of health, not points. The half point keeps rounding from
        // losing one: 80 of 100 less 30 gives 50.5 / 100 = 0.505, which cuts back to 50. The cast
        // to int keeps the subtraction signed.
        float left = (float(int(target.GetHp()) - points) + 0.5f) / float(target.maxHp);
        Net::ClientHolder::Instance().GetStageClient().DispatchLocally(
            FromServer::ChangeStatus{serial, gui->scene.GetObjectPosition(serial), {1, 0, 0}, left, target.mpRatio,
                serial == state->player.serial ? Monster : state->player.serial, 0, flags, airCombo});
    }

    // How many pixels of this area become others. A still picture covers the scene meanwhile.
    int CountChanges(const Math::Rect& area, const std::function<void()>& change) {
        // The scene moves by itself, and its pixels would be counted as changes. This picture,
        // stretched over the screen, is drawn under the GUI in both frames, so only the GUI can
        // make a difference.
        SpriteGroup ground(SpriteInfo{{{0, 0}, {1024, 512}}, L"ui2/Images/Materials.xml|Mirvo"});
        ground.SetRealTexture(L"ui2/Images/LoadingBackdrop.png");
        ground.GetQuad(0).size = GetScreen().GetSize();
        Tests::Painter painter(screen, [&] {
            ground.Draw();
            gui->Draw();
        });
        auto look = [&] {
            Draw();
            return screen.GetPixels();
        };
        const auto before = look();
        change();
        const auto after = look();
        int changes = 0;
        // The area is cut to the screen, with right and bottom left out. Pixels lie in rows of
        // 1024, so this needs the default size of 1024 by 768.
        for (int y = std::max(int(area.top), 0); y < std::min(int(area.bottom), 768); ++y)
            for (int x = std::max(int(area.left), 0); x < std::min(int(area.right), 1024); ++x)
                changes += before[size_t(y * 1024 + x)] != after[size_t(y * 1024 + x)];
        return changes;
    }
};

}
