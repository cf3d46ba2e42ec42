/*
 * Lets a player found, join, run and leave a guild. The guilds are held in the realm's Characters
 * and found by a member's name, so each member's topic works on the same data. An invitation goes
 * from the host's Invite into the guest's `inviter`, and the guest's Join or InviteReply uses it
 * up. IsMaster, May and IsSubject decide whether a change is allowed, and the player who asked
 * gets an answer either way.
 */
#include "net/protocol/stage/Guild.h"

#include "practice/stage/Topic.h"

#include <chrono>

namespace Kesk::Vorxen::Practice {

namespace {

namespace Asks = ToServer::KeskGuild;
namespace Tells = FromServer::KeskGuild;
using Text = const std::wstring&;

constexpr size_t MostMembers = 200;

// Whole minutes since the clock's epoch, rounded down: 125 seconds count as 2.
int64_t GetMinute() { return std::chrono::system_clock::now().time_since_epoch() / std::chrono::minutes(1); }

// Founding, joining and leaving a guild, and changing it. The members tell each other of changes in their chat.
class Membership : public Topic {
public:
    explicit Membership(Player& owner) : Topic(owner) {
        On<Asks::ValidateName>([&](const auto& m) { player.Send(Tells::ValidateName{{IsTaken(m.Name)}}); });
        On<Asks::Create>([&](const auto& m) { Create(m.GuildName, m.Message); });
        On<Asks::Remove>([&](const auto&) { Dissolve(); });
        On<Asks::RefreshMyInfo>([&](const auto&) { Introduce(player); });
        On<Asks::ListMembers>([&](const auto&) { ListMembers(); });
        On<Asks::Invite>([&](const auto& m) { player.Send(Tells::Invite{{Invite(m.TargetCharacterName)}}); });
        On<Asks::Join>([&](const auto& m) { Join(m.GuildId); });
        On<Asks::InviteReply>([&](const auto& m) {
            Player* asker = FindPlayer(std::exchange(inviter, {}));
            if (asker) asker->Send(Tells::InviteReply{uint32_t(m.ReplyCode), name});
        });
        On<Asks::Leave>([&](const auto&) { Leave(); });
        On<Asks::Kick>([&](const auto& m) { Kick(m.TargetCharacterName); });
        BindChanges();

        player.uses[L"GuildLevelUp"] = [&](ItemSlot slot, const auto&, const auto&) {
            if (!IsMaster()) return player.Refuse(Errors::ErrorCode(L"GuildNoRighT"));
            player.Take(slot.Position);
            KeskGuildInfo& info = GetGuild()->Info;
            stage.Broadcast(Tells::LevelUp{0, info.GuildId, uint8_t(++info.GuildLevel)});
        };
        // Tova is brought to the player's side and makes the request that a client would make, so
        // the invitation takes the usual way through her own topic.
        player.words[L"ask guild"] = [&] { stage.Bring(Tova, {player.team}, &player).Request(Asks::Invite{name}); };
        // A resident answers an invitation by himself, with the same requests that a player's
        // client sends.
        if (player.resident)
            player.Hear<Tells::InvitedFrom>([&](const auto& m) {
                if (player.resident->agrees) player.Request(Asks::Join{m.GuildId});
                else player.Request(Asks::InviteReply{m.InvitorCharacterName, Asks::InviteReply::Declined});
            });
    }

private:
    void Introduce(Player& to) override {
        if (const Guild* guild = GetGuild()) to.Send(Tells::SetPlayer{player.serial, guild->Describe(name)});
    }

    void Leaving() override {
        if (Guild* guild = GetGuild()) guild->Members[name].LastSeen = GetMinute();
    }

    // Null without a guild. It is looked up anew each time, because other members can change the
    // answer, for instance by a kick.
    Guild* GetGuild() const { return characters.FindGuild(name); }
    bool IsMaster() const { return GetGuild() && GetGuild()->Info.MasterName == name; }
    bool May(KeskGuildInfo::Right right) const { return GetGuild() && GetGuild()->Allows(name, right); }

    // Another member, who is not the master.
    bool IsSubject(Text other) const {
        // The player must be in a guild, which the callers make sure of by testing May or IsMaster
        // first. Without one, two null guilds could compare equal, and the master's name would be
        // read through null.
        return characters.FindGuild(other) == GetGuild() && other != name && other != GetGuild()->Info.MasterName;
    }

