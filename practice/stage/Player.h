#pragma once

#include "net/protocol/Bindings.h"
#include "net/protocol/Errors.h"
#include "net/protocol/ServerClient.h"
#include "practice/stage/Actor.h"
#include "practice/stage/Realm.h"
#include "practice/world/Residents.h"

namespace Kesk::Vorxen::Practice {

class Topic;

// A character in one stage, a person's or a resident. The topics handle what its client asks for.
class Player : public Actor {
public:
    Player(Stage& stage, Character& character, Seat seat, Net::ServerClient* connection);
    ~Player();

    Character& character;
    const Resident* const resident; // null for a person
    const bool spectator;
    uint16_t lives;               // spare ones
    bool entered = false;         // has loaded and is told what happens
    bool occupied = false;        // in a shop or keeping a store: can't move or fight
    bool seated = false;          // at his store: a report would make him stand
    bool gaveUp = false;          // doesn't want to be revived
    bool dismissed = false;       // the connection is to end
    std::optional<Ticket> onward; // where the connection takes the player next

    const std::wstring& GetName() const { return character.Info.CharacterName; }
    Account& GetAccount() const;
    bool IsPresent() const override { return entered && !spectator && !removed; }

    // Without a connection the message goes to the listeners of Hear.
    template <class Message> void Send(const Message& message) {
        if (connection) connection->Send(message);
        else if (heardTypes.contains(Kesk::Net::TypeId<Message>)) Tell(Write(message));
    }

    // Acts as if the player's client had sent this.
    template <class Message> void Request(const Message& message) { GetRequests().Parse(Write(message)); }

    // Listens to what a player without a connection is sent. A resident hears it after its delay.
    template <class Message> void Hear(auto listener) {
        heardTypes.insert(Kesk::Net::TypeId<Message>);
        heard.On<Message>(std::move(listener));
    }

    // These change a value and tell the client. Giving and taking do all or nothing, and refuse nothing themselves.
    bool Give(uint32_t item, uint32_t count = 1, int64_t instance = 0);
    void Give(const ItemSlot& slot); // into its place, instead of what is there
    bool Take(ItemPosition place, uint32_t count = 1);
    bool TakeItems(uint32_t item, uint32_t count); // from wherever they are
    void ShowWorn(ItemPosition place);             // after something was put on or taken off there
    void Gain(uint32_t experience, bool isReward = false);
    void Pay(uint32_t money);
    bool AddLicense(StageLocation license); // false when he has one as high already
    void Refuse(int32_t error);             // Errors::ErrorCode(L"InventoryFull")

    // Tells the client its levels, experience, money, lives and skill points.
    void SendNumbers();

    // Brings a fallen player back to life where he lies, with so many spare lives.
    void Revive(uint16_t spareLives);
    void LeaveTombstone();
    void RemoveTombstone();

    // Lets the player's client connect anew, to that stage.
    void Transfer(std::shared_ptr<Stage> target, Seat seat = {});

    void Introduce(Player& to) const override;
    void Step(float seconds) override;

    std::vector<std::unique_ptr<Topic>> topics;
    Kesk::Net::DynamicParser& GetRequests() { return connection ? connection->GetParser() : requests; }

    template <class T> void Add() { topics.push_back(std::make_unique<T>(*this)); }

    // The player's topic of this class.
    template <class T> T& Get() const {
        auto isIt = [](const auto& topic) { return dynamic_cast<T*>(topic.get()) != nullptr; };
        return static_cast<T&>(**std::ranges::find_if(topics, isIt));
    }

    // What the special items do, by the "Type" of their NOLOGIC state. Gets the slot, that state and the request's
    // texts.
    using Use = void(ItemSlot slot, const Info::Parameters& state, const std::vector<std::wstring>& arguments);
    std::map<std::wstring, std::function<Use>> uses;

    // Chat commands of the topics, by the whole line without its dot: "ask trade".
    std::map<std::wstring, std::function<void()>> words;

private:
    Status Calculate() const override;
    std::vector<Info::EquippedItem> worn; // as the clients know it
    void Begin(const Info::ActionInfo::State& state) override;

    template <class Message> static std::vector<std::byte> Write(const Message& message) {
        std::vector<std::byte> buffer(Kesk::Net::Frame::MaxSize);
        auto frame = Kesk::Net::StreamWriter(buffer).Write(message);
        return {frame.begin(), frame.end()};
    }
    void Tell(std::vector<std::byte> frame);

    Net::ServerClient* const connection;
    Kesk::Net::DynamicParser requests, answers; // without a connection
    Kesk::Net::Bindings heard{answers};
    std::set<uint16_t> heardTypes;
    std::optional<FromServer::CreateStaticObject> tombstone;
};

}
