#include "platform/window/MessageBox.h"

#include "base/Log.h"

#include <SDL.h>

namespace Kesk::Platform {

static std::function<bool(const std::wstring&)> answerer;

void AnswerMessageBoxes(std::function<bool(const std::wstring&)> answer) { answerer = std::move(answer); }

bool ShowMessageBox(const std::wstring& text, const std::wstring& caption, MessageBoxButtons buttons) {
    Log(Level::Info, L"message box: %s", text);
    if (answerer) return answerer(text);
    if (const char* answer = SDL_getenv("MIRVO_ANSWER")) return std::string_view(answer) == "yes";

    constexpr uint32_t enter = SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT;
    constexpr uint32_t escape = SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT;
    static constexpr SDL_MessageBoxButtonData choices[][2] = {
        {{enter | escape, 1, "OK"}},
        {{escape, 0, "Cancel"}, {enter, 1, "OK"}},
        {{escape, 0, "No"}, {enter, 1, "Yes"}},
    };
    std::string utf8 = StringUtil::ToUtf8(text), title = StringUtil::ToUtf8(caption);
    int count = buttons == MessageBoxButtons::Ok ? 1 : 2, pressed = 0;
    SDL_MessageBoxData box{
        SDL_MESSAGEBOX_ERROR, nullptr, title.c_str(), utf8.c_str(), count, choices[int(buttons)], nullptr};
    if (SDL_ShowMessageBox(&box, &pressed))
        Log(Level::Warning, L"message box: %s", StringUtil::FromUtf8(SDL_GetError()));
    return pressed == 1;
}

}
