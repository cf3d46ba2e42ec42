#pragma once

#include "gui/clientlogic/Feature.h"
#include "layers/StageInput.h"
#include "layers/StepsAhead.h"
#include "net/protocol/stage/Objects.h"

#include <deque>

namespace Kesk::Vorxen::Mirvo::StageRenderer {
class StageRenderer;
}

namespace Kesk::Vorxen::Mirvo::Layers {

namespace GUI = VorxenUIForCEGUI::GUI;
namespace FromServer = GUI::FromServer;
namespace ToServer = GUI::ToServer;

// The figures of a stage: shows what the server tells of them, and moves the player's own ahead of its answer.
class StageWorld : public GUI::Feature {
public:
    StageWorld(GUI::StageState& state, StageRenderer::StageRenderer& scene, StageInput& input);

    void Update(float seconds) override;
    void InputCommand(StageInput::Code code, const std::wstring& text);
    void StaticObjectCreated(const FromServer::CreateStaticObject& message);

private:
    void ReceiveCreations();
    void ReceiveChanges();
    void HearObjects();

    void FlushPendingPlayer(uint32_t serial);
    void PlayerCreated(const FromServer::CreatePlayer& message);
    void ActionChanged(const FromServer::ChangeAction& message);
    void ShowAhead(uint32_t action, Math::Vector3 direction, float age = 0);
    Math::Vector3 Show(const FromServer::ChangeAction& message);
    Math::Vector3 GetPlace(uint32_t serial, Math::Vector3 told) const;
    bool IsHeld(bool goes) const;
    void LevelUp(uint32_t serial);

    StageRenderer::StageRenderer& scene;
    StageInput& input;

    std::deque<FromServer::CreatePlayer> pendingPlayers; // one gets a figure in each frame
    const int loadFrameDivider;                          // and clothes only every so many frames
    int loadFrameCounter = 0;

    StepsAhead ahead;
    bool isFree = true; // the local player stands or walks, so that his next action is certain
    bool holdsDirection = false;
};

}
