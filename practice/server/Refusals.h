#pragma once

#include <cstdint>
#include <string_view>

namespace Kesk::Vorxen::Practice {

// Who types one of these names is refused, so that a person can see every message.
struct Refusal {
    enum Request { Account, CreateCharacter, DeleteCharacter, SelectCharacter, StagePassword };

    Request request;
    const wchar_t* name;
    int32_t result;
    const wchar_t* meaning;
};

constexpr const wchar_t* RequestNames[] = {
    L"account", L"new character", L"deleted character", L"selected character", L"password of a stage"};

constexpr Refusal Refusals[] = {
    {Refusal::Account, L"unknown", 1, L"the account does not exist"},
    {Refusal::Account, L"wrong", 2, L"the password is wrong"},
    {Refusal::Account, L"deleted", 3, L"the account is deleted"},
    {Refusal::Account, L"blocked", 4, L"the account is blocked"},
    {Refusal::Account, L"inlobby", 5, L"already connected to a lobby"},
    {Refusal::Account, L"instage", 6, L"already connected to a stage"},
    {Refusal::Account, L"failure", 99, L"an unknown failure"},
    {Refusal::CreateCharacter, L"Taken", 1, L"the name is taken"},
    {Refusal::CreateCharacter, L"Buried", 2, L"a deleted character has the name"},
    {Refusal::CreateCharacter, L"Rude", 3, L"the name is not allowed"},
    {Refusal::CreateCharacter, L"Failure", 99, L"an unknown failure"},
    {Refusal::DeleteCharacter, L"Master", 2, L"is the master of a guild"},
    {Refusal::DeleteCharacter, L"Member", 3, L"is in a guild"},
    {Refusal::DeleteCharacter, L"Slow", 255, L"no answer in time"},
    {Refusal::SelectCharacter, L"Blocked", 2, L"the character is blocked"},
    {Refusal::StagePassword, L"playing", 1, L"already in a game"},
    {Refusal::StagePassword, L"exists", 2, L"a stage of the name exists"},
    {Refusal::StagePassword, L"wrong", 3, L"a wrong stage name"},
    {Refusal::StagePassword, L"locked", 5, L"the stage is locked"},
    {Refusal::StagePassword, L"full", 6, L"the stage is full"},
    {Refusal::StagePassword, L"none", 7, L"no stage to pick"},
    {Refusal::StagePassword, L"noserver", 8, L"no stage server"},
    {Refusal::StagePassword, L"failure", 99, L"an unknown failure"},
};

// The result for the name, or 0.
constexpr int32_t Refuse(Refusal::Request request, std::wstring_view name) {
    for (const Refusal& refusal : Refusals)
        if (refusal.request == request && refusal.name == name) return refusal.result;
    return 0;
}

}
