/*
 * Handles the mouse for buttons drawn from sprites, for a draggable area with sounds, and for a
 * scroll bar built from both. A button works out its state from the mouse, picks the matching
 * third of its picture and reports to its parent by code. The scroll bar passes mouse events to
 * its three buttons, gets their codes back in OnCommand and changes the position, which moves the
 * thumb and calls the owner's function.
 */
#include "gui/drawing/SpriteButton.h"

#include "platform/window/Messages.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Null without sound.
static Audio::IAudio* GetAudio() { return MirvoCEGUI::MirvoCEGUIInstance().GetSystem().audio; }

void SpriteButton::SetSprite(SpriteRect& picture) {
    sprite = &picture;
    // Copied before SetState narrows picture.source to one state. The pointer above is kept, so
    // the picture must outlive the button and stay at its address.
    states = picture.source;
    width = int(states.Size.x);
    height = int(states.Size.y) / 3;
    sprite->size = {float(width), float(height)};
    SetPosition(x, y);
    SetState(state);
    Show();
}

void SpriteButton::SetPosition(int toX, int toY) {
    x = toX, y = toY;
    if (sprite) sprite->position = {float(x), float(y)};
}

void SpriteButton::SetState(State to) {
    state = to;
    // A locked button still tracks its state; the picture catches up with the next SetState after
    // the lock is off.
    if (!sprite || locked) return;
    float share = states.Size.y / 3;
    sprite->source = {{states.Position.x, states.Position.y + float(state) * share}, {states.Size.x, share}};
}

void SpriteButton::Show() {
    HBASE::Show();
    if (sprite) sprite->visible = true;
}

void SpriteButton::Hide() {
    HBASE::Hide();
    if (sprite) sprite->visible = false;
}

void SpriteButton::Tell(Code code) {
    if (parent) parent->OnCommand(id, code, id);
}

bool SpriteButton::OnMouseMove(int atX, int atY) {
    // A press survives leaving the button, so coming back with the mouse held shows Pressed again
    // and sends no Over.
    State next = !HitTest(atX, atY) ? Normal : pressed ? Pressed : Hovered;
    if (!enabled || next == state) return false;
    SetState(next);
    if (next != Hovered) return false;
    if (GetAudio() && !(overSound && overSound->IsPlaying())) {
        overSound = GetAudio()->CreateSound(L"UISound.Button_Over");
        if (overSound) overSound->Play();
    }
    Tell(Over);
    return false;
}

bool SpriteButton::OnLButtonDown(int atX, int atY) {
    if (!enabled || !HitTest(atX, atY)) return false;
    pressed = true;
    SetState(Pressed);
    if (GetAudio()) GetAudio()->Play(L"UISound", L"Button_Click");
    Tell(Down);
    return true;
}

bool SpriteButton::OnLButtonUp(int atX, int atY) {
    // The press is forgotten even if the release is elsewhere, so a click needs both ends on the
    // button.
    if (!std::exchange(pressed, false) || !enabled || !HitTest(atX, atY)) return false;
    SetState(Hovered);
    Tell(Click);
    return true;
}

void UISoundButton::Show() {
    if (!std::exchange(shown, true) && GetAudio() && !showSound.empty()) GetAudio()->Play(soundCategory, showSound);
}

void UISoundButton::Hide() {
    dragging = false;
    if (std::exchange(shown, false) && GetAudio() && !hideSound.empty()) GetAudio()->Play(soundCategory, hideSound);
}

bool UISoundButton::MsgProc(const Platform::Message& message) {
    if (message.message == WM_COMMAND) return HBASE::MsgProc(message), true;
    bool isMouse = message.message >= WM_MOUSEMOVE && message.message <= WM_MOUSEWHEEL;
    auto [atX, atY] = isMouse ? GetPoint(message) : std::pair(lastX, lastY);
    bool isPress = message.message == WM_LBUTTONDOWN || message.message == WM_RBUTTONDOWN;
    if (isPress && !HitTest(atX, atY)) return captureAll;
    // Moves by the distance since the last message, before the base class sees this one.
    // SetPosition is virtual, so a scroll bar takes its pieces along.
    if (message.message == WM_MOUSEMOVE && dragging) SetPosition(x + atX - lastX, y + atY - lastY);
    bool taken = HBASE::MsgProc(message);
    if (message.message == WM_LBUTTONDOWN) dragging = taken;
    if (message.message == WM_LBUTTONUP) dragging = false;
    lastX = atX, lastY = atY;
    return captureAll || message.message == WM_LBUTTONUP || HitTest(atX, atY);
}

