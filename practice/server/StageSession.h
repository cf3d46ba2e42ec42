#pragma once

#include "net/protocol/StreamCipher.h"
#include "net/protocol/stage/Objects.h"
#include "practice/server/Characters.h"
#include "practice/server/Session.h"

namespace Kesk::Vorxen::Practice {

class Stage;

// A player in a stage.
class StageSession : public Session {
public:
    StageSession(PracticeServer& server, int socket);
    ~StageSession();

    Net::Protocol::Stage::FromServer::CreatePlayer Describe() const;
    Net::Protocol::Stage::FromServer::ChangeAction DescribeAction() const;

    // Finds a place for an item that the player has picked up; false when there is none.
    bool Take(uint32_t item);

    uint32_t serial = 0; // in its stage; 0 while the client loads
    uint32_t action = 0; // by its name
    float speed = 0;     // units a second, in the direction
    Math::Vector3 position, direction{1, 0, 0};

private:
    int Received(std::span<std::byte> data) override;
    void BindEntering();
    void BindPlay();
    void BindItems();
    void EnterWhenReady();
    void Command(int command, int towards);
    float GetPower() const;
    ItemSlot* FindItem(ItemPosition position);

    Character character;
    std::shared_ptr<Stage> stage;
    bool joined = false, loaded = false;

    Kesk::Net::StreamCipher cipher{false};
    size_t deciphered = 0; // bytes at the front of what hasn't been handled
};

}
