/*
 * Shows an item, a skill or a bare picture in a CEGUI window and turns mouse events on it into
 * calls of the handlers. Each update event pulls a new content from the source into Show, which
 * compares it with the content it keeps and redraws only on a difference, while the cool-down is
 * brought up to date every time. The layers for veil, sweep and texts are children of the window
 * and are made when first needed. What is carried lives in the shared Cursor, so a press, a
 * release and a drop mean different things depending on whether it holds a drag.
 */
#include "gui/slots/Slot.h"

#include "gui/clientlogic/item/ItemRules.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "gui/drawing/SlotCoolDown.h"
#include "gui/drawing/UiTables.h"
#include "gui/slots/ItemToolTipParser.h"
#include "gui/slots/MoneyField.h"
#include "gui/slots/SkillToolTipParser.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/CEGUI.h>

#include <list>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using namespace ClientLogic::Item;
using CEGUI::Window;

static bool IsImage(const std::wstring& name) {
    return CEGUI::ImageManager::getSingleton().isDefined(MirvoCEGUI::ToCegui(name));
}

std::wstring GetItemImage(const ItemInfo& item) { return IsImage(item.IconName) ? item.IconName : L"Mirvo/item-chest"; }

// Looks for the skill's name in lower case in two image sets, and the first set that defines it
// wins: a skill named "Bash" tries "Mirvo/skill-bash", then "AdventureBackdrop/skill-bash".
std::wstring GetSkillImage(const Database::Info::SkillInfoList::SkillGroup& skill) {
    for (const wchar_t* set : {L"Mirvo/skill-", L"AdventureBackdrop/skill-"})
        if (std::wstring name = set + StringUtil::ToLower(skill.Name.text); IsImage(name)) return name;
    return L"Mirvo/skill-slash";
}

std::wstring GetEquipSound(const ItemInfo& item) {
    // The table is read once, at the first call, and kept for the rest of the run.
    static const auto sounds = LoadUiTable<StringIndexTable>(L"ui2/Stage/Icon/EquipSoundTable.xml");
    const StringInfo* sound = Find(sounds, item.EquipParts);
    return sound ? sound->WString : L"";
}

static bool IsLeft(const CEGUI::EventArgs& args) {
    return static_cast<const CEGUI::MouseEventArgs&>(args).button == CEGUI::LeftButton;
}

// The handler may destroy whoever called it.
static void Drop(std::function<void(const Drag&)> drop) {
    // The drag is copied because the cursor is emptied before the handler runs, which leaves the
    // handler free to begin a new one. Callers must have checked that something is carried.
    Drag drag = *Cursor::Get();
    Cursor::End();
    drop(drag);
}

// Fills the grid row by row. Number 6 in 4 columns with a step of 48 lands at (96, 48) and is
// named "Slot7". The number counts from 0, and columns must not be 0.
View AddSlotWindow(View grid, int number, int columns, float size, float step) {
    View window = grid.Add(L"Slot/NormalSlotImage");
    window.SetProperty(L"Name", Format(L"Slot%d", number + 1));
    window.SetSize(size, size);
    window.SetPosition(float(number % columns) * step, float(number / columns) * step);
    return window;
}

void AskBeforeBinding(Dialog& owner, const ItemStack& item, std::function<void()> putOn) {
    // An empty stack goes straight to putOn, which also keeps its null info from being read.
    if (!item || GetBelonging(*item.info, item.instance) != Belonging::BindsWhenWorn) putOn();
    else owner.Ask(Message(L"Stage_Ask_EquipBelongItem"), std::move(putOn));
}

void AcceptDrops(View window, std::function<void(const Drag&)> drop) {
    if (!window) return;
    window.Get()->setMousePassThroughEnabled(false);
    // The connection is not kept, so it lasts as long as the window. Whatever drop captures must
    // live that long too.
    window.Get()->subscribeEvent(Window::EventMouseButtonUp, [drop](const CEGUI::EventArgs& args) {
        if (IsLeft(args) && Cursor::Get()) Drop(drop);
        return true;
    });
}

// Scoped connections disconnect when destroyed, so events that capture the slot end together with
// it.
struct Slot::Connections : std::list<CEGUI::Event::ScopedConnection> {};

Slot::Slot(View window, std::function<SlotContent()> source) : Slot(window, std::move(source), {}) {}

