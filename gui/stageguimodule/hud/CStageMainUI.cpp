/*
 * Runs the bar at the bottom of the stage: experience and fame, two groups of buttons, and the
 * quick slots. Buttons send the same commands as keys, so both take one path through the gui. The
 * slots keep nothing themselves: each asks GetContent what its key stands for on the current page,
 * and drags, drops and uses become calls to state.quickSlots. Update shows or hides all four
 * windows as the player comes and goes.
 */
#include "gui/stageguimodule/hud/CStageMainUI.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/QuickSlots.h"
#include "gui/clientlogic/SkillBook.h"
#include "gui/clientlogic/item/Inventory.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

CStageMainUI::CStageMainUI(StageGUIBase& gui)
    : StageDialog(gui, L"MainXpGauge"), leftButtons(L"MainLeftButton", {}, gui.GetRoot()),
      rightButtons(L"MainRightButton", {}, gui.GetRoot()),
      quickSlots(L"MainQuickSlot",
          {
              {L"/UpArrowButton", On::Click,
                  [this] { state.quickSlots.SelectQuickSlotPage(state.quickSlots.GetPage() - 1); }},
              {L"/DownArrowButton", On::Click,
                  [this] { state.quickSlots.SelectQuickSlotPage(state.quickSlots.GetPage() + 1); }},
          },
          gui.GetRoot()) {
    BindButtons();
    for (int key = 0; key < QuickSlots::PerPage; ++key) AddQuickSlot(key);
    Hear(gui.commands[L"QuickSlot"], [this](const std::wstring& key) { OnQuickSlotKey(StringUtil::ToInt(key)); });
    Hear(gui.commands[L"QuickSlotPageChange"], [this](const auto&) {
        // The key wraps from the last page to the first, whereas the arrows pass on the
        // neighbouring number as it is.
        state.quickSlots.SelectQuickSlotPage((state.quickSlots.GetPage() + 1) % QuickSlots::Pages);
    });
    Hear(Cursor::droppedOutside, [this](const Drag& drag) {
        // The id is the slot number that pick stored when the drag began. Things dragged from
        // elsewhere are ignored here.
        if (drag.source == Drag::QuickSlot) state.quickSlots.RequestClearQuickSlot(int(drag.id));
    });
    Watch(state.player.changed);
}

// Each does what its key does, and is lit while its window is open.
void CStageMainUI::BindButtons() {
    const struct {
        View button;
        std::wstring command, layout;
    } buttons[] = {
        {leftButtons.At(L"/QuickVoiceButton"), L"VoiceChat", {}},
        {leftButtons.At(L"/QuickMotionButton"), L"QuickMotion", {}},
        {leftButtons.At(L"/QuickMagicButton"), L"QuickMagic", {}},
        {leftButtons.At(L"/MsgrButton"), L"Community", {}},
        {leftButtons.At(L"/GuildButton"), L"GuildInfo", {}},
        {rightButtons.At(L"/InfoButton"), L"StateInfo", L"CharacterInfo"},
        {rightButtons.At(L"/SkillButton"), L"MagicInfo", L"MirvoSkillPopup"},
        {rightButtons.At(L"/QuestMissionButton"), L"MissionInfo", L"QuestList"},
        {rightButtons.At(L"/InvenButton"), L"Inventory", L"MirvoInventory"},
        {rightButtons.At(L"/Menubutton"), L"Menu", L"MenuPopup"},
    };
    // Each row is captured by copy, because the array is gone once this method returns.
    for (const auto& row : buttons) {
        row.button.Bind(On::Click, [this, row] { gui.ProcessCommand(row.command); });
        Hear(gui.windowShown, [row](const std::wstring& layout, bool shown) {
            if (layout == row.layout)
                row.button.SetProperty(L"NormalImage", shown ? L"Mirvo/button-selected" : L"Mirvo/button-normal");
        });
    }
}

// A slot has room for six letters.
static std::wstring GetKeyLabel(int key) {
    std::wstring name = Locale::LocalizeText(Format(L"$Key.QuickSlot %d$", key));
    // Applied one after another to the whole name: "KeyPad 7" becomes "KP7", and "PageDown"
    // becomes "PgDn".
    for (auto [full, brief] : {std::pair{L"KeyPad ", L"KP"}, {L"Left", L"L"}, {L"Right", L"R"}, {L"SHIFT", L"Shift"},
             {L"CTRL", L"Ctrl"}, {L"Page", L"Pg"}, {L"Down", L"Dn"}, {L"NumLock", L"Num"}, {L"PrintScreen", L"Print"}})
        name = StringUtil::Replace(name, full, brief);
    return name;
}

