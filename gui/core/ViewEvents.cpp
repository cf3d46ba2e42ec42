// How a View hears of what happens to it.
#include "gui/core/View.h"

#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using CEGUI::Window;

template <class Widget> static bool Is(const Window& window) { return dynamic_cast<const Widget*>(&window); }

static CEGUI::String GetChangeName(const Window& window) {
    if (Is<CEGUI::Editbox>(window) || Is<CEGUI::MultiLineEditbox>(window)) return Window::EventTextChanged;
    if (Is<CEGUI::ToggleButton>(window)) return CEGUI::ToggleButton::EventSelectStateChanged;
    if (Is<CEGUI::Combobox>(window)) return CEGUI::Combobox::EventListSelectionAccepted;
    if (Is<CEGUI::Scrollbar>(window)) return CEGUI::Scrollbar::EventScrollPositionChanged;
    // Handlers are found by event name, and a Spinner reports its change under the same name as a
    // Slider, so one constant serves both.
    if (Is<CEGUI::Slider>(window) || Is<CEGUI::Spinner>(window)) return CEGUI::Slider::EventValueChanged;
    return CEGUI::ItemListbox::EventSelectionChanged; // the tabs' has the same name
}

// The library's names for it.
static std::vector<CEGUI::String> GetEventNames(On event, const Window& window) {
    switch (event) {
    // A push button has a click event of its own. Other windows raise the same mouse click for
    // Click and RightClick, and IsMeant tells them apart by the button.
    case On::Click: return {Is<CEGUI::PushButton>(window) ? CEGUI::PushButton::EventClicked : Window::EventMouseClick};
    case On::RightClick: return {Window::EventMouseClick};
    case On::DoubleClick: return {Window::EventMouseDoubleClick};
    case On::Change: return {GetChangeName(window)};
    case On::Accept:
    case On::Cancel:
    case On::Yes:
    case On::No:
    case On::Escape:
    case On::Tab:
    case On::KeyDown: return {Window::EventKeyDown};
    case On::KeyUp: return {Window::EventKeyUp};
    case On::Character: return {Window::EventCharacterKey};
    case On::Focus: return {Window::EventActivated};
    case On::Blur: return {Window::EventDeactivated};
    case On::MouseEnter: return {Window::EventMouseEntersArea};
    case On::MouseLeave: return {Window::EventMouseLeavesArea};
    // The library reports the second and third press of a quick series as a double and a triple
    // click instead of a button down, so hearing every press takes all three.
    case On::ButtonDown:
        return {Window::EventMouseButtonDown, Window::EventMouseDoubleClick, Window::EventMouseTripleClick};
    case On::ButtonUp: return {Window::EventMouseButtonUp};
    case On::MouseMove: return {Window::EventMouseMove};
    case On::Wheel: return {Window::EventMouseWheel};
    case On::Sized: return {Window::EventSized};
    case On::Moved: return {Window::EventMoved};
    case On::Shown: return {Window::EventShown};
    case On::Hidden: return {Window::EventHidden};
    }
    return {};
}

// Several things that a player does are one event to the library.
static bool IsMeant(On on, const Event& event, const Window& window) {
    switch (on) {
    case On::Click: return Is<CEGUI::PushButton>(window) || event.button == Event::LeftButton;
    case On::DoubleClick: return event.button == Event::LeftButton;
    case On::RightClick: return event.button == Event::RightButton;
    case On::Accept:
        // In a box of several lines Enter belongs to the text, so only F1 accepts there.
        return event.key == Event::F1 || (event.key == Event::Enter && !Is<CEGUI::MultiLineEditbox>(window));
    case On::Cancel: return event.key == Event::Escape || event.key == Event::F2;
    case On::Yes: return event.key == Event::F1;
    case On::No: return event.key == Event::F2;
    case On::Escape: return event.key == Event::Escape;
    case On::Tab: return event.key == Event::Tab;
    default: return true;
    }
}

// Adds a handler to those the window already has, so binding the same event twice runs both
// commands. The handler asks MirvoCEGUI for the current event instead of reading the library's
// arguments. An empty View is left alone.
void View::Bind(On on, Command command) const {
    if (!window) return;
    // A group of radio buttons changes when one of them is selected.
    for (size_t i = 0; on == On::Change && i < window->getChildCount(); ++i)
        if (View button = window->getChildAtIdx(i); Is<CEGUI::RadioButton>(*button.Get()))
            button.Bind(on, [button, command](const Event& event) {
                // The button that loses the selection reports a change too. Going from A to B
                // raises two events, and only B's gets through, so command runs once.
                if (button.IsSelected()) command(event);
            });

    // These events start out as not taken, so they go on to other listeners unless event.taken is
    // set by the time command returns. The others count as taken from the start.
    bool onlyListens = on == On::KeyDown || on == On::KeyUp || on == On::Character || on == On::Wheel;
    for (const CEGUI::String& name : GetEventNames(on, *window))
        window->subscribeEvent(name, [on, command, onlyListens, window = window](const CEGUI::EventArgs&) {
            Event event = MirvoCEGUI::MirvoCEGUIInstance().GetEvent();
            event.taken = !onlyListens;
            // Something else, such as another key than the awaited one, stays free for other
            // handlers.
            if (!IsMeant(on, event, *window)) return false;
            command(event);
            return event.taken;
        });
}

}
