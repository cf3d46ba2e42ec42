#include "net/protocol/stage/Party.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

enum VoteType { ChangeStage = 4, CreateStage = 5, MissionClear = 7, Rematch = 8, Kick = 10 };

// What a party decides together, and an invitation into a team. A vote lies with who asked for it.
class Votes : public Topic {
public:
    explicit Votes(Player& owner) : Topic(owner) {
        On<ToServer::RequestVoting>([&](const auto& m) { Start(m, FindVoters(m)); });
        On<ToServer::Vote>([&](const auto& m) {
            if (Votes* asker = FindAsker()) asker->Count(player.serial, m.result);
        });
        On<ToServer::Accept>([&](const auto& m) { Accept(m.result); });

        player.words[L"ask vote"] = [&] {
            Player& tova = stage.Bring(Tova, {player.team}, &player);
            tova.Get<Votes>().Start({ChangeStage, {Hash(IslandGroup), 0}}, {tova.serial, player.serial});
        };
        player.words[L"ask team"] = [&] {
            inviter = stage.Bring(Tova, {player.team}, &player).serial;
            player.Send(FromServer::Invite{inviter});
        };
        if (player.resident)
            player.Hear<FromServer::VoteStart>(
                [&](const auto&) { player.Request(ToServer::Vote{player.resident->agrees}); });
    }

private:
    struct Ballot {
        ToServer::RequestVoting subject;
        std::set<uint32_t> voters, waitedFor;
        uint16_t yes = 0;
        float secondsLeft = 15;
    };

    // In a square he has no party that the stage knows of. A rematch concerns both teams.
    std::set<uint32_t> FindVoters(const ToServer::RequestVoting& subject) const {
        std::set<uint32_t> voters{player.serial};
        for (const Player* other : stage.players)
            if (!stage.IsSquare() && other->IsPresent() && (other->team == player.team || subject.type == Rematch) &&
                !(subject.type == Kick && other->GetName() == subject.charName))
                voters.insert(other->serial);
        return voters;
    }

    // Of the vote in which the player takes part.
    Votes* FindAsker() const {
        for (Player* other : stage.players)
            if (Votes& his = other->Get<Votes>(); his.ballot && his.ballot->voters.contains(player.serial)) return &his;
        return nullptr;
    }

    void Tell(const std::set<uint32_t>& voters, const auto& message) const {
        for (uint32_t serial : voters)
            if (Player* voter = stage.FindPlayer(serial)) voter->Send(message);
    }

    void Start(const ToServer::RequestVoting& subject, const std::set<uint32_t>& voters) {
        if (FindAsker()) return player.Refuse(Errors::ErrorCode(L"AlreadyVoting"));
        ballot = {subject, voters, voters};
        Tell(voters, FromServer::VoteStart{player.serial, uint32_t(subject.type), subject.targetStage,
                         subject.type == Kick ? subject.charName : L""});
        Count(player.serial, true);
    }

    void Count(uint32_t voter, bool yes) {
        if (!ballot || !ballot->waitedFor.erase(voter)) return;
        ballot->yes += yes;
        Tell(ballot->voters,
            FromServer::VoteOn{ballot->yes, uint16_t(ballot->voters.size() - ballot->waitedFor.size() - ballot->yes)});
        if (ballot->waitedFor.empty()) End(true);
    }

    void Step(float seconds) override {
        if (ballot && (ballot->secondsLeft -= seconds) <= 0) End(true);
    }

    void Leaving() override {
        if (ballot) End(false);
    }

    // Who said nothing is against it.
    void End(bool counts) {
        Ballot ended = *std::exchange(ballot, {});
        auto no = uint16_t(ended.voters.size() - ended.yes);
        Tell(ended.voters, FromServer::VoteResult{ended.yes, no});
        if (!counts || ended.yes <= no) return;
        const auto& [type, target, text] = ended.subject;
        if (type == Kick) SendAway(text);
        else if (type == CreateStage || stage.IsSquare() ? !Transfer(ended.voters, target, text)
                                                         : !stage.MoveOn(target))
            player.Refuse(Errors::ErrorCode(L"UnableToJoinStage"));
    }

    void SendAway(const std::wstring& name) {
        Player* unwanted = stage.FindPlayer(name);
        if (!unwanted || unwanted->team != player.team || stage.IsSquare()) return;
        if (unwanted->resident) stage.Remove(*unwanted);
        else unwanted->dismissed = true;
    }

    bool Transfer(const std::set<uint32_t>& party, StageLocation target, const std::wstring& password) {
        auto next = stage.realm.OpenStage(target, password);
        for (uint32_t serial : party)
            if (Player* member = stage.FindPlayer(serial); member && next) {
                if (member->resident) next->Bring(*member->resident);
                else member->Transfer(next);
            }
        return bool(next);
    }

    // In a square Tova has other things to do after a while.
    void Accept(bool yes) {
        constexpr float Stay = 30;
        uint32_t mate = std::exchange(inviter, 0);
        if (!mate || !yes) return;
        player.Send(FromServer::Party{mate, {mate}});
        if (stage.IsSquare()) player.timers.After(Stay, [this, mate] { player.Send(FromServer::Leave{mate}); });
    }

    std::optional<Ballot> ballot;
    uint32_t inviter = 0;
};

}

void AddVotes(Player& player) { player.Add<Votes>(); }

}
