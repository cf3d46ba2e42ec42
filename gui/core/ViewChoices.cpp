// What a View knows of widgets that hold a choice or a value.
#include "gui/core/View.h"

#include "visuals/mirvocegui/TabControl2.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using CEGUI::Combobox, CEGUI::RadioButton, CEGUI::Scrollbar, CEGUI::Slider, CEGUI::Spinner;
using MirvoCEGUI::Widgets::TabControl2;

// As high as the rows of other lists, and with their margin.
struct ComboEntry : CEGUI::ListboxTextItem {
    static constexpr float Height = 24;

    ComboEntry(const std::wstring& text, int id, uint32_t color)
        : ListboxTextItem(MirvoCEGUI::ToCegui(text), CEGUI::uint(id)) {
        setTextColours(color);
    }

    // The width is 1 however long the text is, so a long entry doesn't ask for a horizontal scroll
    // bar.
    CEGUI::Sizef getPixelSize() const override { return {1, Height}; }

    void draw(
        CEGUI::GeometryBuffer& to, const CEGUI::Rectf& area, float alpha, const CEGUI::Rectf* clip) const override {
        if (isSelected())
            CEGUI::ImageManager::getSingleton()
                .get("Mirvo/row-selected")
                .render(to, area, clip, CEGUI::Colour(1, 1, 1, alpha));
        CEGUI::Colour colour = getTextColours().d_top_left;
        // The list's alpha replaces the one in the entry's colour, so entries fade along with
        // their list.
        colour.setAlpha(alpha);
        getFont()->drawText(to, getText(), area.getPosition() + CEGUI::Vector2f(8, 3), clip, colour);
    }
};

// Looks at direct children only and keeps their order, which gives the buttons their index. No
// window gives an empty list.
static std::vector<RadioButton*> GetRadioButtons(const CEGUI::Window* window) {
    std::vector<RadioButton*> buttons;
    for (size_t i = 0; window && i < window->getChildCount(); ++i)
        if (auto* button = dynamic_cast<RadioButton*>(window->getChildAtIdx(i))) buttons.push_back(button);
    return buttons;
}

// The position in this list is the index that ChooseIndex and GetChoiceIndex use. Whatever is
// neither a combo box nor a tab control is searched for radio buttons.
static std::vector<int> GetIds(const CEGUI::Window* window) {
    std::vector<int> ids;
    if (auto* combo = dynamic_cast<const Combobox*>(window))
        for (size_t i = 0; i < combo->getItemCount(); ++i)
            ids.push_back(int(combo->getListboxItemFromIndex(i)->getID()));
    else if (auto* tabs = dynamic_cast<const TabControl2*>(window))
        for (size_t i = 0; i < tabs->getTabCount(); ++i) ids.push_back(int(tabs->getTabContentsAtIndex(i)->getID()));
    else
        for (const RadioButton* button : GetRadioButtons(window)) ids.push_back(int(button->getID()));
    return ids;
}

void View::AddChoice(const std::wstring& text, int id, uint32_t color) const {
    if (auto* combo = dynamic_cast<Combobox*>(window)) {
        constexpr float ClosedHeight = 26, Edges = 8, MostRows = 8;
        // The combo box takes ownership of the entry and deletes it when the list is reset.
        combo->addItem(new ComboEntry(text, id, color));
        float rows = std::min(MostRows, float(combo->getItemCount()));
        // A combo box's height includes its opened list: 3 entries give 26 + 8 + 72 = 106. From 8
        // entries on it stays at 226 and the list scrolls.
        combo->setHeight({0, ClosedHeight + Edges + rows * ComboEntry::Height});
    } else if (auto* tabs = dynamic_cast<TabControl2*>(window)) {
        CEGUI::Window* page = CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow");
        page->setText(MirvoCEGUI::ToCegui(text));
        page->setID(CEGUI::uint(id));
        page->setMousePassThroughEnabled(true);
        tabs->addTab(page);
    }
}

void View::ClearChoices() const {
    if (auto* combo = dynamic_cast<Combobox*>(window)) {
        combo->resetList();
        combo->setText("");
    } else if (auto* tabs = dynamic_cast<TabControl2*>(window)) {
        // Taking a page out of the control doesn't destroy it, so that is done separately, after
        // the control has let go of it. Going from the last page keeps the index valid.
        while (tabs->getTabCount()) {
            CEGUI::Window* page = tabs->getTabContentsAtIndex(tabs->getTabCount() - 1);
            tabs->removeTab(page->getName());
            View(page).Destroy();
        }
    }
}

int View::CountChoices() const { return int(GetIds(window).size()); }

