#pragma once

#include "gui/drawing/ScreenAnimationList.h"
#include "net/protocol/stage/Party.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The marks that the server puts on the minimap.
class MinimapPingList {
public:
    using Type = Net::Protocol::Stage::FromServer::AddMinimapPing::Kind;
    using enum Net::Protocol::Stage::FromServer::AddMinimapPing::Kind;

    // A serial that is there stays as it is; timed ones may all have 0.
    void Add(uint32_t serial, Type type, Math::Vector2 point);
    void Remove(uint32_t serial);
    void Update(float seconds);
    void Render(Math::Vector2 corner);
    size_t GetCount() const { return pings.size(); }

private:
    struct Ping {
        uint32_t serial;
        Type type;
        Math::Vector2 point;
        ScreenAnimationList animation = {};
        SpriteGroup sprite = {};
        float elapsed = 0;

        bool IsAnonymous() const { return type == Timed && !serial; }
    };

    std::vector<Ping> pings;
};

}
