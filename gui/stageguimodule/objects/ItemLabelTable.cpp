/*
 * Keeps a label for each dropped item, by serial, from the moment the object is added until it is
 * removed. An item reserved for a player also gets a line with the owner's name, which goes when
 * its time is over or the owner leaves. Update only runs that time; places are worked out anew in
 * each Labels pass, so labels follow their items on the screen.
 */
#include "gui/stageguimodule/objects/ItemLabelTable.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/core/GUIManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

static std::wstring GetFontName(const ItemInfo& item) {
    constexpr const wchar_t* Grades[] = {
        L"Normal", L"Rare", L"Unique", L"Enchant", L"Avata", L"ActionMaster", L"Competition"};
    constexpr const wchar_t* Kinds[] = {
        L"Equipment", L"Instant", L"Quest", L"Reagent", L"Misc", L"Jewel", L"UnIdentified"};
    // Equipment of grade 2 gives "ItemLabelEquipUnique". A grade past the list falls through to
    // "ItemLabelEquipment", and an unknown kind to "ItemLabelDefault". As size_t a negative value
    // becomes huge and so counts as past the list.
    auto kind = size_t(item.ItemType), grade = size_t(item.EquipLv);
    if (kind == 0 && grade < std::size(Grades)) return std::wstring(L"ItemLabelEquip") + Grades[grade];
    return std::wstring(L"ItemLabel") + (kind < std::size(Kinds) ? Kinds[kind] : L"Default");
}

static Label MakeLabel(const std::wstring& font, const std::wstring& text) {
    return {L"ui2/KeskFont/New/ScreenItemFont.xml|" + font, text, Graphics::AlignCenter | Graphics::AlignBottom};
}

ItemLabelTable::ItemLabelTable(StageGUIBase& gui) : Feature(gui.state), gui(gui) {
    Hear(state.objects.added, [this](const ObjectData& object) {
        if (auto* item = dynamic_cast<const DroppedItemData*>(&object)) CreateItem(*item);
    });
    Hear(state.objects.removed, [this](const ObjectData& object) { Remove(object.serial); });
    Hear(gui.draw[StageGUIBase::Labels], [this] { Render(); });
}

void ItemLabelTable::CreateItem(const DroppedItemData& item) {
    ItemLabel& label = labels[item.serial];
    label.name =
        MakeLabel(GetFontName(*item.info), VorxenUIForCEGUI::ClientLogic::Item::GetItemDisplayName(*item.info));
    if (item.owner.empty()) return;
    // The item carries the owner's name, but Remove needs a serial, so the player must be known by
    // now. If not, the label keeps just the item's name.
    const PlayerData* owner = state.objects.FindPlayer(item.owner);
    if (!owner) {
        Log(Level::Info, L"GUI:Error can not found reserved player id : %s", item.owner);
        Log(Level::Info, L"GUI:Waring [CreateItemReserved] ItemId: %s,itemSerial %d", item.info->Id.text, item.serial);
        Log(Level::Info, L"GUI:LOG [LocalPlayerId]: %s,Serial: %d", state.player.name, state.player.serial);
        for (const PlayerData& player : state.objects.All<PlayerData>())
            if (!state.objects.IsLocal(player.serial))
                Log(Level::Info, L"GUI:LOG [PlayerId]: %s,Serial: %d", player.name, player.serial);
        return;
    }
    label.ownerSerial = owner->serial;
    label.owner =
        MakeLabel(state.objects.IsLocal(owner->serial) ? L"AcquireMyPlayerName" : L"AcquireToPlayerName", item.owner);
}

// The item, or its owner.
void ItemLabelTable::Remove(uint32_t serial) {
    // The serial may belong to an item or to a player, so both are tried. When an owner leaves,
    // the item keeps its own name.
    labels.erase(serial);
    for (auto& [item, label] : labels)
        if (label.ownerSerial == serial) label.owner = {};
}

void ItemLabelTable::Update(float seconds) {
    for (auto& [serial, label] : labels) {
        label.reserved.Update(seconds);
        if (label.reserved.IsOver()) label.owner = {};
    }
}

// A label that would cover an earlier one stands on top of it.
void ItemLabelTable::Render() const {
    // Filled in the order of the map, so the item with the lower serial keeps its place and later
    // ones give way. Labels far off the screen take no room.
    std::vector<Math::Rect> taken;
    for (const auto& [serial, label] : labels) {
        Math::Vector2 at = gui.ToScreen(serial, L"Head") - Math::Vector2{0, 20};
        if (!GUIManager::Instance().IsNearScreen(at)) continue;
        Math::Vector2 name = label.name.GetSize(), owner = label.owner.GetSize();
        float half = std::max(name.x, owner.x) / 2, height = name.y + owner.y;
        // Moving up may hit a label already checked, so the pass repeats until nothing moved. It
        // ends because a label only goes up. With 80 to 100 taken, a label 20 high at 95 goes to
        // 80 and then spans 60 to 80; touching edges do not count as covering.
        for (bool free = false; !std::exchange(free, true);)
            for (const Math::Rect& other : taken)
                if (at.x - half < other.right && at.x + half > other.left && at.y - height < other.bottom &&
                    at.y > other.top)
                    at.y = other.top, free = false;
        taken.push_back({at.x - half, at.y - height, at.x + half, at.y});
        label.name.Draw(at);
        // The owner stands above the name, by the height of the name.
        label.owner.Draw({at.x, at.y - name.y});
    }
}

}
