#include "gui/pvp/PvPSystemMenu.h"

#include "graphics/IGraphics.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "platform/window/Window.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

PvPSystemMenu::PvPSystemMenu(IPvPGUI::IEventListener& listener, std::function<void()> chooseSquare)
    : Dialog(L"PvPSystemMenu",
          {
              {L"/SquareSelectButton", On::Click,
                  [this, chooseSquare] {
                      Hide();
                      chooseSquare();
                  }},
              {L"/CharacterSelectButton", On::Click,
                  [this, &listener] {
                      Hide();
                      listener.GoTo({Destination::Characters});
                  }},
              {L"/MirvoGameRatingButton", On::Click, [] { GUIManager::Instance().CreateGameRatingWindow(3000); }},
              {L"/GameExitButton", On::Click, [this] { AskToQuit(); }},
          }) {}

void PvPSystemMenu::AskToQuit() {
    Ask(Message(L"Stage_Ask_GameExit"), [this] {
        Hide();
        GUIManager::Instance().system->graphics->GetWindow().PostQuitMessage();
    });
}

}
