/*
 * Carries guild actions from the windows to the server and the replies back into the guild's
 * state. An action is checked locally, confirmed by a question where it weighs more, and then
 * sent. Request is used where a reply is awaited, and Succeeded ends that wait; Send is used for
 * changes whose refusals stay silent. The local guild changes when a reply arrives, not when the
 * player asks. Names in invited and kicked link a reply to the request before it.
 */
#include "gui/stageguimodule/social/GuildProtocol.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/core/Community.h"
#include "net/protocol/Errors.h"
#include "net/protocol/stage/Guild.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

namespace Requests = ToServer::KeskGuild;
namespace Replies = FromServer::KeskGuild;

// The player's level needed to found a guild, checked before the question is asked.
constexpr uint32_t FoundingLevel = 10;

// The key "Vote_Ask_JoinGuild" looks up $UI.Global.Vote.Vote_Ask_JoinGuild$.
static std::wstring VoteText(const wchar_t* key) { return Locale::LocalizeText(Format(L"$UI.Global.Vote.%s$", key)); }

GuildProtocol::GuildProtocol(StageGUIBase& gui, GuildGUI& windows, TimedQuestions& questions)
    : Feature(gui.state), gui(gui), windows(windows), questions(questions) {
    windows.SetEventListener(this);
    BindMembership();
    BindChanges();

    Hear(gui.commands[L"GuildInfo"], [&](Text) { windows.ToggleGuildInfo(); });
    Hear(gui.commands[L"InviteGuild"], [this](Text name) {
        // InvitePlayer returns the key of a refusal, or null once the invitation is on its way.
        if (const wchar_t* refusal = InvitePlayer(name)) state.notices.Box(refusal);
    });
    Hear(gui.clicked, [&](const WorldClick& click) {
        if (click.guildOffice && click.button == Event::LeftButton) windows.ShowGuildOffice();
    });
    Hear(state.objects.levelUp, [this](const PlayerData& player, bool story) {
        if (story && state.objects.IsLocal(player.serial)) guild.NotifyLevelUp(player.level);
    });

    Hear(state.inventory.uses[L"GuildLevelUp"], [this](const HeldItem& item) { RaiseLevel(item); });
    Hear(guild.membersOutdated, [this] { state.link.Send(Requests::ListMembers{}); });
    Hear(guild.infoOutdated, [this] { state.link.Send(Requests::RefreshMyInfo{}); });
    Hear(guild.ended, [this] { state.objects.SetPlayerGuild(state.player.serial, {}); });

    // Players of other guilds hear of a guild's new level from its members.
    IPartyGUI& party = GetParty();
    // The notice is followed only if the named player is present and belongs to that very guild.
    Hear(party.guildLevelUp, [this](Text name, int guildId, uint8_t level) {
        const PlayerData* member = state.objects.FindPlayer(name);
        if (member && member->guild && member->guild->GuildId == guildId) OnGuildLevelUp(guildId, level);
    });
    // Updates the players seen here first, then tells each other player present, whatever his
    // guild.
    Hear(guild.levelChanged, [this, &party](int level) {
        OnGuildLevelUp(guild.info.GuildId, level);
        for (const PlayerData& player : state.objects.All<PlayerData>())
            if (!state.objects.IsLocal(player.serial))
                party.NotifyGuildLevelUp(player.name, guild.info.GuildId, uint8_t(level));
    });
}

// The windows hold a plain pointer to this listener, so it must be taken back before this object
// goes.
GuildProtocol::~GuildProtocol() { windows.SetEventListener(nullptr); }

// The item must be made for exactly the next level: a guild of level 2 needs one whose GuildLevel
// is 3.
void GuildProtocol::RaiseLevel(const HeldItem& item) {
    if (!guild.IsGuildMaster()) state.notices.Box(L"Guild_LevelUp_Failed_NotMaster");
    else if (ClientLogic::Item::GetItemPropertyNumber(*item.stack.info, L"GuildLevel") != guild.info.GuildLevel + 1)
        state.notices.Box(L"Guild_LevelUp_Failed_GuildLevelMismatched");
    else state.inventory.UseItemEx(item);
}

