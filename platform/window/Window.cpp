/*
 * Wraps an SDL window and turns SDL's events into messages in the manner of Windows. PeekMessage
 * polls events until Translate has queued a message; an event may give none, one or two. The
 * program thinks in a picture of width by height, which GetPictureArea fits into the real window,
 * and mouse points, caret and cursor are converted through that area. Text input runs while there
 * is a caret, but ExpectText starts it earlier, as soon as a suitable key or click is queued.
 */
#include "platform/window/Window.h"

#include "base/Exception.h"
#include "platform/canvas/Picture.h"
#include "platform/window/Keyboard.h"
#include "platform/window/Video.h"

#include <SDL.h>
#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

namespace Kesk::Platform {

// SDL reads all waiting keys at once, and drops their text before the program has seen the first of them.
static int ExpectText(void*, SDL_Event* event) {
    static constexpr SDL_Scancode openers[] = {SDL_SCANCODE_RETURN, SDL_SCANCODE_KP_ENTER, SDL_SCANCODE_TAB};
    bool opens = event->type == SDL_MOUSEBUTTONDOWN || event->type == SDL_MOUSEBUTTONUP ||
                 (event->type == SDL_KEYDOWN && std::ranges::count(openers, event->key.keysym.scancode));
    // The watch runs when SDL adds the event, so text that follows in the same batch is kept.
    // SetCaret without a place switches the input off again.
    if (opens && !SDL_IsTextInputActive()) SDL_StartTextInput();
    return 0;
}

Window::Window(const std::wstring& title, int width, int height) : width(width), height(height) {
    StartVideo();
    window = SDL_CreateWindow(StringUtil::ToUtf8(title).c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
        height, SDL_WINDOW_OPENGL);
    if (!window) throw Fail(L"no window: %s", StringUtil::FromUtf8(SDL_GetError()));
    // SDL starts text input by itself with the video on desktops; here it waits for a caret or
    // ExpectText.
    SDL_StopTextInput();
    SDL_AddEventWatch(ExpectText, this);
}

Window::~Window() {
    // SDL finds the watch by function and pointer together, so both must be those of the
    // constructor. It has to go before the window does, for it was registered with this object.
    SDL_DelEventWatch(ExpectText, this);
    SDL_FreeCursor(cursor);
    SDL_DestroyWindow(window);
}

void Window::SetTitle(const std::wstring& title) { SDL_SetWindowTitle(window, StringUtil::ToUtf8(title).c_str()); }

void Window::SetIcon(std::span<const std::byte> picture) {
    // Data that gives no picture leaves the icon as it was.
    if (Picture icon = ReadPicture(picture)) SDL_SetWindowIcon(window, icon.get());
}

void Window::Place(bool frame, int newWidth, int newHeight) {
    // These are the picture's size. Without a frame the window takes the whole display instead,
    // and GetPictureArea makes up for the difference.
    width = newWidth;
    height = newHeight;
    const int display = SDL_GetWindowDisplayIndex(window), middle = int(SDL_WINDOWPOS_CENTERED_DISPLAY(display));
    SDL_Rect screen{middle, middle, width, height};
    if (!frame) SDL_GetDisplayBounds(display, &screen);
    // Full screen ends first, because SDL doesn't change the border of a full-screen window.
    SDL_SetWindowFullscreen(window, 0);
    SDL_SetWindowBordered(window, SDL_bool(frame));
    SDL_SetWindowSize(window, screen.w, screen.h);
    SDL_SetWindowPosition(window, screen.x, screen.y);
    // Only a full-screen window lies above the desktop's panels. Without a window manager size and place are enough.
    if (!frame) SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

Math::Rect Window::GetPictureArea() const {
    int outerWidth, outerHeight;
    SDL_GetWindowSize(window, &outerWidth, &outerHeight);
    const Math::Vector2 outer{float(outerWidth), float(outerHeight)}, picture{float(width), float(height)};
    // The smaller ratio keeps the proportions. A picture of 800 by 600 in a window of 1920 by 1080
    // grows by 1.8 to 1440 by 1080, with 240 free on the left.
    const Math::Vector2 size = picture * std::min(outer.x / picture.x, outer.y / picture.y);
    const float left = std::floor((outer.x - size.x) / 2), top = std::floor((outer.y - size.y) / 2);
    return {left, top, left + std::round(size.x), top + std::round(size.y)};
}

bool Window::IsMinimized() const { return SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED; }

bool Window::IsVisible() const { return SDL_GetWindowFlags(window) & SDL_WINDOW_SHOWN; }

bool Window::IsActive() const { return SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS; }

void Window::Activate() { SDL_RaiseWindow(window); }

std::optional<Message> Window::PeekMessage() {
    SDL_Event event;
    while (messages.empty() && SDL_PollEvent(&event)) Translate(event);
    if (!messages.empty()) {
        // A key can give a second message, its character; that waits here and goes out before SDL
        // is polled again.
        Message next = messages.front();
        messages.pop_front();
        return next;
    }
    // Quitting is told once, and only after all waiting messages are gone.
    if (std::exchange(quit, false)) return Message{WM_QUIT};
    return {};
}

void Window::PostMessage(const Message& message) {
    // The message goes through SDL's own queue, so it stays in order with the input there;
    // Translate unpacks it again.
    SDL_Event event{SDL_USEREVENT};
    event.user.code = int(message.message);
    event.user.data1 = reinterpret_cast<void*>(message.wParam);
    event.user.data2 = reinterpret_cast<void*>(message.lParam);
    SDL_PushEvent(&event);
}

void Window::PostQuitMessage() { quit = true; }

void Window::SetCaret(const std::optional<Math::Rect>& place) {
    bool moved = std::exchange(caret, place) != place;
    // This comes before the check for a move: ExpectText may have started the input although there
    // was no caret before either.
    if (!place) {
        composition.clear();
        if (SDL_IsTextInputActive()) SDL_StopTextInput();
        return;
    }
    if (!moved) return;
    Math::Rect area = GetPictureArea();
    // One scale serves both directions, since the picture keeps its proportions.
    float scale = area.Width() / float(width);
    SDL_Rect rect{int(area.left + place->left * scale), int(area.top + place->top * scale), int(place->Width() * scale),
        int(place->Height() * scale)};
    SDL_SetTextInputRect(&rect);
    if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}

void Window::SetCursor(std::span<const std::byte> picture, float size) {
    // The bytes are kept because FitCursor needs them again whenever the window's size changes.
    cursorPicture.assign(picture.begin(), picture.end());
    cursorSize = size;
    FitCursor();
}

void Window::FitCursor() {
    if (cursorPicture.empty()) return;
    Picture picture = ReadPicture(cursorPicture);
    if (!picture) return Log(Level::Warning, L"the cursor is no picture");
    // A ".cur" file names the point of its first picture behind type 2 and the picture's size.
    auto byte = [&](size_t place) { return cursorPicture.size() > place ? int(cursorPicture[place]) : 0; };
    // The size is a width in the picture's units. A cursor image 64 wide with size 32 keeps its 64
    // pixels where the picture is shown twice as large.
    const float scale = cursorSize / float(picture->w) * GetPictureArea().Width() / float(width);
    // Other kinds of pictures point with their upper left corner. Bytes behind the end count as 0.
    const float pointed = byte(0) == 0 && byte(2) == 2 ? scale : 0;
    SDL_Cursor* next = SDL_CreateColorCursor(
        Scale(*picture, scale).get(), int(float(byte(10)) * pointed), int(float(byte(12)) * pointed));
    // The new cursor is set before the old one is freed, so the one in use never disappears.
    SDL_SetCursor(next);
    SDL_FreeCursor(std::exchange(cursor, next));
}

void Window::Add(uint32_t message, uint64_t wParam, int64_t lParam) { messages.push_back({message, wParam, lParam}); }

Math::Vector2 Window::ToPicture(int x, int y) const {
    Math::Rect area = GetPictureArea();
    // Points beside the picture give values below 0 or beyond its size. In the window of 1920 with
    // 240 free on the left, x = 960 becomes 720 * 800 / 1440 = 400.
    return {
        (float(x) - area.left) * float(width) / area.Width(), (float(y) - area.top) * float(height) / area.Height()};
}

int64_t Window::PackPoint(int x, int y) const {
    Math::Vector2 point = ToPicture(x, y);
    // x lies in the low 16 bits, y in the next. Rounding down keeps a point just outside negative,
    // where a plain cast would make it 0: (100, -1) becomes 0xFFFF0064.
    return uint16_t(int(std::floor(point.x))) | int64_t(uint16_t(int(std::floor(point.y)))) << 16;
}

// SDL queues a syllable behind the key that completes it: in that order, Enter would send a line without its end.
static std::vector<SDL_Event> TakeComposedText() {
    std::vector<SDL_Event> taken;
    SDL_FilterEvents(
        [](void* list, SDL_Event* event) {
            // In UTF-8 a first byte with the top bit set means a character beyond ASCII. Plain
            // letters stay in the queue, and returning 0 removes the others from it.
            bool composed = event->type == SDL_TEXTINPUT && event->text.text[0] & 0x80;
            if (composed) static_cast<std::vector<SDL_Event>*>(list)->push_back(*event);
            return int(!composed);
        },
        &taken);
    return taken;
}

// Shrinks a window whose frame would hang over the screen or a panel. Only a shown window knows its frame's size.
static void FitFrame(SDL_Window* window, int width, int height) {
    SDL_Rect space;
    int top, left, bottom, right, shownWidth, shownHeight;
    if (SDL_GetWindowFlags(window) & (SDL_WINDOW_BORDERLESS | SDL_WINDOW_FULLSCREEN) ||
        SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right) ||
        SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &space))
        return;
    // What the frame and the panels leave for the content.
    space = {space.x + left, space.y + top, space.w - left - right, space.h - top - bottom};
    // Never above 1, so the window only shrinks. 1600 by 1200 in a space of 1600 by 900 gives
    // 0.75, thus 1200 by 900.
    const float scale = std::min({1.0f, float(space.w) / float(width), float(space.h) / float(height)});
    const int newWidth = int(float(width) * scale), newHeight = int(float(height) * scale);
    SDL_GetWindowSize(window, &shownWidth, &shownHeight);
    if (newWidth == shownWidth && newHeight == shownHeight) return; // wherever the player has moved it
    SDL_SetWindowSize(window, newWidth, newHeight);
    SDL_SetWindowPosition(window, space.x + (space.w - newWidth) / 2, space.y + (space.h - newHeight) / 2);
}

