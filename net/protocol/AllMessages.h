/*
 * Gathers the message types of the lobby, PvP and stage connections into lists that the compiler
 * can go through, one for each connection and direction. Each list is called `All` and stands in
 * the namespace of its messages, so short names such as Auth, Alive or Chat mean that connection's
 * own type, and the same name can be in several lists without a clash. The lists are types only
 * and do nothing when the program runs. A new message needs its header among the includes and its
 * name in the list of its direction; leaving it out of the list gives no error here.
 */
#pragma once

#include "base/net/PacketStream.h"
#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Community.h"
#include "net/protocol/lobby/Connection.h"
#include "net/protocol/lobby/Places.h"
#include "net/protocol/pvp/Channel.h"
#include "net/protocol/pvp/Connection.h"
#include "net/protocol/pvp/Rooms.h"
#include "net/protocol/stage/CashItems.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Enchant.h"
#include "net/protocol/stage/Familiars.h"
#include "net/protocol/stage/Guild.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Match.h"
#include "net/protocol/stage/Objects.h"
#include "net/protocol/stage/Party.h"
#include "net/protocol/stage/PlayerStore.h"
#include "net/protocol/stage/Quests.h"
#include "net/protocol/stage/Trade.h"

namespace Kesk::Vorxen::Net::Protocol {
/* Carries types as its parameters and has no members, so it costs nothing to create or pass by
   value. Code that wants the messages takes them back out by deduction: a template with a
   parameter of type MessageList<Messages...> gets the whole pack, and can expand it to do
   something for each type. For MessageList<Auth, Alive> the pack has two types, in that order. It
   is declared in Protocol, which encloses the namespaces below, so they find it without a prefix. */
template <class... Messages> struct MessageList {};
}

namespace Kesk::Vorxen::Net::Protocol::Lobby::ToServer {

using All = MessageList<Alive, Head, Auth, Terminate, UpdateCharacter, SelectCharacter, DeselectCharacter,
    CreateCharacter, DeleteCharacter, QuickJoinStage, CreateStage, JoinStage, ListSquareStatus, JoinSquare,
    ListPvpChannels, JoinPvpChannel, Chat, AddFriend, RemoveFriend, FriendMemo, KeskCommunity::ListFriends,
    KeskCommunity::AddFriend, KeskCommunity::RemoveFriend>;

}

namespace Kesk::Vorxen::Net::Protocol::Lobby::FromServer {

using All = MessageList<Error, Head, Auth, Terminate, Alive, CharacterSlots, ListCharacter, UpdateCharacter,
    SelectCharacter, DeselectCharacter, CreateCharacter, DeleteCharacter, Join, ListSquareStatus, ListPvpChannels,
    JoinPvpChannel, KeskCommunity::ListFriends, KeskCommunity::AddFriend, KeskCommunity::RemoveFriend>;

}

namespace Kesk::Vorxen::Net::Protocol::Pvp::ToServer {

using All = MessageList<Auth, Alive, PvpMissionCleared, StageDisconnected, Chat, GarnoGuild::ListMembers, CreateRoom,
    JoinRoom, JoinRoomAsSpectator, QuickJoin, RoomInfo, QuitRoom, ChangeTeam, Ready, RequestReady, Kick, ChangeRoomInfo,
    StartGame, IntrusiveGame>;

}

