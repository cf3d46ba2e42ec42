/*
 * Loads a layout as a window, binds commands to its parts and steers the keyboard among its text
 * fields. The constructor gathers the fields first, because Bind repeats the window's own keys on
 * each of them. Tab and TakeKeyboard both end in FocusField, and Esc goes to OnEscape unless a
 * binding claims it. A layout that fails to load leaves an empty root, which the methods that
 * reach for the CEGUI window check first.
 */
#include "gui/core/Dialog.h"

#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/CEGUI.h>

#include <set>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Goes depth first, so Tab follows the order of the children in the layout. The parts inside an
// edit box are not searched.
static void CollectFields(CEGUI::Window& window, std::vector<View>& fields) {
    for (size_t i = 0; i < window.getChildCount(); ++i) {
        CEGUI::Window& child = *window.getChildAtIdx(i);
        if (dynamic_cast<CEGUI::Editbox*>(&child) || dynamic_cast<CEGUI::MultiLineEditbox*>(&child))
            fields.push_back(&child);
        else CollectFields(child, fields);
    }
}

// Once for each: some come again and again, as tooltips do.
static void TellOfDamage(const std::wstring& layout) {
    static std::set<std::wstring> told;
    if (told.insert(layout).second) Boxes().Show({.text = Message(L"DamagedWindow")});
}

Dialog::Dialog(const std::wstring& layout, const std::vector<Binding>& bindings, View parent)
    : root(parent.Add(layout + L".layout")) {
    if (!root) {
        if (parent) TellOfDamage(layout);
        return;
    }
    root.SetVisible(false);
    CollectFields(*root.Get(), fields);
    for (const auto& [path, event, command] : bindings) Bind(path, event, command);
    if (fields.size() > 1)
        Bind(L"", On::Tab, [this] { FocusField(std::ranges::find_if(fields, &View::HasFocus) - fields.begin() + 1); });
    auto* frame = dynamic_cast<CEGUI::FrameWindow*>(root.Get());
    if (!frame) return;
    auto binds = [&](On event) {
        return std::ranges::any_of(bindings, [=](auto& row) { return row.path.empty() && row.event == event; });
    };
    // Must be known before Esc is bound below, since it decides between Cancel and Escape there.
    asks = binds(On::Accept);
    View close = frame->getCloseButton();
    close.Bind(On::Click, [this] { Hide(); });
    if (!binds(On::Cancel) && !binds(On::Escape))
        Bind(L"", asks ? On::Cancel : On::Escape, [=, this](const Event& event) { OnEscape(event, close); });
}

void Dialog::Bind(const std::wstring& path, On event, const Command& command) {
    At(path).Bind(event, command);
    // A field that has the keyboard hides these keys from the window.
    if (path.empty() && ((event >= On::Accept && event <= On::Tab) || event == On::KeyDown))
        for (View field : fields) field.Bind(event, command);
}

// A field in a window that asks nothing first gives the keyboard back.
void Dialog::OnEscape(const Event& event, View closeButton) {
    // In a window that asks, Esc skips the field and closes at once. With no field to leave and no
    // visible close button, the key is passed on as not taken.
    auto typedIn = asks ? fields.end() : std::ranges::find_if(fields, &View::HasFocus);
    if (typedIn != fields.end()) typedIn->Blur();
    else if (closeButton.IsVisible()) Hide();
    else event.taken = false;
}

Dialog::~Dialog() { root.Destroy(); }

// That one, or the next in which the player can type.
void Dialog::FocusField(size_t first) {
    // With three fields, Tab in the last gives 3, which wraps to 0. Without a focused field it
    // gives 4, which would wrap to 1 and pass over the first, hence the reset.
    if (first > fields.size()) first = 0;
    for (size_t i = 0; i < fields.size(); ++i) {
        View field = fields[(first + i) % fields.size()];
        if (field.IsOnScreen() && field.IsEnabled() && field.GetProperty(L"ReadOnly") != L"true") return field.Focus();
    }
}

void Dialog::Show() {
    if (!root) return;
    root.SetVisible(true);
    if (!root.Get()->isMousePassThroughEnabled()) root.BringToFront();
}

void Dialog::Hide() {
    if (!root) return;
    // The modal state ends along with the visibility, so that a hidden window doesn't keep the
    // input to itself.
    root.Get()->setModalState(false);
    root.SetVisible(false);
}

void Dialog::TakeKeyboard() {
    // The window itself comes first, so that its keys work even when no field can take the focus.
    root.Focus();
    FocusField(0);
}

void Dialog::ShowModal() {
    Show();
    if (root) root.Get()->setModalState(true);
    TakeKeyboard();
}

}
