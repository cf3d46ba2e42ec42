#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace CEGUI {
class Window;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What the player does with a window.
enum class On {
    Click, // with the left button
    RightClick,
    DoubleClick,
    Change, // of a text, a choice, a position or a tab
    Accept, // Enter or F1
    Cancel, // Esc or F2
    Tab,
    Focus, // the keyboard comes
    Blur,  // and goes
    MouseEnter,
    MouseLeave,
};

// A part of a window, or none: what a layout lacks costs a log line, and all that is done to it does nothing.
// Setting what is there already draws nothing anew.
class View {
public:
    View(CEGUI::Window* window = nullptr) : window(window) {}

    CEGUI::Window* Get() const { return window; }
    explicit operator bool() const { return window; }

    // The part at a path: L"/Back/Title".
    View At(const std::wstring& path) const;

    // Texts are shown as they are: translate what is ours before.
    void SetText(const std::wstring& text) const;
    std::wstring GetText() const;
    void SetTooltip(const std::wstring& text) const;

    // A picture by its name, "Mirvo/item-sword", or none; on a button it is the icon.
    void SetImage(const std::wstring& name) const;

    // Of the text, or of a picture; as ARGB.
    void SetColor(uint32_t color) const;
    void SetVisible(bool visible) const;
    bool IsVisible() const;
    void SetEnabled(bool enabled) const;
    void SetAlpha(float alpha) const;

    // Of gauges, from 0 to 1.
    void SetProgress(float progress) const;

    // Of check boxes, radio buttons and list rows.
    void SetSelected(bool selected) const;
    bool IsSelected() const;

    // In pixels, from the parent's left top.
    void SetPosition(float x, float y) const;
    void SetSize(float width, float height) const;

    // Takes the keyboard.
    void Focus() const;
    bool HasFocus() const;

    void SetProperty(const std::wstring& name, const std::wstring& value) const;
    std::wstring GetProperty(const std::wstring& name) const;

    // Runs the command each time. It may destroy the window.
    void Bind(On event, std::function<void()> command) const;

private:
    CEGUI::Window* window;
};

}
