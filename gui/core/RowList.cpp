/*
 * Shows a long list with just enough windows for the rows in sight. Show, scrolling, resizing and
 * selecting only set due; the next drawing event, or a Find or ScrollTo before it, runs
 * FillRowsInSight, which moves windows to their rows and calls fill. Keys and the wheel go through
 * SelectFrom, which scrolls to a row before it asks for its window. Since a window changes its
 * row, handlers look the number up when they run.
 */
#include "gui/core/RowList.h"

#include "base/Log.h"
#include "visuals/mirvocegui/RowBox.h"

#include <CEGUI/widgets/Scrollbar.h>

#include <cmath>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Null for a missing window or one of another type, which is how Provide detects a bad look.
static CEGUI::ItemEntry* GetEntry(View row) { return dynamic_cast<CEGUI::ItemEntry*>(row.Get()); }

RowWindows::RowWindows(View list, std::wstring look, std::vector<Binding> bindings)
    : list(list), box(dynamic_cast<MirvoCEGUI::Widgets::RowBox*>(list.Get())), look(std::move(look)),
      bindings(std::move(bindings)) {
    if (!box) return;
    box->clicked = [this](CEGUI::ItemEntry& window) {
        if (int row = GetRow(&window); row >= 0) Select(row);
    };
    drawing = GetScreenEvents().drawing.Connect([this] {
        if (due && this->list.IsOnScreen()) FillRowsInSight();
    });
    list.Bind(On::Sized, [this] { due = true; });
    View(box->getVertScrollbar()).Bind(On::Change, [this] { due = true; });
    list.Bind(On::KeyDown, [this](const Event& event) {
        // One row less than in sight, so that a page step keeps a row of the old view, but at
        // least one.
        const int page = std::max(1, GetSight().second - 1);
        switch (event.key) {
        case Event::Up: SelectNext(-1); break;
        case Event::Down: SelectNext(1); break;
        // Page steps search back toward the old row when their target can't be chosen.
        case Event::PageUp: SelectFrom(std::max(selected - page, 0), 1); break;
        case Event::PageDown: SelectFrom(std::min(selected + page, count - 1), -1); break;
        case Event::Home: SelectFrom(0, 1); break;
        case Event::End: SelectFrom(count - 1, -1); break;
        default: return;
        }
        event.Take();
    });
    FollowWheel(list);
}

RowWindows::~RowWindows() {
    if (box) box->clicked = {};
}

void RowWindows::FollowWheel(View view) {
    view.Bind(On::Wheel, [this](const Event& event) {
        CEGUI::Scrollbar& bar = *box->getVertScrollbar();
        if (bar.getDocumentSize() > bar.getPageSize()) {
            constexpr float Reach = 110; // of a notch, in whole rows
            const float height = windows[0].view.GetSize().y;
            // Rows 40 high scroll by int(110 / 40) = 2, rows 20 high by 3 instead of 5, and rows
            // 200 high by 1. A small list scrolls less, to keep a row of the old view.
            const int rows = std::clamp(std::min(int(Reach / height), GetSight().second - 1), 1, 3);
            bar.setScrollPosition(bar.getScrollPosition() - event.wheel * float(rows) * height);
        } else SelectNext(event.wheel > 0 ? -1 : 1);
        event.Take();
    });
    // Children get wheel events of their own. The list's children are left out here, since Bind
    // does this for each row window.
    for (size_t i = 0; view != list && i < view.Get()->getChildCount(); ++i) FollowWheel(view.Get()->getChildAtIdx(i));
}

void RowWindows::Show(int newCount, int newSelected, int shift, std::function<void(View, int)> newFill) {
    if (!box) return;
    count = newCount;
    shifted += shift;
    // Keeps a moved row in its window: if row 5 becomes row 7, 7 - 2 finds the same one as 5 did.
    firstWindow -= shift;
    fill = std::move(newFill);
    for (Window& window : windows) window.row = -1;
    due = true;
    // A lost selection is announced through Select; a mere change of number raises no event.
    if (newSelected < 0) Select(-1);
    else selected = newSelected;
}

std::pair<int, int> RowWindows::GetSight() const {
    if (windows.empty()) return {};
    const CEGUI::Scrollbar& bar = *box->getVertScrollbar();
    const float height = windows[0].view.GetSize().y;
    // With rows 20 high, a position of 50 and a page of 100, top is 2.5 and bottom 7.5, so six
    // rows from row 2 on are in sight. The 0.01 below keeps a rounding error from adding a row.
    const float top = bar.getScrollPosition() / height, bottom = top + bar.getPageSize() / height;
    const int first = std::clamp(int(top) + shifted, 0, count);
    return {first, std::min(int(std::ceil(bottom - 0.01f)) - int(top), count - first)};
}

