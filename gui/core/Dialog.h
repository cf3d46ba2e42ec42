#pragma once

#include "gui/core/View.h"

#include <vector>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The base of the game's windows: a layout file and what its parts do.
//     LoginWindow(Listener& listener) : Dialog(L"Login", {
//         {L"/Ok", On::Click, [&] { listener.Login(At(L"/Id").GetText()); }},
//         {L"/Quit", On::Click, [&] { listener.Quit(); }},
//     }) {}
// Its title bar moves it, its close button and Esc hide it, and Tab goes from field to field.
class Dialog {
public:
    struct Binding {
        std::wstring path; // empty for the window itself
        On event;
        std::function<void()> command;
    };

    // Loads "<layout>.layout" below the parent, or on the screen; throws "Not Load <layout>". It is hidden at first.
    explicit Dialog(const std::wstring& layout, const std::vector<Binding>& bindings = {}, View parent = {});
    virtual ~Dialog();
    Dialog(const Dialog&) = delete;

    // A window that takes the mouse comes to the front and takes the keyboard, in its first field if it has any.
    virtual void Show();
    virtual void Hide();
    void Toggle() { IsVisible() ? Hide() : Show(); }
    bool IsVisible() const { return root.IsVisible(); }

    // Nothing else takes mouse and keyboard until it is hidden.
    void ShowModal();

    View At(const std::wstring& path) const { return root.At(path); }
    View GetRoot() const { return root; }

private:
    void Bind(const std::wstring& path, On event, const std::function<void()>& command);
    void GoToNextField();

    View root;
    std::vector<View> fields; // for Tab
};

}
