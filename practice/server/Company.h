#pragma once

#include "community/ControlMessages.h"
#include "practice/server/IrcRooms.h"
#include "practice/stage/Realm.h"
#include "practice/world/Residents.h"

#include <deque>

namespace Kesk::Vorxen::Practice {

// The residents on both chat servers: as friends, in party rooms and in their guilds.
class Company {
public:
    using Text = const std::wstring&;

    static constexpr const wchar_t* RoomKey = L"open"; // of Bram's party

    Company(Realm& realm, IrcRooms& parties, IrcRooms& guilds);

    // Logs the residents in, and moves each to the chat of its present guild.
    void Update();

    void Whisper(const Resident& resident, Text name, Text text);

    // What one screen tells another, "&CONTROL&...", has reached a resident.
    std::function<void(const Resident&, Text sender, Text text)> whispered;

private:
    // A resident on one server. It reads each line after its delay.
    class Nick : public IrcUser {
    public:
        Nick(Realm& realm, IrcRooms& rooms, const Resident& resident)
            : realm(realm), rooms(rooms), resident(resident) {}
        virtual ~Nick() = default;

        void Send(const std::string& line) override;
        void Say(const std::string& line) { rooms.Handle(*this, IRCC::Line(line)); }
        void Write(const std::string& target, Text text, const char* command = "PRIVMSG");

        // False when it was there already.
        bool LogIn();

    protected:
        virtual void Hear(const IRCC::Line& line, Text sender) = 0;

        Realm& realm;
        IrcRooms& rooms;
        const Resident& resident;
    };

    class GuildNick : public Nick {
    public:
        using Nick::Nick;
        void Update();

    private:
        void Hear(const IRCC::Line& line, Text sender) override;

        std::string channel;
    };

    class PartyNick : public Nick {
    public:
        PartyNick(Company& company, Realm& realm, IrcRooms& rooms, const Resident& resident)
            : Nick(realm, rooms, resident), company(company) {}

        void OpenRoom();
        void Invite(Text name);

    private:
        void Hear(const IRCC::Line& line, Text sender) override;
        std::vector<Community::ControlMessageParser::Row> ListControlMessages();
        void Notify(Text name, Text text);
        void Greet(const std::string& channel, Text newcomer);
        void Befriend(Text name);
        void Ready(Text name, bool ready);
        void Lead();
        void Follow(Text master, int game);

        Company& company;
        const Community::ControlMessageParser controls{L'!', ListControlMessages()};
        std::string ownRoom;
        std::string heardIn; // the target of the line that it reads
        int roomsOpened = 0;
        std::set<std::wstring> readyGuests;
        bool starting = false;
    };

    std::deque<PartyNick> inParties; // as the residents are listed
    std::deque<GuildNick> inGuilds;
};

}