// Events are taken from the area if there is one, otherwise from the window itself; drawing goes
// to the window in both cases.
Slot::Slot(View view, std::function<SlotContent()> source, Handlers handlers, View area)
    : window(view), source(std::move(source)), handlers(std::move(handlers)),
      connections(std::make_unique<Connections>()) {
    if (!window) return;
    if (area) {
        window.Get()->setMousePassThroughEnabled(true);
        area.Get()->setMousePassThroughEnabled(false);
    } else area = window;
    auto on = [&](const CEGUI::String& event, auto act) {
        connections->emplace_back(area.Get()->subscribeEvent(event, [act](const CEGUI::EventArgs& args) {
            act(args);
            return true;
        }));
    };
    area.Get()->setWantsMultiClickEvents(false); // a second click is a press like the first
    on(Window::EventUpdated, [this](auto&) { Update(); });
    on(Window::EventMouseEntersSurface, [this](auto&) { SetHover(true); });
    on(Window::EventMouseLeavesSurface, [this](auto&) {
        // Leaving with the left button still down starts a drag. This is worked out before the
        // flags are cleared, and pick runs last, when the hover is already gone.
        bool pulled = leftPressed && content.IsFilled() && !Cursor::Get();
        leftPressed = rightPressed = false;
        SetHover(false);
        if (pulled && this->handlers.pick) this->handlers.pick();
    });
    on(Window::EventMouseButtonDown, [this](auto& args) { Press(IsLeft(args)); });
    on(Window::EventMouseButtonUp, [this](auto& args) { Release(IsLeft(args)); });
    // The window may be destroyed before the slot. Letting go of the gauge and the views here
    // keeps the destructor from destroying layers that went with their parent.
    on(Window::EventDestructionStarted, [this](auto&) {
        gauge.reset();
        window = sweep = lock = countText = labelText = {};
    });
}

// The tooltip is registered under the slot's address and would outlast it. The layers are removed
// because the window may live on and be given to another slot.
Slot::~Slot() {
    GUIManager::Instance().HideToolTipOf(uintptr_t(this));
    gauge.reset();
    for (View layer : {sweep, lock, countText, labelText}) layer.Destroy();
}

// A left press while something is carried does not count, so no click follows if the drag ends
// before the button is released. A right press always counts.
void Slot::Press(bool left) { (left ? leftPressed : rightPressed) = !left || !Cursor::Get(); }

void Slot::Release(bool left) {
    bool clicked = std::exchange(left ? leftPressed : rightPressed, false);
    // Takes the latest content first, so that a click is not judged by what the slot held a frame
    // ago.
    Update();
    Handlers act = handlers; // they may destroy the slot
    bool filled = content.IsFilled();
    if (Cursor::Get()) {
        // The right button cancels what is carried. A left release on a slot without a drop
        // handler leaves the drag going.
        if (!left) Cursor::End();
        else if (act.drop) Drop(act.drop);
    } else if (clicked && left) {
        // The click may destroy the slot, so from here on only the local copies are used.
        if (act.click) act.click();
        if (act.pick && filled) act.pick();
    } else if (clicked && act.use && filled) act.use();
}

void Slot::Update() {
    if (source) Show(source());
}

// The fields fall into two groups: those the tooltip tells, which also call for a redraw, and
// those that are only drawn. Both comparisons must come before the content is replaced.
void Slot::Show(const SlotContent& wanted) {
    auto told = [](const SlotContent& c) { return std::tie(c.stack, c.skill, c.skillLevel, c.usable, c.note); };
    auto drawn = [](const SlotContent& c) { return std::tie(c.image, c.count, c.label, c.locked, c.selected); };
    bool tellsOther = told(wanted) != told(content), looksOther = tellsOther || drawn(wanted) != drawn(content);
    content = wanted;
    if (!window) return;
    if (looksOther) Draw();
    if (tellsOther && hovered) ShowToolTip();
    DrawCoolDown();
}

View& Slot::MakeLayer(View& layer, const wchar_t* look) {
    if (layer) return layer;
    layer = window.Add(look);
    layer.Get()->setMousePassThroughEnabled(true);
    // Layers are told apart by address, so callers must pass the member itself and not a copy. The
    // texts stay above the sweep and the veil.
    layer.Get()->setAlwaysOnTop(&layer != &sweep && &layer != &lock); // raising it would take the keyboard
    layer.SetProperty(L"Area", L"{{0,2},{0,2},{1,-2},{1,-2}}");
    return layer;
}

