/*
 * Fills a pop-up menu from a list of entries and runs the command of the one clicked. Show keeps
 * the entries and makes a row for each index into them, and a click hands that index to Choose.
 */
#include "gui/core/ContextMenu.h"

#include <ranges>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

ContextMenuDlg::ContextMenuDlg()
    : Dialog(L"ContextMenuDlg",
          {
              {L"", On::Cancel, [this] { Hide(); }},
              {L"", On::Blur, [this] { Hide(); }},
          }),
      rows(At(L"/List"), L"ItemEntry/TextItem", {{L"", On::Click, [this](size_t item) { Choose(item); }}}) {}

void ContextMenuDlg::Choose(size_t item) {
    // A copy, as a Show within the command replaces the entries. Hiding comes before the call, or
    // it would hide the newly shown menu.
    auto command = items[item].command; // it may show another menu
    Hide();
    command();
}

void ContextMenuDlg::Show(const std::wstring& title, const std::vector<ContextMenuItem>& newItems, float x, float y) {
    constexpr float Edges = 30, TitleHeight = 42, RowHeight = 24;
    items = newItems;
    rows.Unselect();
    At(L"/Title").SetText(title);
    float width = std::max(80.0f, At(L"/Title").GetTextWidth());
    for (const ContextMenuItem& item : items) width = std::max(width, At(L"/List").GetTextWidth(item.text));
    rows.Show(std::views::iota(size_t(0), items.size()), std::identity(), [this](View row, size_t i) {
        row.SetText(items[i].text);
        row.SetTooltip(items[i].tooltip);
        row.SetEnabled(items[i].enabled);
    });
    width += Edges;
    // Three entries need 42 + 3 * 24 = 114. The size is set before the placing, which depends on
    // it.
    float height = TitleHeight + RowHeight * float(items.size());
    GetRoot().SetSize(width, height);
    GetRoot().PlaceOnScreen({x, y});
    Dialog::Show();
    TakeKeyboard();
}

}
