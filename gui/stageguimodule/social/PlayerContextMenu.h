#pragma once

#include "gui/clientlogic/ObjectData.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What a right click on a player offers.
class PlayerContextMenu : public Feature {
public:
    explicit PlayerContextMenu(StageGUIBase& gui);

private:
    void Show(const PlayerData& player, Math::Vector2 place);
    void Kick(const std::wstring& name);

    StageGUIBase& gui;
    uint32_t target = 0;
    int menu = 0; // the last one for this target
};

}