UIScrollBar::UIScrollBar(
    const UiTableEntry& table, int width, int height, bool hasThumb, std::function<void(int position)> scrolled)
    : sprites(table), scrolled(std::move(scrolled)) {
    // The table puts the track before the thumb, while the button Thumb is number 2, so the two
    // indices differ.
    constexpr int Track = 2, ThumbPicture = 3;
    for (int i : {Up, Down, Thumb}) {
        buttons[i].id = i;
        buttons[i].parent = this;
        if (i != Thumb || hasThumb) buttons[i].SetSprite(sprites.GetQuad(i == Thumb ? ThumbPicture : i));
    }
    sprites.GetQuad(Track).visible = true;
    SetSize(width, height);
}

void UIScrollBar::SetPosition(int toX, int toY) {
    UISoundButton::SetPosition(toX, toY);
    Place();
}

void UIScrollBar::SetSize(int toWidth, int toHeight) {
    width = toWidth, height = toHeight;
    Place();
}

void UIScrollBar::Place() {
    int top = y + buttons[Up].height, way = GetWay(), last = GetLast();
    buttons[Up].SetPosition(x, y);
    buttons[Down].SetPosition(x, y + height - buttons[Down].height);
    // With height 200, buttons of 20 and a thumb of 30, the way is 130; position 25 of 50 puts the
    // thumb 65 below the upper button. If all lines fit, last is 0 and the division is skipped.
    buttons[Thumb].SetPosition(x, top + (last ? way * std::clamp(position, 0, last) / last : 0));
    SpriteRect& track = sprites.GetQuad(2);
    track.position = {float(x), float(top)};
    track.size = {float(buttons[Up].width), float(way + buttons[Thumb].height)};
}

void UIScrollBar::SetRange(int lines) {
    maximum = lines;
    if (page >= maximum) Scroll(0);
    Place();
}

void UIScrollBar::SetPage(int lines) {
    page = lines;
    if (page >= maximum) Scroll(0);
    Place();
}

void UIScrollBar::Scroll(int to) {
    position = to;
    Place();
    // The position is stored before this call, so the owner's function can read it with GetPos.
    scrolled(position);
}

void UIScrollBar::OnCommand(int button, int code, int64_t) {
    if (button == Up && code == SpriteButton::Click && position > 0) Scroll(position - 1);
    if (button == Down && code == SpriteButton::Click && position < GetLast()) Scroll(position + 1);
    if (button == Thumb && code == SpriteButton::Down && page < maximum) {
        draggingThumb = true;
        buttons[Thumb].SetStateLock(true);
    }
}

bool UIScrollBar::OnMouseMove(int atX, int atY) {
    for (SpriteButton& button : buttons) button.OnMouseMove(atX, atY);
    if (!draggingThumb || GetWay() <= 0) return false;
    int to = std::clamp((atY - y - buttons[Up].height) * GetLast() / GetWay(), 0, GetLast());
    if (to != position) Scroll(to);
    return true;
}

bool UIScrollBar::OnLButtonDown(int atX, int atY) {
    // What the buttons take doesn't drag the whole bar.
    for (SpriteButton& button : buttons) button.OnLButtonDown(atX, atY);
    return false;
}

bool UIScrollBar::OnLButtonUp(int atX, int atY) {
    draggingThumb = false;
    // Unlocked first, or the SetState calls below would leave the thumb's pressed picture on the
    // screen.
    buttons[Thumb].SetStateLock(false);
    for (SpriteButton& button : buttons) button.OnLButtonUp(atX, atY);
    buttons[Thumb].SetState(SpriteButton::Normal);
    return false;
}

}