    bool IsTaken(Text guildName) const {
        // Case makes no difference, so "rooks" is taken once "Rooks" exists.
        return std::ranges::any_of(characters.GetGuilds(),
            [&](const Guild& guild) { return StringUtil::EqualNoCase(guild.Info.GuildName, guildName); });
    }

    // In this stage first: a resident is in several.
    Player* FindPlayer(Text other) const {
        Player* here = stage.FindPlayer(other);
        return here ? here : stage.realm.FindPlayer(other);
    }

    // Needs a guild, so Create and Join call it only after the player has been entered in one.
    void Announce() { stage.Broadcast(Tells::SetPlayer{player.serial, GetGuild()->Describe(name)}); }

    void Create(Text guildName, Text message) {
        if (GetGuild()) return player.Send(Tells::Create{Tells::Create::InOtherGuild});
        if (IsTaken(guildName)) return player.Send(Tells::Create{Tells::Create::NameTaken});
        // A name has to pass IsSoundName and also be free of spaces. All refusals come before the
        // fee is taken.
        if (!Characters::IsSoundName(guildName) || guildName.find(L' ') != guildName.npos ||
            character.Money < Asks::Create::Fee)
            return player.Send(Tells::Create{Tells::Create::Failed});
        character.Money -= Asks::Create::Fee;
        auto& guilds = characters.GetGuilds();
        // The new id is one above that of the last guild in the list: after 7 comes 8.
        guilds.push_back(MakeGuild(guilds.back().Info.GuildId + 1, guildName, name, message));
        player.Send(Tells::Create{0, guilds.back().Info.GuildId});
        Announce();
    }

    void Dissolve() {
        if (!IsMaster()) return player.Send(Tells::Remove{{Tells::Remove::NotMaster}});
        // The master has to be the only member left, so nobody else loses his guild by this.
        if (GetGuild()->Members.size() > 1) return player.Send(Tells::Remove{{Tells::Remove::HasMembers}});
        std::erase_if(characters.GetGuilds(), [&](const Guild& guild) { return guild.Info.MasterName == name; });
        player.Send(Tells::Remove{});
        // The others in the stage are told as if he had left the guild; players who are still
        // loading are passed over.
        for (Player* other : stage.players)
            if (other->entered && other != &player) other->Send(Tells::Leave{0, player.serial});
    }

    void ListMembers() {
        if (!GetGuild()) return player.Send(Tells::ListMembers{1});
        Tells::ListMembers list;
        // Members without a character record are left out. The last field is the minutes since
        // LastSeen: 60 if that is 940 and it is now 1000, or 0 if none was noted.
        for (const auto& [who, member] : GetGuild()->Members)
            if (const Character* known = characters.Find(who))
                list.Members.push_back(
                    {int32_t(Hash(who)), who, member.Grade, known->Info.Level, uint32_t(known->Info.ClassType),
                        std::to_wstring(member.LastSeen ? GetMinute() - member.LastSeen : 0)});
        player.Send(list);
    }

    uint32_t Invite(Text guestName) {
        if (!May(KeskGuildInfo::Invite)) return Tells::Invite::NoRight;
        Player* guest = FindPlayer(guestName);
        if (!guest) return Tells::Invite::NoCharacter;
        if (characters.FindGuild(guest->GetName())) return Tells::Invite::InOtherGuild;
        // Noted on the guest's side, because his Join finds the guild through this name. A newer
        // invitation replaces an older one.
        guest->Get<Membership>().inviter = name;
        guest->Send(Tells::InvitedFrom{GetGuild()->Info.GuildId, GetGuild()->Info.GuildName, name});
        return 0;
    }

    void Join(int32_t guildId) {
        // The guild is found through the inviter and must also have the id that was sent, so the
        // inviter has to be in that guild still. The invitation is used up even if joining fails.
        Guild* guild = characters.FindGuild(std::exchange(inviter, {}));
        if (!guild || guild->Info.GuildId != guildId) return player.Send(Tells::Join{Tells::Join::NoGuild});
        if (GetGuild()) return player.Send(Tells::Join{Tells::Join::InOtherGuild});
        // The 200th member still gets in, and the next one is refused.
        if (guild->Members.size() >= MostMembers) return player.Send(Tells::Join{Tells::Join::Full});
        guild->Members[name] = {};
        player.Send(Tells::Join{0, guildId});
        Announce();
    }

