#pragma once

#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Asks for the key of a private stage, to create one or to join it.
class SecretRoomWindow : public StageDialog {
public:
    SecretRoomWindow(StageGUIBase& gui, const std::wstring& layout, const std::wstring& button);

    // The answer gets the key, or nothing for one that can't be.
    void Open(std::function<void(const std::optional<std::wstring>& key)> answer);

private:
    void Confirm();

    std::function<void(const std::optional<std::wstring>&)> confirmed;
};

}