// A failure missing from the rows takes the code in otherwise, and code 0 shows nothing. So an
// unlisted refusal of Join shows 419, while Kick, which passes no rows, fails silently. The wait
// ends in every case.
bool GuildProtocol::Succeeded(uint32_t result, Refusals errors, int otherwise) {
    state.link.Answered();
    auto row = std::ranges::find(errors, result, &std::pair<uint32_t, int>::first);
    if (int code = row == errors.end() ? otherwise : row->second; result && code) {
        Log(Level::Data, L"Error from stage(%d):", code);
        state.notices.Box(Errors::ToString(code));
    }
    return !result;
}

void GuildProtocol::BindMembership() {
    Receive<Replies::SetPlayer>([this](const auto& m) { OnPlayerGuild(m.GuildInfo, m.Serial); });
    Receive<Replies::ListMembers>([this](const auto& m) {
        if (m.Result == 0) guild.SetMembers(m.Members);
        else Succeeded(m.Result, {{1, 413}, {2, 431}});
    });
    Receive<Replies::ValidateName>([this](const auto& m) { windows.NameCheckResult(Succeeded(m.Result, {})); });
    Receive<Replies::Create>([this](const auto& m) {
        // The waiting notice goes whatever the result, as nothing else here takes it down.
        questions.Withdraw(creationNotice);
        if (!Succeeded(m.Result, {{m.NoUser, 413}, {m.Failed, 412}, {m.IdTaken, 414}, {m.NameTaken, 415},
                                     {m.InOtherGuild, 416}, {99, 417}}))
            return;
        // The fee leaves the local purse only on success. The cast comes before the minus so that
        // an unsigned fee cannot wrap.
        state.player.ChangeMoney(-int64_t(Requests::Create::Fee));
        state.notices.Box(L"Guild_CreatedGuild");
    });
    Receive<Replies::Remove>([this](const auto& m) {
        if (Succeeded(m.Result, {{m.NotMaster, 413}, {m.Failed, 427}, {m.NoGuild, 428}, {m.HasMembers, 429},
                                    {m.HasCandidates, 430}, {6, 427}, {7, 427}, {99, 427}}))
            guild.GuildRemoved();
    });

    Receive<Replies::Invite>([this](const auto& m) {
        if (Succeeded(m.Result, {{m.NoRight, 418}, {m.NoCharacter, 110}, {m.InOtherGuild, 435}}))
            state.notices.Box(L"Guild_InvitedGuild", {{L"Runtime.InvitePlayer", invited}});
    });
    Receive<Replies::InviteReply>([this](const auto& m) {
        // Results above Unanswered show nothing here. Of the others, Declined has its own text and
        // the rest read as a time-out.
        if (m.Result > Requests::InviteReply::Unanswered) return;
        state.notices.Box(m.Result == Requests::InviteReply::Declined ? L"Guild_DenyInvite" : L"Guild_TimeOutInvite",
            {{L"Runtime.InvitePlayer", m.TargetCharacterName}});
    });
    Receive<Replies::InvitedFrom>(
        [this](const auto& m) { OnInvitedFrom(m.GuildName, m.InvitorCharacterName, m.GuildId); });
    Receive<Replies::Join>([this](const auto& m) {
        if (Succeeded(m.Result,
                {{m.NoGuild, 423}, {m.InOtherGuild, 435}, {m.WrongGrade, 424}, {m.NoRight, 418}, {m.Full, 437}}, 419))
            state.notices.Box(L"Guild_Joined");
    });

    Receive<Replies::Kick>([this](const auto& m) {
        if (Succeeded(m.Result, {})) guild.KickSucceeded(kicked);
    });
    Receive<Replies::Leave>([this](const auto& m) {
        // This also arrives for other members, so OnMemberLeft decides whether it concerns the
        // local player. The same result number means different errors for a kick and for leaving,
        // hence the two tables below.
        if (m.Result == 0) OnMemberLeft(m.Serial, m.Kicked);
        else if (m.Kicked) Succeeded(m.Result, {{1, 426}, {4, 413}});
        else Succeeded(m.Result, {{m.NoMember, 413}, {m.Failed, 425}});
    });
}

