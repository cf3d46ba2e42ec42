/*
 * Builds item slots from item names and turns stacks back into text, so that a test can write what
 * it sends and what it expects in words. Agree compares a client's money with the server's, then
 * the bags and the bank place by place, and stops at the first difference.
 */
#pragma once

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/Bank.h"
#include "gui/clientlogic/item/Inventory.h"
#include "practice/world/Character.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

inline ItemSlot Goods(const wchar_t* item, ItemPosition position, uint8_t count = 1, int64_t instance = 0) {
    return {StringUtil::Hash(item), position, count, instance};
}

// The instance is printed in hexadecimal, so 1 << 25 reads as 2000000. A stack that converts to
// false gives "nothing".
inline std::string Describe(const ItemStack& stack) {
    return stack ? Format("%s x%d %llx", StringUtil::ToUtf8(stack.info->Id.text), stack.count, stack.instance)
                 : "nothing";
}

// Whether a client has the bags, the bank and the money that the server has.
inline testing::AssertionResult Agree(const StageState& state, Practice::Character& character) {
    if (state.player.money != character.Money)
        return testing::AssertionFailure() << state.player.money << " coins instead of " << character.Money;
    // BagCount itself is included, because bag 0, with what is worn, comes before the numbered
    // bags.
    for (uint8_t bag = 0; bag <= BagCount; ++bag)
        for (uint8_t place = 0; place < WornPlaces; ++place)
            for (auto [shown, kept] : {std::pair{state.inventory.At({bag, place}), character.Items.Find({bag, place})},
                     {state.bank.At({bag, place}), character.Bank.Find({bag, place})}})
                if (ItemStack real = kept ? MakeStack(kept->Id, kept->Stacked, kept->Instance) : ItemStack{};
                    shown != real)
                    return testing::AssertionFailure() << Describe(shown) << " instead of " << Describe(real) << " at "
                                                       << int(bag) << ", " << int(place);
    return testing::AssertionSuccess();
}

}
