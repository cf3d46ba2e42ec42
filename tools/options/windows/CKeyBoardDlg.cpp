/*
 * Shows a scrolling list of commands, with an icon, a description and two key fields to a row.
 * BuildRows loads the table and hands each field a reference into its row, and a pressed key goes
 * to the row's map together with that reference. A change calls back to EnableApply, and Apply
 * saves the table. The rows must keep their place in memory as long as the window lives.
 */
#include "tools/options/windows/CKeyBoardDlg.h"

#include "runtime/input/KeyNameTable.h"
#include "runtime/resource/Resource.h"
#include "tools/options/values/Messages.h"

#include <FL/fl_draw.H>
#include <FL/x.H>

namespace Kesk::Options {

namespace {

constexpr int RowHeight = 37, FirstRow = 25, IconSize = 32, FieldWidth = 87;

// A field for a key. After a click it takes every key, also Tab, Enter and Esc. Reached by Tab, it takes one key once
// Enter or Space has chosen it; Tab and Esc leave it then. Backspace clears it. Calls back at a change.
class EditEx2 : public Fl_Widget {
public:
    EditEx2(int x, int y, int width, int height, KeyTable::Row& row, int slot, const Font& font)
        : Fl_Widget(x, y, width, height), row(row), key(row.keys[slot]), font(font) {
        // The toolkit sends no clicks or keys to an inactive widget, so the keys of a disabled row
        // can't be changed here.
        if (!row.enabled) deactivate();
    }

private:
    void draw() override {
        fl_draw_box(FL_DOWN_BOX, x(), y(), w(), h(), hears ? fl_rgb_color(0xFF, 0xE6, 0xA6) : FL_WHITE);
        fl_font(font.face, font.size);
        fl_color(row.enabled ? FL_BLACK : FL_INACTIVE_COLOR);
        std::wstring text =
            row.enabled ? Input::KeyNameTable::GetDisplayName(key) : Locale::LocalizeText(L"$Options.NotAvailable$");
        fl_draw(AsLabel(text).c_str(), x(), y(), w(), h(), FL_ALIGN_CENTER);
        DrawFocus(*this, DarkGrey);
    }

    int handle(int event) override {
        switch (event) {
        case FL_PUSH:
            hears = Every;
            take_focus();
            break;
        case FL_FOCUS: ScrollIntoView(); break;
        case FL_UNFOCUS:
            // Fl::focus() already names the new holder. The field stops hearing when that is a
            // widget of the same window, and goes on when the focus is in another window or
            // nowhere.
            if (Fl::focus() && Fl::focus()->window() == window()) hears = Nothing; // a message box gives the focus back
            break;
        case FL_KEYDOWN:
            if (!OnKey(Fl::event_key())) return 0;
            break;
        default: return 0;
        }
        window()->redraw(); // another field may have lost its key
        return 1;
    }

    // True means that the key is used up. With false the toolkit goes on with it, so Tab and the
    // arrows still move the focus while the field doesn't hear.
    bool OnKey(int sign) {
        if (!hears) {
            if (sign == FL_Enter || sign == FL_KP_Enter || sign == ' ') hears = One;
            return hears;
        }
        // Tab gives false and so moves on to the next field. Esc gives true and ends here, or it
        // would go on to close the window.
        if (hears == One && (sign == FL_Tab || sign == FL_Escape)) return hears = Nothing, sign == FL_Escape;

        constexpr int FirstKeyCode = 8; // X11 numbers the keys as the kernel does, from here
        // Esc, for one, has the X11 keycode 9 and becomes 9 - 8 = 1, the kernel's number for it.
        std::wstring pressed = Input::KeyNameTable::GetIdentifier(int(fl_xevent->xkey.keycode) - FirstKeyCode);
        bool isTheDesktops = Fl::event_alt() || pressed == L"KEY_LALT" || pressed == L"KEY_F10";
        // These presses are swallowed without a change, and a field that waits for one key goes on
        // waiting.
        if (isTheDesktops || (pressed.empty() && sign != FL_BackSpace)) return true;
        ScrollIntoView(); // or a key would change unseen
        if (row.map->OnKey(pressed, key)) do_callback();
        if (hears == One) hears = Nothing;
        return true;
    }

