#pragma once

#include <FL/Fl.H>
#include <FL/Fl_Widget.H>
#include <FL/Fl_Window.H>

#include <functional>
#include <string>

// What the dialogs of the tools share. Widgets belong to the window or group that was open when they were made.
namespace Kesk::Dialogs {

// Reads "SystemConfig.xml" and "config.xml" where they are, and adds the folder of the data.
void LoadConfiguration();

// Flat boxes, and this font where no other is set. Enter presses the button that has the focus.
void ChooseLook(const std::wstring& face);

struct Area {
    int x, y, width, height;
};

// Dialog units to pixels, by the size of a dialog's font.
constexpr Area At8Points(Area a) { return {a.x * 6 / 4, a.y * 13 / 8, a.width * 6 / 4, a.height * 13 / 8}; }
constexpr Area At9Points(Area a) { return {a.x * 7 / 4, a.y * 14 / 8, a.width * 7 / 4, a.height * 14 / 8}; }

template <class Widget> Widget& Add(Area area, auto&&... more) {
    return *new Widget(area.x, area.y, area.width, area.height, std::forward<decltype(more)>(more)...);
}

struct Font {
    Font(const std::wstring& face, int size, bool bold);
    Fl_Font face;
    int size;
};

// The text so that the toolkit takes none of it for markup.
std::string AsLabel(const std::wstring& text);

// Translates the text.
void SetControlText(Fl_Widget& widget, const std::wstring& text, const Font& font);

// The two characters \n in the text break its line.
void SetToolTip(Fl_Widget& widget, const std::wstring& text);

void OnUse(Fl_Widget& widget, std::function<void()> action);

// In the middle of the screen, until it is hidden.
void RunModal(Fl_Window& window);

}
