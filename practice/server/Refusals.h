/*
 * Maps certain names, typed in a request, to the result codes that refuse it. Refuse goes through
 * one table by the kind of request and the exact name, and gives the code of the first row that
 * fits, or 0 for an ordinary name. Table and search are constexpr, so nothing has to be set up
 * before the first call.
 */
#pragma once

#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Connection.h"
#include "net/protocol/lobby/Places.h"

namespace Kesk::Vorxen::Practice {

namespace Answer = Net::Protocol::Lobby::FromServer;

// Who types one of these names is refused, so that a person can see every message.
struct Refusal {
    enum Request { Account, CreateCharacter, DeleteCharacter, SelectCharacter, StagePassword };

    Request request;
    // Compared whole and with its case: a new character called "Taken" is refused, one called
    // "taken" is not.
    const wchar_t* name;
    // Must not be 0, since Refuse gives 0 for a name that isn't refused.
    int32_t result;
    // Text for people; Refuse doesn't look at it.
    const wchar_t* meaning;
};

// In the order of Refusal::Request, so that a request can serve as the index: SelectCharacter is 3
// and finds "selected character". A new request needs its text at the same place.
constexpr const wchar_t* RequestNames[] = {
    L"account", L"new character", L"deleted character", L"selected character", L"password of a stage"};

// A name may stand under several requests with different results: "wrong" gives WrongPassword for
// an account and WrongName for the password of a stage. Twice under one request, only the first
// row would count.
constexpr Refusal Refusals[] = {
    {Refusal::Account, L"unknown", Answer::Auth::NoAccount, L"the account does not exist"},
    {Refusal::Account, L"wrong", Answer::Auth::WrongPassword, L"the password is wrong"},
    {Refusal::Account, L"deleted", Answer::Auth::Deleted, L"the account is deleted"},
    {Refusal::Account, L"blocked", Answer::Auth::Blocked, L"the account is blocked"},
    {Refusal::Account, L"inlobby", Answer::Auth::InLobby, L"already connected to a lobby"},
    {Refusal::Account, L"instage", Answer::Auth::InStage, L"already connected to a stage"},
    {Refusal::Account, L"failure", 99, L"an unknown failure"},
    {Refusal::CreateCharacter, L"Taken", Answer::CreateCharacter::NameTaken, L"the name is taken"},
    {Refusal::CreateCharacter, L"Buried", Answer::CreateCharacter::NameBuried, L"a deleted character has the name"},
    {Refusal::CreateCharacter, L"Rude", Answer::CreateCharacter::NameNotAllowed, L"the name is not allowed"},
    {Refusal::CreateCharacter, L"Failure", 99, L"an unknown failure"},
    {Refusal::DeleteCharacter, L"Master", Answer::DeleteCharacter::GuildMaster, L"is the master of a guild"},
    {Refusal::DeleteCharacter, L"Member", Answer::DeleteCharacter::GuildMember, L"is in a guild"},
    {Refusal::DeleteCharacter, L"Slow", Answer::DeleteCharacter::NoResponse, L"no answer in time"},
    {Refusal::SelectCharacter, L"Blocked", Answer::SelectCharacter::Blocked, L"the character is blocked"},
    {Refusal::StagePassword, L"playing", Answer::Join::Playing, L"already in a game"},
    {Refusal::StagePassword, L"exists", Answer::Join::NameTaken, L"a stage of the name exists"},
    {Refusal::StagePassword, L"wrong", Answer::Join::WrongName, L"a wrong stage name"},
    {Refusal::StagePassword, L"locked", Answer::Join::Locked, L"the stage is locked"},
    {Refusal::StagePassword, L"full", Answer::Join::Full, L"the stage is full"},
    {Refusal::StagePassword, L"none", Answer::Join::NoneFree, L"no stage to pick"},
    {Refusal::StagePassword, L"noserver", Answer::Join::NoServer, L"no stage server"},
    {Refusal::StagePassword, L"failure", 99, L"an unknown failure"},
};

// The result for the name, or 0.
constexpr int32_t Refuse(Refusal::Request request, std::wstring_view name) {
    // As name is a string_view, the comparison is of characters and not of pointers.
    for (const Refusal& refusal : Refusals)
        if (refusal.request == request && refusal.name == name) return refusal.result;
    return 0;
}

}
