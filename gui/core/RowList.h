#pragma once

#include "gui/core/View.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <ranges>
#include <vector>

namespace Kesk::Vorxen::MirvoCEGUI::Widgets {
class RowBox;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Numbered rows of one look, one below the other. Only those in sight have windows, which are filled right before they
// are drawn. The arrow keys go from row to row, Page Up, Page Down, Home and End further, and so does the wheel when
// there is nothing to scroll.
class RowWindows {
public:
    struct Binding {
        std::wstring path; // in the row
        On event;
        std::function<void(int row)> command;
    };

    // A missing list or look shows none.
    RowWindows(View list, std::wstring look, std::vector<Binding> bindings);
    RowWindows(const RowWindows&) = delete;
    ~RowWindows();

    // The chosen row may have another number now, or none. What is in sight moves by so many rows, before it is filled
    // anew.
    void Show(int newCount, int newSelected, int shift, std::function<void(View, int row)> newFill);

    // The first row in sight, even if only in part, and how many there are.
    std::pair<int, int> GetSight() const;

    // None when it is out of sight.
    View Find(int row);

    int GetSelected() const { return selected; } // or -1
    void Select(int row);

private:
    struct Window {
        View view;
        int row = -1;
    };

    void Provide(size_t wanted);
    void Bind(View window);
    int GetRow(View window) const;
    void FillRowsInSight();
    void FollowWheel(View view);
    void ScrollTo(int row);
    void SelectNext(int step);
    void SelectFrom(int row, int step);

    View list;
    MirvoCEGUI::Widgets::RowBox* box;
    const std::wstring look;
    const std::vector<Binding> bindings;
    std::function<void(View, int)> fill;
    std::vector<Window> windows; // row r shows in windows[(r + firstWindow) % windows.size()],
    int firstWindow = 0;         // so that it keeps its window, and a running click, while the list scrolls
    int count = 0, selected = -1;
    int shifted = 0; // since the windows were filled
    bool due = false;
    std::shared_ptr<void> drawing;
};

// The rows of a list, known by the keys of what they show.
//     RowList<std::wstring> squares{At(L"/ServerList"), L"ItemEntry/TextItem"};
//     squares.Show(list, &SquareInfo::Name, [](View row, const SquareInfo& square) { row.SetText(square.Name); });
// In place of a look a row may name a file, L"QuestRow.layout", whose root is an "ItemEntry/Row".
template <class Key> class RowList {
public:
    struct Binding {
        std::wstring path; // in the row
        On event;
        std::function<void(const Key&)> command;
    };

    RowList(View list, const std::wstring& look, const std::vector<Binding>& bindings = {})
        : rows(list, look, Number(bindings)) {}

    // One row for each element, in this order. The selected one stays so, and what the player looks at stays under his
    // mouse: another list begins with Clear. A row is filled when it is seen, from a copy of its element: hold nothing
    // in the function that may end before, and of a long list's large elements give only the keys. It may take the
    // row's number as well. The windows are used again, so set all that differs.
    template <class Elements, class GetKey, class FillRow>
    void Show(Elements&& elements, const GetKey& getKey, FillRow fill) {
        std::optional<Key> selected = GetSelected();
        std::vector<std::ranges::range_value_t<Elements>> shown;
        std::ranges::copy(elements, std::back_inserter(shown));
        const std::vector<Key> former = std::exchange(keys, {});
        for (const auto& element : shown) keys.push_back(std::invoke(getKey, element));
        rows.Show(int(keys.size()), selected ? GetRow(*selected) : -1, GetShift(former),
            [shown = std::move(shown), fill = std::move(fill)](View row, int i) {
                const auto& element = shown[size_t(i)];
                if constexpr (std::invocable<FillRow, View, decltype(element), int>) fill(row, element, i);
                else std::invoke(fill, row, element);
            });
    }

    void Clear() {
        keys.clear();
        rows.Show(0, -1, -rows.GetSight().first, {});
    }

    // The key's row; none while it is out of sight.
    View Find(const Key& key) { return rows.Find(GetRow(key)); }

    std::optional<Key> GetSelected() const {
        int row = rows.GetSelected();
        return row < 0 ? std::optional<Key>() : keys[size_t(row)];
    }

    // An unknown key leaves no row selected.
    void Select(const Key& key) { rows.Select(GetRow(key)); }
    void Unselect() { rows.Select(-1); }

private:
    int GetRow(const Key& key) const {
        auto found = std::ranges::find(keys, key);
        return found == keys.end() ? -1 : int(found - keys.begin());
    }

    // By how many rows the selected one has moved if it was in sight, else the others there. 0 at the list's beginning,
    // and after sorting, when they are scattered.
    int GetShift(const std::vector<Key>& former) const {
        auto [first, inSight] = rows.GetSight();
        if (first == 0) return 0;
        auto shift = [&](int row) {
            int now = GetRow(former[size_t(row)]);
            return now < 0 ? std::optional<int>() : now - row;
        };
        if (const int selected = rows.GetSelected(); selected >= first && selected < first + inSight)
            if (auto by = shift(selected)) return *by;
        std::optional<int> top, bottom;
        for (int row = first; row < first + inSight; ++row)
            if (auto by = shift(row)) top = top.value_or(*by), bottom = by;
        if (!top) return -first;
        return std::abs(*bottom - *top) < inSight ? *top : 0;
    }

    std::vector<RowWindows::Binding> Number(const std::vector<Binding>& named) {
        std::vector<RowWindows::Binding> numbered;
        for (const auto& [path, event, command] : named)
            numbered.push_back({path, event, [this, command](int row) {
                                    command(Key(keys[size_t(row)])); // a copy: the command may change the list
                                }});
        return numbered;
    }

    RowWindows rows;
    std::vector<Key> keys;
};

}