// Nothing waits for these, and their refusals are silent.
void GuildProtocol::BindChanges() {
    Receive<Replies::ChangeGrade>([this](const auto& m) {
        if (m.Result == 0) guild.ChangeGrade(m.TargetCharacterName, m.Grade);
    });
    Receive<Replies::ChangeGradeAuth>([this](const auto& m) {
        if (m.Result == 0) guild.ChangeGradeAuth(m.TargetGrade, m.Authority);
    });
    Receive<Replies::ChangeGradeName>([this](const auto& m) {
        if (m.Result == 0) guild.ChangeGradeName(m.TargetGrade, m.TargetGradeName);
    });
    Receive<Replies::ChangeGuildMaster>([this](const auto& m) {
        if (m.Result == 0) guild.ChangeGuildMaster(m.TargetCharacterName);
    });
    Receive<Replies::MessageChange>([this](const auto& m) {
        if (m.Result == 0) guild.ChangeGuildMessage();
    });
    Receive<Replies::LevelUp>([this](const auto& m) {
        if (m.Result) return;
        // The own guild is raised first, then the players of whichever guild it was. A second pass
        // does no harm, since OnGuildLevelUp skips players who already have the level.
        if (guild.HasGuild() && guild.info.GuildId == m.GuildId) guild.ChangeGuildLevel(m.GuildLevel);
        OnGuildLevelUp(m.GuildId, m.GuildLevel);
    });
}

// Takes in the guild of a player, the local one or another. The mark is requested even if the
// player is not known here.
void GuildProtocol::OnPlayerGuild(const KeskGuildInfo& info, uint32_t serial) {
    if (info.GuildName.empty()) return;
    windows.RequestGuildMark(info.GuildId);
    const PlayerData* player = state.objects.FindPlayer(serial);
    if (!player) return;
    bool own = state.objects.IsLocal(serial);
    if (own) windows.SetGuildInfo(player->name, info);
    // A mate is new if he has our guild's id but is not in a list that is already loaded. An empty
    // list does not count, or every mate would look new before the first list arrives.
    bool isNewMate = guild.HasGuild() && guild.info.GuildId == info.GuildId && !guild.members.empty() &&
                     !guild.FindMember(player->name);
    // Either case makes the member list be fetched again.
    if (own || isNewMate) guild.membersOutdated();
}

void GuildProtocol::OnMemberLeft(uint32_t serial, bool wasKicked) {
    // Only the local player's own departure ends the wait and clears his guild; others are
    // ignored.
    if (!state.objects.IsLocal(serial)) return;
    state.link.Answered();
    guild.GuildLeft(wasKicked);
}

void GuildProtocol::OnGuildLevelUp(int guildId, int level) {
    for (const PlayerData& player : state.objects.All<PlayerData>()) {
        if (!player.guild || player.guild->GuildId != guildId || player.guild->GuildLevel == level) continue;
        // The known guild data is read-only here, so a changed copy is stored in its place.
        KeskGuildInfo info = *player.guild;
        info.GuildLevel = level;
        state.objects.SetPlayerGuild(player.serial, info);
        windows.RenewGuildMark(guildId);
    }
}

void GuildProtocol::OnInvitedFrom(Text guildName, Text inviter, int guildId) {
    using enum Requests::InviteReply::Answer;
    // Builds an answer to be sent later. The inviter's name is captured by value, because the
    // message it came from will be gone by then.
    auto reply = [this, inviter](int32_t code) {
        return [this, inviter, code] { state.link.Send(Requests::InviteReply{inviter, code}); };
    };
    // The second pair of brackets sends the refusal at once; the player is never asked.
    if (GetMessenger().IsBlocked(inviter)) return reply(Declined)();
    // An invitation names no grades; the server gives the lowest.
    questions.Ask(
        {Format(L"[%s]%s\n%s", guildName, VoteText(L"Vote_Ask_JoinGuild_Title"), VoteText(L"Vote_Ask_JoinGuild")),
            [this, guildId] {
                // The lowest grade is the last one: with 4 grades this sends 3.
                state.link.Request(Requests::Join{guildId, uint8_t(guild.info.Grade.size() - 1)});
            },
            reply(Declined), reply(Unanswered)});
}

