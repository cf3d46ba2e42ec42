#pragma once

#include "gui/clientlogic/ObjectData.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"
#include "gui/stageguimodule/objects/ScreenObject.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Keeps a screen object for each player, non-player and labelled thing.
class ScreenObjects : public Feature {
public:
    explicit ScreenObjects(StageGUIBase& gui);
    void Update(float seconds) override;

    ScreenObject* Find(uint32_t serial);

    // The font of a name, by the side that its bearer is on.
    std::wstring GetLook(const CharacterData& character) const;

private:
    void HearPlayers();
    void Add(const ObjectData& object);
    void Relabel(const PlayerData& player);
    void Follow(const PlayerData& player, ScreenObject& shown);
    void ShowSign(uint32_t serial);
    uint32_t FindSignAt(Math::Vector2 point) const;

    StageGUIBase& gui;
    const bool largeFont;
    std::map<uint32_t, ScreenObject> objects;
    uint32_t hoveredSign = 0;
};

}