void Window::Translate(const SDL_Event& event) {
    // While a syllable is being composed, its finished text must come before the key. The nested
    // calls get text events only, so they go no deeper.
    if (event.type == SDL_KEYDOWN && !composition.empty())
        for (const SDL_Event& text : TakeComposedText()) Translate(text);

    switch (event.type) {
    case SDL_QUIT: return Add(WM_CLOSE, 0, 0);
    case SDL_KEYDOWN:
    case SDL_KEYUP: return TranslateKey(event);
    case SDL_TEXTEDITING: composition = StringUtil::FromUtf8(event.edit.text); return;
    case SDL_TEXTINPUT:
        composition.clear();
        // The right Alt key is AltGr on many keyboards.
        for (wchar_t unit : StringUtil::FromUtf8(event.text.text))
            Add(SDL_GetModState() & KMOD_LALT ? WM_SYSCHAR : WM_CHAR, unit, 1);
        return;
    case SDL_MOUSEMOTION: return Add(WM_MOUSEMOVE, 0, PackPoint(event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: return TranslateButton(event);
    case SDL_MOUSEWHEEL:
        if (!event.wheel.y) return; // sideways
        // One notch is 120 in the high word, signed: one step back gives 0xFF88 there.
        return Add(WM_MOUSEWHEEL, uint64_t(uint16_t(event.wheel.y * 120)) << 16,
            PackPoint(event.wheel.mouseX, event.wheel.mouseY));
    case SDL_WINDOWEVENT:
        switch (event.window.event) {
        case SDL_WINDOWEVENT_ENTER: return Add(WM_SETCURSOR, 0, 1);
        // The cursor's scale depends on the picture area, which has just changed.
        case SDL_WINDOWEVENT_SIZE_CHANGED: return FitCursor();
        case SDL_WINDOWEVENT_EXPOSED: FitFrame(window, width, height); [[fallthrough]];
        case SDL_WINDOWEVENT_FOCUS_GAINED: return Add(WM_PAINT, 0, 0);
        }
        return;
    case SDL_USEREVENT: return Add(uint32_t(event.user.code), uint64_t(event.user.data1), int64_t(event.user.data2));
    }
}

void Window::TranslateKey(const SDL_Event& event) {
    Key key = FindKey(event.key.keysym.scancode);
    // Keys that FindKey doesn't know give no message.
    if (!key.virtualKey) return;
    bool down = event.type == SDL_KEYDOWN, alt = event.key.keysym.mod & KMOD_ALT;
    // Bit 0 is the repeat count of 1, and the scan code begins at bit 16, so that its 0x100 for
    // extended keys lands on bit 24. Bit 30 says that the key was down before, bit 31 that it is
    // released. Releasing a key with scan code 0x1C without Alt gives 0xC01C0001.
    uint32_t state = 1 | key.scanCode << 16 | uint32_t(alt) << 29 | uint32_t(!down || event.key.repeat) << 30 |
                     uint32_t(!down) << 31;
    bool system = alt || key.virtualKey == VK_F10;
    // Each "up" message has the number behind its "down".
    Add((system ? WM_SYSKEYDOWN : WM_KEYDOWN) + !down, key.virtualKey, state);

    // These keys are characters, too, but come with no text.
    static constexpr uint32_t controls[] = {VK_BACK, VK_TAB, VK_RETURN, VK_ESCAPE};
    if (down && !alt && std::ranges::count(controls, key.virtualKey)) Add(WM_CHAR, key.virtualKey, state);
}

void Window::TranslateButton(const SDL_Event& event) {
    uint32_t first;
    switch (event.button.button) {
    case SDL_BUTTON_LEFT: first = WM_LBUTTONDOWN; break;
    case SDL_BUTTON_RIGHT: first = WM_RBUTTONDOWN; break;
    case SDL_BUTTON_MIDDLE: first = WM_MBUTTONDOWN; break;
    default: return;
    }
    // Behind "down" follow "up" and "double click", which every second press is.
    uint32_t kind = event.type == SDL_MOUSEBUTTONUP ? 1 : event.button.clicks % 2 ? 0 : 2;
    // Presses with 1, 2 and 3 clicks give down, double click and down. A release is told apart
    // first, as SDL counts clicks for it, too.
    Add(first + kind, 0, PackPoint(event.button.x, event.button.y));
}

}
