#pragma once

#include "practice/stage/Stage.h"
#include "practice/stage/Words.h"
#include "tests/practice/PracticeTest.h"

namespace Kesk::Vorxen::Practice {

// Players without connections: Request is what a client sends, Record what it is sent, and server.Step the time.
class TopicTest : public PracticeTest {
protected:
    // Opens the stage for the first one, and lets further ones into the same.
    Player& Enter(Character& character, const wchar_t* group = IslandGroup, uint16_t level = 0) {
        if (!stage) stage = server.OpenStage({Hash(group), level});
        Player& player = stage->Join(character);
        stage->Enter(player);
        return player;
    }

    Character& Hero(const std::wstring& name = L"Ori", int32_t classType = Constants::Duz) {
        return *server.characters.Create(L"tester", name, classType);
    }

    Character& Veteran(int32_t classType = Constants::Duz) {
        server.characters.GetAccount(VeteranAccount);
        return *server.characters.Find(Veterans[classType]);
    }

    // All messages of this type that the player is sent from now on.
    template <class Message> std::vector<Message>& Record(Player& player) {
        auto messages = std::make_shared<std::vector<Message>>();
        player.Hear<Message>([messages](const auto& m) { messages->push_back(m); });
        return *messages;
    }

    std::shared_ptr<Stage> stage;
};

}
