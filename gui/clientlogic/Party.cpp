/*
 * Keeps the list of the other players in the party or on the same team, and runs the votes.
 * Signals of the ObjectTable and messages of the server both end in Put or in an erasure, and
 * Changed then passes the new size back to the ObjectTable. The serials in mates are kept apart
 * from the list, so that a party member whose object comes later is still recognised. A vote opens
 * in StartVote, is answered in Vote, and closes in EndVote, through a VoteResult or when the timer
 * runs out.
 */
#include "gui/clientlogic/Party.h"

#include "Info/InfoDatabase.h"
#include "base/Find.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/EarlyMessages.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "net/protocol/stage/Connection.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

constexpr float VotePatience = Party::VoteSeconds + 3; // the server waits for answers on their way

static Party::Member Describe(const PlayerData& player) {
    return {
        player.serial, player.name, player.classType, player.level, player.lives, player.pcRoom, player.stageLicenses};
}

Party::Party(StageState& stage) : Feature(stage) {
    Hear(state.objects.added, [this](const ObjectData& object) {
        if (object.AsPlayer()) PlayerCame(*object.AsPlayer());
    });
    Hear(state.objects.playerChanged, [&](const PlayerData& player) {
        if (Find(player.serial)) Put(Describe(player));
    });
    Hear(state.objects.removed, [this](const ObjectData& object) {
        const PlayerData* player = object.AsPlayer();
        if (!player || state.objects.IsLocal(player->serial)) return;
        if (!state.place.IsSquare() && !state.place.IsPvp()) {
            state.notices.Info(player->name + SystemChatText(L"Stage_RemovePlayer"));
            state.notices.Info(SystemChatText(L"Stage_RemovePlayer_Eased"), L"SystemInfoChat");
        }
        auto member = std::ranges::find(members, player->serial, &Member::serial);
        if (member == members.end()) return;
        // In a square the member stays listed without a serial, and Put matches him by name when
        // he comes back. Elsewhere he is erased, which frees his number.
        if (state.place.IsSquare()) member->serial = 0;
        else members.erase(member);
        Changed();
    });

    Receive<FromServer::Party>([&](const auto& m) {
        for (uint32_t serial : m.playerseriallist) AddParty(serial);
    });
    Receive<FromServer::Accept>([&](const auto& m) {
        if (AddParty(m.playerserial))
            state.notices.Info(Find(m.playerserial)->name + SystemChatText(L"Stage_AddPartyPlayer"));
    });
    Receive<FromServer::Leave>([&](const auto& m) { RemovePartyPlayer(m.playerserial); });
    Receive<FromServer::Invite>([&](const auto& m) {
        const PlayerData* inviter = state.objects.FindPlayer(m.playerserial);
        if (!inviter)
            return Log(Level::Trace, L"GUI:Error invite can not found player data, serial:%d", m.playerserial);
        invited(*inviter);
    });
    Receive<FromServer::VoteStart>([&](const auto& m) {
        StartVote(m.Serial, {int32_t(m.type), m.targetStage, m.charName});
    });
    // Any error drops the request, so that the same proposal made later by someone else isn't
    // taken for this player's yes.
    Receive<FromServer::Error>([&](const auto&) { requested.reset(); });
    Receive<FromServer::VoteResult>([&](const auto& m) { VoteResult(m.yes, m.no); });
    state.early.Follows<FromServer::VoteResult>([&](const auto&) { return state.doing.voting; });
    state.early.Follows<FromServer::Leave>([this](const auto& m) {
        return state.objects.IsLocal(m.playerserial) ? !members.empty() : Find(m.playerserial) != nullptr;
    });
}

void Party::BeginStage() {
    members.clear();
    mates.clear();
    question.reset();
    requested.reset();
}

void Party::Update(float seconds) {
    votedOut.Update(seconds);
    if (result.Update(seconds)) EndVote();
}

const Party::Member* Party::Find(uint32_t serial) const {
    auto found = std::ranges::find(members, serial, &Member::serial);
    // Serial 0 is refused, because it marks members without an object, and several can have it.
    return serial && found != members.end() ? &*found : nullptr;
}

const Party::Member* Party::Find(const std::wstring& name) const {
    auto found = std::ranges::find(members, name, &Member::name);
    return found != members.end() ? &*found : nullptr;
}

void Party::Put(Member member) {
    // The name is the key, since the serial can be 0 or new. A known member keeps his number; a
    // new one gets the lowest free one: with 1, 2 and 4 taken, that is 3.
    if (auto known = std::ranges::find(members, member.name, &Member::name); known != members.end()) {
        member.number = known->number;
        *known = std::move(member);
    } else {
        for (member.number = 1; std::ranges::count(members, member.number, &Member::number);) ++member.number;
        members.push_back(std::move(member));
    }
    Changed();
}

