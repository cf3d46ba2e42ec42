/*
 * Sets up a figure and a looping sound in the constructor alone; an empty file or a missing sound
 * skips just its own step.
 */
#include "gui/slots/Keeper.h"

#include "gui/core/GUIManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

Keeper::Keeper(View window, const std::wstring& file, const std::wstring& ambience)
    : figure(*GUIManager::Instance().system, L"ShopCharacter", window.GetSize()),
      sound(GUIManager::Instance().system->audio->CreateSound(L"Ambience." + ambience)) {
    if (!file.empty()) figure.LoadRenderInfo(file);
    if (window) figure.ShowIn(*window.Get());
    if (!sound) return;
    sound->SetLoop(true);
    sound->Play();
}

}
