#pragma once

#include "gui/clientlogic/Feature.h"
#include "gui/clientlogic/item/ItemStack.h"

#include <array>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What the number keys stand for: three pages of ten. Counts, levels and cool-downs are those of the bags and the
// skills.
class QuickSlots : public Feature {
public:
    static constexpr int Pages = 3, PerPage = 10;

    explicit QuickSlots(StageState& state);
    void Update(float seconds) override;

    // The slot of a key, 0 to 9, on the page that is shown.
    int GetNumber(int key) const { return page * PerPage + key; }
    int GetPage() const { return page; }
    bool SelectQuickSlotPage(int index);

    // Nothing when the slot holds the other kind, or what the player no longer has.
    ItemStack GetItem(int number) const;
    uint32_t GetSkill(int number) const;

    void UseQuickSlot(int number);
    void CheckAddQuickSlot(const ItemStack& stack, int number);
    void RequestSkillQuickSlot(uint32_t skill, int number);
    void RequestMoveQuickSlot(int from, int to);
    void RequestClearQuickSlot(int number);

private:
    struct Entry {
        uint32_t id = 0;
        bool isSkill = false;
        int64_t instance = 0;
    };

    static bool Exists(int number) { return number >= 0 && number < Pages * PerPage; }
    Entry At(int number) const { return Exists(number) ? slots[number] : Entry(); }
    void Request(int number, const Entry& entry);

    std::array<Entry, Pages * PerPage> slots;
    int page = 0;
    bool stale = true; // the bags or the slots have changed
};

}