void GuildProtocol::Confirm(Text question, std::function<void()> yes) {
    // Withdrawing the last confirmation first keeps two of them from standing side by side.
    questions.Withdraw(confirmation);
    confirmation = questions.Ask({question, std::move(yes)});
}

void GuildProtocol::ValidateName(Text name) { state.link.Request(Requests::ValidateName{name}); }

bool GuildProtocol::RequestCreateGuild(Text name, Text introduction) {
    // Lack of money is reported before lack of level, so a player who has neither hears only of
    // the money. True means that the question was put, not that the guild exists.
    if (state.player.money < Requests::Create::Fee || state.player.level < FoundingLevel) {
        state.notices.Box(state.player.money < Requests::Create::Fee ? L"Guild_CreateGuild_Error_HaveNotMoney"
                                                                     : L"Guild_CreateGuild_Error_LimitLevel");
        return false;
    }
    Confirm(VoteText(L"Vote_Ask_CreateGuild_MainTitle") + L'\n' + VoteText(L"Vote_Ask_CreateGuild_SubTitle"),
        [this, name, introduction] {
            state.link.Request(Requests::Create{name, introduction});
            // A question without answers, serving as a notice until the reply to Create withdraws
            // it. Its number is kept for that.
            creationNotice = questions.Ask({VoteText(L"Vote_Wait_CreateGuild")});
        });
    return true;
}

void GuildProtocol::AskDestroyGuild() {
    // The guild is removed locally only when the reply reports success.
    Confirm(VoteText(L"Vote_Ask_DestroyGuild"), [this] { state.link.Request(Requests::Remove{}); });
}

void GuildProtocol::AskLeaveGuild() {
    Confirm(VoteText(L"Vote_Ask_LeaveGuild"), [this] { state.link.Request(Requests::Leave{}); });
}

// From a square the player reaches everybody, elsewhere only those who are in his stage.
bool GuildProtocol::Reaches(Text name) const { return state.place.IsSquare() || state.objects.FindPlayer(name); }

const wchar_t* GuildProtocol::InvitePlayer(Text name) {
    if (guild.IsGuildFull()) return L"GuildOutOfMembers";
    if (!Reaches(name)) return L"Guild_InviteGuild_Failed_NonExistPlayer";
    WhenFree([=, this] {
        // Set together with the request and not before the wait, so that an earlier invitation
        // still awaiting its reply keeps its own name.
        invited = name;
        state.link.Request(Requests::Invite{name});
    });
    return nullptr;
}

void GuildProtocol::AskKickMember(Text name) {
    // The player cannot kick himself; leaving has its own request.
    if (name == state.player.name) return state.notices.Box(L"Guild_MemberEjectCheck_Error_EqualMyCharacterName");
    Confirm(Format(L"[%s]%s", name, VoteText(L"Vote_Ask_KickGuildPlayer")), [this, name] {
        WhenFree([=, this] {
            // The reply to Kick removes this name, so it too is set only when the request goes
            // out.
            kicked = name;
            state.link.Request(Requests::Kick{name});
        });
    });
}

// Returns a refusal key, or null once the question is put; null does not mean that the master has
// changed.
const wchar_t* GuildProtocol::RequestChangeGuildMaster(Text name) {
    if (!Reaches(name)) return L"Guild_InviteGuild_Failed_NonExistMember";
    gui.Ask(Message(L"Guild_Ask_ChangeGuildMaster", {{L"Runtime.GuildMaster", name}}),
        [this, name] { state.link.Send(Requests::ChangeGuildMaster{name}); });
    return nullptr;
}

// Like the other changes of grade and message below, this waits for nothing. The local guild
// follows when BindChanges receives result 0.
void GuildProtocol::ChangeGrade(Text name, uint8_t grade) { state.link.Send(Requests::ChangeGrade{name, grade}); }

void GuildProtocol::ChangeGradeName(uint8_t grade, Text name) {
    state.link.Send(Requests::ChangeGradeName{grade, name});
}

void GuildProtocol::ChangeGradeAuth(uint8_t grade, uint8_t authority) {
    state.link.Send(Requests::ChangeGradeAuth{grade, authority});
}

void GuildProtocol::ChangeGuildMessage(Text message) { state.link.Send(Requests::MessageChange{message}); }

}