// Gives one slot its ways to be dragged, filled, drawn and used. The handlers keep the key and not
// the slot number, since the number depends on the page and must be asked anew each time.
void CStageMainUI::AddQuickSlot(int key) {
    QuickSlots& quick = state.quickSlots;
    auto pick = [this, key, &quick] {
        SlotContent content = GetContent(key);
        Cursor::Begin({.source = Drag::QuickSlot,
            .stack = content.stack,
            .count = content.stack.count,
            .id = uint32_t(quick.GetNumber(key)),
            .image = content.skill ? GetSkillImage(*content.skill) : L"",
            .usable = content.usable});
    };
    auto drop = [key, &quick](const Drag& drag) {
        int number = quick.GetNumber(key);
        if (drag.source == Drag::Bag || drag.source == Drag::Equipment) quick.CheckAddQuickSlot(drag.stack, number);
        else if (drag.source == Drag::Skill) quick.RequestSkillQuickSlot(drag.id, number);
        else if (drag.source == Drag::QuickSlot) quick.RequestMoveQuickSlot(int(drag.id), number);
    };
    // The label is made once, when the slot is built; the content is fetched anew at each call.
    auto show = [this, key, name = GetKeyLabel(key)] {
        SlotContent content = GetContent(key);
        content.label = name;
        return content;
    };
    // Key 0 sits in the tenth place: it takes "/NormalSlot10", while key 3 takes "/NormalSlot03".
    slots.emplace_back(quickSlots.At(Format(L"/NormalSlot%02d", key ? key : 10)), show,
        Slot::Handlers{.pick = pick, .drop = drop, .use = [key, &quick] { quick.UseQuickSlot(quick.GetNumber(key)); }});
}

SlotContent CStageMainUI::GetContent(int key) const {
    int number = state.quickSlots.GetNumber(key);
    SlotContent content{.stack = state.quickSlots.GetItem(number)};
    // A skill goes before an item, and 0 means there is none. With neither, the content goes back
    // without a cooldown or a skill, as an empty slot.
    if (uint32_t skill = state.quickSlots.GetSkill(number)) {
        content.skill = state.skills.Find(skill);
        content.skillLevel = state.skills.GetLevel(skill);
        content.classType = state.player.classType;
        content.coolDown = state.skills.GetCoolDown(skill);
    } else if (content.stack) {
        content.usable = state.inventory.IsUsable(content.stack);
        content.coolDown = state.inventory.GetCoolDown(*content.stack.info);
    }
    return content;
}

// LShift is asked first and wins if both keys are held. Pages count from 0, so LShift with key 3
// selects page 2; LCtrl with it sends "PartyPage 3". Without either, the slot is used, unless the
// bar is hidden or the quick popup is open.
void CStageMainUI::OnQuickSlotKey(int key) {
    if (gui.IsHeld(L"LShift")) state.quickSlots.SelectQuickSlotPage(key - 1);
    else if (gui.IsHeld(L"LCtrl")) gui.ProcessCommand(Format(L"PartyPage %d", key));
    else if (IsVisible() && !state.doing.quickPopup) state.quickSlots.UseQuickSlot(state.quickSlots.GetNumber(key));
}

void CStageMainUI::Refresh() {
    // A maximum of 0 gives an empty bar instead of a division by zero, and a value above the
    // maximum stops at 1. So 30 of 120 gives 0.25, shown as 25.00%.
    auto share = [](uint32_t value, uint32_t max) { return max ? std::min(float(value) / float(max), 1.f) : 0; };
    const LocalPlayerData& player = state.player;
    float exp = share(player.GetExp(), player.GetMaxExp()), fame = share(player.GetPvpExp(), player.GetPvpMaxXp());
    experience.Set(exp);
    At(L"/EXPPvpProgressBar").SetProgress(fame);
    At(L"/TextBox")
        .SetText(Format(
            L"(%2.2f%%/%s%2.2f%%)", exp * 100, Locale::GetLocaleString(L"$UI.Global.Label.Fame_Label$"), fame * 100));
}

void CStageMainUI::Update(float seconds) {
    // Compared with the present visibility, so that the windows are touched only when the player
    // is created or goes. The other three are separate windows and don't follow Show or Hide of
    // this one.
    if (bool playing = state.player.IsCreated(); playing != IsVisible()) {
        playing ? Show() : Hide();
        for (Dialog* part : {&leftButtons, &rightButtons, &quickSlots}) part->GetRoot().SetVisible(playing);
    }
    // Set every frame, as only the player's changes are watched here, not a turn of the page.
    quickSlots.At(L"/Page").SetText(std::to_wstring(state.quickSlots.GetPage() + 1));
    experience.Update(seconds);
}

}
