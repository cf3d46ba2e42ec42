#include "net/protocol/stage/Quests.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

// What the people of the Quay ask for.
class Quests : public Topic {
public:
    explicit Quests(Player& owner) : Topic(owner) {}

private:
    void Entered() override {
        player.Send(FromServer::Quest::CompletedList{character.CompletedQuests});
        player.Send(FromServer::Quest::WorkingList{character.Quests});
    }
};

}

void AddQuests(Player& player) { player.Add<Quests>(); }

}
