/*
 * Gives the option windows their common frame: size, buttons, dragging and the modal run, along
 * with the scrolling page and the message box. A derived constructor adds its controls and must
 * call AddButtons, since EnableApply and the key handling use the Apply button. Run then lasts
 * until a button hides the window and tells whether OnOK went through. Button actions run inside
 * Guard, so what they throw doesn't pass through the toolkit's event loop.
 */
#include "tools/options/windows/Frame.h"

#include "tools/options/values/Messages.h"

#include <FL/fl_draw.H>
#include <FL/x.H>

namespace Kesk::Options {

Frame::Frame(Area size, Fl_Color background) : Fl_Double_Window(size.width, size.height) {
    int x, y, width, height;
    Fl::screen_work_area(x, y, width, height);
    // A window of 800 on a work area of 768 gets a lift of 32 and a height of 768; AddButtons
    // moves the buttons up by as much.
    lift = std::max(0, size.height - height);
    this->size(size.width, size.height - lift);
    border(0);
    box(FL_BORDER_BOX);
    color(background);
    icon(&GetPicture(L"Tools/icon.png", 32, 32));
    copy_label(StringUtil::ToUtf8(Locale::LocalizeText(L"$Options.MainTitle$")).c_str());
}

void Frame::AddButtons(const Font& font, Area defaults, Area apply, Area cancel) {
    const std::wstring strip = L"Tools/button.png";
    for (Area* area : {&defaults, &apply, &cancel}) area->y -= lift;
    AddHoverButton(defaults, L"$Options.ButtonDefault$", font, strip, [this] {
        // Stands before OnDefault, so Apply is enabled even if that throws halfway.
        EnableApply();
        OnDefault();
    });
    CHoverButton& button = AddHoverButton(apply, L"$Options.ButtonApply$", font, strip, [this] {
        // If OnOK throws, the two lines below are skipped: the window stays open and Run doesn't
        // report a change.
        OnOK();
        applied = true;
        hide();
    });
    button.shortcut(FL_Enter);
    // Stays off until something calls EnableApply, and its Enter shortcut with it.
    button.deactivate();
    applyButton = &button;
    AddHoverButton(cancel, L"$Options.ButtonCancel$", font, strip, [this] { hide(); });
}

bool Frame::Run() {
    RunModal(*this);
    return applied;
}

// The toolkit marks a window without a border as one that taskbar and focus leave out. The desktop waits meanwhile.
void Frame::show() {
    fl_open_display();
    XGrabServer(fl_display);
    Fl_Double_Window::show();
    // The window has an X11 id only after show. The property has to go before the window manager
    // reads it, which the grab ensures; a modal window keeps it.
    if (!modal()) XDeleteProperty(fl_display, fl_xid(this), XInternAtom(fl_display, "_NET_WM_STATE", false));
    XUngrabServer(fl_display);
}

int Frame::handle(int event) {
    // A page of fields would take the key for "next field" before the button hears it.
    if (event == FL_KEYDOWN && applyButton->active() && applyButton->handle(FL_SHORTCUT)) return 1;
    // The children come first, so a drag starts only where none of them took the click.
    if (Fl_Double_Window::handle(event)) return 1;
    if (event == FL_PUSH) grabX = Fl::event_x(), grabY = Fl::event_y();
    // The grabbed point stays under the pointer: held at 30, 10 and moved to 500, 400 on the
    // screen, the window goes to 470, 390.
    if (event == FL_DRAG) position(Fl::event_x_root() - grabX, Fl::event_y_root() - grabY);
    // The push must be accepted, or no drag events would follow.
    return event == FL_PUSH || event == FL_DRAG;
}

ScrollPage::ScrollPage(int x, int y, int width, int height) : Fl_Scroll(x, y, width, height) {
    type(VERTICAL);
    box(FL_FLAT_BOX);
    color(Sand);
    scrollbar.slider(FL_FLAT_BOX);
    scrollbar.color(fl_rgb_color(0xE6), fl_rgb_color(0xA3, 0xA0, 0x98));
}

void ScrollPage::End(int contentHeight) {
    Add<Fl_Box>({x(), y(), 1, contentHeight}); // keeps the margins above and below
    // A page of 500 with a content of 700 scrolls by 200 / 10 = 20; content that fits still gives
    // 1.
    scrollbar.linesize(std::max(1, (contentHeight - h()) / 10));
    end();
}

CHoverButton& AddHoverButton(
    Area area, const std::wstring& text, const Font& font, const std::wstring& strip, std::function<void()> action) {
    auto& button = Add<CHoverButton>(area, strip);
    SetControlText(button, text, font);
    // An empty action makes a button that is shown but can't be used.
    if (action) OnUse(button, [action] { Guard(action); });
    else button.deactivate();
    return button;
}

bool ShowBox(const std::wstring& text, const std::wstring& title, bool isQuestion) {
    constexpr int Width = 380, Margin = 18, ButtonWidth = 88, ButtonHeight = 24;
    Fl_Group* unfinished = Fl_Group::current();
    // The box may appear while a page is still being built and would otherwise become a child of
    // it. The group is set back at the end, so that building can go on.
    Fl_Group::current(nullptr);
    const Font font(FontData().GetFace(), 13, false);
    // The box below keeps only the pointer to this text, so it has to live until the box is gone.
    const std::string label = AsLabel(text);
    int width = Width - 2 * Margin, height = 0;
    fl_open_display();
    fl_font(font.face, font.size);
    // Takes the width to wrap at, 380 - 36 = 344, and returns the size that the text needs. A word
    // too long to wrap makes the window wider.
    fl_measure(label.c_str(), width, height);

    Fl_Double_Window box(width = std::max(Width, width + 2 * Margin), height + 3 * Margin + ButtonHeight);
    // The texts may be what is missing.
    box.copy_label(StringUtil::ToUtf8(title.starts_with(L'$') ? L"Mirvo" : title).c_str());
    Add<Fl_Box>({Margin, Margin, width - 2 * Margin, height}, label.c_str())
        .align(FL_ALIGN_INSIDE | FL_ALIGN_LEFT | FL_ALIGN_WRAP);
    bool agreed = false;
    auto add = [&](int x, const wchar_t* name, bool agrees) {
        auto& button = Add<Fl_Button>({x, height + 2 * Margin, ButtonWidth, ButtonHeight});
        std::wstring caption = Locale::LocalizeText(Format(L"$Options.Button%s$", name));
        // A caption that still starts with $ has no text behind it, so the plain name is shown.
        SetControlText(button, caption.starts_with(L'$') ? name : caption, font);
        if (agrees) button.shortcut(FL_Enter);
        OnUse(button, [&, agrees] { agreed = agrees, box.hide(); });
    };
    if (isQuestion) add(width / 2 - ButtonWidth - 4, L"Yes", true), add(width / 2 + 4, L"No", false);
    else add((width - ButtonWidth) / 2, L"OK", true);
    RunModal(box);
    Fl_Group::current(unfinished);
    return agreed;
}

}