// None once its list has changed, until it is drawn.
int RowWindows::GetRow(View window) const {
    auto found = std::ranges::find(windows, window, &Window::view);
    return found == windows.end() ? -1 : found->row;
}

void RowWindows::Bind(View window) {
    window.Bind(On::MouseEnter, [window] { window.SetProperty(L"Hovered", L"true"); });
    window.Bind(On::MouseLeave, [window] { window.SetProperty(L"Hovered", L"false"); });
    FollowWheel(window);
    for (const Binding& binding : bindings)
        window.Find(binding.path).Bind(binding.event, [this, window, &binding] {
            if (int row = GetRow(window); row >= 0) binding.command(row);
        });
}

void RowWindows::Provide(size_t wanted) {
    if (windows.size() == wanted) return;
    // Another number of windows changes the modulo that assigns rows, so each window has to be
    // filled anew.
    for (Window& window : windows) window.row = -1;
    while (windows.size() > wanted) {
        View last = windows.back().view;
        windows.pop_back();
        // Otherwise removeItem would destroy the window itself, before Destroy is called on it.
        last.Get()->setDestroyedByParent(false);
        box->removeItem(GetEntry(last));
        last.Destroy();
    }
    while (windows.size() < wanted) {
        View view = list.Add(look);
        if (!GetEntry(view)) {
            if (view) Log(Level::Data, L"%s is no row", look);
            view.Destroy();
            return;
        }
        Bind(view);
        windows.push_back({view});
    }
}

void RowWindows::FillRowsInSight() {
    due = false;
    // One window is needed first, to measure the height of a row.
    if (windows.empty()) Provide(std::min(count, 1));
    if (windows.empty()) return box->SetContentHeight(0);
    float height = GetEntry(windows[0].view)->getItemPixelSize().d_height;
    CEGUI::Scrollbar& bar = *box->getVertScrollbar();
    // Read before the content height changes, as that may move the bar, and set again once the new
    // range holds.
    const float position = bar.getScrollPosition() + height * float(std::exchange(shifted, 0));
    box->SetContentHeight(height * float(count));
    bar.setScrollPosition(position);
    // One more than fits, because a list scrolled by part of a row shows a piece of another.
    int inSight = std::min(count, int(std::ceil(box->getItemRenderArea().getHeight() / height)) + 1);
    Provide(size_t(inSight));
    int first = std::min(int(bar.getScrollPosition() / height), count - inSight);
    for (int row = first; row < first + inSight; ++row) {
        // firstWindow may be negative, so the remainder is taken twice: row 1 with firstWindow -3
        // and six windows gives -2, then 4.
        Window& window = windows[size_t(((row + firstWindow) % inSight + inSight) % inSight)];
        if (window.row != row) {
            window.row = row;
            window.view.Get()->setArea({{0, 0}, {0, height * float(row)}, {1, 0}, {0, height * float(row + 1)}});
            fill(window.view, row);
        }
        GetEntry(window.view)->setSelected_impl(row == selected, false);
    }
    // Setting the scroll position above may have set it again through the bar's Change event.
    due = false;
}

View RowWindows::Find(int row) {
    if (due) FillRowsInSight();
    auto found = std::ranges::find(windows, row, &Window::row);
    return found == windows.end() ? View() : found->view;
}

void RowWindows::Select(int row) {
    // Choosing the same row again raises no event.
    if (!box || std::exchange(selected, row) == row) return;
    due = true;
    CEGUI::WindowEventArgs event(box);
    box->fireEvent(CEGUI::ItemListbox::EventSelectionChanged, event, CEGUI::ItemListbox::EventNamespace);
}

void RowWindows::ScrollTo(int row) {
    if (due) FillRowsInSight();
    if (windows.empty() || row < 0) return;
    CEGUI::Scrollbar& bar = *box->getVertScrollbar();
    float height = windows[0].view.GetSize().y, top = height * float(row);
    // Moves no further than needed: with rows 20 high and a page of 100, row 7 moves the bar from
    // 0 to 60, and row 1 moves it from 50 to 20.
    bar.setScrollPosition(std::max(std::min(bar.getScrollPosition(), top), top + height - bar.getPageSize()));
}

void RowWindows::SelectNext(int step) { SelectFrom(selected < 0 ? 0 : selected + step, step); }

// Passes over those that can't be chosen.
void RowWindows::SelectFrom(int row, int step) {
    for (; row >= 0 && row < count; row += step) {
        // Has to come before Find, since a row out of sight has no window to ask.
        ScrollTo(row);
        View view = Find(row);
        if (view.IsEnabled() && GetEntry(view)->isSelectable()) return Select(row);
    }
    // None could be chosen, so the view returns to the row that is still selected.
    ScrollTo(selected);
}

}
