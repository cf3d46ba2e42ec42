#pragma once

#include "net/protocol/StageRecords.h"

#include <string>

namespace Kesk::Vorxen {

// Where the player wants to be. Windows name it; what lies between is the journey's.
struct Destination {
    enum Place {
        Lobby,      // wherever he was there last
        Characters, // the lobby, to choose a hero anew
        Square,     // of this name
        Stage,      // this island, with whoever is there
        NewStage,   // this island for himself, or for those who know the password
        OpenStage,  // the island that somebody has opened with this password
        NextStage,  // the one that his server has begun
        Channel,    // of the PvP game, by its name
        PvpLobby,   // the channel that he came from
    };

    Place place = Lobby;
    std::wstring name; // or the password
    StageLocation stage;
};

}
