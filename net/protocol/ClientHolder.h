#pragma once

#include "net/protocol/LobbyClient.h"
#include "net/protocol/PvpClient.h"
#include "net/protocol/StageClient.h"

namespace Kesk::Vorxen::Net {

// The three connections of the game, which are used again and again until the program ends.
class ClientHolder {
public:
    static ClientHolder& Instance();

    StageClient& GetStageClient() { return stageClient; }
    LobbyClient& GetLobbyClient() { return lobbyClient; }
    PvpClient& GetPvpClient() { return pvpClient; }

    // The network's step in each frame: all handlers run here.
    void Update();

private:
    LobbyClient lobbyClient;
    PvpClient pvpClient;
    StageClient stageClient{&pvpClient};
};

}
