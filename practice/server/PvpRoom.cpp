#include "practice/server/PvpRoom.h"

#include "net/protocol/stage/Match.h"
#include "practice/stage/Match.h"
#include "practice/stage/Stage.h"

namespace Kesk::Vorxen::Practice {

static Seat GetSeat(const PvpRoom::Member& member) {
    return {FromServer::Pvp::GetStageTeam(member.team), member.team == Spectator};
}

PvpRoom::Member* PvpRoom::Find(const std::wstring& name) {
    auto member = std::ranges::find(members, name, &Member::GetName);
    return member == members.end() ? nullptr : &*member;
}

// Outside a game stand-ins don't count: they make room for people.
uint32_t PvpRoom::CountSettled(uint32_t team) const {
    return uint32_t(std::ranges::count_if(
        members, [&](const Member& member) { return member.team == team && (!member.standIn || IsPlaying()); }));
}

bool PvpRoom::HasPlace(uint32_t team) const {
    return CountSettled(team) < (team == Spectator ? info.MaxNumberOfSpectator : info.MaxNumberOfMembersPerTeam);
}

std::optional<uint32_t> PvpRoom::FindPlace() const {
    // With equal teams blue is taken. If the smaller team is full, the other is too, so one check
    // is enough.
    uint32_t team = CountSettled(RedTeam) < CountSettled(BlueTeam) ? RedTeam : BlueTeam;
    return HasPlace(team) ? std::optional(team) : std::nullopt;
}

bool PvpRoom::IsOver() const { return stage && stage->over; }

PvpAnswer::RoomInfo PvpRoom::Describe() const {
    PvpAnswer::RoomInfo room{info, {{}, {}}};
    for (const Member& member : members)
        (member.team == Spectator ? room.Spectator : room.Teams[member.team]).push_back(member.character->Describe());
    return room;
}

void PvpRoom::Add(Member member) {
    // Residents can't press a button, so they are ready from the start; whatever the caller put
    // into `ready` is overwritten.
    member.ready = !member.connection;
    Tell(PvpAnswer::UserJoinedRoom{member.character->Describe(), member.team});
    if (member.ready) Tell(PvpAnswer::Ready{member.GetName(), true});
    // May move the members in memory: pointers from Find don't outlive an Add.
    members.push_back(member);
}

void PvpRoom::Remove(const std::wstring& name) {
    // Erased first, so that the one who leaves can't become his own heir and isn't told of his
    // going.
    std::erase_if(members, [&](const Member& member) { return member.GetName() == name; });
    if (stage && stage->rules) stage->rules->GaveUp(name);
    auto heir = std::ranges::find_if(members, &Member::connection);
    // Only a member with a connection inherits. If there is none, the owner's name stays that of
    // the one who left, by which PvpRooms::Quit sees that the room must close.
    if (name == info.Owner && heir != members.end()) {
        info.Owner = heir->GetName();
        heir->ready = false;
        Tell(PvpAnswer::ChangeRoomOwner{0, info.Owner});
    }
    Tell(PvpAnswer::UserQuitedRoom{name});
}

void PvpRoom::Move(Member& member, uint32_t team) {
    if (std::exchange(member.team, team) != team) Tell(PvpAnswer::ChangeTeam{member.GetName(), 0, team});
}

void PvpRoom::ResetReady() {
    Tell(PvpAnswer::ReadyReseted{});
    for (Member& member : members)
        if ((member.ready = !member.connection)) Tell(PvpAnswer::Ready{member.GetName(), true});
}

std::vector<const Character*> PvpRoom::Balance() {
    std::vector<const Character*> gone;
    if (IsPlaying()) return gone;
    uint32_t sizes[] = {CountSettled(BlueTeam), CountSettled(RedTeam)};
    std::vector<std::wstring> names{Bram.name, Tova.name, Nils.name};
    // The owner gets the first free seat, because he stays in the room even when he isn't needed.
    std::ranges::stable_partition(names, [&](const auto& name) { return name == info.Owner; });
    for (const std::wstring& name : names) {
        Member* member = Find(name);
        // A resident who was invited counts as a person and keeps his team.
        if (banned.contains(name) || (member && !member->standIn)) continue;
        uint32_t team = Spectator;
        if (sizes[BlueTeam] < sizes[RedTeam]) team = BlueTeam;
        else if (sizes[RedTeam] < sizes[BlueTeam] || !sizes[RedTeam]) team = RedTeam;
        const bool isNeeded = team != Spectator;
        if (isNeeded) ++sizes[team];
        if (!member && isNeeded) Add({realm.characters.Find(name), nullptr, team, true, true});
        if (!member) continue;
        // An owner without a seat becomes a spectator instead of leaving.
        if (isNeeded || name == info.Owner) Move(*member, team);
        else {
            gone.push_back(member->character);
            Remove(name);
        }
    }
    return gone;
}

uint32_t PvpRoom::GetObstacle() const {
    using enum PvpAnswer::StartGame::Refusal;
    auto isSet = [&](const Member& member) {
        return member.ready || member.team == Spectator || member.GetName() == info.Owner;
    };
    uint32_t players = GetCounts().first;
    if (IsPlaying()) return AlreadyPlaying;
    // Random teams are dealt anew in Start, so three against one will do there; otherwise both
    // sides must be equal.
    if (!players || (info.IsRandomTeam ? players % 2 : Count(BlueTeam) != Count(RedTeam))) return UnevenTeams;
    return std::ranges::all_of(members, isSet) ? 0u : NotReady;
}

bool PvpRoom::Start(StageLocation map) {
    const auto* group = GetData().stageGroupManager.Retrieve(map.StageGroupHash);
    // OpenStage comes last in the condition, so that no stage is opened for a map of another game
    // type. On failure the room goes on waiting.
    if (!group || uint32_t(group->GameType) != info.GameType || !(stage = realm.OpenStage(map))) return false;
    if (info.IsRandomTeam) {
        std::ranges::shuffle(members, std::mt19937(std::random_device()()));
        // Dealing 0, 1, 0, 1 after the shuffle gives two equal teams; spectators are passed over
        // and don't use up a turn.
        for (uint32_t dealt = 0; Member & member : members)
            if (member.team != Spectator) Move(member, dealt++ % 2);
    }
    // People arrive later through their own connection, while residents are put on the stage
    // below, so only people are awaited.
    std::set<std::wstring> awaited;
    for (const Member& member : members)
        if (member.connection) awaited.insert(member.GetName());
    stage->rules = std::make_unique<Match>(*stage, info.BattleGroundInfo, awaited);
    info.RoomStatus = PvpRoomInfo::Playing;
    Tell(PvpAnswer::RoomStatusChanged{info.RoomStatus, info.Id});
    for (const Member& member : members)
        if (member.connection) Admit(member);
        else if (member.team != Spectator) stage->Bring(*FindResident(member.GetName()), GetSeat(member));
    return true;
}

// Registers account, character, stage and seat with the realm and sends the client the key it gets
// for them. The member must have a connection and the stage must be open.
void PvpRoom::Admit(const Member& member) {
    std::wstring key = realm.Admit({member.character->Account, member.GetName(), stage, GetSeat(member)});
    member.connection->Send(
        PvpAnswer::StartGame{0, "127.0.0.1", realm.GetStagePort(), StringUtil::ToNarrow(key), Describe().Teams});
}

bool PvpRoom::FollowRematch() {
    if (!last || IsPlaying()) return false;
    auto next = last->successor.lock();
    // The old stage is let go once it has a successor, or when just residents are left on it,
    // since then no person can ask for a rematch.
    if (next || std::ranges::all_of(last->players, &Player::resident)) last.reset();
    if (!next) return false;
    stage = next;
    if (info.GameType == DeathMatch) // who comes later may only watch
        for (Member& member : members)
            if (!next->FindPlayer(member.GetName())) Move(member, Spectator);
    info.RoomStatus = PvpRoomInfo::Playing;
    Tell(PvpAnswer::RoomStatusChanged{info.RoomStatus, info.Id});
    return true;
}

void PvpRoom::Finish() {
    // Kept for FollowRematch. Clearing `stage` makes IsOver false, so a game is finished only
    // once.
    last = stage;
    stage.reset();
    info.RoomStatus = PvpRoomInfo::Waiting;
    Tell(Describe()); // with the levels after the game
    ResetReady();
    Tell(PvpAnswer::RoomStatusChanged{info.RoomStatus, info.Id});
}

}
