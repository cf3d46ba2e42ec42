#pragma once

#include "base/Wait.h"
#include "gui/clientlogic/Feature.h"
#include "net/protocol/stage/Party.h"

#include <set>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct PlayerData;

// Who plays with the local player, and their votes. On an island and in PvP that is the own team, in a square the party
// room; for a spectator it is the team of the player whom he watches.
class Party : public Feature {
public:
    struct Member {
        uint32_t serial = 0; // 0 for one of the room who is not in this square
        std::wstring name;
        int classType = 0;
        uint16_t level = 0, lives = 0;
        bool pcRoom = false;
        std::vector<StageLocation> licenses;
        int number = 0; // from 1; it never changes
    };

    using Proposal = ToServer::RequestVoting;

    struct Ballot {
        bool isOwn; // the local player asked, and only waits
        std::wstring subject, question;
    };

    static constexpr float VoteSeconds = 15;

    explicit Party(StageState& state);
    void BeginStage() override;
    void Update(float seconds) override;

    const Member* Find(uint32_t serial) const;
    const Member* Find(const std::wstring& name) const;

    void SetRoomMembers(std::vector<Member> others);
    void Watch(uint32_t serial); // 0: nobody

    // During a vote only what it is about: to request the same is a yes.
    bool CanRequest(const Proposal& proposal) const;
    void RequestVoting(const Proposal& proposal);
    bool CanVoteKick() const { return members.size() > 1; } // else there is nobody to vote
    void RequestVoteKick(const std::wstring& name);
    void Vote(bool yes);
    bool IsVotedOut() const { return votedOut.IsOn(); } // a few seconds ago
    void AnswerInvite(bool yes);

    std::vector<Member> members; // the others, as they came
    bool isReadyInRoom = false, isRoomMaster = false;

    Signal<> changed;
    Signal<const PlayerData&> invited; // by this player
    Signal<const Ballot&> voteStarted;
    Signal<> voted, voteEnded;

private:
    void PlayerCame(const PlayerData& player);
    bool AddParty(uint32_t serial);
    void RemovePartyPlayer(uint32_t serial);
    void Put(Member member);
    void Changed();

    void StartVote(uint32_t asker, const Proposal& proposal);
    void VoteResult(int yes, int no);
    void EndVote();

    std::set<uint32_t> mates;                    // whom the server put into the party, also before they come
    Wait result;                                 // of the vote; it may never come
    std::wstring candidate;                      // whom a vote would kick
    std::optional<Proposal> question, requested; // until the player answers the one, the server the other
    Wait votedOut;
};

}
