#include "gui/slots/Keeper.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

Keeper::Keeper(Framework::System& system, View window, const std::wstring& file, const std::wstring& ambience)
    : figure(system, L"ShopCharacter", window.GetSize()), sound(system.audio->CreateSound(L"Ambience." + ambience)) {
    if (!file.empty()) figure.LoadRenderInfo(file);
    if (window) figure.ShowIn(*window.Get());
    if (!sound) return;
    sound->SetLoop(true);
    sound->Play();
}

}
