/*
 * Lets players vote on changing the stage, on a rematch or on sending someone away, and answers
 * invitations. Ask either joins a running vote or calls Start, which fills a ballot with the
 * voters and counts the asker's yes. Answers find their way to the asker's topic through FindAsker
 * and are entered by Count. A vote ends when nobody is left to answer, when time runs out or when
 * the asker leaves; End takes the ballot away, tells the voters and has a majority's wish carried
 * out.
 */
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Party.h"
#include "practice/stage/Topic.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Practice {

namespace {

using enum ToServer::RequestVoting::Kind;

// What a party decides together, and invitations into a team. The player who asked for a vote holds its ballot.
class Votes : public Topic {
public:
    explicit Votes(Player& owner) : Topic(owner) {
        On<ToServer::RequestVoting>([&](const auto& m) { Ask(m); });
        On<ToServer::Vote>([&](const auto& m) {
            if (Votes* asker = FindAsker()) asker->Count(player.serial, m.result);
        });
        On<ToServer::Accept>([&](const auto& m) { Accept(m.result); });

        player.words[L"ask vote"] = [&] {
            Player& tova = stage.Bring(Tova, {player.team}, &player);
            // Tova asks just the player and herself. Her yes is counted at the start, so the
            // player decides: his yes makes 2 to 0, his no 1 to 1, which is not a majority. If she
            // already takes part in a vote, no second one starts.
            if (Votes& hers = tova.Get<Votes>(); !hers.FindAsker())
                hers.Start({ChangeStage, {Hash(IslandGroup), 0}}, {tova.serial, player.serial});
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
    using Subject = ToServer::RequestVoting;

    struct Ballot {
        Subject subject;
        // An entry without a value is a voter who hasn't answered yet.
        std::map<uint32_t, std::optional<bool>> answers; // by who is asked
        float secondsLeft = 16; // one more than the clients show, for the way of the last answers

        uint16_t Count(std::optional<bool> answer) const {
            return uint16_t(std::ranges::count(answers | std::views::values, answer));
        }
    };

    // In a square a stage knows of no parties. A rematch concerns both teams.
    bool IsInParty(const Player& other, int32_t vote) const {
        return &other == &player || (!stage.IsSquare() && (other.team == player.team || vote == Rematch));
    }

    std::set<uint32_t> FindVoters(const Subject& subject) const {
        std::set<uint32_t> voters;
        // The player to be kicked is not asked, and upper and lower case in his name don't matter.
        for (const Player* other : stage.players)
            if (other->IsPresent() && IsInParty(*other, subject.type) &&
                !(subject.type == Kick && StringUtil::EqualNoCase(other->GetName(), subject.charName)))
                voters.insert(other->serial);
        return voters;
    }

    // Whose vote the player takes part in, or null.
    Votes* FindAsker() const {
        for (Player* other : stage.players)
            if (Votes& his = other->Get<Votes>(); his.ballot && his.ballot->answers.contains(player.serial))
                return &his;
        return nullptr;
    }

    // To ask for what a running vote is about is a yes to that.
    void Ask(const Subject& subject) {
        if (!player.IsPresent()) return;
        Votes* asker = FindAsker();
        if (asker && asker->ballot->subject == subject) return asker->Count(player.serial, true);
        auto isBusy = [&](const Player* other) {
            const auto& open = other->Get<Votes>().ballot;
            // A rematch and any other vote get in each other's way across teams: while one team
            // votes on a rematch, the other can't ask for a new stage, and the reverse. Otherwise
            // each team votes for itself.
            return open && IsInParty(*other, open->subject.type == Rematch ? Rematch : subject.type);
        };
        if (asker || std::ranges::any_of(stage.players, isBusy))
            return player.Refuse(Errors::ErrorCode(L"AlreadyVoting"));
        Start(subject, FindVoters(subject));
    }

    void Tell(const Ballot& asked, const auto& message) const {
        for (uint32_t serial : asked.answers | std::views::keys)
            if (Player* voter = stage.FindPlayer(serial)) voter->Send(message);
    }

    void Start(const Subject& subject, const std::set<uint32_t>& voters) {
        ballot = {subject};
        // Naming the key is enough to create an entry without an answer. This has to come before
        // Tell, which sends to the players who have entries.
        for (uint32_t serial : voters) ballot->answers[serial];
        Tell(*ballot, FromServer::VoteStart{.Serial = player.serial,
                          .type = uint32_t(subject.type),
                          .targetStage = subject.targetStage,
                          .charName = subject.type == Kick ? subject.charName : L""});
        // Someone who votes alone has decided with this, so the ballot may be gone when Count
        // returns.
        Count(player.serial, true);
    }

    void Count(uint32_t voter, bool yes) {
        auto* answer = ballot ? Find(ballot->answers, voter) : nullptr;
        // Passes over answers that come after the end, from players who weren't asked, or for a
        // second time. The first answer stands.
        if (!answer || *answer) return;
        *answer = yes;
        Tell(*ballot, FromServer::VoteOn{ballot->Count(true), ballot->Count(false)});
        if (!ballot->Count(std::nullopt)) End(true);
    }

    void Step(float seconds) override {
        // Leaving takes a voter out without ending the vote. If his was the last answer missing,
        // the vote ends here instead of waiting for the time to run out.
        if (ballot && ((ballot->secondsLeft -= seconds) <= 0 || !ballot->Count(std::nullopt))) End(true);
    }

    void Leaving() override {
        if (ballot) End(false);
        else if (Votes* asker = FindAsker()) asker->ballot->answers.erase(player.serial);
    }

    // No answer is a no. Nothing is decided when the asker leaves, and nobody throws another out alone.
    void End(bool counts) {
        // Taken out before anything else, so that the vote is over for the player while its result
        // is carried out.
        Ballot ended = *std::exchange(ballot, {});
        if (!counts || (ended.subject.type == Kick && ended.answers.size() < 2))
            return Tell(ended, FromServer::VoteResult{});
        // Of five voters with two yes, one no and two silent, the result is 2 to 3 and fails. A
        // tie fails as well.
        auto yes = ended.Count(true), no = uint16_t(ended.answers.size() - yes);
        Tell(ended, FromServer::VoteResult{yes, no});
        if (yes > no && !CarryOut(ended)) player.Refuse(Errors::ErrorCode(L"UnableToJoinStage"));
    }

    bool CarryOut(const Ballot& vote) {
        const auto& [type, target, text] = vote.subject;
        // Counts as carried out even when nobody was sent away, so the asker gets no error.
        if (type == Kick) return SendAway(vote), true;
        if (type == Rematch) return PlayAgain(vote);
        if (!IsOpen(vote, target)) return false;
        // The condition is the whole "or": a created stage, or any target chosen in a square,
        // takes just the voters along. Otherwise the stage itself moves on.
        return type == CreateStage || stage.IsSquare() ? Transfer(vote, target, text) : stage.MoveOn(target);
    }

    // Bans the player even if he is gone already.
    void SendAway(const Ballot& vote) {
        const std::wstring& name = vote.subject.charName;
        Player* unwanted = stage.FindPlayer(name);
        // Within a stage, a team can send away its own players only; a name that isn't found is
        // still banned below.
        if (stage.IsSquare() || (unwanted && unwanted->team != player.team)) return;
        stage.banned.insert(unwanted ? unwanted->GetName() : name);
        if (!unwanted) return;
        // The player to be kicked wasn't asked: tell him why he has to go.
        unwanted->Send(FromServer::VoteStart{.Serial = player.serial, .type = Kick, .charName = unwanted->GetName()});
        unwanted->Send(FromServer::VoteResult{vote.Count(true), uint16_t(vote.answers.size() - vote.Count(true))});
        Dismiss(*unwanted);
    }

    void Dismiss(Player& unwanted) {
        if (unwanted.resident) stage.Remove(unwanted);
        else unwanted.dismissed = true;
    }

    // Starts a rematch, and dismisses who doesn't want it.
    bool PlayAgain(const Ballot& vote) {
        std::set<uint16_t> teams;
        // Looks up voters without a check for null. This relies on Leaving having taken out of the
        // answers whoever is gone.
        for (auto [serial, answer] : vote.answers)
            if (answer == true) teams.insert(stage.FindPlayer(serial)->team);
        // A rematch needs a yes from two teams. The player is told so here, and the result is true
        // to keep End from sending a second error.
        if (teams.size() < 2)
            return player.Send(FromServer::Error{0, Locale::LocalizeText(L"$Practice.NoOpponent$")}), true;
        for (auto [serial, answer] : vote.answers)
            if (answer != true) Dismiss(*stage.FindPlayer(serial));
        return stage.MoveOn(stage.location);
    }

    // One person with the licence is enough. Residents may go everywhere.
    bool IsOpen(const Ballot& vote, StageLocation target) const {
        // Looks at the voters whatever they answered, so the licence of someone who voted no
        // counts too. With residents alone the stage isn't open.
        return std::ranges::any_of(vote.answers | std::views::keys, [&](uint32_t serial) {
            const Player* member = stage.FindPlayer(serial);
            return member && !member->resident && member->character.HasLicense(target);
        });
    }

    bool Transfer(const Ballot& vote, StageLocation target, const std::wstring& password) {
        auto next = stage.realm.OpenStage(target, password);
        if (!next) return false;
        // The bans go along, so that who was sent away stays banned in the next stage.
        next->banned = stage.banned;
        // Takes along those who voted no or didn't answer, too.
        for (uint32_t serial : vote.answers | std::views::keys)
            if (Player* member = stage.FindPlayer(serial)) {
                if (member->resident) next->Bring(*member->resident);
                else member->Transfer(next);
            }
        return true;
    }

    // In a square Tova leaves the party after a while.
    void Accept(bool yes) {
        constexpr float Stay = 30;
        // Clears the invitation, so that it can be answered once; 0 means there is none. The timer
        // below therefore keeps its own copy of the serial.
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
