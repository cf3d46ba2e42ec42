/*
 * Sorts window messages to handlers and decides which panels and windows see them. Route offers a
 * message to the panels from the top down, and the default MsgProc unpacks it for the handler it
 * belongs to. A panel that takes it passes it to its own windows; when no panel keeps it, or the
 * key is Tab, the parentless windows and their children get it. Handlers may change the lists
 * meanwhile, so loops run over copies and look entries up again.
 */
#include "gui/core/HBase.h"

#include "gui/core/GUIManager.h"

#include <algorithm>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

std::pair<int, int> HBASE::GetPoint(const Platform::Message& message) {
    // The casts keep the sign: a low word of 0xFFFF is -1, just left of the window, and not 65535.
    int x = int16_t(message.lParam), y = int16_t(message.lParam >> 16);
    GUIManager::Instance().ScaleToReference(x, y);
    return {x, y};
}

bool HBASE::MsgProc(const Platform::Message& message) {
    auto [atX, atY] = GetPoint(message);
    switch (message.message) {
    case WM_COMMAND: OnCommand(uint16_t(message.wParam), uint16_t(message.wParam >> 16), message.lParam); return false;
    case WM_MOUSEMOVE: return OnMouseMove(atX, atY);
    case WM_LBUTTONDBLCLK: return OnLButtonDblClk(atX, atY);
    case WM_LBUTTONDOWN: return OnLButtonDown(atX, atY);
    case WM_LBUTTONUP: return OnLButtonUp(atX, atY);
    case WM_RBUTTONDOWN: return OnRButtonDown(atX, atY);
    case WM_RBUTTONUP: return OnRButtonUp(atX, atY);
    default: return false;
    }
}

bool HBaseRouter::AddWindow(HBASE* window) {
    if (window) windows.push_back(window);
    return window;
}

bool HBaseRouter::AddPanel(HBASE* panel) {
    if (panel) panels.insert(panels.begin(), panel);
    return panel;
}

// Calls a function with each entry that is still there and enabled, until it returns true.
static bool Walk(const std::vector<HBASE*>& list, const auto& function) {
    // An entry that an earlier call removed is still in the copy, so it is looked up in the live
    // list before it is touched.
    for (HBASE* entry : std::vector(list))
        if (std::ranges::count(list, entry) && entry->enabled && function(*entry)) return true;
    return false;
}

void HBaseRouter::BroadcastWindows() {
    // Unlike Walk, this reaches disabled windows too.
    for (HBASE* window : std::vector(windows))
        if (std::ranges::count(windows, window)) window->OnBroadcast();
}

void HBaseRouter::NotifyPanels(const HBASE* parent) {
    Walk(panels, [&](HBASE& panel) {
        if (panel.parent == parent) panel.OnParentNotify();
        return false;
    });
}

void HBaseRouter::ApplyPanelOrder() {
    // The queue is emptied first, so a panel raised meanwhile waits for the next call. One that
    // was removed after it was raised isn't added again.
    for (HBASE* panel : std::exchange(raiseQueue, {}))
        if (RemovePanel(panel)) AddPanel(panel);
}

// Goes by the rectangle alone, so hidden and disabled panels are found too.
HBASE* HBaseRouter::FindPanelAt(int x, int y) const {
    auto found = std::ranges::find_if(panels, [&](HBASE* panel) { return panel->HitTest(x, y); });
    return found == panels.end() ? nullptr : *found;
}

HBASE* HBaseRouter::FindPanel(int id) const {
    auto found = std::ranges::find(panels, id, &HBASE::id);
    return found == panels.end() ? nullptr : *found;
}

bool HBaseRouter::RouteToWindows(const HBASE* parent, const Platform::Message& message, bool untilCursor) {
    return Walk(windows, [&](HBASE& window) {
        if (window.parent != parent) return false;
        window.MsgProc(message);
        if (aborted) return true;
        // The window may have removed itself in MsgProc, so it is looked up before HitTest.
        return untilCursor && std::ranges::count(windows, &window) && window.HitTest(cursorX, cursorY);
    });
}

bool HBaseRouter::Route(const Platform::Message& message) {
    aborted = false;
    if (message.message >= WM_MOUSEMOVE && message.message <= WM_MOUSEWHEEL)
        std::tie(cursorX, cursorY) = HBASE::GetPoint(message);
    bool taken = Walk(panels, [&](HBASE& panel) {
        // Some let a release pass to what lies below.
        bool keeps = panel.releaseCapture || message.message != WM_LBUTTONUP;
        // MsgProc may remove the panel, which is why keeps was read before it.
        return panel.MsgProc(message) && (aborted || RouteToWindows(&panel, message, true) || keeps);
    });
    bool isTab = message.message == WM_KEYDOWN && message.wParam == VK_TAB;
    // Tab goes on to the windows even if a panel took it.
    if (aborted || (taken && !isTab)) return !aborted;
    Walk(windows, [&](HBASE& window) {
        if (window.parent) return false;
        window.MsgProc(message);
        if (!aborted) RouteToWindows(&window, message, false);
        return aborted;
    });
    return false;
}

}