    // y() is the place after scrolling. With page.y() 20 and a field at 10, above is 20 + 25 - 10
    // = 35, and the page goes back by 35 + 32, but not past its start. The cast needs the field to
    // be a direct child of the page.
    void ScrollIntoView() {
        auto& page = static_cast<Fl_Scroll&>(*parent());
        int above = page.y() + FirstRow - y(), below = y() + h() - page.y() - page.h();
        if (above > 0) page.scroll_to(0, std::max(0, page.yposition() - above - IconSize));
        else if (below > 0) page.scroll_to(0, page.yposition() + below + Fl::box_dy(page.box()));
    }

    KeyTable::Row& row;
    KeyBindingMap::Field& key;
    const Font font;
    // Nothing has to stay first, as its value 0 makes the plain tests of hears false.
    enum { Nothing, One, Every } hears = Nothing;
};

}

CKeyBoardDlg::CKeyBoardDlg(const std::wstring& keyOptionsFile)
    : Frame(At8Points({0, 0, 299, 386}), Sand), table(keyOptionsFile) {
    auto& page = Add<ScrollPage>({3, 20, w() - 6, h() - 60});
    page.box(FL_DOWN_BOX);
    // The page is ended and the buttons are made outside the guard, so that both happen even when
    // BuildRows throws. Frame::handle needs the Apply button.
    Guard([&] { BuildRows(page); });
    page.End(FirstRow + RowHeight * int(table.rows.size()));
    AddButtons(
        CreateFont(table.settings.config.BoldFont), At8Points({47, 366}), At8Points({118, 366}), At8Points({189, 366}));
}

void CKeyBoardDlg::BuildRows(const ScrollPage& page) {
    const KeyOptionsConfig& config = table.settings.config;
    // GetPicture would put a grey area in place of a missing file, so this is asked first.
    if (!Resource::ResourceInstance().Exists(config.IconFilename))
        throw Fail(L" Icon File (%s) is not Exist! ", config.IconFilename);
    Fl_RGB_Image& icons = GetPicture(config.IconFilename, 32 * 32, 32);
    // The icons are square and stand side by side: a strip of 1024 by 32 holds 1024 / 32 = 32.
    table.Load(icons.w() / icons.h());

    const Font normal = CreateFont(config.DefaultFont), bold = CreateFont(config.BoldFont);
    const int left = page.x() + 7, right = page.x() + page.w() - 26;
    // The two columns start 89 apart and are 87 wide, which leaves a gap of 2.
    const int fields[] = {right - 2 * FieldWidth - 2, right - FieldWidth};
    AddColorStatic({left, page.y() + 5, right - left, 16}, L"", bold, DarkGrey, FL_WHITE);
    for (int slot : {0, 1})
        AddColorStatic({fields[slot], page.y() + 5, FieldWidth, 16}, Format(L"$Options.KeyColumn%d$", slot + 1), bold,
            DarkGrey, FL_WHITE)
            .align(FL_ALIGN_CENTER);
    int top = page.y() + FirstRow + 1;
    for (KeyTable::Row& row : table.rows) {
        Add<Picture>({left, top, IconSize, IconSize}, icons, icons.h() * row.IconNumber);
        AddColorStatic(
            {left + 34, top + 8, fields[0] - left - 34, 16}, L" " + row.Description, normal, DarkSand, FL_BLACK);
        for (int slot : {0, 1})
            OnUse(Add<EditEx2>({fields[slot], top + 7, FieldWidth, 18}, row, slot, bold), [this] { EnableApply(); });
        top += RowHeight;
    }
}

void CKeyBoardDlg::OnDefault() {
    // The fields draw straight from the rows, so a redraw is enough, provided that the rows are
    // changed in place.
    table.LoadDefault();
    redraw();
}

}
