#include "gui/core/View.h"

#include "base/Log.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using MirvoCEGUI::CEGUIStringToWide;
using MirvoCEGUI::ToCegui;

View View::At(const std::wstring& path) const {
    if (!window) return {};
    CEGUI::Window* found = MirvoCEGUI::GetChildWindow(*window, path);
    if (!found) Log(Level::Data, L"%s has no %s", CEGUIStringToWide(window->getNamePath()), path);
    return found;
}

void View::SetText(const std::wstring& text) const {
    if (!window) return;
    CEGUI::String wanted = ToCegui(text);
    if (window->getText() != wanted) window->setText(wanted);
}

std::wstring View::GetText() const { return window ? CEGUIStringToWide(window->getText()) : L""; }

void View::SetTooltip(const std::wstring& text) const {
    if (window) window->setTooltipText(ToCegui(text));
}

// Writing a property draws the window anew.
static void Set(CEGUI::Window& window, const CEGUI::String& name, const CEGUI::String& value) {
    if (window.getProperty(name) != value) window.setProperty(name, value);
}

void View::SetImage(const std::wstring& name) const {
    if (window) Set(*window, window->isPropertyPresent("Icon") ? "Icon" : "Image", ToCegui(name));
}

void View::SetColor(uint32_t color) const {
    if (window)
        Set(*window, window->isPropertyPresent("TextColour") ? "TextColour" : "ImageColour",
            Format("%08X", color).c_str());
}

void View::SetVisible(bool visible) const {
    if (window) window->setVisible(visible);
}

bool View::IsVisible() const { return window && window->isVisible(); }

void View::SetEnabled(bool enabled) const {
    if (window) window->setEnabled(enabled);
}

void View::SetAlpha(float alpha) const {
    if (window) window->setAlpha(alpha);
}

void View::SetProgress(float progress) const {
    if (auto* bar = dynamic_cast<CEGUI::ProgressBar*>(window)) bar->setProgress(progress);
}

void View::SetSelected(bool selected) const {
    if (window) Set(*window, "Selected", selected ? "true" : "false");
}

bool View::IsSelected() const { return window && window->getProperty("Selected") == "true"; }

void View::SetPosition(float x, float y) const {
    if (window) window->setPosition({{0, x}, {0, y}});
}

void View::SetSize(float width, float height) const {
    if (window) window->setSize({{0, width}, {0, height}});
}

void View::Focus() const {
    if (window) window->activate();
}

bool View::HasFocus() const { return window && window->isActive(); }

void View::SetProperty(const std::wstring& name, const std::wstring& value) const {
    if (window) Set(*window, ToCegui(name), ToCegui(value));
}

std::wstring View::GetProperty(const std::wstring& name) const {
    return window ? CEGUIStringToWide(window->getProperty(ToCegui(name))) : L"";
}

// The library's names for it.
static std::vector<CEGUI::String> GetEventNames(On event, const CEGUI::Window& window) {
    bool isButton = dynamic_cast<const CEGUI::PushButton*>(&window);
    bool isField =
        dynamic_cast<const CEGUI::Editbox*>(&window) || dynamic_cast<const CEGUI::MultiLineEditbox*>(&window);
    switch (event) {
    case On::Click: return {isButton ? CEGUI::PushButton::EventClicked : CEGUI::Window::EventMouseClick};
    case On::RightClick: return {CEGUI::Window::EventMouseClick};
    case On::DoubleClick: return {CEGUI::Window::EventMouseDoubleClick};
    case On::Change:
        if (isField) return {CEGUI::Window::EventTextChanged};
        return {CEGUI::ToggleButton::EventSelectStateChanged,
            CEGUI::ItemListbox::EventSelectionChanged, // the tabs' has the same name
            CEGUI::Combobox::EventListSelectionAccepted, CEGUI::Scrollbar::EventScrollPositionChanged,
            CEGUI::Slider::EventValueChanged};
    case On::Accept:
    case On::Cancel:
    case On::Tab: return {CEGUI::Window::EventKeyDown};
    case On::Focus: return {CEGUI::Window::EventActivated};
    case On::Blur: return {CEGUI::Window::EventDeactivated};
    case On::MouseEnter: return {CEGUI::Window::EventMouseEntersArea};
    case On::MouseLeave: return {CEGUI::Window::EventMouseLeavesArea};
    }
    return {};
}

// Several things that a player does are one event to the library.
static bool IsMeant(On event, const CEGUI::EventArgs& args) {
    if (auto* mouse = dynamic_cast<const CEGUI::MouseEventArgs*>(&args)) {
        if (event == On::Click || event == On::DoubleClick) return mouse->button == CEGUI::LeftButton;
        if (event == On::RightClick) return mouse->button == CEGUI::RightButton;
    } else if (auto* key = dynamic_cast<const CEGUI::KeyEventArgs*>(&args)) {
        using CEGUI::Key;
        auto isOne = [&](auto... codes) { return ((key->scancode == codes) || ...); };
        if (event == On::Accept) return isOne(Key::Return, Key::NumpadEnter, Key::F1);
        if (event == On::Cancel) return isOne(Key::Escape, Key::F2);
        if (event == On::Tab) return isOne(Key::Tab);
    }
    return true;
}

void View::Bind(On event, std::function<void()> command) const {
    if (!window) return;
    for (const CEGUI::String& name : GetEventNames(event, *window))
        window->subscribeEvent(name, [event, command](const CEGUI::EventArgs& args) {
            if (!IsMeant(event, args)) return false;
            command();
            return true;
        });
}

}
