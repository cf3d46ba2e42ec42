/*
 * Builds one table of keys at the program's start and searches it from the front for each
 * question. The first match counts: both Enter keys share an identifier, and a search for it finds
 * the main one. A code belongs to one entry, so the way from code to identifier is unambiguous.
 */
#include "runtime/input/KeyNameTable.h"

#include <linux/input-event-codes.h>

#include <algorithm>
#include <vector>

namespace Kesk::Input::KeyNameTable {

namespace {

// The kernel numbers the older keys by their scan codes, so those leave the last field out: A is
// 30 in both. The arrow up is 103 for the kernel but 0xC8 as a scan code.
struct Key {
    int code;
    std::wstring identifier, name;
    int scanCode = code; // that only the younger keys have apart
};

const std::vector<Key> Keys = [] {
    std::vector<Key> keys{
        {KEY_ESC, L"KEY_ESC", L"ESC"}, {KEY_ENTER, L"KEY_ENTER", L"ENTER"}, {KEY_KPENTER, L"KEY_ENTER", L"ENTER", 0x9C},
        {KEY_TAB, L"KEY_TAB", L"TAB"}, {KEY_SPACE, L"KEY_SPACE", L"SPACE"}, {KEY_LEFTCTRL, L"KEY_LCTRL", L"LeftCTRL"},
        {KEY_RIGHTCTRL, L"KEY_RCTRL", L"RightCTRL", 0x9D}, {KEY_LEFTSHIFT, L"KEY_LSHIFT", L"LeftSHIFT"},
        {KEY_RIGHTSHIFT, L"KEY_RSHIFT", L"RightSHIFT"}, {KEY_LEFTALT, L"KEY_LALT", L"LeftALT"},
        {KEY_SYSRQ, L"KEY_SNAPSHOT", L"PrintScreen", 0xB7}, {KEY_PAGEUP, L"KEY_PAGEUP", L"PageUp", 0xC9},
        {KEY_PAGEDOWN, L"KEY_PAGEDOWN", L"PageDown", 0xD1}, {KEY_END, L"KEY_END", L"End", 0xCF},
        {KEY_HOME, L"KEY_HOME", L"Home", 0xC7}, {KEY_INSERT, L"KEY_INSERT", L"Insert", 0xD2},
        {KEY_DELETE, L"KEY_DELETE", L"Delete", 0xD3}, {KEY_LEFT, L"KEY_ARROW_LEFT", L"←", 0xCB},
        {KEY_UP, L"KEY_ARROW_UP", L"↑", 0xC8}, {KEY_RIGHT, L"KEY_ARROW_RIGHT", L"→", 0xCD},
        {KEY_DOWN, L"KEY_ARROW_DOWN", L"↓", 0xD0}, {KEY_NUMLOCK, L"NUMPAD_NUMLOCK", L"NumLock", 0xC5},
        {KEY_KPSLASH, L"NUMPAD_DIVIDE", L"KeyPad /", 0xB5}, {KEY_KPASTERISK, L"NUMPAD_MULTIPLY", L"KeyPad *"},
        {KEY_KPMINUS, L"NUMPAD_SUBTRACT", L"KeyPad -"}, {KEY_KPPLUS, L"NUMPAD_ADD", L"KeyPad +"},
        {KEY_GRAVE, L"KEY_GRAVE", L"`"}, {KEY_F11, L"KEY_F11", L"F11"},
        {KEY_F12, L"KEY_F12", L""}, // only layout files may choose it
    };
    // Works only for keys whose kernel codes follow each other in the order of the signs. From
    // KEY_Q, 16, the row reaches P with 25.
    auto addRow = [&](int code, std::wstring_view signs, const std::wstring& identifier, const std::wstring& name) {
        for (wchar_t sign : signs) keys.push_back({code++, identifier + sign, name + sign});
    };
    addRow(KEY_1, L"1234567890", L"KEY_NUM_", L"");
    for (auto [code, row] : {std::pair{KEY_Q, L"QWERTYUIOP"}, {KEY_A, L"ASDFGHJKL"}, {KEY_Z, L"ZXCVBNM"}})
        addRow(code, row, L"KEY_", L"");
    // The zero stands last because its code follows that of the 3. Minus and plus lie between the
    // rows, which therefore can't be joined.
    for (auto [code, row] : {std::pair{KEY_KP7, L"789"}, {KEY_KP4, L"456"}, {KEY_KP1, L"1230"}})
        addRow(code, row, L"KEY_PAD_", L"KeyPad ");
    // F11 and F12 don't follow F10 in the kernel's numbers, so they are listed singly above.
    for (int number = 1; number <= 10; ++number)
        keys.push_back({KEY_F1 + number - 1, L"KEY_F" + std::to_wstring(number), L"F" + std::to_wstring(number)});
    return keys;
}();

}

std::wstring GetIdentifier(int code) {
    auto key = std::ranges::find(Keys, code, &Key::code);
    // An empty name marks a key that players can't choose, so F12 gives nothing here, while
    // GetScanCode still finds it for layouts.
    return key == Keys.end() || key->name.empty() ? L"" : key->identifier;
}

std::wstring GetDisplayName(const std::wstring& identifier) {
    auto key = std::ranges::find(Keys, identifier, &Key::identifier);
    return key == Keys.end() ? L"" : key->name;
}

int GetScanCode(const std::wstring& identifier) {
    auto key = std::ranges::find(Keys, identifier, &Key::identifier);
    return key == Keys.end() ? 0 : key->scanCode;
}

}