void Slot::Draw() {
    constexpr const wchar_t* grades[] = {L"common", L"fine", L"rare", L"heroic", L"relic"};
    const ItemInfo* item = content.stack.info;
    std::wstring frame = content.IsFilled() ? L"common" : hovered ? L"hover" : L"empty", image = content.image;
    // Grades outside the list are pulled to its ends: 2 is "rare", 7 is "relic".
    if (item && IsWearable(*item)) frame = grades[std::clamp(item->EquipLv, 0, 4)];
    if (image.empty()) image = item ? GetItemImage(*item) : content.skill ? GetSkillImage(*content.skill) : L"";
    // Being worn hides that an item is not usable, but not that it is destroyed.
    bool unusable = content.IsFilled() &&
                    ((!content.usable && !content.worn) || (item && IsDestroyed(*item, content.stack.instance)));
    bool marked = content.selected || (hovered && content.IsFilled());
    window.SetProperty(L"SlotImage", L"Mirvo/slot-" + frame);
    window.SetProperty(L"Image", image);
    // Selection wins over unusable, and unusable wins over hovering.
    window.SetProperty(L"OverImage", unusable && !content.selected ? L"Mirvo/over-unusable"
                                     : marked                      ? L"Mirvo/over-selected"
                                                                   : L"");

    bool veiled = content.locked || (content.skill && content.skillLevel <= 0);
    if (veiled) {
        MakeLayer(lock, L"Image/Picture").SetImage(L"Mirvo/solid");
        lock.SetColor(0xA80A1115);
    }
    lock.SetVisible(veiled);

    auto write = [&](View& layer, const std::wstring& text, const wchar_t* across, const wchar_t* down) {
        // A layer is made only for the first text that isn't empty. Once it exists, an empty text
        // must still be written to clear the old one.
        if (!layer && text.empty()) return;
        MakeLayer(layer, L"Template/OutlinedText").SetText(text);
        // The smaller font is for windows narrower than 40 pixels or texts of 5 and more
        // characters: "9999" keeps the large one in a slot of 44.
        bool isTight = window.Get()->getPixelSize().d_width < 40 || text.size() > 4;
        layer.SetProperty(L"Font", isTight ? L"Number10Font" : L"Number12Font");
        layer.SetProperty(L"HorzFormatting", across);
        layer.SetProperty(L"VertFormatting", down);
    };
    bool counted = content.count.empty() && content.stack.count > 1;
    write(countText, counted ? std::to_wstring(content.stack.count) : content.count, L"RightAligned", L"BottomAligned");
    write(labelText, content.label, L"LeftAligned", L"TopAligned");
}

void Slot::DrawCoolDown() {
    bool cooling = content.IsFilled() && content.coolDown.IsRunning();
    // The gauge and the sweep it is shown in are made at the first cool-down, then kept and only
    // hidden.
    if (cooling && !gauge) {
        gauge = std::make_unique<SlotCoolDown>(SlotCoolDown::MakeName(L"SlotIcon"), 40);
        gauge->ShowIn(*MakeLayer(sweep, L"Image/Picture").Get());
    }
    sweep.SetVisible(cooling);
    if (!cooling) return;
    gauge->SetActive(true);
    gauge->SetAngle(content.coolDown.elapsed / content.coolDown.total * 360);
}

void Slot::SetHover(bool on) {
    hovered = on;
    // Show redraws only when the content differs, so a change of hover has to redraw by itself.
    Draw();
    ShowToolTip();
}

// Hides the slot's old tooltips first, then shows up to two under the same key: one for the skill
// and one for the item.
void Slot::ShowToolTip() {
    GUIManager& manager = GUIManager::Instance();
    manager.HideToolTipOf(uintptr_t(this));
    if (!hovered) return;
    if (content.skill)
        manager.ShowToolTip(
            uintptr_t(this), ParseSkillToolTip(*content.skill, content.skillLevel, content.classType), 320);
    if (!content.stack) return;

    const auto& [item, count, instance] = content.stack;
    ToolTipLines lines =
        ParseItemToolTip(*item, instance, manager.GetSession().clock, content.usable && !IsDestroyed(*item, instance));
    std::wstring note = Format(L"%s: %d", GetLabel(L"ItemCount_Label"), count);
    // The price is that of the item's info, not multiplied by the count. Cash items get the count
    // alone.
    if (content.note == SlotContent::PriceNote && !IsCashItem(*item))
        note = Format(L"\n%s: %s\n%s", GetLabel(L"SellPrice_Label"), GetMoneyText(item->SellPrice), note);
    if (content.note != SlotContent::NoNote) AddToolTipLine(lines, 1, 0, L"ItemCount", note);
    manager.ShowToolTip(uintptr_t(this), lines, 240);
}

}