void Party::Changed() {
    // The local player isn't in members, hence one more.
    state.objects.SetPartySize(int(members.size()) + 1);
    changed();
}

void Party::PlayerCame(const PlayerData& player) {
    if (state.objects.IsLocal(player.serial) || state.place.spectator) return;
    // A mate gets the local player's team and is listed. Anyone else is listed in a square only if
    // his name already is, and elsewhere only if he is on the same team.
    if (mates.contains(player.serial)) state.objects.SetTeam(player.serial, state.player.team);
    else if (state.place.IsSquare() ? !Find(player.name) : player.team != state.player.team) return;
    Put(Describe(player));
    if (state.place.IsSquare() || state.place.IsPvp()) return;
    state.notices.Info(player.name + SystemChatText(L"Stage_AddPlayer"));
    state.notices.Info(SystemChatText(L"Stage_AddPlayer_Difficulted"), L"SystemInfoChat");
}

bool Party::AddParty(uint32_t serial) {
    const PlayerData* player = state.objects.FindPlayer(serial);
    // Noted before the result of the lookup matters, so that PlayerCame can list a mate whose
    // object isn't here yet.
    if (!state.objects.IsLocal(serial)) mates.insert(serial);
    if (!player) Log(Level::Trace, L"GUI:Error Joinparty can not found player data, serial:%d", serial);
    if (!player || state.objects.IsLocal(serial)) return false;
    state.objects.SetTeam(serial, state.player.team);
    Put(Describe(*player));
    return true;
}

void Party::RemovePartyPlayer(uint32_t serial) {
    bool own = state.objects.IsLocal(serial);
    own ? mates.clear() : void(mates.erase(serial));
    // Erased before SetTeam, because that can raise playerChanged, whose handler would Put a
    // member who is still in the list.
    std::erase_if(members, [&](const Member& member) { return own || member.serial == serial; });
    state.objects.SetTeam(serial, 0);
    Changed();
    if (own) state.notices.Info(SystemChatText(L"Stage_QuitParty"));
    else if (const PlayerData* player = state.objects.FindPlayer(serial))
        state.notices.Info(player->name + SystemChatText(L"Stage_RemovePartyPlayer"));
}

void Party::SetRoomMembers(std::vector<Member> others) {
    // Erasing first frees the numbers: with A as 1, B as 2 and C as 3, a new list of A, C and D
    // drops B and gives D the 2.
    std::erase_if(
        members, [&](const Member& member) { return !std::ranges::count(others, member.name, &Member::name); });
    for (Member& member : others) {
        if (const PlayerData* player = state.objects.FindPlayer(member.name)) member.serial = player->serial;
        Put(std::move(member));
    }
    // Needed for an empty list, where no Put has called it.
    Changed();
}

void Party::Watch(uint32_t serial) {
    // PlayerCame passes over everyone while spectating, so the list is built here, from the
    // watched player's team without himself. It stays empty if he isn't found.
    members.clear();
    if (const PlayerData* watched = state.objects.FindPlayer(serial))
        for (const PlayerData& player : state.objects.All<PlayerData>())
            if (player.team == watched->team && &player != watched) Put(Describe(player));
    Changed();
}

void Party::AnswerInvite(bool yes) {
    WhenFree([=, this] { state.link.Send(ToServer::Accept{yes}); });
}

// While a vote runs, the open question can be requested again, as RequestVoting turns that into a
// yes. Once Vote has cleared the question, every request is refused until EndVote.
bool Party::CanRequest(const Proposal& proposal) const { return !state.doing.voting || question == proposal; }

void Party::RequestVoting(const Proposal& proposal) {
    if (question == proposal) return Vote(true);
    requested = proposal;
    state.link.Send(proposal);
}

void Party::RequestVoteKick(const std::wstring& name) {
    if (state.doing.voting) state.notices.Box(L"Stage_Vote_Failed_EnableWaitingVote");
    else if (CanVoteKick()) RequestVoting({Proposal::Kick, {}, name});
}

void Party::Vote(bool yes) {
    state.link.Send(ToServer::Vote{yes});
    result.Begin(VotePatience); // for the others' votes
    // Without a question, RequestVoting can't answer the same vote again; state.doing.voting stays
    // set until EndVote.
    question.reset();
    voted();
}

