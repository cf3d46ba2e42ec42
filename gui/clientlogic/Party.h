#pragma once

#include "gui/clientlogic/Feature.h"
#include "net/protocol/StageRecords.h"

#include <set>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct PlayerData;

// Who plays with the local player, and their votes. On an island and in PvP that is his team, in a square his party
// room; a spectator has the team of whom he watches.
class Party : public Feature {
public:
    enum VoteType : uint32_t {
        ChangeStageVote = 4,
        CreateStageVote,
        JoinStageVote,
        MissionClearVote,
        RematchVote,
        KickVote = 10,
    };

    struct Member {
        uint32_t serial = 0; // 0 for one of the room who is not in this square
        std::wstring name;
        int classType = 0;
        uint16_t level = 0, lives = 0;
        bool pcRoom = false;
        std::vector<StageLocation> licenses;
        int number = 0; // from 1; it stays his
    };

    // The text is the password of a new room, or the name of who shall go.
    struct Proposal {
        VoteType type;
        StageLocation target;
        std::wstring text;

        bool operator==(const Proposal&) const = default;
    };

    struct Ballot {
        bool isOwn; // then there is only waiting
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

    // During a vote only what the player is just being asked, which is a yes.
    bool CanRequest(const Proposal& proposal) const;
    void RequestVoting(const Proposal& proposal);
    bool CanVoteKick() const { return members.size() > 1; } // else there is nobody to vote
    void RequestVoteKick(const std::wstring& name);
    void Vote(bool yes);
    bool IsVotedOut() const { return sinceOwnKick < 5; } // just now
    void AnswerInvite(bool yes);

    std::vector<Member> members; // the others, as they came
    bool isReadyInRoom = false, isRoomMaster = false;

    Signal<> changed;
    Signal<const PlayerData&> invited; // by him
    Signal<const Ballot&> voteStarted;
    Signal<> voted, voteEnded;

private:
    void PlayerCame(const PlayerData& player);
    bool AddParty(uint32_t serial);
    void RemovePartyPlayer(uint32_t serial);
    void Put(Member member);
    void Changed();

    void StartVote(uint32_t asker, const Proposal& proposal);
    std::wstring GetVoteSubject(const Proposal& proposal) const;
    void VoteResult(int yes, int no);
    void EndVote();

    std::set<uint32_t> mates;                    // whom the server has named, also before they come
    float voteRemaining = 0;                     // of the question's time: its result may never come
    std::wstring candidate;                      // who may have to go
    std::optional<Proposal> question, requested; // until the player, or the server, has answered
    float sinceOwnKick = 1e9f;
};

}
