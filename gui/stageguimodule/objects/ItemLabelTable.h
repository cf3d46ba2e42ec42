#pragma once

#include "gui/drawing/Fade.h"
#include "gui/drawing/Text.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct DroppedItemData;

// The names of what lies on the ground, and for half a minute of who may take it.
class ItemLabelTable : public Feature {
public:
    explicit ItemLabelTable(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    struct ItemLabel {
        Label name, owner;
        uint32_t ownerSerial = 0;
        Fade reserved{30};
    };

    void CreateItem(const DroppedItemData& item);
    void Remove(uint32_t serial);
    void Render() const;

    StageGUIBase& gui;
    std::map<uint32_t, ItemLabel> labels;
};

}