static std::wstring DescribeStage(const Party::Proposal& proposal, int) {
    const StageLocation& target = proposal.targetStage;
    const auto* shown = MirvoBase::DisplayDatabase::Instance().ObjectInfos.StageGroups.Find(target.StageGroupHash);
    if (!shown) Log(Level::Warning, L"Client Data: can not found stage group %d", target.StageGroupHash);
    // A group that isn't found is shown by numbers too. Level holds both of them: 23 gives 23 / 10
    // + 1 = 3 and 23 % 10 + 1 = 4, and 0 gives 1 and 1.
    if (!shown || shown->GameType != Constants::SideStages)
        return LocalizeText(
            Format(L"$UI.Global.Vote.Vote_Ask_ChangeStage_Episode_Label$%d"
                   L"-$UI.Global.Vote.Vote_Ask_ChangeStage_Stage_Label$%d$UI.Global.Vote.Vote_Ask_ChangeStage$",
                target.Level / 10 + 1, target.Level % 10 + 1));
    // A side stage goes by the title of its first level; if there is none, the text is empty.
    const auto* first = Database::DatabaseInstance().stageGroupManager.FindStage({target.StageGroupHash, 0});
    return first ? LocalizeText(first->Title + L"$UI.Global.Vote.Vote_Ask_ChangeStage$") : L"";
}

static std::wstring DescribeMission(const Party::Proposal& proposal, int level) {
    // With the voters at level 4, a target of 5 asks for the next stage, 3 or 0 for the start, and
    // 4 for a restart.
    int ahead = proposal.targetStage.Level - level;
    return LocalizeText(ahead > 0   ? L"$UI.Global.Vote.Vote_Ask_ChangeNextStage$"
                        : ahead < 0 ? L"$UI.Global.Vote.Vote_Ask_FromTheStart$"
                                    : L"$UI.Global.Vote.Vote_Ask_ReStartStage$");
}

// The describe member is a plain function pointer, so the lambdas in VoteKinds can't capture; what
// they need must come as a parameter. The default question serves every kind but Kick.
struct VoteKind {
    const wchar_t* announcement;
    std::wstring (*describe)(const Party::Proposal& proposal, int level /* where the voters are */);
    const wchar_t* question = L"$UI.Global.Vote.Vote_Ask_Voting_Label$";
};

static const std::map<int32_t, VoteKind> VoteKinds = {
    {Party::Proposal::ChangeStage, {L"Stage_Vote_ChangeStageVoteStarted", DescribeStage}},
    {Party::Proposal::CreateStage, {L"Stage_Vote_CreateStageVoteStarted", DescribeStage}},
    {Party::Proposal::JoinStage, {L"Stage_Vote_JoinStageVoteStarted", DescribeStage}},
    {Party::Proposal::MissionClear, {L"Stage_Vote_MissionClearVoteStarted", DescribeMission}},
    {Party::Proposal::Rematch, {L"Stage_Vote_ReMatchVoteStarted",
                                   [](auto&, int) { return LocalizeText(L"$UI.Global.Vote.Vote_Ask_PvpReMatch$"); }}},
    {Party::Proposal::Kick, {L"Stage_Vote_KickVoteStarted", [](auto& proposal, int) { return proposal.charName; },
                                L"$UI.Global.Vote.Vote_Ask_KickPlayer$"}}};

// If the player has just requested the same, that is his yes.
void Party::StartVote(uint32_t asker, const Proposal& proposal) {
    const VoteKind* kind = Kesk::Find(VoteKinds, proposal.type);
    if (!kind) return;
    // Must be worked out before requested is cleared. If this player asks to kick someone and the
    // vote opens with another player as the asker of the same, the two proposals are equal and his
    // yes is sent at once.
    const bool isOwn = state.objects.IsLocal(asker), agrees = !isOwn && requested == proposal;
    state.doing.voting = true;
    result.Begin(VotePatience);
    candidate = proposal.type == Proposal::Kick ? proposal.charName : L"";
    requested.reset();
    question = isOwn ? std::nullopt : std::optional(proposal);
    voteStarted({isOwn, kind->describe(proposal, state.place.location.Level), LocalizeText(kind->question)});
    state.notices.Info(SystemChatText(kind->announcement));
    if (agrees) Vote(true);
}

// The candidate is left alone, since VoteResult reads it after this call.
void Party::EndVote() {
    state.doing.voting = false;
    result.End();
    question.reset();
    voteEnded();
}

void Party::VoteResult(int yes, int no) {
    Log(Level::Info, L"y:%d n:%d", yes, no);
    EndVote();
    // A tie doesn't pass: 2 to 2 kicks nobody. The candidate is empty for votes other than Kick,
    // so they don't start this timer of 5 seconds.
    if (yes > no && candidate == state.player.name) votedOut.Begin(5);
    state.notices.Info(SystemChatText(L"Stage_Vote_Completed"));
    state.notices.Info(
        Format(L"%s%d\t%s%d", SystemChatText(L"Stage_Vote_Ok"), yes, SystemChatText(L"Stage_Vote_Cancel"), no));
    if (!candidate.empty())
        state.notices.Info(candidate + SystemChatText(yes > no ? L"Stage_Vote_KickPassed" : L"Stage_Vote_KickFailed"));
}

}
