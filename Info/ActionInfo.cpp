/*
 * Converts action classes and input bits to the names used in records and back. Names that aren't
 * known don't fail: a class becomes NORMAL, and an input word adds no bits.
 */
#include "Info/ActionInfo.h"

namespace Kesk::Vorxen::Database::Info {

namespace {

// The position is the enum's value, so the order must match ActionClass exactly.
constexpr const wchar_t* ClassNames[] = {L"NORMAL", L"STAND", L"MOVE", L"DASH", L"STUN", L"ATTACK", L"DOWNSTART",
    L"DOWNAIR", L"DOWNEND", L"DOWNFINISH", L"PHOENIXDOWNAIR", L"HITAIR", L"FAINT", L"GHOSTRISE", L"SLEEP", L"STRAFE",
    L"MOVINGKNOCKBACK", L"HEIGHTZERO"};

using Input = ActionInfo::LinkedAction::Input;

struct InputName {
    std::wstring_view name;
    uint32_t bits;
};

// In the order in which they are written.
constexpr InputName InputNames[] = {{L"ATTACKA", 0x1}, {L"ATTACKARELEASE", 0x100000}, {L"ATTACKB", 0x2},
    {L"ATTACKBRELEASE", 0x200000}, {L"DOWNATTACK", 0x4}, {L"JUMP", 0x400000}, {L"ALLDIRECTION", 0xFF0}, {L"LB", 0x10},
    {L"B", 0x20}, {L"RB", 0x40}, {L"L", 0x80}, {L"R", 0x100}, {L"LF", 0x200}, {L"F", 0x400}, {L"RF", 0x800},
    {L"DASH_ALLDIRECTION", 0xFF000}, {L"DASH_LB", 0x1000}, {L"DASH_B", 0x2000}, {L"DASH_RB", 0x4000},
    {L"DASH_L", 0x8000}, {L"DASH_R", 0x10000}, {L"DASH_LF", 0x20000}, {L"DASH_F", 0x40000}, {L"DASH_RF", 0x80000},
    {L"STOP", 0x8}};

}

ActionInfo::ActionClass ActionInfo::StringToActionClass(std::wstring_view name) {
    auto found = std::ranges::find(ClassNames, name);
    return found == std::end(ClassNames) ? NORMAL : ActionClass(found - ClassNames);
}

std::wstring ActionInfo::ActionClassToString(ActionClass value) {
    return ClassNames[value >= NORMAL && value <= HEIGHTZERO ? value : NORMAL];
}

// Reads words separated by spaces and joins their bits: "ATTACKA LB" gives 0x1 | 0x10 = 0x11.
uint32_t Input::StringToInput(std::wstring_view names) {
    uint32_t input = 0;
    do {
        names.remove_prefix(std::min(names.find_first_not_of(L' '), names.size()));
        const InputName* longest = nullptr;
        // The longest name wins, since some begin with others: ATTACKARELEASE also starts with
        // ATTACKA, and LB with L.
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
        // A name needs all its bits. 0xFF0 is written as ALLDIRECTION, and clearing its bits keeps
        // LB, B and the rest from following; 0x30 gives "LB B". This relies on the combined names
        // standing before the single ones in the table.
        if ((input & bits) != bits) continue;
        input &= ~bits;
        if (!names.empty()) names += L' ';
        names += name;
    }
    return names;
}

}
