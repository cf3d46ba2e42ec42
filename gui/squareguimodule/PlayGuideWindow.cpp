/*
 * Shows a guide letter for a new level, or a hint for a quest mark, in one window that Relayout
 * fits to its texts. A level-up stores its level in the session's hero, outside the window.
 * ShowLetter runs on a level-up and when the player's own object is added, and takes the level out
 * again in a square. The quest hint needs no waiting and is shown as soon as its command arrives.
 */
#include "gui/squareguimodule/PlayGuideWindow.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/QuestSystem.h"
#include "gui/core/Column.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText, MirvoBase::DisplayDatabase;

PlayGuideWindow::PlayGuideWindow(StageGUIBase& gui)
    : StageDialog(
          gui, L"MirvoPlayGuide", {{L"/OK.Btn", On::Click, [this] { Hide(); }}, {L"", On::Yes, [this] { Hide(); }}}) {
    Hear(state.objects.added, [this](const ObjectData& object) {
        if (state.objects.IsLocal(object.serial)) ShowLetter();
    });
    Hear(state.objects.levelUp, [this](const PlayerData& player, bool story) {
        // Other players' level-ups and those without the story flag bring no letter.
        if (!story || !state.objects.IsLocal(player.serial)) return;
        // The slot holds one level: if levels 5 and 6 both have letters and are reached outside a
        // square, 6 is the one shown.
        if (DisplayDatabase::Instance().PlayGuide.Letters.contains(uint8_t(player.level)))
            state.session.hero.pendingLetter = uint8_t(player.level);
        ShowLetter();
    });
    Hear(gui.commands[L"QuestGuide"], [this](const std::wstring& mark) { ShowQuestGuide(StringUtil::ToInt(mark)); });
}

// A letter waits until the player is in a square.
void PlayGuideWindow::ShowLetter() {
    if (!state.place.IsSquare()) return;
    // Read and cleared in one step, and only past the square check, so that a letter can wait but
    // is not repeated.
    auto level = std::exchange(state.session.hero.pendingLetter, std::nullopt);
    const auto* letter = level ? Find(DisplayDatabase::Instance().PlayGuide.Letters, *level) : nullptr;
    if (!letter) return;
    Relayout(letter->Letter_Title, L"AdventureBackdrop/QuestIcon02",
        {letter->Letter_LeadMessage, letter->Letter_LeadMessageFont, letter->Letter_LeadMessageColor},
        {letter->Letter_DetailMessage, letter->Letter_DetailMessageFont, letter->Letter_DetailMessageColor});
}

void PlayGuideWindow::ShowQuestGuide(int mark) {
    if (mark != QuestSystem::NoMark && mark != QuestSystem::Later && mark != QuestSystem::NextLevel) return;
    const auto& hints = DisplayDatabase::Instance().PlayGuide.QuestMessage;
    Paragraph done{hints.AlreadyDone, hints.AlreadyDoneFont, hints.AlreadyDoneColor};
    // Later and NextLevel share this paragraph; NoMark takes the one above.
    Paragraph later{hints.NotProprietyQuestLevel, hints.NotProprietyQuestLevelFont, hints.NotProprietyQuestLevelColor};
    Relayout(L"$UI.Global.PlayGuide.Quest_Title$", L"AdventureBackdrop/QuestIcon04",
        mark == QuestSystem::NoMark ? done : later, {hints.HelpText, hints.HelpTextFont, hints.HelpTextColor});
}

// The paragraphs refer to strings owned elsewhere and are used up before the method returns.
void PlayGuideWindow::Relayout(const std::wstring& title, const std::wstring& image, Paragraph lead, Paragraph detail) {
    View back = At(L"/BackImage"), leadText = back.At(L"/LeadText"), detailText = At(L"/DetailText");
    for (auto [part, paragraph] : {std::pair(leadText, lead), {detailText, detail}}) {
        part.SetProperty(L"Font", LocalizeText(paragraph.font));
        part.SetProperty(L"TextColour", LocalizeText(paragraph.color));
    }
    GetRoot().SetText(LocalizeText(title));
    back.At(L"/Image").SetImage(image);
    leadText.SetText(LocalizeText(lead.text));
    // Measured after font and text are set; 48 is the least height counted, so a lead 20 high
    // still gives 62.
    back.SetSize(back.GetSize().x, std::max(leadText.GetTextHeight(), 48.f) + 14);

    Column column(46);
    column.Add(back, 0);
    column.AddText(detailText, LocalizeText(detail.text), 10);
    // The window grows with its detail text: a column ending at 300 makes it 354 high, while the
    // width stays.
    GetRoot().SetSize(GetRoot().GetSize().x, column.GetBottom() + 54);
    // To the left of the hero and his lesson, but a person's quests stay readable.
    bool listsQuests = gui.GetRoot().Find(L"/NpcQuestListWindow").IsOnScreen();
    // Each pair is a share of the parent and an offset: in a parent 1280 wide, x is 640 - 160 =
    // 480 beside the quest list and 640 - 492 = 148 without it.
    GetRoot().SetProperty(L"Position", listsQuests ? L"{{0.5,-160},{0,215}}" : L"{{0.5,-492},{0,215}}");
    Show();
}

}
