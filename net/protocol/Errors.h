/*
 * Holds one table of error codes and their names, which serves in both directions. ErrorCode turns
 * a name into its number while compiling, so code can compare with a readable name at no cost, and
 * ToString turns a received number into a name at run time.
 */
#pragma once

#include <cstdint>
#include <string_view>

// What the servers and the publisher's messenger report as a failure.
namespace Kesk::Vorxen::Errors {

struct NamedCode {
    int32_t code;
    // Points to a literal, which lasts as long as the program, so ToString can hand it out without
    // a copy.
    const wchar_t* name;
};

// Codes are unique, but names aren't: 412 and 417 are both "GuildCreateFailed". The numbers have
// gaps, so a code is no index and must be searched for. Names are looked up letter by letter, so
// changing the spelling of one here breaks each ErrorCode call that uses it.
inline constexpr NamedCode Codes[] = {
    {1, L"NotEnoughParameters"},
    {98, L"NotSupported"},
    {99, L"Unexpected"},
    {101, L"InvalidAccount"},
    {102, L"InvalidPassword"},
    {103, L"AlreadyConnectedAccount"},
    {104, L"NotConnectedAccount"},
    {105, L"NotSelectedCharacter"},
    {106, L"AlreadySelectedCharacter"},
    {107, L"AlreadyPlaying"},
    {108, L"NotInStage"},
    {109, L"AlreadyExistingCharacter"},
    {110, L"InvalidCharacterName"},
    {111, L"InvalidClass"},
    {113, L"AlreadyVoting"},
    {114, L"SetSkillPointFaild"},
    {115, L"InvalidDropItem"},
    {117, L"UnableToUseItem"},
    {118, L"ItemCountMismatched"},
    {119, L"UnableToJoinSquare"},
    {120, L"UnableToJoinStage"},
    {121, L"NotPlayerWhisper"},
    {201, L"InvalidRoomNumber"},
    {202, L"StageFulled"},
    {203, L"AlreadyStageExists"},
    {204, L"InvalidStageCode"},
    {205, L"JoinDenied"},
    {206, L"StageLocked"},
    {301, L"ServerIsFull"},
    {401, L"UnableSellItem"},
    {402, L"InventoryFull"},
    {403, L"NotEnoughMoney"},
    {404, L"NotHaveReagents"},
    {405, L"PacketMisMatch"},
    {406, L"InvalidVotingParam"},
    {407, L"AlreadyParty"},
    {408, L"CashItemMoveFailed"},
    {410, L"ItemNoPermissions"},
    {411, L"NoResponse"},
    {412, L"GuildCreateFailed"},
    {413, L"GuildInvalidUser"},
    {414, L"AlreadyExistingGuildId"},
    {415, L"AlreadyExistingGuildName"},
    {416, L"JoinedAnotherGuild"},
    {417, L"GuildCreateFailed"},
    {418, L"GuildNoRighT"},
    {419, L"GuildJoinFailed"},
    {420, L"GuildInvalidAccount"},
    {421, L"GuildAlreadyJoined"},
    {422, L"InvalidGuildId"},
    {423, L"InvalidGuildName"},
    {424, L"InvalidMemberGrade"},
    {425, L"GuildLeaveFailed"},
    {426, L"GuildKickedFailed"},
    {427, L"GuildRemoveFailed"},
    {428, L"GuildNotExisting"},
    {429, L"GuildMemberExist"},
    {430, L"GuildMemberInWaitingList"},
    {431, L"GuildGetListMembersFailed"},
    {432, L"AlreadyCompletedQuest"},
    {433, L"NotEnoughQuestInventory"},
    {434, L"PrecededQuestRequired"},
    {435, L"TargetAlreadyJoinedGuild"},
    {436, L"MismatchedMemberCount"},
    {437, L"GuildOutOfMembers"},
    {438, L"GuildUnableToChangeMaster"},
    {439, L"CompletedTooManyTimes"},
    {440, L"AlreadyWorking"},
    {501, L"InvalidSquareNumber"},
    {502, L"TooManyPlayerStores"},
    {503, L"TooClosePlayerStore"},
    {601, L"InvalidClientVersion"},
    {701, L"TooManyFriends"},
};

// The code of a name, found by the compiler: Errors::ErrorCode(L"InventoryFull").
consteval int32_t ErrorCode(std::wstring_view name) {
    // Compares the text, not the pointers. The first match wins, so "GuildCreateFailed" gives 412
    // and never 417.
    for (const NamedCode& known : Codes)
        if (known.name == name) return known.code;
    // Never thrown at run time: a consteval call that gets here is no constant expression, so a
    // misspelled name stops the build.
    throw "no such error";
}

// An unknown code is logged and called "UnIdentifiedError".
const wchar_t* ToString(int32_t code);

}
