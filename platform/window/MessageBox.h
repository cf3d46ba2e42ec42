#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Kesk::Platform {

// Waits for the player; true for the first button, and for the only one however he closes the box. The environment
// variable MIRVO_ANSWER, "yes" or "no", answers in his place.
bool ShowMessageBox(
    const std::wstring& text, const std::wstring& caption, const std::vector<std::wstring>& buttons = {L"OK"});

// Answers every box from now on; an empty answer shows them again.
void AnswerMessageBoxes(std::function<bool(const std::wstring& text)> answer);

}
