/*
 * Decides what becomes of a carried item that is let go outside the slots. The release ends the
 * drag and announces it as dropped outside; the handler of that signal asks for a count,
 * AskConfirmation puts the question from MakeQuestion, and only a yes leads to SendDropItem. The
 * drag itself lives in the static Cursor, which the windows share.
 */
#include "gui/stageguimodule/items/ItemDrops.h"

#include "gui/clientlogic/QuestSystem.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/item/PlayerStore.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;

ItemDrops::ItemDrops(StageGUIBase& gui) : Feature(gui.state), gui(gui) {
    Hear(GetScreenEvents().carrying, [](const Event& event) {
        if (!Cursor::Get()) return;
        // Both press and release are taken while something is carried, but only the release goes
        // on to end the drag.
        event.Take();
        if (event.isPressed) return;
        // The drag is copied because End gives it up before the listeners are told of it.
        Drag drag = *Cursor::Get();
        Cursor::End();
        if (event.button == Event::LeftButton) Cursor::droppedOutside(drag);
    });
    Hear(GetScreenEvents().anyMouseUp, [](const Event& event) {
        if (event.button == Event::RightButton) Cursor::End();
    });
    Hear(Cursor::droppedOutside, [this](const Drag& drag) {
        if (state.doing.shopping || state.store.IsOwn()) return;
        if (drag.source != Drag::Bag && drag.source != Drag::Equipment) return;
        if (state.doing.trading) return state.notices.Box(L"Stage_Error_TradeItem_DropItem");
        countInput.Ask(drag, {}, [=, this](int count) { AskConfirmation({drag.position, drag.stack}, count); });
    });
}

void ItemDrops::Update(float) {
    if (state.doing.openingBox) Cursor::End();
}

MirvoCEGUI::MessageBox ItemDrops::MakeQuestion(const HeldItem& item, int count, std::function<void()> yes) const {
    const ItemInfo& info = *item.stack.info;
    // An item that an active quest needs gets a question naming that quest; a cash item skips this
    // and keeps its own wording.
    if (!IsCashItem(info) && GetItemPropertyText(info, L"Type") == L"QuestActivity")
        if (const auto* quest = state.quests.FindQuestNeedingItem(info.Id.hash, count)) {
            auto question = Question(Locale::LocalizeText(L"$UI.Global.Vote.Vote_Ask_FailedQuest$",
                                         {{L"Runtime.FailedQuestName", quest->GetTitle()}}),
                std::move(yes));
            question.seconds = 15;
            return question;
        }
    return Question(Message(IsCashItem(info) ? L"Stage_Ask_DropCashItem" : L"Stage_Ask_DropItem",
                        {{L"Runtime.ItemName", DescribeStack(item.stack.WithCount(count))}}),
        std::move(yes));
}

// What was paid for goes only when the player also types a word.
void ItemDrops::AskConfirmation(const HeldItem& item, int count) {
    if (!state.inventory.IsStillThere(item)) return;
    // The item and count are captured by value, as the answer comes after this method has
    // returned.
    std::function<void()> drop = [=, this] { state.inventory.SendDropItem(item, count); };
    std::function<void()> askWord = [=, this] {
        gui.Ask(TextQuestion(Message(L"DropCashItem"), 20, [=](const std::wstring& typed) {
            // The typed text must equal the localized word exactly; otherwise nothing is dropped.
            if (typed == Locale::LocalizeText(L"$UI.Stage.Label.CashItem$")) drop();
        }));
    };
    gui.Ask(MakeQuestion(item, count, IsCashItem(*item.stack.info) ? askWord : drop));
}

}
