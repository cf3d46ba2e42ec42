#pragma once

#include "gui/core/View.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The windows of a list, one below the other. The arrow keys go from row to row, and so does the wheel when there is
// nothing to scroll.
class RowWindows {
public:
    RowWindows(View list, std::wstring look);
    RowWindows(const RowWindows&) = delete;

    // Makes windows of the look, or takes the last ones away. A missing list or look makes none.
    void Resize(size_t count);
    size_t GetCount() const { return windows.size(); }
    View operator[](size_t row) const { return row < windows.size() ? windows[row] : View(); }

    int GetSelected() const; // or -1
    void Select(int row);

private:
    void FollowWheel(View view);
    void SelectNext(int step);

    View list;
    std::wstring look;
    std::vector<View> windows;
};

// Rows of one look in a list, known by the keys of what they show. Their windows are used again.
//     RowList<std::wstring> squares{At(L"/ServerList"), L"ItemEntry/SquareSelectItem"};
//     squares.Show(list, &SquareInfo::Name, [](View row, const SquareInfo& square) { row.SetText(square.Name); });
template <class Key> class RowList {
public:
    struct Binding {
        std::wstring path; // in the row
        On event;
        std::function<void(const Key&)> command;
    };

    RowList(View list, std::wstring look, std::vector<Binding> bindings = {})
        : rows(list, std::move(look)), bindings(std::move(bindings)) {}
    RowList(const RowList&) = delete;

    // One row for each element, in this order; the selected one stays so.
    template <class Elements, class GetKey, class Fill>
    void Show(const Elements& elements, const GetKey& getKey, const Fill& fill) {
        std::optional<Key> selected = GetSelected();
        size_t count = rows.GetCount();
        rows.Resize(std::size(elements));
        for (; count < rows.GetCount(); ++count) Bind(count);
        keys.clear();
        for (const auto& element : elements) {
            keys.push_back(std::invoke(getKey, element));
            fill(rows[keys.size() - 1], element);
        }
        rows.Select(selected ? GetRow(*selected) : -1);
    }

    void Clear() {
        rows.Resize(0);
        keys.clear();
    }

    // The key's row, or none.
    View Find(const Key& key) const {
        int row = GetRow(key);
        return row < 0 ? View() : rows[size_t(row)];
    }

    std::optional<Key> GetSelected() const {
        int row = rows.GetSelected();
        return row < 0 ? std::optional<Key>() : keys[size_t(row)];
    }

    // An unknown key leaves no row selected.
    void Select(const Key& key) { rows.Select(GetRow(key)); }

private:
    int GetRow(const Key& key) const {
        auto found = std::ranges::find(keys, key);
        return found == keys.end() ? -1 : int(found - keys.begin());
    }

    void Bind(size_t row) {
        for (const Binding& binding : bindings)
            rows[row].At(binding.path).Bind(binding.event, [this, row, command = binding.command] {
                Key key = keys[row]; // the command may change the list
                command(key);
            });
    }

    RowWindows rows;
    std::vector<Binding> bindings;
    std::vector<Key> keys;
};

}
