#include "gui/clientlogic/item/ItemStack.h"

#include "gui/clientlogic/item/ItemRules.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

ItemStack MakeStack(uint32_t hash, int count, int64_t instance) {
    const ItemInfo* info = hash ? ClientLogic::Item::GetItemInfo(hash) : nullptr;
    return ItemStack{info, 0, instance}.WithCount(info && info->MaxCnt <= 1 ? std::max(count, 1) : count);
}

StackDrop PlanDrop(const ItemStack& source, const ItemStack& target, int count) {
    count = std::min(count, source.count);
    if (count <= 0) return {};
    if (source.IsSameItem(target) && target.GetFreeStackCount() > 0)
        return {StackDrop::Pour, std::min(count, target.GetFreeStackCount())};
    if (count == source.count) return {StackDrop::Swap};
    return target ? StackDrop{} : StackDrop{StackDrop::Pour, count};
}

void Pour(ItemStack& source, ItemStack& target, int count) {
    count = std::min(count, source.count);
    if (count <= 0 || &source == &target || (target && target.info != source.info)) return;
    target = source.WithCount(target.count + count);
    source = source.WithCount(source.count - count);
}

}
