#pragma once

#include <functional>
#include <string>

namespace Kesk::Options {

// Shows a box with OK, or a question with Yes and No, and tells whether the answer was Yes.
inline std::function<bool(const std::wstring& text, const std::wstring& title, bool isQuestion)> showBox;

void ShowErrorBox(const std::wstring& text);

// Runs the work and shows what it throws; false then.
bool Guard(const std::function<void()>& work);

// False when the file is read-only and the player wants it to stay so.
bool ConfirmWritable(const std::wstring& file);

}
