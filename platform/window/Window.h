#pragma once

#include "base/Math.h"
#include "platform/window/Messages.h"

#include <cstddef>
#include <deque>
#include <optional>
#include <span>
#include <string>
#include <vector>

struct SDL_Cursor;
struct SDL_Window;
union SDL_Event;

namespace Kesk::Platform {

// Keys: wParam is the virtual key; lParam holds the count, the scan code from bit 16, and the bits 24 (extended),
// 30 (was down before) and 31 (released). Mouse: lParam holds x and y in two halves of 16 bits, the upper half of
// wParam the wheel's way. Characters are UTF-16 units. Messages from WM_USER on carry what their sender gave.
struct Message {
    uint32_t message = 0;
    uint64_t wParam = 0;
    int64_t lParam = 0;

    bool operator==(const Message&) const = default;
};

// The program's window, with a picture that the device draws. Sizes and places are pixels of that picture.
class Window {
public:
    Window(const std::wstring& title, int width, int height);
    ~Window();
    Window(const Window&) = delete;

    void SetTitle(const std::wstring& title);
    void SetIcon(std::span<const std::byte> picture);

    // With a frame it stands in the middle of the screen; without, it covers the screen, the picture scaled to fit.
    void Place(bool frame, int width, int height);

    int GetWidth() const { return width; }
    int GetHeight() const { return height; }

    // Where the picture appears, in pixels of the screen.
    Math::Rect GetPictureArea() const;

    bool IsMinimized() const;
    bool IsVisible() const;
    bool IsActive() const;
    void Activate();

    // The next message, if one waits. WM_QUIT comes last, and once. The caller answers WM_CLOSE with WM_DESTROY.
    std::optional<Message> PeekMessage();

    // Puts a message behind the others; any thread may do so.
    void PostMessage(const Message& message);

    void PostQuitMessage();

    // Characters come only while there is a caret; without one no input method takes the keys. What it is putting
    // together meanwhile is for the program to show. They also come between Enter, Tab or a click and the next call,
    // since that may have opened a field.
    void SetCaret(const std::optional<Math::Rect>& place);
    const std::wstring& GetComposition() const { return composition; }

    // A ".cur" file, or another picture that points with its upper left corner. It grows with the window's picture, of
    // which it takes so many pixels in width.
    void SetCursor(std::span<const std::byte> picture, float size);

    SDL_Window* GetHandle() const { return window; }

private:
    void Translate(const SDL_Event& event);
    void TranslateKey(const SDL_Event& event);
    void TranslateButton(const SDL_Event& event);
    void Add(uint32_t message, uint64_t wParam, int64_t lParam);

    void FitCursor();

    // Where a point of the window lies in the picture; packed, in two halves of 16 bits.
    Math::Vector2 ToPicture(int x, int y) const;
    int64_t PackPoint(int x, int y) const;

    SDL_Window* window;
    int width, height;
    bool quit = false;
    std::deque<Message> messages;
    SDL_Cursor* cursor = nullptr;
    std::vector<std::byte> cursorPicture;
    float cursorSize = 0;
    std::optional<Math::Rect> caret;
    std::wstring composition;
};

}