    void Leave() {
        // A master can't leave. He first hands the guild over through ChangeGuildMaster or, when
        // alone in it, dissolves it.
        if (!GetGuild() || IsMaster())
            return player.Send(Tells::Leave{IsMaster() ? Tells::Leave::Failed : Tells::Leave::NoMember});
        GetGuild()->Members.erase(name);
        stage.Broadcast(Tells::Leave{0, player.serial});
    }

    void Kick(Text other) {
        if (!May(KeskGuildInfo::Kick) || !IsSubject(other)) return player.Send(Tells::Leave{1, 0, true});
        GetGuild()->Members.erase(other);
        player.Send(Tells::Kick{});
        Player* kicked = FindPlayer(other);
        if (kicked) kicked->stage.Broadcast(Tells::Leave{0, kicked->serial, true});
        // The broadcast reaches the stage where the kicked player is. If he is in another one or
        // can't be found, the player who kicked him is told directly, with 0 as the serial.
        if (!kicked || &kicked->stage != &stage) player.Send(Tells::Leave{0, 0, true});
    }

    void BindChanges() {
        // In the answers below the first field is the negated permission: 0 when the change was
        // made, 1 when it was refused.
        On<Asks::MessageChange>([&](const auto& m) {
            bool allowed = May(KeskGuildInfo::ChangeMessage);
            if (allowed) GetGuild()->Info.Message = m.Message;
            player.Send(Tells::MessageChange{{!allowed}});
        });
        On<Asks::ChangeGrade>([&](const auto& m) {
            // MasterGrade can't be given away here; it passes only together with the guild itself,
            // in ChangeGuildMaster.
            bool allowed = May(KeskGuildInfo::ChangeGrade) && IsSubject(m.TargetCharacterName) &&
                           m.Grade != Guild::MasterGrade && m.Grade <= Guild::LowestGrade;
            if (allowed) GetGuild()->Members[m.TargetCharacterName].Grade = m.Grade;
            player.Send(Tells::ChangeGrade{!allowed, m.TargetCharacterName, m.Grade});
        });
        On<Asks::ChangeGradeName>([&](const auto& m) {
            auto* grade = FindOwnGrade(m.TargetGrade);
            if (grade) grade->GradeName = m.TargetGradeName;
            player.Send(Tells::ChangeGradeName{!grade, m.TargetGrade, m.TargetGradeName});
        });
        On<Asks::ChangeGradeAuth>([&](const auto& m) {
            auto* grade = FindOwnGrade(m.TargetGrade);
            if (grade) grade->Authority = m.Authority;
            player.Send(Tells::ChangeGradeAuth{!grade, m.TargetGrade, m.Authority});
        });
        On<Asks::ChangeGuildMaster>([&](const auto& m) {
            // Decided while the player is still the master. The name and both grades then change
            // together: the successor gets MasterGrade, and the former master the grade numbered
            // one higher.
            bool allowed = IsMaster() && IsSubject(m.TargetCharacterName);
            if (Guild* guild = GetGuild(); allowed) {
                guild->Info.MasterName = m.TargetCharacterName;
                guild->Members[m.TargetCharacterName].Grade = Guild::MasterGrade;
                guild->Members[name].Grade = Guild::MasterGrade + 1;
            }
            player.Send(Tells::ChangeGuildMaster{!allowed, m.TargetCharacterName});
        });
    }

    // Null unless the player is the guild's master.
    KeskGuildInfo::GradeInfo* FindOwnGrade(uint8_t grade) const {
        // IsMaster is tested first and so makes sure that there is a guild whose grades can be
        // counted.
        return IsMaster() && grade < GetGuild()->Info.Grade.size() ? &GetGuild()->Info.Grade[grade] : nullptr;
    }

    Characters& characters = stage.realm.characters;
    const std::wstring name = player.GetName();
    std::wstring inviter; // who waits for the player's answer
};

}

void AddGuild(Player& player) { player.Add<Membership>(); }

}