namespace Kesk::Vorxen::Net::Protocol::Pvp::FromServer {

using All = MessageList<Auth, Alive, Error, PvpMissionCleared, RoomList, RoomCreated, RoomRemoved, RoomStatusChanged,
    RoomMemberCountChanged, UserEntered, UserLeaved, Chat, GarnoGuild::ListMembers, GarnoGuild::SetPlayer,
    GarnoGuild::SetPlayers, CreateRoom, JoinRoom, RoomInfo, QuitRoom, UserJoinedRoom, UserQuitedRoom, ChangeTeam,
    ChangeRoomOwner, ChangeRoomInfo, Ready, RequestReady, ReadyReseted, RequestIntrusiveGame, StartGame>;

}

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer {

using All = MessageList<Stage, Alive, LoadEnd, ListQuickSlot, Join, Terminate, Command, Cast, SetSkillLevel, QuickSlot,
    MoveQuickSlot, Revive, GiveUpRevive, InstantCoinRevive, InstantCoinReviveRollBack, Chat, Voice, Invite, Accept,
    Leave, RequestVoting, Vote, AddMinimapPing, Familiar::ChangeFormation, Familiar::Command, Quest::Accept,
    Quest::Complete, Quest::Drop, Quest::ActivityItem, ListItem, MoveItem, StackItem, Use, UseItemEx, DropItem,
    ListBankItem, Bank, StackBank, MoveBankItem, StackBankItem, DropBankItem, EnterShop, LeaveShop, Buy, Sell,
    RequestTrade, AddTradeItem, AddTradeMoeny, ReadyToTrade, CancelTrade, Identify, Reinforce, LightReinforce,
    AttachMagic, Extract, Alchemy, ListCashItems, CashItemMove, CashItemStorage::List, CashItemStorage::Push,
    CashItemStorage::Pop, PlayerStore::List, PlayerStore::Buy, PlayerStore::Close, KeskGuild::Create,
    KeskGuild::ValidateName, KeskGuild::Invite, KeskGuild::InviteReply, KeskGuild::Join, KeskGuild::Kick,
    KeskGuild::Leave, KeskGuild::Remove, KeskGuild::ListMembers, KeskGuild::MessageChange, KeskGuild::ChangeGrade,
    KeskGuild::ChangeGradeName, KeskGuild::ChangeGradeAuth, KeskGuild::ChangeGuildMaster, KeskGuild::RefreshMyInfo>;

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {

using All = MessageList<Way, Stage, LoadEnd, Error, Terminate, StageMove, Pause, CharacterInfo, CharacterSlot,
    AcquireLicense, AcquireCharacterLicense, AskContinueStage, PvpMissionCleared, Dailyitem::ConnectedWeek,
    CreatePlayer, CreateNonPlayer, CreateProjectile, CreateStaticObject, DestroyObject, ChangeAction, ChangeColState,
    ChangeStatus, ChangeStage, Notice, ListSkill, ListQuickSlot, QuickSlot, MoveQuickSlot, Cast, SetSkillLevel,
    SkillPoint, LevelUp, PlayerDied, Revive, InstantCoinRevive, XpGain, PvpLevelExp, MissionClear,
    StylePoint::ChangeState, Chat, SpectatorChat, Voice, Invite, Accept, Leave, Party, VoteStart, VoteOn, VoteResult,
    AddMinimapPing, RemoveMinimapPing, DisplayText, DisplayTextEvent, DisplayTimer, PlayEvent, Tame, Quest::WorkingList,
    Quest::CompletedList, Quest::Offer, Quest::Error, Quest::ChangeState, Quest::Drop, Quest::Update,
    Quest::ActivityItem, Quest::ShowDetailWindow, Pvp::PlayerDie, Pvp::PlayerSave, Pvp::MatchResultInfo,
    Pvp::NotifySpectatorInOut, Pvp::NotifySpectators, Pvp::BattleGroundInfo, Pvp::NotifyBattleGroundInfo, ListItem,
    BagStates, ChangeBagState, CreateItem, UseItem, EquipItem, MoveItem, StackItem, DropItem, AcquireItem,
    AcquirePvPItem, UsePvPItem, DropPvPItem, ListBankItem, EnterShop, LeaveShop, Buy, Sell, RequestTrade, AddTradeItem,
    AddTradeMoeny, ReadyToTrade, Trade, Bank, MoveBankItem, DropBankItem, StackBank, StackBankItem, Identify, Reinforce,
    LightReinforce, AttachMagic, Extract, Alchemy, ListCashItems, CashItemMove, CashItemStorage::List,
    CashItemStorage::Push, CashItemStorage::Pop, PlayerStore::Open, PlayerStore::Close, PlayerStore::List,
    PlayerStore::Buy, KeskGuild::SetPlayer, KeskGuild::Create, KeskGuild::ValidateName, KeskGuild::Invite,
    KeskGuild::InvitedFrom, KeskGuild::InviteReply, KeskGuild::Join, KeskGuild::Kick, KeskGuild::Leave,
    KeskGuild::Remove, KeskGuild::ListMembers, KeskGuild::MessageChange, KeskGuild::ChangeGrade,
    KeskGuild::ChangeGradeName, KeskGuild::ChangeGradeAuth, KeskGuild::ChangeGuildMaster, KeskGuild::LevelUp>;

}
