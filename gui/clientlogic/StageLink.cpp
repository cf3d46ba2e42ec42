#include "gui/clientlogic/StageLink.h"

#include "net/protocol/stage/Connection.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

StageLink::StageLink(Net::ServerClient& server) : server(server), bindings(server.GetParser()) {
    bindings.On<Net::Protocol::Stage::FromServer::Error>([this](const auto&) { Answered(); });
}

void StageLink::Update(float seconds) {
    waited += seconds;
    if ((pendingRequest == Ordinary && waited > 10) || (pendingRequest == Cash && waited > 15))
        timedOut(std::exchange(pendingRequest, None));
}

}
