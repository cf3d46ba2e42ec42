#pragma once

#include "gui/core/Dialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class GuildGUI;

// Asks for the guild's message, and leads to the page where its mark is uploaded.
class MultiLineMsgBox : public Dialog {
public:
    explicit MultiLineMsgBox(GuildGUI& gui);
    void Open();

private:
    void Confirm();
    void UploadMark();

    GuildGUI& gui;
    View input = At(L"/Input.EditBox");
};

}
