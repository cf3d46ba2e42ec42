/*
 * Creates the game's connections at the first call of Instance and moves them on once per Update.
 */
#include "net/protocol/ClientHolder.h"

#include <loki/Singleton.h>

namespace Kesk::Vorxen::Net {

ClientHolder& ClientHolder::Instance() { return Loki::SingletonHolder<ClientHolder>::Instance(); }

void ClientHolder::Update() {
    Kesk::Net::NetworkSystem::Instance().Update(0);
    stageClient.Dispatch();
}

}
