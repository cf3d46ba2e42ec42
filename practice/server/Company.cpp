/*
 * Plays the residents on the two chat servers, with one user for each resident on each server.
 * What they say goes through Say straight into IrcRooms::Handle; what they are told arrives in
 * Send, which leaves it to the realm's timers to call Hear later. Update logs them in, opens the
 * party rooms and has the guild users follow their guilds. In a party room control messages drive
 * the rest: once all guests are ready, the resident opens a stage and calls them there.
 */
#include "practice/server/Company.h"

#include "community/CommunityModule.h"
#include "practice/stage/Stage.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Practice {

using namespace Community;
using StringUtil::FromUtf8, StringUtil::ToNarrow, StringUtil::ToUtf8;

static std::string GetNick(const std::wstring& name) { return ToUtf8(ToNick(name)); }

// The password of the stage in which the members of a room meet.
static std::wstring GetStagePassword(const std::string& channel, const IrcRooms::Room& room) {
    // Everyone in a room can build the same password from its channel and the title in its topic:
    // "#7<P>1" with the title "Party" gives "#7<P>1&Party".
    CommunityRoomInfo info;
    ReadRoomTopic(StringUtil::ToWide(room.topic), info);
    return StringUtil::ToWide(channel) + L'&' + info.title;
}

Company::Company(Realm& realm, IrcRooms& parties, IrcRooms& guilds) {
    for (const Resident& resident : Residents) {
        // Both lists keep the order of Residents, so a resident's offset in that array is also its
        // index here. A deque leaves its elements in place as it grows, which IrcRooms and the
        // timers need, since they hold their addresses.
        inParties.emplace_back(*this, realm, parties, resident);
        inGuilds.emplace_back(realm, guilds, resident);
    }
    realm.words[L"ask party"] = [this](Player& player) { inParties[&Tova - Residents].Invite(player.GetName()); };
}

void Company::Update() {
    for (PartyNick& nick : inParties)
        if (nick.LogIn()) nick.OpenRoom();
    for (GuildNick& nick : inGuilds) nick.Update();
}

// `resident` must be the element of Residents itself, not a copy, because its address gives the
// index.
void Company::Whisper(const Resident& resident, Text name, Text text) {
    inParties[&resident - Residents].Write(GetNick(name), text);
}

bool Company::Nick::LogIn() {
    if (!nick.empty()) return false;
    // IrcRooms sets `nick` before Say returns, unless it refuses, for instance because somebody
    // else has that nick. Then it stays empty and the next Update tries again.
    Say("NICK " + GetNick(resident.name));
    return !nick.empty();
}

void Company::Nick::Send(const std::string& text) {
    // Hearing at once could make the resident answer, and so change a room while IrcRooms still
    // walks through its members. The text is copied, as the caller's line may be gone by then.
    realm.timers.After(Resident::Delay, [this, text] {
        IRCC::Line line(text);
        Hear(line, FromNick(FromUtf8(line.GetNick().value_or(""))));
    });
}

void Company::Nick::Write(const std::string& target, Text text, const char* command) {
    Say(command + (' ' + target) + " :" + ToUtf8(text));
}

void Company::GuildNick::Update() {
    LogIn();
    const Guild* guild = realm.characters.FindGuild(resident.name);
    std::string wanted = guild ? ToNarrow(L'#' + guild->Info.GuildName) : "";
    // Update comes here again and again; lines are sent only when the guild has changed.
    if (wanted == channel) return;
    // A member who is expelled leaves the chat when the others have read of it.
    realm.timers.After(Resident::Delay, [this, left = std::exchange(channel, wanted)] {
        // `channel` is read anew after the delay, so a resident who has come back to the same
        // guild meanwhile stays in its chat. Before the first guild `left` is empty, and a PART
        // without a channel does nothing.
        if (left != channel) Say("PART " + left);
    });
    if (guild) Say("JOIN " + channel);
}

void Company::GuildNick::Hear(const IRCC::Line& line, Text sender) {
    std::wstring text = FromUtf8(line.GetParameter(3));
    // Repeats in the guild's chat what a person says there. Residents are not answered, or they
    // would repeat each other without end.
    if (line[1] == "PRIVMSG" && line[2] == channel && !text.starts_with(L'\b') && !FindResident(sender))
        Write(channel, text);
}

