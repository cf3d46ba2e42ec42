#pragma once

#include "Info/Enchant/Enchant.h"
#include "gui/clientlogic/item/Inventory.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The rules of the anvil: what may be put on it, what an operation takes, and what came of it.
class EnchantSystem : public Feature {
public:
    enum Mode {
        None,
        Reinforcement,
        Extraction,
        Appraisal,
        LightReinforcement,
        MagicalAttach,
        Alchemy,
        RestoreStrengthen,
        RestoreAppraisal
    };

    // What a mode is called in the keys of its texts.
    struct Words {
        const wchar_t *speech, *label;
    };
    static const Words& GetWords(Mode mode);

    // One kind of item that an operation takes, with the stacks that it will come from.
    struct StuffEntry {
        const ItemInfo* item = nullptr;
        int required = 0; // of catalysts: the most that count
        std::vector<ItemPack> packs = {};
        int owned = 0;

        int GetCount() const;
    };

    struct Result {
        enum Outcome { Success, Failed, Lowered, Destroyed };

        Mode mode;
        Outcome outcome;
        std::vector<ItemStack> items;
    };

    explicit EnchantSystem(StageState& state);

    Mode GetMode() const { return mode; }
    bool IsRestoring() const { return mode == RestoreStrengthen || mode == RestoreAppraisal; }
    bool TakesCatalysts() const { return mode == Reinforcement || mode == LightReinforcement; }
    const HeldItem& GetTargetItem() const { return target; }
    const StuffEntry& GetHelper() const { return helper; } // the catalyst or the restoring item
    const std::vector<StuffEntry>& GetStuffItemList() const { return stuff; }
    uint32_t GetNeedMoney() const { return requirement.Fee; }
    bool HasMoney() const;
    bool IsReady() const;
    bool IsWaiting() const;

    // None of these changes anything while the server's answer is on its way.
    void SetMode(Mode wanted);
    void Reset();
    void SetTagetItem(const HeldItem& item);
    void AddCatalystItem(const HeldItem& item, int count);
    void AddRestoreItem(const HeldItem& item, int count);
    void RequestEnchant();

    Signal<> changed;
    Signal<const std::wstring&> said;     // the key of the keeper's line
    Signal<const std::wstring&> informed; // the key of a label
    Signal<const Result&> finished;
    Signal<int32_t /*error*/> refused;

private:
    // What was asked of the server. It outlasts the wait and the visit, so that a late answer is booked as well.
    struct Request {
        Mode mode;
        uint32_t fee;
        HeldItem target;
        std::vector<ItemPack> used;
        bool awaited;
    };

    std::wstring GetRefusal(const ItemStack& stack) const;
    Database::Enchant::EnchantRequirement GetRequirement() const;
    void CollectStuffItems();
    bool HasStuff() const;
    void UpdateState(bool announce);
    void Complete(ItemPosition position, const ItemStack& after);
    Request Pay();
    void Finish(const Result& result);

    Mode mode = None;
    HeldItem target;
    StuffEntry helper;
    std::vector<StuffEntry> stuff;
    Database::Enchant::EnchantRequirement requirement;
    std::optional<Request> request;
};

}
