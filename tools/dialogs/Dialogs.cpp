/*
 * Sets up FLTK for the tools and wraps the steps their dialogs share. ChooseLook changes global
 * state of the toolkit, so its boxes, colours, default font and key handling reach each window of
 * the process. The font numbers handed out by Font and the actions kept by OnUse live in function
 * statics, which last as long as the program. RunModal expects a window that is already built and
 * runs the event loop until it is hidden.
 */
#include "tools/dialogs/Dialogs.h"

#include "runtime/config/Config.h"
#include "runtime/config/ConfigFiles.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"

#include <FL/Fl_Button.H>
#include <FL/Fl_Tooltip.H>
#include <FL/fl_draw.H>

namespace Kesk::Dialogs {

void LoadConfiguration() {
    Config::LoadConfigFiles();
    if (std::wstring root = Setting(L"resource", L"path_1", L""); !root.empty())
        Resource::ResourceInstance().AddSearchPath(root);
}

// The toolkit's buttons hear only Space, and Enter goes to another one whose shortcut it is, but not the keypad's.
static int Dispatch(int event, Fl_Window* window) {
    const bool isEnter = Fl::event_key() == FL_Enter || Fl::event_key() == FL_KP_Enter;
    auto* button = dynamic_cast<Fl_Button*>(Fl::focus());
    // A focused normal button gets a space for either Enter, so it reacts as to Space. Elsewhere
    // the keypad's Enter becomes the main one, which shortcuts listen for.
    if (event == FL_KEYDOWN && isEnter) Fl::e_keysym = button && button->type() == FL_NORMAL_BUTTON ? ' ' : FL_Enter;
    return Fl::handle_(event, window);
}

void ChooseLook(const std::wstring& face) {
    auto outlined = [](int x, int y, int width, int height, Fl_Color color) {
        fl_rectf(x, y, width, height, Fl::box_color(color));
        fl_rect(x, y, width, height, Fl::box_color(fl_rgb_color(0x70)));
    };
    // The frame is one pixel wide on each side, so the content starts at 1, 1 and loses 2 in width
    // and height.
    for (Fl_Boxtype box : {FL_UP_BOX, FL_DOWN_BOX, FL_THIN_UP_BOX, FL_THIN_DOWN_BOX})
        Fl::set_boxtype(box, outlined, 1, 1, 2, 2);
    Fl::background(0xEE, 0xED, 0xEA);
    Fl::set_color(FL_SELECTION_COLOR, 0x2F, 0x5D, 0x6B);
    Fl::set_font(FL_HELVETICA, Font(face, 0, false).face);
    FL_NORMAL_SIZE = 13;
    Fl::event_dispatch(Dispatch);
    Fl_Window::default_xclass("Mirvo"); // desktops show it
    Fl_Tooltip::size(12);
    Fl_Tooltip::delay(0.4f);
}

Font::Font(const std::wstring& name, int size, bool bold) : size(size) {
    static std::map<std::string, Fl_Font> known; // the toolkit keeps pointers to the names
    // The first letter keeps bold and plain of one name apart. The size is taken before the
    // insertion, so the first font gets FL_FREE_FONT, the second FL_FREE_FONT + 1.
    auto [entry, isNew] = known.emplace((bold ? "B" : " ") + StringUtil::ToUtf8(name), FL_FREE_FONT + known.size());
    face = entry->second;
    if (isNew) Fl::set_font(face, entry->first.c_str());
}

std::string AsLabel(const std::wstring& text) { return StringUtil::ToUtf8(StringUtil::Replace(text, L"@", L"@@")); }

void SetControlText(Fl_Widget& widget, const std::wstring& text, const Font& font) {
    std::wstring shown = Locale::LocalizeText(text);
    // Done after the translation, so that the locale key stays as it is and only the shown text
    // changes.
    if (dynamic_cast<Fl_Button*>(&widget)) shown = StringUtil::Replace(shown, L"&", L"&&"); // no shortcut
    widget.copy_label(AsLabel(shown).c_str());
    widget.labelfont(font.face);
    widget.labelsize(font.size);
}

void SetToolTip(Fl_Widget& widget, const std::wstring& text) {
    widget.copy_tooltip(AsLabel(StringUtil::Replace(Locale::LocalizeText(text), L"\\n", L"\n")).c_str());
}

void OnUse(Fl_Widget& widget, std::function<void()> action) {
    static std::map<Fl_Widget*, std::function<void()>> actions;
    actions[&widget] = std::move(action);
    // The toolkit takes a plain function pointer, so the lambda can't capture the action and finds
    // it by the widget's address.
    widget.callback([](Fl_Widget* used, void*) { actions.at(used)(); });
}

void RunModal(Fl_Window& window) {
    window.end();
    int x, y, width, height;
    Fl::screen_work_area(x, y, width, height);
    // A window higher than the work area starts at its top edge: 1000 against 1200 would give
    // -100, which becomes 0.
    window.position(x + (width - window.w()) / 2, y + std::max(0, (height - window.h()) / 2));
    if (Fl::first_window()) window.set_modal();
    Fl_Widget* former = Fl::focus(); // not every desktop hands it on and back
    window.show();
    window.take_focus();
    while (window.shown()) Fl::wait();
    if (former) former->take_focus();
}

}
