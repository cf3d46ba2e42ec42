#pragma once

#include <functional>
#include <string>

namespace Kesk::Platform {

enum class MessageBoxButtons { Ok, OkCancel, YesNo };

// Waits for the player; true for OK and Yes. The environment variable MIRVO_ANSWER, "yes" or "no", answers in his
// place.
bool ShowMessageBox(
    const std::wstring& text, const std::wstring& caption, MessageBoxButtons buttons = MessageBoxButtons::Ok);

// Answers every box from now on; an empty answer shows them again.
void AnswerMessageBoxes(std::function<bool(const std::wstring& text)> answer);

}
