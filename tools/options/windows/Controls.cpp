/*
 * Draws the controls of the option windows and handles their input, on top of the toolkit's
 * widgets. The pictures come from one cache in GetPicture, which keeps them until the program
 * ends, so widgets can hold plain references to them. Setting a value from code doesn't call back;
 * a click or key of the player does, and this difference is what lets the windows fill their
 * controls without marking a change.
 */
#include "tools/options/windows/Controls.h"

#include "runtime/resource/Resource.h"

#include <FL/Fl_PNG_Image.H>
#include <FL/fl_draw.H>

namespace Kesk::Options {

// The size counts at the first call for a file, and only if its picture can't be read. The grey
// area is then cached like a picture, so later calls get it whatever size they ask for.
Fl_RGB_Image& GetPicture(const std::wstring& file, int width, int height) {
    static auto& pictures = *new std::map<std::wstring, Fl_RGB_Image*>; // can't be freed once the display is closed
    Fl_RGB_Image*& picture = pictures[file];
    if (picture) return *picture;
    std::string bytes = Resource::ResourceInstance().ReadIfPossible(file);
    // The constructor decodes the picture into memory of its own, so bytes may end with this call.
    picture = new Fl_PNG_Image(nullptr, reinterpret_cast<const uchar*>(bytes.data()), int(bytes.size()));
    if (!picture->fail()) return *picture;
    Log(Level::Fallback, L"%s is no picture", file);
    delete picture;
    // Fl_RGB_Image only points at the pixels it is given, so they have to live as long as the
    // cached picture.
    const auto* grey = new std::vector<uchar>(size_t(width * height), uchar(0x60));
    return *(picture = new Fl_RGB_Image(grey->data(), width, height, 1));
}

namespace {
struct Words : Fl_Box {
    using Fl_Box::Fl_Box;
    Fl_Button* button = nullptr;

