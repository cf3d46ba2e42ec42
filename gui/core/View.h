#pragma once

#include "visuals/mirvocegui/Event.h"

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace CEGUI {
class Window;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using MirvoCEGUI::Event, MirvoCEGUI::Turn;

// What happens to a window.
enum class On {
    Click, // with the left button
    RightClick,
    DoubleClick,
    Change, // of a text, a choice, a value or a tab
    Accept, // Enter or F1; in a field of several lines F1 only
    Cancel, // Esc or F2
    Yes,    // F1
    No,     // F2
    Escape,
    Tab,
    Focus, // the keyboard comes
    Blur,  // and goes
    MouseEnter,
    MouseLeave,
    ButtonDown, // of either button, however fast
    ButtonUp,
    MouseMove,
    Wheel,
    KeyDown,
    KeyUp,
    Character,
    Sized,
    Moved,
    Shown,
    Hidden,
};

// Any function that takes the event, or nothing.
struct Command : std::function<void(const Event&)> {
    Command(std::invocable<const Event&> auto command) : function(std::move(command)) {}
    Command(std::invocable auto command) : function([command](const Event&) mutable { command(); }) {}
};

// A part of a window, or none: a child or a property that a layout lacks costs a log line, and all that is done to it
// does nothing. Setting what is there already draws nothing anew.
class View {
public:
    static constexpr uint32_t TextColor = 0xFFF3EAD6;

    View(CEGUI::Window* window = nullptr) : window(window) {}

    CEGUI::Window* Get() const { return window; }
    explicit operator bool() const { return window; }
    bool operator==(const View&) const = default;

    // The part at a path: L"/Back/Title". Find is for parts that may be missing.
    View At(const std::wstring& path) const;
    View Find(const std::wstring& path) const;

    // A new part of a look (L"Template/Text") or from a file (L"BuffIcon.layout"). It goes with this one, or sooner.
    View Add(const std::wstring& look) const;
    void Destroy() const;

    // Texts are shown as they are: translate what is ours before.
    void SetText(const std::wstring& text) const;
    std::wstring GetText() const;
    void SetTooltip(const std::wstring& text) const;
    float GetTextWidth() const { return GetTextWidth(GetText()); }
    float GetTextWidth(const std::wstring& text) const;                // of another one, as this window would write it
    float GetTextHeight() const;                                       // when it is broken at this width
    std::wstring Shorten(const std::wstring& text, float width) const; // ending in dots where it is wider
    size_t CountFitting(const std::wstring& text) const;               // how much of it one line holds

    // Of fields.
    void SetMaxLength(size_t length) const;
    void MoveCaretToEnd() const;
    void SelectText() const; // so that what is typed replaces it

    // A picture by its name, "Mirvo/item-sword", or none; on a button it is the icon. See also DefineImage.
    void SetImage(const std::wstring& name) const;

    // Of the text, or of a picture; as ARGB.
    void SetColor(uint32_t color) const;
    void SetVisible(bool visible) const;
    bool IsVisible() const;
    bool IsOnScreen() const; // visible with all its parents
    void SetEnabled(bool enabled) const;
    bool IsEnabled() const;
    void SetAlpha(float alpha) const;
    float GetAlpha() const;

    // Of gauges, from 0 to 1.
    void SetProgress(float progress) const;

    // Of check boxes, radio buttons and list rows.
    void SetSelected(bool selected) const;
    bool IsSelected() const;

    // The entries of a combo box, the pages of a tab control, or the radio buttons directly below any window. Those
    // of a layout have their property "ID" as id. None is -1.
    void AddChoice(const std::wstring& text, int id, uint32_t color = TextColor) const;
    void ClearChoices() const;
    int CountChoices() const;
    void Choose(int id) const;
    int GetChoice() const;
    void ChooseIndex(int index) const;
    int GetChoiceIndex() const;
    View GetTabButton(int index) const;

    // Of spinners, sliders and scroll bars, also those of lists and panes. Only spinners begin elsewhere than at 0.
    void SetRange(double least, double most, double step = 1) const;
    void SetValue(double value) const;
    double GetValue() const;

    // Its left top, from that of its parent, whichever edge it keeps to.
    void SetPosition(float x, float y) const;
    Math::Vector2 GetPosition() const;
    void SetSize(float width, float height) const;
    Math::Vector2 GetSize() const;

    // In the widgets' space.
    Math::Rect GetArea() const;
    void PlaceOnScreen(Math::Vector2 leftTop) const; // or as near as it fits
    bool Contains(Math::Vector2 point) const;        // and is seen there, unless another window covers it
    bool IsUnderMouse() const;                       // it or one of its parts, and nothing covers it

    // Before or behind its siblings; the keyboard stays where it is.
    void BringToFront() const;
    void SendToBack() const;

    // Takes the keyboard, and gives it up.
    void Focus() const;
    void Blur() const;
    bool HasFocus() const;

    // When it hears of F1, F2 and Esc while it doesn't have the keyboard.
    void SetTurn(Turn turn) const;

    void SetProperty(const std::wstring& name, const std::wstring& value) const;
    std::wstring GetProperty(const std::wstring& name) const;

    // Runs the command each time. It may destroy the window.
    void Bind(On event, Command command) const;

private:
    CEGUI::Window* window;
};

// The whole of the widgets' space, at least 1024 x 768.
View GetScreen();
View GetStageWindows(); // the parent of all windows that lie over a stage
MirvoCEGUI::ScreenEvents& GetScreenEvents();
Math::Vector2 GetMousePosition();

// Whether a field has the keyboard, and the way to take it from whoever has it.
bool IsTyping();
void ReleaseKeyboard();

// Gives a picture file of the data, or a piece of it, a name for SetImage.
std::wstring DefineImage(const std::wstring& file, const Math::Rect& area = {});

// Such a file has changed: who shows it shows the new picture.
void RenewImage(const std::wstring& file);

}
