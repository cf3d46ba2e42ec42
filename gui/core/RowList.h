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
    explicit RowWindows(View list);
    RowWindows(const RowWindows&) = delete;

    // Sees to it that this row, at most the one behind the last, is of that look; true when its window is new. A
    // missing list or look makes none.
    bool Provide(size_t row, const std::wstring& look);

    // Until EndAt, new rows are not laid out, which would move all the others each time.
    void Begin();

    // Takes the rows from here on away, and lays out the others by their heights.
    void EndAt(size_t count);
    View operator[](size_t row) const { return row < rows.size() ? rows[row].view : View(); }

    int GetSelected() const; // or -1
    void Select(int row);
    void ScrollTo(int row);
    bool IsAtEnd() const;

private:
    struct Row {
        View view;
        std::wstring look;
    };

    void Truncate(size_t count);
    void FollowWheel(View view);
    void SelectNext(int step);

    View list;
    std::vector<Row> rows;
};

// The rows of a list, known by the keys of what they show. Their windows are used again, so set all that differs.
//     RowList<std::wstring> squares{At(L"/ServerList"), L"ItemEntry/TextItem"};
//     squares.Show(list, &SquareInfo::Name, [](View row, const SquareInfo& square) { row.SetText(square.Name); });
// In place of a look a row may name a file, L"QuestRow.layout", whose root is an "ItemEntry/Row" of any height.
template <class Key> class RowList {
public:
    struct Binding {
        std::wstring path; // in the row; other kinds of rows than the list's own may lack it
        On event;
        std::function<void(const Key&)> command;
    };

    RowList(View list, std::wstring look, std::vector<Binding> bindings = {})
        : rows(list), ownLook(std::move(look)), bindings(std::move(bindings)) {}
    RowList(const RowList&) = delete;

    // One row for each element, in this order; the selected one stays so.
    template <class Elements, class GetKey, class FillRow>
    void Show(const Elements& elements, const GetKey& getKey, const FillRow& fill) {
        Fill([&] {
            for (const auto& element : elements) fill(Add(std::invoke(getKey, element)), element);
        });
    }

    // For rows of several kinds: the list shows those that the function adds.
    //     quests.Fill([&] { quests.Add(0, L"Heading.layout").SetText(title); quests.Add(id).At(L"/Name")...; });
    void Fill(const std::function<void()>& addRows) {
        std::optional<Key> selected = GetSelected();
        keys.clear();
        rows.Begin();
        addRows();
        rows.EndAt(keys.size());
        rows.Select(selected ? GetRow(*selected) : -1);
    }

    View Add(const Key& key, const std::wstring& look = {}) {
        size_t row = keys.size();
        keys.push_back(key);
        if (rows.Provide(row, look.empty() ? ownLook : look)) Bind(row);
        return rows[row];
    }

    void Clear() {
        keys.clear();
        rows.EndAt(0);
    }

    const std::vector<Key>& GetKeys() const { return keys; }

    // The key's row, or none.
    View Find(const Key& key) const { return rows[size_t(GetRow(key))]; }

    std::optional<Key> GetSelected() const {
        size_t row = size_t(rows.GetSelected());
        return row < keys.size() ? keys[row] : std::optional<Key>();
    }

    // An unknown key leaves no row selected.
    void Select(const Key& key) { rows.Select(GetRow(key)); }
    void Unselect() { rows.Select(-1); }

    void ScrollTo(const Key& key) { rows.ScrollTo(GetRow(key)); }
    void ScrollToEnd() { rows.ScrollTo(int(keys.size()) - 1); }
    bool IsAtEnd() const { return rows.IsAtEnd(); }

private:
    int GetRow(const Key& key) const {
        auto found = std::ranges::find(keys, key);
        return found == keys.end() ? -1 : int(found - keys.begin());
    }

    void Bind(size_t row) {
        for (const Binding& binding : bindings)
            rows[row].Find(binding.path).Bind(binding.event, [this, row, command = binding.command] {
                if (row < keys.size()) command(Key(keys[row])); // a copy: the command may change the list
            });
    }

    RowWindows rows;
    std::wstring ownLook;
    std::vector<Binding> bindings;
    std::vector<Key> keys;
};

}