    int handle(int event) override {
        // Without a button, or with an inactive one, the words act as a plain box.
        if (!button || !button->active_r() || event != FL_PUSH) return Fl_Box::handle(event);
        button->take_focus();
        // setonly also clears the other radio buttons of the same group. Neither way calls back by
        // itself, hence the call below.
        button->type() == FL_RADIO_BUTTON ? button->setonly() : void(button->value(!button->value()));
        button->do_callback();
        return 1;
    }
};
}

// The cast holds for boxes from AddText and AddColorStatic, which are made as Words; another
// Fl_Box must not come here.
void Join(Fl_Box& words, Fl_Button& button) { static_cast<Words&>(words).button = &button; }

Fl_Box& AddText(Area area, const std::wstring& text, const Font& font) {
    Fl_Box& box = Add<Words>(area);
    box.align(FL_ALIGN_INSIDE | FL_ALIGN_LEFT);
    SetControlText(box, text, font);
    return box;
}

Fl_Box& AddColorStatic(Area area, const std::wstring& text, const Font& font, Fl_Color background, Fl_Color color) {
    Fl_Box& box = AddText(area, text, font);
    box.box(FL_FLAT_BOX);
    box.color(background);
    box.labelcolor(color);
    return box;
}

void DrawFocus(const Fl_Widget& widget, Fl_Color color) {
    // For a mouse button the toolkit reports FL_Button plus its number as the key, so the range
    // tells whether mouse or keyboard was used last. 0 means that nothing was pressed yet.
    bool wasMouse = Fl::event_key() >= FL_Button && Fl::event_key() < FL_BackSpace;
    if (Fl::focus() != &widget || !Fl::event_key() || wasMouse) return;
    fl_color(color);
    fl_line_style(FL_DOT);
    fl_rect(widget.x() + 1, widget.y() + 1, widget.w() - 2, widget.h() - 2);
    // The line style is shared by all drawing and would make later lines dotted.
    fl_line_style(0);
}

// The size that is passed in is ignored. A strip of 72 by 88 makes a button of 72 by 22.
CHoverButton::CHoverButton(int x, int y, int, int, const std::wstring& file)
    : Fl_Button(x, y, GetPicture(file).w(), GetPicture(file).h() / 4), strip(GetPicture(file)) {}

void CHoverButton::draw() {
    // Disabled goes before pressed and pressed before hovered; hover itself counts as 0 or 1. At a
    // height of 22 the disabled look starts at 3 * 22 = 66.
    strip.draw(x(), y(), w(), h(), 0, h() * (!active_r() ? 3 : value() ? 2 : hover));
    fl_font(labelfont(), labelsize());
    fl_color(active_r() ? FL_WHITE : fl_rgb_color(0x7B));
    // Makes fl_draw underline the letter after an & instead of showing the sign. It is a global
    // and has to be set back.
    fl_draw_shortcut = 1;
    fl_draw(label(), x(), y(), w(), h(), FL_ALIGN_CENTER);
    fl_draw_shortcut = 0;
    DrawFocus(*this, FL_WHITE);
}

int CHoverButton::handle(int event) {
    if (event == FL_ENTER || event == FL_LEAVE) {
        hover = event == FL_ENTER;
        redraw();
    }
    // The base class must see FL_ENTER too: it accepts it, and without that the toolkit wouldn't
    // send FL_LEAVE.
    return Fl_Button::handle(event);
}

Check::Check(int x, int y, int width, int height, int kind) : Fl_Button(x, y, width, height) {
    type(uchar(kind));
    box(FL_FLAT_BOX);
    color(Grey);
    align(FL_ALIGN_INSIDE | FL_ALIGN_LEFT);
}

// The toolkit's circles are stepped.
static void DrawDisc(float x, float y, float radius, Fl_Color inside, Fl_Color around) {
    for (int row = int(y - radius - 1); row <= int(y + radius); ++row)
        for (int column = int(x - radius - 1); column <= int(x + radius); ++column) {
            // The share of the pixel that the disc covers, from the distance of its centre. With
            // radius 5.5 a distance of 5 gives 1, a full pixel, 5.75 gives a quarter, and from 6
            // on nothing is drawn. The pixels aren't read back, so around must be the colour
            // already there.
            float cover = radius + 0.5f - std::hypot(float(column) + 0.5f - x, float(row) + 0.5f - y);
            if (cover > 0) fl_rectf(column, row, 1, 1, fl_color_average(inside, around, std::min(cover, 1.0f)));
        }
}

void Check::draw() {
    constexpr int Size = 13;
    const int left = x() + 2, top = y() + (h() - Size) / 2;
    const Fl_Color rim = fl_rgb_color(0x70), paper = active_r() ? FL_WHITE : color();
    draw_box();
    if (type() == FL_RADIO_BUTTON) {
        float middleX = float(left) + Size / 2.0f, middleY = float(top) + Size / 2.0f;
        DrawDisc(middleX, middleY, 6.5f, rim, color());
        // Being 1 smaller, this disc leaves a ring of the first one as the rim, so the order
        // matters.
        DrawDisc(middleX, middleY, 5.5f, paper, rim);
        if (value()) DrawDisc(middleX, middleY, 3, FL_BLACK, paper);
    } else {
        fl_draw_box(FL_DOWN_BOX, left, top, Size, Size, paper);
        fl_color(active_r() ? FL_BLACK : rim);
        // The same tick three times, each a pixel lower, gives it its thickness.
        for (int down = 0; value() && down < 3; ++down)
            fl_line(left + 3, top + 5 + down, left + 5, top + 7 + down, left + 9, top + 3 + down);
    }
    draw_label(left + Size + 3, y(), w() - Size - 5, h());
    DrawFocus(*this, DarkGrey);
}

List::List(int x, int y, int width, int height, const Font& font) : Fl_Choice(x, y, width, height) {
    color(FL_WHITE);
    textfont(font.face);
    textsize(font.size);
}

void List::Append(const std::wstring& text) {
    // add would split a text at a slash into submenus and merge equal entries. So a number goes in
    // first and replace then sets the text as it stands, which keeps an entry's index equal to its
    // place in the caller's list. A doubled & is shown as one.
    replace(add(std::to_string(size()).c_str()), AsLabel(StringUtil::Replace(text, L"&", L"&&")).c_str());
}

void List::draw() {
    fl_draw_box(FL_DOWN_BOX, x(), y(), w(), h(), active_r() ? FL_WHITE : Sand);
    if (mvalue()) mvalue()->draw(x() + 3, y(), w() - 20, h(), this);
    fl_color(active_r() ? FL_BLACK : FL_INACTIVE_COLOR);
    int right = x() + w() - 6, middle = y() + h() / 2;
    // Rows of 7, 5, 3 and 1 pixels make the arrow.
    for (int row = 0; row < 4; ++row) fl_xyline(right - 6 + row, middle - 2 + row, right - row);
    DrawFocus(*this, DarkGrey);
}

constexpr int Margin = 2, TopMargin = 3, PageStep = 20;

BitmapSlider::BitmapSlider(int x, int y, int, int)
    : Fl_Widget(x, y, 0, 0), channel(GetPicture(L"Tools/slider-channel.png", 109, 25)),
      thumb(GetPicture(L"Tools/slider-thumb.png", 15, 22)) {
    size(channel.w(), channel.h());
}

void BitmapSlider::SetPos(int value) {
    pos = std::clamp(value, 0, 100);
    redraw();
}

// Calls back only if the position differs after clamping, so a push against either end is silent.
void BitmapSlider::Move(int value) {
    int former = pos;
    SetPos(value);
    if (pos != former) do_callback();
}

// The pixels that the thumb can move: with a channel of 109 and a thumb of 15 it is 109 - 4 - 15 =
// 90.
int BitmapSlider::GetTravel() const { return w() - 2 * Margin - thumb.w(); }
int BitmapSlider::GetThumbCentre() const { return x() + Margin + pos * GetTravel() / 100 + thumb.w() / 2; }

void BitmapSlider::draw() {
    channel.draw(x(), y());
    if (active_r()) thumb.draw(GetThumbCentre() - thumb.w() / 2, y() + TopMargin);
    DrawFocus(*this, DarkGrey);
}

int BitmapSlider::handle(int event) {
    switch (event) {
    case FL_PUSH:
        take_focus();
        dragOffset = Fl::event_x() - GetThumbCentre();
        // A grab on the thumb keeps its distance from the centre while dragging. A click beside it
        // brings the centre to the pointer.
        if (std::abs(dragOffset) > thumb.w() / 2) dragOffset = 0;
        [[fallthrough]];
    case FL_DRAG:
        // Without this test a mere click could shift the value, as both divisions round down. With
        // a travel of 90, position 51 stands at pixel 45, and 45 * 100 / 90 gives back 50.
        if (int pixel = Fl::event_x() - dragOffset; pixel != GetThumbCentre())
            Move((pixel - x() - Margin - thumb.w() / 2) * 100 / GetTravel());
        return 1;
    case FL_FOCUS:
    case FL_UNFOCUS: redraw(); return 1;
    case FL_KEYDOWN:
        // Home and End step by the whole range and rely on the clamping in SetPos.
        for (auto [key, step] : {std::pair{FL_Page_Up, -PageStep}, {FL_Page_Down, PageStep}, {FL_Home, -100},
                 {FL_End, 100}, {FL_Left, -1}, {FL_Down, -1}, {FL_Up, 1}, {FL_Right, 1}})
            if (Fl::event_key() == key) return Move(pos + step), 1;
    }
    return 0;
}

}
