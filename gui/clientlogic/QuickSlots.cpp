/*
 * Holds what the server has put into the quick slots and finds the matching stack or skill anew
 * whenever a slot is read or used. Changes by the player go out as requests, and the slots follow
 * when the answer comes. Changes in the bags only mark the slots as stale, and the next Update
 * clears those whose stacks are used up. An entry keeps the hash and, for single pieces, the
 * instance, so it has to follow when a piece is altered.
 */
#include "gui/clientlogic/QuickSlots.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/SkillBook.h"
#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace VorxenUIForCEGUI::ClientLogic::Item;

// Also in an expired bag, or set aside for a trade.
static bool IsCarried(const Bags& bags, uint32_t hash) {
    for (int i = 0; i < BagCount; ++i)
        if (std::ranges::count(bags.FindBag(bags.firstNumber + i)->stacks, hash, &ItemStack::GetHash)) return true;
    return false;
}

QuickSlots::QuickSlots(StageState& owner) : Feature(owner) {
    Receive<FromServer::ListQuickSlot>([this](const auto& m) {
        // The list replaces all slots: those that it doesn't name become empty.
        slots = {};
        stale = true;
        for (const QuickSlot& slot : m.quickslotlist)
            if (Exists(slot.Pos)) slots[slot.Pos] = {slot.Id, slot.IsSkill, slot.Instance};
    });
    Receive<FromServer::QuickSlot>([this](const auto& m) {
        // Comes before the checks, since a message that they turn away still ends the request.
        state.link.Answered();
        if (!Exists(m.number)) return;
        if (m.id && !m.isskill && !GetItemInfo(m.id))
            return Log(Level::Trace, L"GUI:AddQuickSlot Error, 아이템 정보를 찾지 못하였습니다 itemInfo");
        // An id of 0 empties the slot, without the sound below.
        slots[m.number] = {m.id, m.isskill, m.Instance};
        stale = true;
        if (m.id) state.notices.sound(L"Button_Click");
        if (const auto* skill = m.isskill ? state.skills.Find(m.id) : nullptr; skill && !GetSkill(m.number))
            Log(Level::Info, L"can not found quick slot for skill : %s ,level : 0", skill->Name.text);
        if (m.id && !m.isskill && !GetItem(m.number))
            Log(Level::Trace, L"GUI :Error can not found slot of pos(AddQuickSlot)");
    });
    Receive<FromServer::MoveQuickSlot>([this](const auto& m) {
        state.link.Answered();
        // What was in the target slot goes back to the source.
        if (Exists(m.ppos) && Exists(m.npos)) std::swap(slots[m.ppos], slots[m.npos]);
    });
    Hear(state.inventory.changed, [this] { stale = true; });
    // A slot keeps to its piece when wearing or the anvil changes that. Of two slots with equal pieces only one goes
    // along.
    Hear(state.inventory.altered, [this](const ItemStack& was, const ItemStack& is) {
        for (Entry& slot : slots) {
            // If a piece with the old instance is still there, the loop stops after one slot, and
            // a second slot stays with that piece. If none is left, every slot that meant it
            // follows.
            if (slot.id != was.GetHash() || slot.instance != was.instance) continue;
            slot.instance = is.instance;
            if (state.inventory.FindItem(slot.id, was.instance)) break;
        }
    });
}

// Clears the slots of used-up stacks. Not as soon as the bags change: a move takes a stack out of them for a moment.
void QuickSlots::Update(float) {
    // The order matters: before the hero is created the mark must not be used up, or the clearing
    // would be skipped.
    if (!state.player.IsCreated() || !std::exchange(stale, false)) return;
    for (Entry& slot : slots) {
        if (slot.isSkill || !slot.id || IsCarried(state.inventory.GetBags(), slot.id)) continue;
        // A single piece keeps its slot when it is gone from the bags. Stackable items and those
        // without data lose theirs.
        if (auto* item = GetItemInfo(slot.id); !item || item->MaxCnt > 1) slot = {};
    }
}

bool QuickSlots::SelectQuickSlotPage(int index) {
    if (index < 0 || index >= Pages) return false;
    page = index;
    return true;
}

ItemStack QuickSlots::GetItem(int number) const {
    Entry entry = At(number);
    if (entry.isSkill || !entry.id) return {};
    auto stacks = state.inventory.GetItemSlots(entry.id);
    // Stackable items are shown with the total of their stacks: 30 and 12 give 42. Single pieces
    // are told apart by their instance below.
    if (!stacks.empty() && stacks[0].stack.info->MaxCnt > 1)
        return stacks[0].stack.WithCount(state.inventory.GetItemCount(entry.id));
    auto held = state.inventory.FindItem(entry.id, entry.instance);
    return held ? held->stack : ItemStack();
}

uint32_t QuickSlots::GetSkill(int number) const {
    Entry entry = At(number);
    // A skill at level 0 counts as none, though its entry stays in the slot.
    return entry.isSkill && state.skills.GetLevel(entry.id) ? entry.id : 0;
}

void QuickSlots::UseQuickSlot(int number) {
    if (state.doing.trading) return;
    // An item's cooldown is tested below; a skill is left to CheckUseSkill.
    if (uint32_t skill = GetSkill(number)) return state.skills.CheckUseSkill(skill);
    ItemStack stack = GetItem(number);
    if (!stack || state.inventory.GetCoolDown(*stack.info).IsRunning()) return;

    // An equal piece may be worn already: only the bags count.
    for (const HeldItem& held : state.inventory.GetItemSlots(stack.GetHash()))
        if (held.stack.IsSameItem(stack)) return state.inventory.Use(held.position);
}

void QuickSlots::Request(int number, const Entry& entry) {
    // A number without a slot sends nothing, so callers needn't test it, and the cast can't cut
    // it.
    if (Exists(number))
        state.link.Request(ToServer::QuickSlot{
            .number = uint16_t(number), .id = entry.id, .isskill = entry.isSkill, .Instance = entry.instance});
}

void QuickSlots::CheckAddQuickSlot(const ItemStack& stack, int number) {
    if (!stack) return;
    // Broken pieces and cash items are turned away here with a message, and no request goes out.
    if (IsDestroyed(*stack.info, stack.instance))
        state.notices.SystemMessage(SystemChatText(L"AddQuickSlot_Error_BrokenItem"));
    else if (IsCashItem(*stack.info)) state.notices.SystemMessage(SystemChatText(L"AddQuickSLot_Error_UseCashItem"));
    else Request(number, {stack.GetHash(), false, stack.instance});
}

void QuickSlots::RequestSkillQuickSlot(uint32_t skill, int number) {
    // The skill needs to be known, not learned: at level 0 it can be placed, but GetSkill gives 0
    // until it has a level.
    if (state.skills.Find(skill)) Request(number, {skill, true});
}

void QuickSlots::RequestMoveQuickSlot(int from, int to) {
    if (from != to && Exists(from) && Exists(to))
        state.link.Request(ToServer::MoveQuickSlot{uint16_t(from), uint16_t(to)});
}

// The empty entry carries the id 0, which clears the slot when the answer brings it back.
void QuickSlots::RequestClearQuickSlot(int number) { Request(number, {}); }

}
