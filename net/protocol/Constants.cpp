/*
 * Translates between the numbers of classes, parts and chat types and the names that the game's
 * data use. The name tables are indexed by the enumerations' values, so both must keep the same
 * order.
 */
#include "net/protocol/Constants.h"

#include "base/Exception.h"

#include <iterator>

namespace Kesk::Vorxen::Constants {

// With too many names this doesn't compile; with too few, the last ones would be null.
static constexpr const wchar_t* ClassNames[ClassCount] = {
    L"Duz", L"Dore", L"Vazuz", L"Dod", L"SlimeCharacter", L"Vire", L"Zazaz"};

static constexpr const wchar_t* ChatNames[] = {L"NormalChat", L"EmoteChat", L"TradeChat", L"TradeSellChat",
    L"TradeBuyChat", L"ShoutChat", L"GlobalShoutChat", L"WhisperChat", L"OneToOneChat", L"TeamChat", L"GuildChat",
    L"SystemChat", L"ErrorChat", L"SystemInfoChat"};

// Only Weapon to Support; the cash parts are mapped onto these.
static constexpr const wchar_t* PartNames[] = {L"Weapon", L"Head", L"Body", L"Leg", L"Hand", L"Foot", L"Support"};

static bool IsClass(int classType) { return classType >= 0 && classType < ClassCount; }

const wchar_t* GetClassStr(int classType) {
    if (!IsClass(classType)) throw Fail(L"Warring : Constants::GetClassStr : %d", classType);
    return ClassNames[classType];
}

uint32_t GetClassHash(int classType) {
    if (!IsClass(classType)) throw Fail(L"Warring : Constants::GetClassHash : %d", classType);
    return StringUtil::Hash(ClassNames[classType]);
}

// Duz gives "$UI.Global.CharacterName.Duz$". A number that is no class throws, by GetClassStr.
std::wstring GetClassLocaleKey(int classType) {
    return L"$UI.Global.CharacterName." + std::wstring(GetClassStr(classType)) + L"$";
}

bool IsCreatableClass(int classType) { return IsClass(classType) && classType != SlimeCharacter; }

std::wstring GetDefaultPartName(int classType, int part) {
    // CashHead, 11, becomes 1, Head, so Duz gets "Duz_Head_000" for both. Mask, 17, becomes 7,
    // which is past Support and gives an empty text.
    if (part >= CashWeapon) part -= CashWeapon;
    if (!IsClass(classType) || part < Weapon || part > Support) return {};
    // The slime is one piece, its body.
    if (classType == SlimeCharacter) return part == Body ? L"CSlime" : L"";
    if (classType == Dore && part == Support) return {};
    return Format(L"%s_%s_000", ClassNames[classType], PartNames[part]);
}

// The name must match exactly, also in case; an unknown one throws.
int ConvertStringToChatTypes(std::wstring_view name) {
    for (int type = 0; type < int(std::size(ChatNames)); ++type)
        if (name == ChatNames[type]) return type;
    throw Fail(L"can't found chat types = %s", name);
}

}
