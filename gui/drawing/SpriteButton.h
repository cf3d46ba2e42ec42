#pragma once

#include "gui/core/HBase.h"
#include "gui/drawing/Sprite.h"
#include "runtime/audio/IAudio.h"

#include <functional>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A button without a widget. Its picture, which the owner draws, has the three states below each other. The parent gets
// its id with a code. The game itself uses nothing in this file.
class SpriteButton : public HBASE {
public:
    enum State { Normal, Hovered, Pressed };
    enum Code { Over = 1, Down, Click };

    // As large as one state.
    void SetSprite(SpriteRect& picture);
    void SetPosition(int toX, int toY);
    void SetState(State to);
    void SetAlpha(uint8_t alpha) {
        if (sprite) sprite->color = uint32_t(alpha) << 24 | 0xFFFFFF;
    }

    // Keeps the picture of this moment.
    void SetStateLock(bool lock) { locked = lock; }

    void Show() override;
    void Hide() override;
    bool OnMouseMove(int atX, int atY) override;
    bool OnLButtonDown(int atX, int atY) override;
    bool OnLButtonUp(int atX, int atY) override;

private:
    void Tell(Code code);

    SpriteRect* sprite = nullptr;
    SpriteRegion states;
    State state = Normal;
    bool pressed = false, locked = false;
    com_ptr<Audio::ISound> overSound;
};

// A part of the screen that can be dragged and is heard when it comes and goes.
class UISoundButton : public HBASE {
public:
    virtual void SetPosition(int toX, int toY) { x = toX, y = toY; }

    void Show() override;
    void Hide() override;
    bool OnLButtonDown(int atX, int atY) override { return HitTest(atX, atY); }
    bool MsgProc(const Platform::Message& message) override;

    std::wstring soundCategory = L"UISound", showSound, hideSound;
    bool captureAll = false; // keeps the mouse from others wherever it is

private:
    bool dragging = false;
    int lastX = 0, lastY = 0; // of the mouse
};

// A scroll bar. Its table has the pictures of the upper and the lower button, the track and the thumb.
class UIScrollBar : public UISoundButton {
public:
    UIScrollBar(
        const UiTableEntry& table, int width, int height, bool hasThumb, std::function<void(int position)> scrolled);
    UIScrollBar(const UIScrollBar&) = delete;

    void SetPosition(int toX, int toY) override;
    void SetSize(int toWidth, int toHeight);

    // So many lines there are, and so many are seen.
    void SetRange(int lines);
    void SetPage(int lines);
    void SetPos(int to) { position = to, Place(); }
    int GetPos() const { return position; }

    void OnCommand(int button, int code, int64_t) override;
    bool OnMouseMove(int atX, int atY) override;
    bool OnLButtonDown(int atX, int atY) override;
    bool OnLButtonUp(int atX, int atY) override;
    void Draw() const { sprites.Draw(); }

private:
    enum { Up, Down, Thumb };

    void Place();
    void Scroll(int to);
    int GetWay() const { return height - buttons[Up].height - buttons[Down].height - buttons[Thumb].height; }
    int GetLast() const { return std::max(0, maximum - page); }

    SpriteGroup sprites;
    SpriteButton buttons[3];
    std::function<void(int)> scrolled;
    int position = 0, maximum = 0, page = 0;
    bool draggingThumb = false;
};

}