void View::Choose(int id) const {
    std::vector<int> ids = GetIds(window);
    // An unknown id gives the index just past the end, which ChooseIndex treats as no choice. With
    // the ids 10, 20 and 30, 20 gives 1 and 40 gives 3. Of equal ids the first one wins.
    ChooseIndex(int(std::ranges::find(ids, id) - ids.begin()));
}

int View::GetChoice() const {
    int index = GetChoiceIndex();
    return index < 0 ? -1 : GetIds(window)[size_t(index)];
}

void View::ChooseIndex(int index) const {
    bool exists = index >= 0 && index < CountChoices();
    // Choosing what is already chosen ends here, and so does clearing when nothing is chosen. The
    // last branch below relies on this: it is reached only while some radio button is selected, so
    // its index can't be -1.
    if ((exists ? index : -1) == GetChoiceIndex()) return;
    if (auto* combo = dynamic_cast<Combobox*>(window)) {
        combo->clearAllSelections();
        if (exists) combo->setItemSelectState(size_t(index), true);
        else combo->setText("");
    } else if (auto* tabs = dynamic_cast<TabControl2*>(window)) {
        // A tab control keeps its page when the index doesn't exist; there is no clearing it.
        if (exists) tabs->setSelectedTabAtIndex(size_t(index));
    } else if (exists) GetRadioButtons(window)[size_t(index)]->setSelected(true);
    else GetRadioButtons(window)[size_t(GetChoiceIndex())]->setSelected(false);
}

int View::GetChoiceIndex() const {
    if (auto* combo = dynamic_cast<Combobox*>(window))
        return combo->getSelectedItem() ? int(combo->getItemIndex(combo->getSelectedItem())) : -1;
    if (auto* tabs = dynamic_cast<TabControl2*>(window))
        return tabs->IsExistSelectTabButton() ? int(tabs->getSelectedTabIndex()) : -1;
    // Should several buttons be selected, the first in child order is the answer.
    std::vector<RadioButton*> buttons = GetRadioButtons(window);
    auto selected = std::ranges::find_if(buttons, &RadioButton::isSelected);
    return selected == buttons.end() ? -1 : int(selected - buttons.begin());
}

View View::GetTabButton(int index) const {
    auto* tabs = dynamic_cast<TabControl2*>(window);
    return tabs ? tabs->GetTabButton(size_t(index)) : nullptr;
}

static Scrollbar* GetScrollbar(View view) {
    // Lists and panes hold their bar as a child of this name; a scroll bar is its own. Find is
    // used because a missing child is normal here and needs no log line.
    View inner = view.Find(L"__auto_vscrollbar__");
    return dynamic_cast<Scrollbar*>((inner ? inner : view).Get());
}

void View::SetRange(double least, double most, double step) const {
    if (auto* spinner = dynamic_cast<Spinner*>(window)) {
        spinner->setMinimumValue(least);
        spinner->setMaximumValue(most);
        spinner->setStepSize(step);
    } else if (auto* slider = dynamic_cast<Slider*>(window)) {
        // A slider begins at 0, so the least value has no effect on it, nor on a scroll bar.
        slider->setMaxValue(float(most));
        slider->setClickStep(float(step));
    } else if (Scrollbar* bar = GetScrollbar(*this)) {
        // A scroll bar's last position is document size less page size. With most 10 and step 1
        // that is 11 - 1 = 10, so the extra step makes the greatest value reachable.
        bar->setDocumentSize(float(most + step));
        bar->setPageSize(float(step));
        bar->setStepSize(float(step));
        // Setting the position again makes the bar fit it into the new range, in case the range
        // has shrunk.
        bar->setScrollPosition(bar->getScrollPosition());
    }
}

// The widgets hold the value within their present range, so SetRange has to come before a value
// that the old range doesn't include.
void View::SetValue(double value) const {
    if (auto* spinner = dynamic_cast<Spinner*>(window)) spinner->setCurrentValue(value);
    else if (auto* slider = dynamic_cast<Slider*>(window)) slider->setCurrentValue(float(value));
    else if (Scrollbar* bar = GetScrollbar(*this)) bar->setScrollPosition(float(value));
}

// Gives 0 for no window and for widgets that hold no value, which can't be told from a real 0.
double View::GetValue() const {
    if (auto* spinner = dynamic_cast<Spinner*>(window)) return spinner->getCurrentValue();
    if (auto* slider = dynamic_cast<Slider*>(window)) return slider->getCurrentValue();
    Scrollbar* bar = GetScrollbar(*this);
    return bar ? bar->getScrollPosition() : 0;
}

}
