#pragma once

#include "platform/window/Window.h"

#include <utility>
#include <vector>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A rectangle without a widget that takes the mouse by window messages and reports to its parent. The game has none.
class HBASE {
public:
    virtual ~HBASE() = default;

    virtual void Show() { shown = true; }
    virtual void Hide() { shown = false; }
    virtual void OnCommand(int /*id*/, int /*code*/, int64_t /*param*/) {}

    // They get the cursor in the widgets' space, and answer whether they took the message.
    virtual bool OnMouseMove(int, int) { return false; }
    virtual bool OnLButtonDblClk(int, int) { return false; }
    virtual bool OnLButtonDown(int, int) { return false; }
    virtual bool OnLButtonUp(int, int) { return false; }
    virtual bool OnRButtonDown(int, int) { return false; }
    virtual bool OnRButtonUp(int, int) { return false; }

    virtual bool MsgProc(const Platform::Message& message);
    virtual void OnBroadcast() {}
    virtual void OnParentNotify() {}

    // Where a mouse message happened, in the widgets' space.
    static std::pair<int, int> GetPoint(const Platform::Message& message);

    // Whether a point lies inside; the edge doesn't count.
    bool HitTest(int atX, int atY) const { return atX > x && atX < x + width && atY > y && atY < y + height; }

    int id = -1;
    bool shown = false, enabled = true;
    bool releaseCapture = true; // keeps releases of the left button from what lies below
    HBASE* parent = nullptr;
    int x = 0, y = 0, width = 0, height = 0;
};

// Gives window messages to the HBASE windows: to the panels from the top down, then to the windows on the one that
// took it. Panels and windows may come and go meanwhile. It owns none of them.
class HBaseRouter {
public:
    // False for null.
    bool AddWindow(HBASE* window);
    bool AddPanel(HBASE* panel);

    // True when it was there.
    bool RemoveWindow(HBASE* window) { return std::erase(windows, window) > 0; }
    bool RemovePanel(HBASE* panel) { return std::erase(panels, panel) > 0; }

    void BroadcastWindows();

    // Tells the enabled panels of a parent.
    void NotifyPanels(const HBASE* parent);

    // The panel lies on top from the next frame on.
    void RaisePanel(HBASE* panel) { raiseQueue.push_back(panel); }
    void ApplyPanelOrder();

    // The topmost one there, or null.
    HBASE* FindPanelAt(int x, int y) const;
    HBASE* FindPanel(int id) const;

    // Nobody else gets the message that is under way.
    void AbortRouting() { aborted = true; }

    // True when a panel keeps the message from others.
    bool Route(const Platform::Message& message);

private:
    // Gives it to the windows of a parent, for a panel only as far as the one below the mouse.
    bool RouteToWindows(const HBASE* parent, const Platform::Message& message, bool untilCursor);

    std::vector<HBASE*> windows, panels; // the first panel lies on top
    std::vector<HBASE*> raiseQueue;
    int cursorX = 0, cursorY = 0;
    bool aborted = false;
};

}
