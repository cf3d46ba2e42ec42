#pragma once

#include "gui/clientlogic/ObjectData.h"
#include "gui/stageguimodule/frame/StageDialog.h"
#include "gui/stageguimodule/minimap/MinimapFog.h"
#include "gui/stageguimodule/minimap/MinimapPingList.h"
#include "runtime/audio/IAudio.h"

#include <list>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The stage from above. The window is only the frame; the map is drawn below it and seen through its hole.
class CMinimapDlg : public StageDialog {
public:
    enum MarkerType { Self, Companion, Player, Friend = 4, Monster, Boss, OwnBuilding = 8, DeathMark = 10 };

    struct Marker {
        uint32_t serial;
        MarkerType type;
        Math::Vector2 point;
        bool spots;        // enemies near it are seen
        bool dead = false; // only in a match
    };

    explicit CMinimapDlg(StageGUIBase& gui);
    void Update(float seconds) override;

    // To whole pixels of the map; what is outside of the stage goes to its corner.
    Math::Vector2 StageToMap(Math::Vector3 position) const;

    std::vector<Marker> markers; // those that are seen, as they are drawn
    std::list<MinimapFog> fogs;
    MinimapPingList pings;

private:
    void LoadStage();
    void SetMinimized(bool on);
    void AddPing(uint32_t serial, uint32_t type, Math::Vector3 position);
    void SetVoiceChat(uint32_t serial, int index);
    void OnMapClicked(Math::Vector2 onScreen);
    std::optional<Marker> GetMarker(const ObjectData& object) const;
    Math::Vector2 GetCorner() const;
    void Render();
    void DrawMarkers(Math::Vector2 corner);
    void DrawCameraFrame(Math::Vector2 corner) const; // what a spectator sees

    Dialog minimized;
    Math::Vector2 stageSize, imageCorner, imageSize;
    int sightRadius = 0;
    SpriteGroup background;
    std::map<MarkerType, SpriteGroup> sprites;
    std::map<uint32_t, ScreenAnimationList> calls;
    com_ptr<Audio::ISound> pingSound;
};

}