void Company::PartyNick::OpenRoom() {
    if (!resident.agrees) return;
    bool locked = &resident == &Bram;
    // Each opening raises the number, so that a new room never shares the channel of the one
    // before: the first ends in 20260101120000, the second in 20260101120001.
    ownRoom = Format("#%u<P>%lld", Hash(resident.name), 20260101120000 + roomsOpened++);
    CommunityRoomInfo room{
        .title = Locale::LocalizeText(Format(L"$Practice.%s.Party$", resident.name)), .category = locked ? 2 : 1};
    // JOIN must come first: it makes the resident the first member and so the operator, who alone
    // may set the topic and the modes.
    Say("JOIN " + ownRoom);
    Say("TOPIC " + ownRoom + " :" + ToNarrow(RoomTopic(room)));
    Say("MODE " + ownRoom + " +l 4");
    if (locked) Say("MODE " + ownRoom + " +k " + ToNarrow(RoomKey));
}

void Company::PartyNick::Invite(Text name) { Say("INVITE " + GetNick(name) + " :" + ownRoom); }

void Company::PartyNick::Notify(Text name, Text text) { Write(GetNick(name), text, "NOTICE"); }

// Takes one line after the delay. Joins, invitations and modes count from anybody, but messages
// from other residents are dropped. Control messages are heeded in rooms and in private; other
// text only when it is sent to this nick, and then ordinary words are sent back, while the rest
// goes to `whispered`.
void Company::PartyNick::Hear(const IRCC::Line& line, Text sender) {
    // A line that is heard begins with its sender, so the command stands at 1, not at 0 as in the
    // lines that a user sends.
    const std::string& command = line[1];
    std::wstring text = FromUtf8(line.GetParameter(3));
    // The handlers in `controls` get only the sender and the arguments; Ready and Follow learn
    // from this member which room is meant.
    heardIn = line[2];
    if (command == "JOIN") Greet(line.GetParameter(2), sender);
    else if (command == "INVITE") {
        if (resident.agrees) Say("JOIN " + line.GetParameter(3));
        else Write(GetNick(sender), controls.Build(L"INVITEDENY", int(CommunityModule::Declined)));
    } else if (command == "MODE") {
        if (line[3] == "+o" && line[4] == nick && heardIn != ownRoom) Say("PART " + heardIn); // the master has gone
    } else if (FindResident(sender) || (command != "PRIVMSG" && command != "NOTICE")) return;
    else if (controls.IsControlMessage(text)) controls.Parse(sender, text);
    else if (heardIn != nick) return;
    else if (!ControlChatInfo::IsControlChat(text)) Write(GetNick(sender), text);
    else if (company.whispered) company.whispered(resident, sender, text);
}

std::vector<ControlMessageParser::Row> Company::PartyNick::ListControlMessages() {
    // This runs while `controls` is being initialized, before the members declared after it exist.
    // The handlers may therefore capture `this`, but nothing here may use those members yet.
    std::vector<ControlMessageParser::Row> rows = {
        {L"READY", {}, [this](Text sender, bool ready) { Ready(sender, ready); }},
        {L"START", {}, [this](Text sender, int game, Text) { Follow(sender, game); }},
        {L"REQUESTINFO", {},
            [this](Text sender, Text) {
                Write(GetNick(sender),
                    controls.Build(L"PREVIEWINFO", resident.name, int(resident.classType), resident.level));
            }},
        {L"ISONLINE", {}, [this](Text sender) { Notify(sender, controls.Build(L"FRIENDONLINE")); }},
        {L"FRIENDADDED", {}, [this](Text sender) { Befriend(sender); }},
        {L"FRIENDLEVELUP", {},
            [this](Text sender, uint16_t) { Notify(sender, controls.Build(L"FRIENDLEVELUP", resident.level)); }},
    };
    // These are listed with a handler that does nothing, so that the parser knows them.
    for (auto unheeded : {L"USERINFO", L"LICENSES", L"SECRETROOM", L"PREPARESTART", L"REQUESTREADY", L"INVITEDENY",
             L"FRIENDJOINSTATE", L"GUILDLEVELUP"})
        rows.push_back({unheeded, {}, [](Text, const ControlMessageParser::Arguments&) {}});
    return rows;
}

