#include "Info/ActionInfo.h"

namespace Kesk::Vorxen::Database::Info {

namespace {

constexpr const wchar_t* ClassNames[] = {L"NORMAL", L"STAND", L"MOVE", L"DASH", L"STUN", L"ATTACK", L"DOWNSTART",
    L"DOWNAIR", L"DOWNEND", L"DOWNFINISH", L"PHOENIXDOWNAIR", L"HITAIR", L"FAINT", L"GHOSTRISE", L"SLEEP", L"STRAFE",
    L"MOVINGKNOCKBACK", L"HEIGHTZERO"};

using Input = ActionInfo::LinkedAction::Input;

struct InputName {
    std::wstring_view name;
    uint32_t bits;
};

// In the order in which they are written.
constexpr InputName InputNames[] = {
    {L"ATTACKA", Input::ATTACKA},
    {L"ATTACKARELEASE", Input::ATTACKARELEASE},
    {L"ATTACKB", Input::ATTACKB},
    {L"ATTACKBRELEASE", Input::ATTACKBRELEASE},
    {L"DOWNATTACK", Input::DOWNATTACK},
    {L"JUMP", Input::JUMP},
    {L"ALLDIRECTION", Input::ALLDIRECTION},
    {L"LB", Input::LB},
    {L"B", Input::B},
    {L"RB", Input::RB},
    {L"L", Input::L},
    {L"R", Input::R},
    {L"LF", Input::LF},
    {L"F", Input::F},
    {L"RF", Input::RF},
    {L"DASH_ALLDIRECTION", Input::DASH_ALLDIRECTION},
    {L"DASH_LB", Input::DASH_LB},
    {L"DASH_B", Input::DASH_B},
    {L"DASH_RB", Input::DASH_RB},
    {L"DASH_L", Input::DASH_L},
    {L"DASH_R", Input::DASH_R},
    {L"DASH_LF", Input::DASH_LF},
    {L"DASH_F", Input::DASH_F},
    {L"DASH_RF", Input::DASH_RF},
    {L"STOP", Input::STOP},
};

}

ActionInfo::ActionClass ActionInfo::StringToActionClass(std::wstring_view name) {
    auto found = std::ranges::find(ClassNames, name);
    return found == std::end(ClassNames) ? NORMAL : ActionClass(found - ClassNames);
}

std::wstring ActionInfo::ActionClassToString(ActionClass value) {
    return ClassNames[value >= NORMAL && value <= HEIGHTZERO ? value : NORMAL];
}

uint32_t Input::StringToInput(std::wstring_view names) {
    uint32_t input = 0;
    do {
        names.remove_prefix(std::min(names.find_first_not_of(L' '), names.size()));
        if (names.empty()) return 0; // a blank at the end, too, means no input

        const InputName* longest = nullptr;
        for (const InputName& entry : InputNames)
            if (names.starts_with(entry.name) && (!longest || longest->name.size() < entry.name.size()))
                longest = &entry;
        if (longest) input |= longest->bits;
        names.remove_prefix(std::min(names.find(L' '), names.size()));
    } while (!names.empty());
    return input;
}

std::wstring Input::InputToString(uint32_t input) {
    std::wstring names;
    for (const auto& [name, bits] : InputNames) {
        if ((input & bits) != bits) continue;
        input &= ~bits;
        if (!names.empty()) names += L' ';
        names += name;
    }
    return names;
}

}
