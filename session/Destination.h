#pragma once

#include "net/protocol/StageRecords.h"

#include <string>

namespace Kesk::Vorxen {

// Where the player wants to be. Windows name it; the journey finds the way.
struct Destination {
    enum Place {
        Lobby,      // on the page that was shown last
        Characters, // the lobby, to choose a hero anew
        Square,     // of this name
        Stage,      // this island, with whoever is there
        NewStage,   // a new game on this island; others need the password
        OpenStage,  // the island that somebody has opened with this password
        NextStage,  // the one that the present server has begun
        Channel,    // of the PvP game, by its name
        PvpLobby,   // the channel that the player came from
    };

    Place place = Lobby;
    std::wstring name; // or the password
    StageLocation stage;
};

}
