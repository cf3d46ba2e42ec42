#pragma once

#include "tools/dialogs/Dialogs.h"
#include "tools/options/values/FontData.h"

#include <FL/Fl_Box.H>
#include <FL/Fl_Button.H>
#include <FL/Fl_Choice.H>
#include <FL/Fl_RGB_Image.H>

namespace Kesk::Options {

using namespace Dialogs;

constexpr Fl_Color DarkGrey = 0x44444400, Grey = 0xAAAAAA00, Sand = 0xD4D0C700, DarkSand = 0xC4C1B800;

inline Font CreateFont(const FontData& data) { return {data.GetFace(), data.GetHeight(), data.Bold}; }

// A picture of the resources, read once. In place of a damaged one comes a grey area of this size; four of a button's
// looks fill the usual one.
Fl_RGB_Image& GetPicture(const std::wstring& file, int width = 72, int height = 88);

// A text at the left of its area; with a background, a ColorStatic.
Fl_Box& AddText(Area area, const std::wstring& text, const Font& font);
Fl_Box& AddColorStatic(Area area, const std::wstring& text, const Font& font, Fl_Color background, Fl_Color color);

// A click on the words is one on the button.
void Join(Fl_Box& words, Fl_Button& button);

// The focus shows only while the player moves about by keys.
void DrawFocus(const Fl_Widget& widget, Fl_Color color);

// One square of a strip of pictures, or the whole of one picture.
class Picture : public Fl_Widget {
public:
    Picture(int x, int y, int width, int height, Fl_RGB_Image& strip, int left = 0)
        : Fl_Widget(x, y, width, height), strip(strip), left(left) {}

private:
    void draw() override { strip.draw(x(), y(), w(), h(), left, 0); }

    Fl_RGB_Image& strip;
    const int left;
};

// Takes the size of its pictures, which stand in one strip: normal, hovered, pressed, disabled.
class CHoverButton : public Fl_Button {
public:
    CHoverButton(int x, int y, int, int, const std::wstring& strip);

private:
    void draw() override;
    int handle(int event) override;

    Fl_RGB_Image& strip;
    bool hover = false;
};

// A check box, or with the type FL_RADIO_BUTTON one of several choices, with its label behind it.
class Check : public Fl_Button {
public:
    Check(int x, int y, int width, int height, int kind = FL_TOGGLE_BUTTON);

private:
    void draw() override;
};

class List : public Fl_Choice {
public:
    List(int x, int y, int width, int height, const Font& font);
    void Append(const std::wstring& text);

private:
    void draw() override;
};

// From 0 to 100, for the volumes. Calls back when the player has moved it.
class BitmapSlider : public Fl_Widget {
public:
    BitmapSlider(int x, int y, int, int);

    int GetPos() const { return pos; }
    void SetPos(int value);

private:
    void draw() override;
    int handle(int event) override;
    void Move(int value);
    int GetTravel() const;
    int GetThumbCentre() const;

    Fl_RGB_Image &channel, &thumb;
    int pos = 0, dragOffset = 0;
};

}
