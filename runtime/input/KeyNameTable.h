#pragma once

#include <string>

// The keys that players can choose, and how they are called.
namespace Kesk::Input::KeyNameTable {

// Of the key at this place of the keyboard, by the kernel's number: the game also goes by places. Empty for others.
std::wstring GetIdentifier(int code);

// "KeyPad +" for "NUMPAD_ADD"; empty for joypad buttons and unknown keys.
std::wstring GetDisplayName(const std::wstring& identifier);

// As the window's messages have it; 0 for joypad buttons and unknown keys.
int GetScanCode(const std::wstring& identifier);

}
