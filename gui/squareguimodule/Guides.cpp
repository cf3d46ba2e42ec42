/*
 * Fills and shows two reading windows: one for guide letters and quest hints, one for the paged
 * text of an item. Events and a command reach the first, which takes its texts from the display
 * database and hands them to Relayout to be sized and shown. A level-up leaves its letter in
 * GUIManager's pendingLetter, and ShowLetter takes it out in a square. For the second window
 * OnShow copies the pages, Turn moves the page number and Refresh draws that page.
 */
#include "gui/squareguimodule/Guides.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/QuestSystem.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/core/Column.h"
#include "gui/core/GUIManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText, MirvoBase::DisplayDatabase;

PlayGuideWindow::PlayGuideWindow(StageGUIBase& gui)
    : StageDialog(
          gui, L"MirvoPlayGuide", {{L"/OK.Btn", On::Click, [this] { Hide(); }}, {L"", On::Yes, [this] { Hide(); }}}) {
    // The player's own object being added gives a letter that was earned outside a square its next
    // chance.
    Hear(state.objects.added, [this](const ObjectData& object) {
        if (state.objects.IsLocal(object.serial)) ShowLetter();
    });
    Hear(state.objects.levelUp, [this](const PlayerData& player, bool story) {
        if (!story || !state.objects.IsLocal(player.serial)) return;
        // A level without a letter leaves an older waiting one in place; a level with one replaces
        // it.
        if (DisplayDatabase::Instance().PlayGuide.Letters.contains(uint8_t(player.level)))
            GUIManager::Instance().pendingLetter = uint8_t(player.level);
        ShowLetter();
    });
    Hear(gui.commands[L"QuestGuide"], [this](const std::wstring& mark) { ShowQuestGuide(StringUtil::ToInt(mark)); });
}

// A letter waits until the player is in a square.
void PlayGuideWindow::ShowLetter() {
    if (!state.place.IsSquare()) return;
    // The exchange empties the slot, so a letter comes up once. The square check must stay above
    // it, or the letter would be lost elsewhere.
    auto level = std::exchange(GUIManager::Instance().pendingLetter, std::nullopt);
    const auto* letter = level ? Find(DisplayDatabase::Instance().PlayGuide.Letters, *level) : nullptr;
    if (!letter) return;
    Relayout(letter->Letter_Title, L"AdventureBackdrop/QuestIcon02",
        {letter->Letter_LeadMessage, letter->Letter_LeadMessageFont, letter->Letter_LeadMessageColor},
        {letter->Letter_DetailMessage, letter->Letter_DetailMessageFont, letter->Letter_DetailMessageColor});
}

void PlayGuideWindow::ShowQuestGuide(int mark) {
    // Any other mark leaves the window as it is.
    if (mark != QuestSystem::NoMark && mark != QuestSystem::Later && mark != QuestSystem::NextLevel) return;
    const auto& hints = DisplayDatabase::Instance().PlayGuide.QuestMessage;
    // A Paragraph holds references, so its strings must outlive it; these belong to the display
    // database.
    Paragraph done{hints.AlreadyDone, hints.AlreadyDoneFont, hints.AlreadyDoneColor};
    Paragraph later{hints.NotProprietyQuestLevel, hints.NotProprietyQuestLevelFont, hints.NotProprietyQuestLevelColor};
    Relayout(L"$UI.Global.PlayGuide.Quest_Title$", L"AdventureBackdrop/QuestIcon04",
        mark == QuestSystem::NoMark ? done : later, {hints.HelpText, hints.HelpTextFont, hints.HelpTextColor});
}

void PlayGuideWindow::Relayout(const std::wstring& title, const std::wstring& image, Paragraph lead, Paragraph detail) {
    View back = At(L"/BackImage"), leadText = back.At(L"/LeadText"), detailText = At(L"/DetailText");
    // Fonts are set before the lead is measured, since its height depends on them.
    for (auto [part, paragraph] : {std::pair(leadText, lead), {detailText, detail}}) {
        part.SetProperty(L"Font", LocalizeText(paragraph.font));
        part.SetProperty(L"TextColour", LocalizeText(paragraph.color));
    }
    GetRoot().SetText(LocalizeText(title));
    back.At(L"/Image").SetImage(image);
    leadText.SetText(LocalizeText(lead.text));
    // A short lead still gets 48 units: a text 30 high makes the backdrop 48 + 14 = 62, one 60
    // high makes it 74.
    back.SetSize(back.GetSize().x, std::max(leadText.GetTextHeight(), 48.f) + 14);

    Column column(46);
    column.Add(back, 0);
    column.AddText(detailText, LocalizeText(detail.text), 10);
    GetRoot().SetSize(GetRoot().GetSize().x, column.GetBottom() + 54);
    Show();
}

ActivityMsgBox::ActivityMsgBox(StageGUIBase& gui)
    : StageDialog(gui, L"MsgActivityWindow",
          {
              {L"/Ok.Button", On::Click, [this] { Hide(); }},
              {L"/LeftArrowButton", On::Click, [this] { Turn(-1); }},
              {L"/RightArrowButton", On::Click, [this] { Turn(1); }},
          }) {
    Hear(state.inventory.uses[L"MsgActivity"], [this](const HeldItem& item) { OnShow(item.stack.info->Id.text); });
}

void ActivityMsgBox::OnShow(const std::wstring& key) {
    const auto* message = Find(DisplayDatabase::Instance().MsgActivityItemInfos, key);
    if (!message) return Log(Level::Trace, L"[%s] 해당하는 Key값을 가진 ActivityMsg가 없습니다.", key);
    // An empty list must not get through: Refresh reads pages[page], and the clamp in Turn needs
    // at least one page.
    if (message->MsgList.empty()) return;
    pages = message->MsgList;
    // A page kept from a longer text could lie beyond the end of this one.
    page = 0;
    GetRoot().SetText(LocalizeText(message->MainTitle));
    Show();
}

void ActivityMsgBox::Turn(int step) {
    // The ends hold instead of wrapping: with three pages, a step on from page 2 stays at 2, and a
    // step back from 0 stays at 0.
    page = std::clamp(page + step, 0, int(pages.size()) - 1);
    Invalidate();
}

void ActivityMsgBox::Refresh() {
    Column(4).AddText(At(L"/Msg/Text"), LocalizeText(pages[page]), 0);
    At(L"/Msg").SetValue(0);
    // The page number counts from zero, so page 0 of three reads 1/3.
    At(L"/Count").SetText(Format(L"%d/%d", page + 1, pages.size()));
}

}
