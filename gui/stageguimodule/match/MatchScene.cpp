#include "gui/stageguimodule/match/MatchScene.h"

#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Match.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

MatchScene::MatchScene(StageGUIBase& gui) : Feature(gui.state), scene(gui.scene) {
    Receive<FromServer::UsePvPItem>([this](const auto& m) {
        if (carriers.erase(m.playerserial)) scene.UsePvpItem(m.playerserial);
    });
    Receive<FromServer::Pvp::PlayerDie>([this](const auto& m) { scene.PlayEffect(m.ObjectSerial, L"DieDestroy"); });
    Receive<FromServer::Pvp::MatchResultInfo>([this](const auto& m) {
        for (auto [serial, count] : m.SerialDieCount)
            if (count > state.place.group->InitailLife)
                scene.PvpPlayerDie(serial, true, state.objects.IsLocal(serial), true);
    });
}

// By the state, not by the messages: an item may outlast a use, and may be told of before its carrier has a figure.
void MatchScene::Update(float) {
    for (const auto& [serial, fighter] : state.match.fighters) {
        if (!fighter.item && carriers.erase(serial)) scene.DropPvpItem(serial);
        if (fighter.item && scene.HasObject(serial) && carriers.insert(serial).second)
            scene.AddPvpItem(serial, fighter.item);
    }
}

}
