#pragma once

#include <cstdint>
#include <string>

// The enumerations are unscoped because they travel as plain numbers.
namespace Kesk::Vorxen::Constants {

enum ClassType : int32_t { Duz, Dore, Vazuz, Dod, SlimeCharacter, Vire, Zazaz, ClassCount };

enum ChatTypes : int32_t {
    NormalChat,
    EmoteChat,
    TradeChat,
    TradeSellChat,
    TradeBuyChat,
    ShoutChat,
    GlobalShoutChat,
    WhisperChat,
    OneToOneChat,
    TeamChat,
    GuildChat,
    SystemChat,
    ErrorChat,
    SystemInfoChat,
};

// The cash parts repeat the first seven and are shown over them.
enum EquipParts : int32_t {
    Weapon,
    Head,
    Body,
    Leg,
    Hand,
    Foot,
    Support,
    Necklace,
    Ring,
    Earring,
    CashWeapon,
    CashHead,
    CashBody,
    CashLeg,
    CashHand,
    CashFoot,
    CashSupport,
    Mask,
    Back,
    Hip,
    Extra1,
    Extra2,
};

// Of a group of stages. Each kind is a bit, so that an item can name those where it works.
enum GameType : int32_t {
    Islands = 0x1,
    SideStages = 0x2,
    DeathMatch = 0x100,
    Survival = 0x200,
    Chaos = 0x400,
    BattleGround = 0x800,
    AnyPvp = 0xFF00,
    TownSquare = 0x10000,
    AnySquare = 0xFF0000,
};

enum ObjectType : int32_t { Player = 0, NonPlayer = 1, Projectile = 3, Misc = 5, Item = 6, Tombstone = 7 };

enum ShopType : int32_t {
    NoShop = -1,
    Bank,
    WeaponShop,
    ComponentShop,
    ArmorShop,
    AccessoryShop,
    Smithy,
    Laboratory,
    MagicGrant,
    RemoteShop,
};

const wchar_t* GetClassStr(int classType);
uint32_t GetClassHash(int classType);

// The key of the class's name in the string tables.
std::wstring GetClassLocaleKey(int classType);

bool IsCreatableClass(int classType);

// The piece of the model that shows where nothing is worn, or an empty text.
std::wstring GetDefaultPartName(int classType, int part);

constexpr bool IsNonReinforcedPart(int part) { return part >= Support && part <= Earring; }

int ConvertStringToChatTypes(std::wstring_view name);

}