void Company::PartyNick::Greet(const std::string& channel, Text newcomer) {
    const IrcRooms::Room* room = rooms.Find(channel);
    // The resident may have left the room, or the room may have closed, during the delay.
    if (!room || !std::ranges::count(room->members, this)) return;
    const TeamMember& info = realm.characters.Find(resident.name)->Info;
    // A resident's licences must include IslandGroup, as the entry is used without a check.
    auto islands = std::ranges::find(info.Licenses, Hash(IslandGroup), &StageLocation::StageGroupHash);
    Write(channel, controls.Build(L"USERINFO", info.ClassType, info.Level, false, 0));
    Write(channel, controls.Build(L"LICENSES", 1, int(AllLicenses), islands->StageGroupHash, islands->Level));
    // As a guest the resident is ready at once. In its own room it waits for the others instead.
    if (channel != ownRoom) return Write(channel, controls.Build(L"READY", true));
    // Who leaves and comes back has to report ready again.
    readyGuests.erase(newcomer);
    if (!FindResident(newcomer) && rooms.IsPresent(GetNick(newcomer)))
        Write(GetNick(newcomer), controls.Build(L"SECRETROOM", !room->key.empty(), FromUtf8(room->key), room->limit));
}

void Company::PartyNick::Befriend(Text name) {
    if (!resident.agrees) return;
    auto& friends = realm.characters.Find(resident.name)->Friends;
    if (!std::ranges::count(friends, name)) friends.push_back(name);
    Notify(name, controls.Build(L"FRIENDADDED"));
    Notify(name, controls.Build(L"FRIENDJOINSTATE", true));
}

void Company::PartyNick::Ready(Text name, bool ready) {
    constexpr float Choosing = 2;
    // READY is also heard in the rooms of others, where their master decides.
    if (heardIn != ownRoom) return;
    if (ready) readyGuests.insert(name);
    else readyGuests.erase(name);
    // The resident counts as ready itself, so with two guests the start waits for both of them.
    auto isReady = [&](const IrcUser* member) {
        return member == this || readyGuests.contains(FromNick(FromUtf8(member->nick)));
    };
    // The exchange stands last, so `starting` is set only when everybody is ready, and another
    // READY before Lead has run doesn't begin a second start.
    if (!ready || !std::ranges::all_of(rooms.Find(ownRoom)->members, isReady) || std::exchange(starting, true)) return;
    Write(ownRoom, controls.Build(L"PREPARESTART", true));
    realm.timers.After(Choosing, [this] { Lead(); });
}

void Company::PartyNick::Lead() {
    constexpr float Patience = 30; // seconds that the stage stays open without a guest
    starting = false;
    // The password comes from the room's topic, so this must happen before the resident leaves,
    // which may close the room.
    auto stage = realm.FindStage({Hash(IslandGroup), 0}, GetStagePassword(ownRoom, *rooms.Find(ownRoom)));
    stage->Bring(resident);
    // The timer does nothing but hold on to `stage` until it runs out.
    realm.timers.After(Patience, [stage] {});
    // Sent before PART, as only members should give the sign and the guests derive the password
    // from this room.
    Write(ownRoom, controls.Build(L"START", int(CommunityModule::NormalGame), L""));
    Say("PART " + ownRoom); // the next party gets a room, and so a stage, of its own
    OpenRoom();
}

void Company::PartyNick::Follow(Text master, int game) {
    const IrcRooms::Room* room = rooms.Find(heardIn);
    if (!room || heardIn == ownRoom) return;
    // Looks for a stage by its password alone; if there is none, the resident just leaves the
    // room.
    auto stage = realm.FindStage(GetStagePassword(heardIn, *room));
    if (stage && game == CommunityModule::NormalGame) stage->Bring(resident, {}, stage->FindPlayer(master));
    Say("PART " + heardIn);
}

}
