#pragma once

#include "gui/core/BoxOwner.h"
#include "gui/core/View.h"

#include <vector>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The base of the game's windows: a layout file and what its parts do.
//     LoginWindow(Listener& listener) : Dialog(L"Login", {
//         {L"/Ok", On::Click, [&] { listener.Login(At(L"/Id").GetText()); }},
//         {L"/Map", On::Wheel, [&](const Event& event) { Zoom(event.wheel); }},
//     }) {}
// Its title bar moves it, its close button hides it, and so does Esc unless a binding says what that means. F1 and F2
// are bound likewise, as On::Yes and On::No. Tab goes from field to field.
class Dialog : public BoxOwner {
public:
    struct Binding {
        std::wstring path; // empty for the window itself
        On event;
        Command command;
    };

    // Loads "<layout>.layout" below the parent, or on the screen. It is hidden at first. When the file is damaged, the
    // player is told, and the window is a missing View, as are those below it: all that is done to it does nothing.
    explicit Dialog(const std::wstring& layout, const std::vector<Binding>& bindings = {}, View parent = GetScreen());
    virtual ~Dialog();
    Dialog(const Dialog&) = delete;

    // A window that takes the mouse comes to the front. The keyboard stays where it is.
    virtual void Show();
    virtual void Hide();
    void Toggle() { IsVisible() ? Hide() : Show(); }
    bool IsVisible() const { return root.IsVisible(); }

    // In its first field, if it has any.
    void TakeKeyboard();

    // Nothing else takes mouse and keyboard until it is hidden.
    void ShowModal();

    View At(const std::wstring& path) const { return root.At(path); }
    View GetRoot() const { return root; }

private:
    void Bind(const std::wstring& path, On event, const Command& command);
    void OnEscape(const Event& event, View closeButton);
    void FocusField(size_t first);

    View root;
    std::vector<View> fields;
    bool asks = false; // something that Enter or F1 answers
};

}
