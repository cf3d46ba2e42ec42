#pragma once

#include "gui/clientlogic/item/Inventory.h"
#include "gui/slots/InputItemStackCount.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Ends the drags that no window takes, and asks before an item is thrown away.
class ItemDrops : public Feature {
public:
    explicit ItemDrops(StageGUIBase& gui);
    ~ItemDrops() override { Cursor::End(); }

private:
    void Update(float seconds) override;
    void AskConfirmation(const HeldItem& item, int count);
    MirvoCEGUI::MessageBox MakeQuestion(const HeldItem& item, int count, std::function<void()> yes) const;

    StageGUIBase& gui;
    InputItemStackCount countInput;
};

}
