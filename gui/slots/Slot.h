#pragma once

#include "Info/SkillInfo.h"
#include "gui/clientlogic/item/CoolDown.h"
#include "gui/core/View.h"
#include "gui/slots/Cursor.h"
#include "net/protocol/Constants.h"

#include <memory>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

class Dialog;
class SlotCoolDown;

// An item, a skill, or any picture. Items and skills bring their picture, frame and tooltip.
struct SlotContent {
    enum Note { NoNote, CountNote, PriceNote }; // below an item's tooltip

    ItemStack stack = {};
    const Database::Info::SkillInfoList::SkillGroup* skill = nullptr;
    int skillLevel = 0; // 0 is veiled as not learnt
    Constants::ClassType classType = Constants::Duz;
    std::wstring image = {};
    std::wstring count = {}; // lower right; without it the number of items from 2 on
    std::wstring label = {}; // upper left
    bool usable = true, locked = false, selected = false;
    bool worn = false; // only the tooltip tells that it is unusable
    Note note = NoNote;
    CoolDown coolDown = {};

    bool IsFilled() const { return stack || skill || !image.empty(); }
};

// The name of the picture; a plain one for what has none.
std::wstring GetItemImage(const ItemInfo& item);
std::wstring GetSkillImage(const Database::Info::SkillInfoList::SkillGroup& skill);

// The name of what is heard when it is put on, or none.
std::wstring GetEquipSound(const ItemInfo& item);

// Makes a window of the look "Slot/NormalSlotImage" show a content and take the mouse. With a source it keeps itself
// up to date, every frame in which it is seen. It can't be moved: keep many in a std::deque.
//     slots.emplace_back(At(L"/Slot1"), [=, this] { return SlotContent{.stack = bank.At(position)}; },
//         Slot::Handlers{.pick = [=, this] { Cursor::Begin(...); }, .drop = [=, this](const Drag& drag) { ... }});
class Slot {
public:
    struct Handlers {
        std::function<void()> pick = {};            // a filled one is clicked, or pressed and left
        std::function<void(const Drag&)> drop = {}; // the drag is over by then
        std::function<void()> use = {};             // the right button on a filled one
        std::function<void()> click = {};           // also an empty one, when nothing is carried
    };

    explicit Slot(View window, std::function<SlotContent()> source = {});

    // With an area, a larger window around it, that one takes the mouse.
    Slot(View window, std::function<SlotContent()> source, Handlers handlers, View area = {});
    Slot(const Slot&) = delete;
    ~Slot();

    void Show(const SlotContent& content);
    const SlotContent& GetContent() const { return content; }
    View GetView() const { return window; }
    bool IsHovered() const { return hovered; }

private:
    struct Connections;

    void Update();
    void Draw();
    void DrawCoolDown();
    void SetHover(bool on);
    void ShowToolTip();
    void Press(bool left);
    void Release(bool left);
    View& MakeLayer(View& layer, const wchar_t* look);

    View window, sweep, lock, countText, labelText;
    std::function<SlotContent()> source;
    Handlers handlers;
    SlotContent content;
    std::unique_ptr<SlotCoolDown> gauge;
    std::unique_ptr<Connections> connections;
    bool hovered = false, leftPressed = false, rightPressed = false;
};

// A window for the slot of this number in a grid, named "Slot1", "Slot2"...
View AddSlotWindow(View grid, int number, int columns, float size = 44, float step = 48);

// Before an item is put on that then belongs to its wearer; for other items it goes on at once.
void AskBeforeBinding(Dialog& owner, const ItemStack& item, std::function<void()> putOn);

// Lets any window take what is carried, like a slot.
void AcceptDrops(View window, std::function<void(const Drag&)> drop);

}
