/*
 * Keeps the rows of the key page in step with two maps, one per layout, that tell which field
 * holds a key. InitKeyManagers enters the layout's keys without a field, then SetEditBoxText binds
 * the ones that the rows show; what stays unbound is what OnKey refuses to give away. Edits live
 * in the rows' fields until Save merges them into copies of the layout lists and writes those.
 */
#include "tools/options/values/KeyTable.h"

#include "base/Exception.h"
#include "runtime/input/KeyNameTable.h"
#include "tools/options/values/Messages.h"

namespace Kesk::Options {

void KeyBindingMap::Reserve(const std::vector<KeyInput>& inputs) {
    fields.clear();
    for (const KeyInput& input : inputs)
        for (const std::wstring& key : input.Code)
            if (!key.empty()) fields[key] = nullptr;
}

void KeyBindingMap::Bind(const std::wstring& key, Field& field) {
    // The field's old key has to go first, or it would still count as taken by this field. If the
    // new key belonged to another field, that one is emptied, so a key never stands in two fields
    // of one map.
    fields.erase(field);
    if (!key.empty())
        if (Field* former = std::exchange(fields[key], &field)) former->clear();
    field = key;
}

bool KeyBindingMap::OnKey(const std::wstring& key, Field& field) {
    auto tell = [](const std::wstring& text, bool isQuestion) {
        return showBox(text, Locale::LocalizeText(L"$Options.MainTitle$"), isQuestion);
    };
    if (auto taken = fields.find(key); taken != fields.end()) {
        const Field* other = taken->second;
        if (!other) tell(Locale::LocalizeText(L"$Options.Messages_SettingImmutableKey$"), false);
        if (!other || other == &field) return false;
        Locale::Parameters::Values values{{L"Runtime.Command", describe(*other)}};
        if (!tell(Locale::LocalizeText(L"$Options.Messages_AlreadySet$", values), true)) return false;
    }
    Bind(key, field);
    return true;
}

KeyTable::KeyTable(const std::wstring& keyOptionsFile) : settings(keyOptionsFile) {
    clientMap.describe = squareMap.describe = [this](const KeyBindingMap::Field& field) {
        // Fields are told apart by address, not by text. The addresses hold because a deque
        // doesn't move its elements when emplace_back adds more.
        auto has = [&](const Row& row) { return &field == &row.keys[0] || &field == &row.keys[1]; };
        return std::ranges::find_if(rows, has)->Description;
    };
}

// A command's first two codes, as far as they are keys with a name.
static bool IsShown(const KeyInput& input, size_t index) {
    return index < std::min<size_t>(input.Code.size(), 2) &&
           !Input::KeyNameTable::GetDisplayName(input.Code[index]).empty();
}

void KeyTable::InitKeyManagers() {
    Log(Level::Trace, L"Initialize ClientList");
    clientMap.Reserve(settings.client);
    Log(Level::Trace, L"Initialize SquareList");
    squareMap.Reserve(settings.square);
}

void KeyTable::Load(int iconCount) {
    InitKeyManagers();
    for (const KeyInfo& info : settings.infos)
        Guard([&] {
            if (info.IconNumber < 0 || info.IconNumber >= iconCount)
                throw Fail(L"Icon Number(%d) of Key(%s) is Invalid.", info.IconNumber, info.CommandLine);
            // A bad icon throws before the row is added; a missing command throws after it, so
            // that row stays in the table, disabled. A row for both targets shows the client's
            // keys and uses the client's map.
            SetEditBoxText(rows.emplace_back(Row{info, info.WriteTarget & KeyInfo::Client ? &clientMap : &squareMap}));
        });
}

void KeyTable::SetEditBoxText(Row& row) {
    const std::vector<KeyInput>& list = row.map == &clientMap ? settings.client : settings.square;
    auto input = std::ranges::find(list, row.CommandLine, &KeyInput::CommandLine);
    row.enabled = input != list.end();
    if (!row.enabled)
        throw Fail(
            L"$Options.Messages_NotExistKeyCommand$ (%s). $Options.Messages_TrytoDisableButton$.", row.CommandLine);
    // Slot 0 goes last, so it wins if both codes are the same: Bind then empties slot 1.
    for (size_t slot : {1, 0})
        if (IsShown(*input, slot)) row.map->Bind(input->Code[slot], row.keys[slot]);
    Log(Level::Trace, L"Mutable Keys (Target:%d): %s:\tKEY1[%s]\tKEY2[%s]", row.WriteTarget, row.CommandLine,
        row.keys[0], row.keys[1]);
}

void KeyTable::LoadDefault() {
    settings.ApplyDefaults();
    InitKeyManagers();
    for (Row& row : rows) {
        if (!row.enabled) continue;
        // Emptied before binding: an earlier row may just have been given this row's old key, and
        // Bind would erase that new entry.
        row.keys[0] = row.keys[1] = L"";
        Log(Level::Trace, L"Setting KeyEdit by %s", row.map == &clientMap ? L"ClientList" : L"SquareList");
        SetEditBoxText(row);
    }
}

// What the row didn't show stays: joypad buttons, keys without a name, third keys.
static void ApplyRow(std::vector<KeyInput>& list, const KeyTable::Row& row) {
    for (KeyInput& input : list) {
        if (!row.enabled || !MatchesCommand(row.CommandLine, input)) continue;
        // With named keys in Code {A, B, C} and the second field changed to D, the result is {A,
        // D, C}. A code without a name that stood before a key ends up behind it.
        std::vector<std::wstring> codes{row.keys[0], row.keys[1]};
        for (size_t index = 0; index < input.Code.size(); ++index)
            if (!IsShown(input, index)) codes.push_back(input.Code[index]);
        std::erase(codes, L"");
        input.Code = std::move(codes);
    }
}

void KeyTable::Save() {
    // Copies, so that IsShown still judges by the codes from which the fields were filled when
    // Save runs a second time.
    std::vector<KeyInput> client = settings.client, square = settings.square;
    for (const Row& row : rows) {
        if (row.WriteTarget & KeyInfo::Client) ApplyRow(client, row);
        if (row.WriteTarget & KeyInfo::Square) ApplyRow(square, row);
    }
    WriteKeyInputs(settings.config.ClientFilename, client);
    WriteKeyInputs(settings.config.SquareFilename, square);
}

}
