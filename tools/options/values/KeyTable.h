#pragma once

#include "tools/options/values/KeySettings.h"

#include <deque>
#include <functional>

namespace Kesk::Options {

// Which field shows each key that one layout uses. A key without a field can't be taken.
class KeyBindingMap {
public:
    using Field = std::wstring; // holds a key's identifier, or nothing

    void Reserve(const std::vector<KeyInput>& inputs);
    void Bind(const std::wstring& key, Field& field);

    // The player pressed a key in the field, or cleared it with an empty one. Asks before it takes another field's key,
    // and tells whether anything is to be applied.
    bool OnKey(const std::wstring& key, Field& field);

    // The name of the command whose field it is.
    std::function<std::wstring(const Field&)> describe;

private:
    std::map<std::wstring, Field*> fields;
};

// What the key page shows: the commands with two keys each.
class KeyTable {
public:
    struct Row : KeyInfo {
        KeyBindingMap* map;
        KeyBindingMap::Field keys[2];
        bool enabled = true;
    };

    explicit KeyTable(const std::wstring& keyOptionsFile);
    KeyTable(const KeyTable&) = delete;

    // A row's fault is shown and costs only that row.
    void Load(int iconCount);
    void LoadDefault();
    void Save();

    KeySettings settings;
    std::deque<Row> rows;

private:
    void InitKeyManagers();
    void SetEditBoxText(Row& row);

    KeyBindingMap clientMap, squareMap;
};

}
