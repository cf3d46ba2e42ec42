/*
 * Asks the player a question in a window whose content is painted in software. ShowMessageBox
 * tries the registered function first, then the environment variable, and only then starts video
 * and opens a Box. The Box paints text and buttons once into a pixel buffer; Await copies this to
 * the window before each wait and turns keys and clicks into the answer. If no box can be shown,
 * the text goes to stderr.
 */
#include "platform/window/MessageBox.h"

#include "base/Exception.h"
#include "platform/canvas/Canvas.h"
#include "platform/window/Video.h"

#include <SDL.h>

namespace Kesk::Platform {

namespace {

// Drawn here, for the library's own box has no Korean letters. It needs no graphics card.
class Box {
public:
    Box(const std::wstring& text, const std::wstring& caption, const std::vector<std::wstring>& labels) {
        Canvas canvas(Width, Highest);
        Font font(L"Arial", 15);
        std::wstring lines = Wrap(text, canvas, font);
        // A text 40 high makes a box of 40 + 60 + 32 = 132. The limit is the canvas's own height,
        // so no more rows are read than were drawn.
        int height = std::min(int(canvas.MeasureText(font, lines).y) + 3 * Margin + ButtonHeight, Highest);
        canvas.DrawRectangle({0, 0, Width, Highest}, 0xFF16262E);
        canvas.DrawText(font, lines, {Margin, Margin}, 0xFFF3EAD6);
        // Buttons go from right to left: the first spans 364 to 460, the second ends at 354.
        float right = Width - Margin, bottom = float(height - Margin);
        for (const std::wstring& label : labels) {
            bool isMain = buttons.empty();
            Math::Rect area = buttons.emplace_back(right - ButtonWidth, bottom - ButtonHeight, right, bottom);
            canvas.DrawRectangle(area, isMain ? 0xFFF2B04A : 0xFF2C4652);
            Math::Vector2 size = canvas.MeasureText(font, label);
            canvas.DrawText(font, label, {(area.left + area.right - size.x) / 2, (area.top + area.bottom - size.y) / 2},
                isMain ? 0xFF2A1A08 : 0xFFF3EAD6);
            right = area.left - Margin / 2;
        }
        pixels.resize(Width * height);
        canvas.Read(Width, height, pixels.data(), Width);

        // Wayland knows no other way than the card's.
        const bool isWayland = SDL_GetCurrentVideoDriver() == std::string_view("wayland");
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, isWayland ? "1" : "0");
        window = SDL_CreateWindow(
            StringUtil::ToUtf8(caption).c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, Width, height, 0);
        // Asking for the surface now lets a failure throw before anybody waits. The destructor
        // doesn't run for a constructor that throws, so the window must be destroyed here, after
        // the error text is taken.
        if (window && SDL_GetWindowSurface(window)) return;
        std::wstring reason = StringUtil::FromUtf8(SDL_GetError());
        SDL_DestroyWindow(window);
        throw Fail(L"message box: %s", reason);
    }

    ~Box() { SDL_DestroyWindow(window); }

    bool Await() {
        // Painting before every wait also restores the box after it was covered. An error while
        // waiting ends the loop and counts as false.
        for (SDL_Event event; Show(), SDL_WaitEvent(&event);) {
            SDL_Keycode key = event.type == SDL_KEYDOWN ? event.key.keysym.sym : SDLK_UNKNOWN;
            bool closed = event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_CLOSE;
            if (key == SDLK_RETURN || key == SDLK_KP_ENTER) return true;
            if (key == SDLK_ESCAPE || closed || event.type == SDL_QUIT) return buttons.size() == 1;
            // Clicks in the program's other windows arrive here, too, and must not hit a button.
            if (event.type != SDL_MOUSEBUTTONUP || event.button.windowID != SDL_GetWindowID(window)) continue;
            float x = float(event.button.x), y = float(event.button.y);
            // The answer is true only for the first area, which was drawn as the main button. A
            // click beside the buttons keeps the box waiting.
            for (const Math::Rect& area : buttons)
                if (x >= area.left && x < area.right && y >= area.top && y < area.bottom) return &area == &buttons[0];
        }
        return false;
    }

private:
    static constexpr int Width = 480, Highest = 600, Margin = 20, ButtonWidth = 96, ButtonHeight = 32;

    // At blanks, and within what has none.
    static std::wstring Wrap(std::wstring text, Canvas& canvas, const Font& font) {
        // The line from begin grows by one character until it is wider than 440. Then its last
        // blank becomes the line break, and i goes back there so that the rest is measured as a
        // new line. A line without such a blank is broken before the character that was too much.
        for (size_t begin = 0, i = 0; i < text.size(); ++i) {
            if (text[i] == L'\n') begin = i + 1;
            else if (canvas.MeasureText(font, text.substr(begin, i + 1 - begin)).x > Width - 2 * Margin) {
                size_t blank = text.rfind(L' ', i);
                if (blank != text.npos && blank > begin) text[i = blank] = L'\n';
                else text.insert(i, 1, L'\n');
                begin = i + 1;
            }
        }
        return text;
    }

    void Show() {
        // The surface is fetched each time because SDL replaces it when the window changes its
        // size; the copy is cut to what both have.
        SDL_Surface* screen = SDL_GetWindowSurface(window);
        if (!screen) return;
        SDL_ConvertPixels(std::min(Width, screen->w), std::min(int(pixels.size()) / Width, screen->h),
            SDL_PIXELFORMAT_ARGB8888, pixels.data(), Width * 4, screen->format->format, screen->pixels, screen->pitch);
        SDL_UpdateWindowSurface(window);
    }

    SDL_Window* window = nullptr;
    std::vector<uint32_t> pixels;
    std::vector<Math::Rect> buttons; // from the right
};

}

static std::function<bool(const std::wstring&)> answerer;

void AnswerMessageBoxes(std::function<bool(const std::wstring&)> answer) { answerer = std::move(answer); }

bool ShowMessageBox(const std::wstring& text, const std::wstring& caption, const std::vector<std::wstring>& buttons) {
    // Logged before the answer is sought, so boxes that nobody sees leave a trace, too.
    Log(Level::Info, L"message box: %s", text);
    if (answerer) return answerer(text);
    // Anything but exactly "yes" counts as no.
    if (const char* answer = SDL_getenv("MIRVO_ANSWER")) return std::string_view(answer) == "yes";

    try {
        StartVideo();
        // StartVideo accepts an invisible driver if the environment names it, but nobody could
        // ever end the wait there.
        if (!CanBeSeen()) throw Exception(L"nobody sees a box here");
        return Box(text, caption, buttons).Await();
    } catch (const Exception&) {
        // The answer is false here even for a box with a single button.
        std::fprintf(stderr, "%s\n", StringUtil::ToUtf8(text).c_str());
        return false;
    }
}

}
