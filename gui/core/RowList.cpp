#include "gui/core/RowList.h"

#include "base/Log.h"

#include <CEGUI/widgets/ItemEntry.h>
#include <CEGUI/widgets/ItemListbox.h>
#include <CEGUI/widgets/Scrollbar.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

static CEGUI::ItemListbox* GetBox(View list) { return dynamic_cast<CEGUI::ItemListbox*>(list.Get()); }
static CEGUI::ItemEntry* GetEntry(View row) { return dynamic_cast<CEGUI::ItemEntry*>(row.Get()); }

RowWindows::RowWindows(View list) : list(GetBox(list)) {
    this->list.Bind(On::KeyDown, [this](const Event& event) {
        if (event.key != Event::Up && event.key != Event::Down) return;
        SelectNext(event.key == Event::Up ? -1 : 1);
        event.Take();
    });
    if (this->list) FollowWheel(list);
}

void RowWindows::FollowWheel(View view) {
    view.Bind(On::Wheel, [this](const Event& event) {
        CEGUI::Scrollbar& bar = *GetBox(list)->getVertScrollbar();
        if (bar.getDocumentSize() > bar.getPageSize())
            bar.setScrollPosition(bar.getScrollPosition() - event.wheel * bar.getStepSize());
        else SelectNext(event.wheel > 0 ? -1 : 1);
        event.Take();
    });
    for (size_t i = 0; view != list && i < view.Get()->getChildCount(); ++i) FollowWheel(view.Get()->getChildAtIdx(i));
}

bool RowWindows::Provide(size_t row, const std::wstring& look) {
    if (row > rows.size() || (row < rows.size() && rows[row].look == look)) return false;
    Truncate(row);
    View view = list.Add(look);
    if (!GetEntry(view)) {
        if (view) Log(Level::Data, L"%s is no row", look);
        view.Destroy();
        return false;
    }
    view.Bind(On::MouseEnter, [view] { view.SetProperty(L"Hovered", L"true"); });
    view.Bind(On::MouseLeave, [view] { view.SetProperty(L"Hovered", L"false"); });
    FollowWheel(view);
    rows.push_back({view, look});
    return true;
}

void RowWindows::Truncate(size_t count) {
    while (rows.size() > count) {
        View last = rows.back().view;
        rows.pop_back();
        last.Get()->setDestroyedByParent(false);
        GetBox(list)->removeItem(GetEntry(last));
        last.Destroy();
    }
}

void RowWindows::Begin() {
    if (list) GetBox(list)->beginInitialisation();
}

void RowWindows::EndAt(size_t count) {
    CEGUI::ItemListbox* box = GetBox(list);
    if (!box) return;
    Begin();
    Truncate(count);
    box->endInitialisation();
    box->layoutItemWidgets(); // once more, for the scroll bar may have come or gone, which changes the width
}

int RowWindows::GetSelected() const {
    auto row = std::ranges::find_if(rows, [](const Row& row) { return GetEntry(row.view)->isSelected(); });
    return row == rows.end() ? -1 : int(row - rows.begin());
}

void RowWindows::Select(int row) {
    if (row >= 0) (*this)[size_t(row)].SetSelected(true);
    else if (GetSelected() >= 0) GetBox(list)->clearAllSelections();
}

void RowWindows::ScrollTo(int row) {
    if (View view = (*this)[size_t(row)]) GetBox(list)->ensureItemIsVisibleVert(*GetEntry(view));
}

bool RowWindows::IsAtEnd() const {
    const CEGUI::Scrollbar* bar = list ? GetBox(list)->getVertScrollbar() : nullptr;
    return !bar || bar->getScrollPosition() + bar->getPageSize() + 1 >= bar->getDocumentSize();
}

// Passes over those that can't be chosen.
void RowWindows::SelectNext(int step) {
    for (int row = GetSelected() < 0 ? 0 : GetSelected() + step; View view = (*this)[size_t(row)]; row += step) {
        if (!view.IsEnabled() || !GetEntry(view)->isSelectable()) continue;
        ScrollTo(row);
        return Select(row);
    }
}

}
