#pragma once

#include "base/DateTime.h"
#include "base/Math.h"
#include "base/Signal.h"
#include "net/protocol/PlayerRecords.h"
#include "net/protocol/PvpRecords.h"
#include "session/ChatLine.h"

#include <chrono>
#include <deque>
#include <optional>
#include <set>
#include <string>
#include <vector>

// Who plays. Whatever shall outlive a stage, but not its player, stands here.
namespace Kesk::Vorxen {

// The chosen hero. Another one begins with a fresh record, so nothing is carried over.
struct Hero {
    struct Whisper {
        std::wstring sender, text;
    };

    std::wstring name;                    // empty until one is chosen
    std::wstring square;                  // the present one, or the last
    std::vector<uint32_t> tickedQuests;   // those that the tracker shows
    std::optional<uint8_t> pendingLetter; // of the play guide, by its level
    bool newSkillPoints = true;           // since the player last looked at the skills

    std::deque<VorxenUIForCEGUI::ChatLine> chatLines;
    std::vector<Whisper> unreadWhispers; // that came while there was no chat
    std::wstring replyTarget;            // who whispered last
    bool seeThroughChat = false;
    std::optional<Math::Vector2> chatSize; // once the player has changed it
};

// The server's time; the machine's until that is known.
class ServerClock {
public:
    ServerClock() = default;
    explicit ServerClock(const DateTime& now);

    int64_t GetSecondsUntil(const DateTime& moment) const;

private:
    std::optional<DateTime> told;
    std::chrono::steady_clock::time_point toldAt;
};

// The account that is logged in, from one log-in to the next, and its hero.
struct Session {
    std::string account, passwordDigest;
    int serverCode = -1;
    ServerClock clock;
    std::vector<TeamMember> characters;
    int characterSlots = 0;
    std::set<int> characterLicenses; // classes that the account may create
    int presentCount = -1;           // cash items that wait, once known
    Hero hero;

    std::vector<SquareInfo> squares;
    std::vector<PvpChannelInfo> pvpChannels;
    Signal<> placesListed; // squares or channels

    std::optional<std::chrono::steady_clock::time_point> squaresAskedFor;
    bool MayListSquares(); // true every five seconds at most
};

}
