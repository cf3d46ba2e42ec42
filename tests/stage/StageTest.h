#pragma once

#include "graphics/IRasterizer.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"
#include "layers/IJourney.h"
#include "net/protocol/ClientHolder.h"
#include "practice/server/PracticeServer.h"
#include "practice/stage/Stage.h"
#include "tests/screen/Drawn.h"
#include "tests/stage/SlowLine.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Mirvo::Layers {
class StageBase;
}

namespace Kesk::Tests {

namespace GUI = Vorxen::VorxenUIForCEGUI::GUI;
using Vorxen::VorxenUIForCEGUI::View;

// A player in a stage of the practice server, with the real layer and the features that the test names. Time passes
// only by Run and Comes, for client and server alike.
//     struct ShopTest : Tests::StageTest { ShopTest() : StageTest({GUI::AddItems, GUI::AddCommerce}) {} };
class StageTest : public testing::Test,
                  protected Vorxen::Mirvo::Layers::IJourney,
                  Graphics::IRasterizer::IQueueListener {
protected:
    using Add = std::function<void(GUI::StageGUIBase&)>;

    explicit StageTest(std::vector<Add> features = {}, int width = 1024, int height = 768);
    ~StageTest() override;

    // Characters to enter with, which a test may change before.
    Vorxen::Practice::Character& Veteran(int classType = 0);
    Vorxen::Practice::Character& Newcomer(const std::wstring& name = L"Alice", int classType = 0);

    // A stage by its Id, until the player stands in it. Without a character the veteran Warden does.
    void Enter(const std::wstring& stageId = L"square") { Enter(stageId, Veteran()); }
    void Enter(const std::wstring& stageId, Vorxen::Practice::Character& character, Vorxen::Practice::Seat seat = {});
    void Enter(std::shared_ptr<Vorxen::Practice::Stage> stage, Vorxen::Practice::Character& character,
        Vorxen::Practice::Seat seat = {});
    void Connect(std::shared_ptr<Vorxen::Practice::Stage> stage, Vorxen::Practice::Character& character,
        Vorxen::Practice::Seat seat = {});
    std::shared_ptr<Vorxen::Practice::Stage> OpenStage(const std::wstring& stageId);

    // The player as the server has him, and a chat command of his, such as ".win".
    Vorxen::Practice::Player& Me();
    void Say(const std::wstring& word);

    // Frames of a sixtieth of a second. Nothing is drawn but by Draw and Save.
    void Run(float seconds = 0.1f);
    bool Comes(const std::function<bool()>& done, float seconds = 20);
    void Draw();
    void Save(const std::wstring& name);

    // What lies over the scene now.
    std::vector<Drawn> ReadDrawn();

    // What a key layout would send: Key(L"Inventory"), Key(L"QuickSlot 1"), Key(L"R pressed").
    void Key(const std::wstring& binding);
    void Tap(const std::wstring& name); // "A": pressed, then released

    // What the server does not play.
    void Tell(const auto& message) {
        Vorxen::Net::ClientHolder::Instance().GetStageClient().DispatchLocally(message);
        Run(0.02f);
    }

    // A window by the name of its layout's root, with a path behind it: At(L"MirvoInventory/Close").
    View At(const std::wstring& path) const;
    void Click(View view);
    void Click(Math::Vector2 point, bool right = false);
    void RightClick(View view);
    void Drag(View from, View to);
    void Drag(Math::Vector2 from, Math::Vector2 to);
    void Hover(View view);
    void Press(int scanCode); // for widgets and boxes: Event::F1 is yes, Event::F2 no
    void Type(const std::wstring& text);
    static Math::Vector2 Middle(View view);

    // The text of the box that is open, or nothing.
    std::wstring GetBoxText() const;

    TemporaryFolder folder;
    GameScreen screen;
    Vorxen::Practice::PracticeServer server;
    std::optional<SlowLine> line; // to the stage's server, if it is set before Enter
    std::unique_ptr<Vorxen::Mirvo::Layers::StageBase> layer;

    // Of the stage that is loaded.
    GUI::StageState* state = nullptr;
    GUI::StageGUIBase* gui = nullptr;
    std::vector<std::wstring> lines;  // what the notices wrote into the chat
    std::vector<std::wstring> sounds; // that the notices asked for

    // Where the player wants to go, as "Square <name>", "NewStage <level> <password>" or "PvpLobby", and "GameOver
    // <message>" when the stage is lost. The next stage of a connection and the server's moves are followed.
    std::vector<std::wstring> requests;

    std::function<void(float)> eachFrame; // for what the game would drive beside the stage

private:
    void Step();
    void Mouse(uint32_t message, Math::Vector2 at);
    void OnRenderQueue() override;

    void GoTo(const Vorxen::Destination& destination) override;
    void MoveTo(const Vorxen::Mirvo::Layers::StageServer& next) override;
    void StageBegun() override;
    void StageFailed(const std::wstring& message, const std::wstring& notice = {}) override {
        requests.push_back(L"GameOver " + message + notice);
    }
    void StageLost(const std::wstring& message) override { StageFailed(message); }

    com_ptr<Input::IInputSystem> input;
    com_ptr<Audio::IAudio> audio;
    std::wstring name;
    std::function<void()> due; // in the next frame, as after the game's fade
    std::shared_ptr<void> heardLines, heardSounds;
};

}
