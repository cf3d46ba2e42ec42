#include "gui/core/RowList.h"

#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/widgets/ItemEntry.h>
#include <CEGUI/widgets/ItemListbox.h>
#include <CEGUI/widgets/Scrollbar.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

static CEGUI::ItemListbox* GetBox(View list) { return dynamic_cast<CEGUI::ItemListbox*>(list.Get()); }

RowWindows::RowWindows(View list, std::wstring look) : list(list), look(std::move(look)) {
    if (!list) return;
    list.Get()->subscribeEvent(CEGUI::Window::EventKeyDown, [this](const CEGUI::EventArgs& args) {
        auto key = static_cast<const CEGUI::KeyEventArgs&>(args).scancode;
        if (key != CEGUI::Key::ArrowUp && key != CEGUI::Key::ArrowDown) return false;
        SelectNext(key == CEGUI::Key::ArrowUp ? -1 : 1);
        return true;
    });
    FollowWheel(list);
}

void RowWindows::FollowWheel(View view) {
    view.Get()->subscribeEvent(CEGUI::Window::EventMouseWheel, [this](const CEGUI::EventArgs& args) {
        CEGUI::ItemListbox* box = GetBox(list);
        if (!box) return false;
        float notches = static_cast<const CEGUI::MouseEventArgs&>(args).wheelChange;
        CEGUI::Scrollbar& bar = *box->getVertScrollbar();
        if (bar.getDocumentSize() > bar.getPageSize())
            bar.setScrollPosition(bar.getScrollPosition() - notches * bar.getStepSize());
        else SelectNext(notches > 0 ? -1 : 1);
        return true;
    });
}

void RowWindows::Resize(size_t count) {
    CEGUI::ItemListbox* box = GetBox(list);
    if (!box) return;
    for (; windows.size() > count; windows.pop_back())
        box->removeItem(static_cast<CEGUI::ItemEntry*>(windows.back().Get()));
    while (windows.size() < count) {
        View row = MirvoCEGUI::CreateWindowFromLookNFeel(look);
        if (!row) return;
        box->addChild(row.Get());
        row.Bind(On::MouseEnter, [row] { row.SetProperty(L"Hovered", L"true"); });
        row.Bind(On::MouseLeave, [row] { row.SetProperty(L"Hovered", L"false"); });
        FollowWheel(row);
        windows.push_back(row);
    }
    box->performChildWindowLayout(); // the scroll bar may have come or gone
}

int RowWindows::GetSelected() const {
    CEGUI::ItemListbox* box = GetBox(list);
    CEGUI::ItemEntry* selected = box ? box->getFirstSelectedItem() : nullptr;
    auto row = std::ranges::find(windows, selected, &View::Get);
    return row == windows.end() ? -1 : int(row - windows.begin());
}

void RowWindows::Select(int row) {
    CEGUI::ItemListbox* box = GetBox(list);
    if (row >= 0) (*this)[size_t(row)].SetSelected(true);
    else if (box) box->clearAllSelections();
}

// Passes over those that can't be chosen.
void RowWindows::SelectNext(int step) {
    int row = GetSelected() < 0 ? 0 : GetSelected() + step;
    auto exists = [&] { return row >= 0 && row < int(windows.size()); };
    while (exists() && windows[size_t(row)].Get()->isDisabled()) row += step;
    if (!exists()) return;
    Select(row);
    GetBox(list)->ensureItemIsVisibleVert(static_cast<CEGUI::ItemEntry&>(*windows[size_t(row)].Get()));
}

}
