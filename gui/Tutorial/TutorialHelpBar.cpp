/*
 * Keeps a button for each help that is offered and not yet read, and the window that shows its
 * pages. AddHelp records a help in the table, adds its button and lets a flash play there first;
 * Update then places the buttons and decides which are seen. A click leads through Open to
 * SetHelp. Hiding the window through Hide, or a right click on the button, ends in Complete, which
 * removes the button and marks the help in the table.
 */
#include "gui/Tutorial/TutorialHelpBar.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/core/Column.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

constexpr uint32_t Left = 0, Centre = 1, Bottom = 2;
constexpr size_t MostButtons = 3; // at once; older ones come when these are read

TutorialHelpWindow::TutorialHelpWindow(View parent, std::function<void(int)> closed)
    : Dialog(L"MirvoTutorialHelp",
          {
              {L"/Minimize", On::Click, [this] { Minimize(); }},
              {L"", On::Escape, [this] { Minimize(); }},
              {L"/LeftArrowButton", On::Click, [this] { Turn(-1); }},
              {L"/RightArrowButton", On::Click, [this] { Turn(1); }},
          },
          parent),
      closed(std::move(closed)) {
    At(L"/__auto_closebutton__").SetTooltip(LocalizeText(L"$UI.Tutorial.HelpTutorial.CloseButtonTooltip$"));
}

// Only the record's address is kept, so the record must outlive its use here. Turn(0) fills the
// page without moving on, and needs help and page to be set before it.
void TutorialHelpWindow::SetHelp(const MirvoBase::Info::HelpTutorial& record, int index) {
    help = &record;
    helpIndex = index;
    page = 0;
    GetRoot().SetText(LocalizeText(help->MainTitle));
    Turn(0);
    Show();
}

// Minimize has to call Dialog::Hide by name: through this override it would count the help as read
// and remove its button.
void TutorialHelpWindow::Hide() {
    Dialog::Hide();
    closed(helpIndex);
}

void TutorialHelpWindow::Turn(int step) {
    // At least 1, since std::clamp needs an upper bound that isn't below the lower one; a record
    // without pages shows 1/1.
    int pages = std::max(int(help->Infos.size()), 1);
    page = std::clamp(page + step, 0, pages - 1);
    Column column(0);
    column.AddText(At(L"/Page/Heading"), LocalizeText(help->GetPageTitle(page)), 6);
    column.AddText(At(L"/Page/Text"), LocalizeText(help->GetPageText(page)), 6);
    At(L"/Count").SetText(Format(L"%d/%d", page + 1, pages));
    // On the first of 3 pages the neighbours are -1 and 1: a title is asked for both, but only the
    // right arrow is enabled.
    for (auto [arrow, other] : {std::pair(L"/LeftArrowButton", page - 1), {L"/RightArrowButton", page + 1}}) {
        At(arrow).SetTooltip(LocalizeText(help->GetPageTitle(other)));
        At(arrow).SetEnabled(other >= 0 && other < pages);
    }
}

TutorialHelpBar::TutorialHelpBar(StageGUIBase& gui)
    : Feature(gui.state), gui(gui), table(MirvoBase::DisplayDatabase::Instance().TutorialInfoTable),
      window(gui.GetRoot(), [this](int index) { Complete(index); }) {}

void TutorialHelpBar::ShowHelpButtons() {
    for (int index : table.GetCreatedHelpTutorials(hero)) AddButton(index);
}

void TutorialHelpBar::AddHelp(int index) {
    if (table.IsTutorialComplete(hero, table.Help, index)) return;
    // The place that Update will give the new button: with 5 there already it is min(5, 2) = 2,
    // the last of the three shown.
    Math::Vector2 at = GetButtonPosition(std::min(buttons.size(), MostButtons - 1));
    // Asked before AddCreatedHelpTutorial puts this help into the record.
    if (table.IsHelpHistoryEmpty(hero)) {
        constexpr uint32_t TailAtLeft = 1; // the balloon leaves room for a lesson's box
        constexpr float Tail = 24;
        // Button positions count from the middle of the screen, hence the 0.5. For a button at x
        // 100, y -60 and a height of 40 the offsets are 76 and -104.
        MirvoBase::Info::ToolTipInfo info{.Type = TailAtLeft,
            .Value = L"$UI.Tutorial.BasicTutorial.Help01b$",
            .ShowTime = -1,
            .Position = {{0.5f, at.x - Tail}, {0, at.y - table.ButtonHeight - 4}},
            .HorzAlignment = Left,
            .VertAlignment = Bottom};
        balloon = TutorialPopup::CreateTooltipDlg(info, gui.GetRoot());
    }
    table.AddCreatedHelpTutorial(hero, index);
    AddButton(index);
    at = at + Math::Vector2{0, table.FlashInterval.y}; // x is the middle of button and flash alike
    buttons.back()->flash.emplace(TutorialFlash::Info{table.ButtonFlashPath, 1, {{0, at.x}, {0, at.y}},
                                      {table.FlashSize, table.FlashSize}, Centre, Bottom, true},
        gui.GetRoot());
    hidden = false;
}

void TutorialHelpBar::AddButton(int index) {
    // Each Button is allocated by itself, so its Dialog stays where it is when the vector grows.
    auto& button =
        *buttons.emplace_back(new Button{index, Dialog(L"TutorialHelpButton",
                                                    {{L"", On::Click, [this, index] { Open(index); }},
                                                        {L"", On::RightClick, [this, index] { Complete(index); }}},
                                                    gui.GetRoot())});
    button.window.GetRoot().SendToBack(); // a window that lies there is in use
    if (const auto* help = table.FindTutorialInfo(index))
        button.window.GetRoot().SetTooltip(LocalizeText(help->MainTitle));
}

void TutorialHelpBar::Open(int index) {
    if (const auto* help = table.FindTutorialInfo(index)) window.SetHelp(*help, index);
    balloon.reset();
}

void TutorialHelpBar::Complete(int index) {
    std::erase_if(buttons, [index](const auto& button) { return button->index == index; });
    table.SetTutorialComplete(hero, table.Help, index);
    balloon.reset();
}

void TutorialHelpBar::CloseHelp() {
    hidden = true;
    window.Minimize();
    balloon.reset();
}

// From right to left, then in a new row above; counted from the middle of the screen's lower edge.
Math::Vector2 TutorialHelpBar::GetButtonPosition(size_t place) const {
    float pitch = table.ButtonInterval + table.ButtonHeight;
    // Half the screen's width turns an x counted from the middle into one from the left edge. With
    // a pitch of 50 and a room of 70, inRow is 1 + 1 = 2, so place 2 is column 0 of row 1. It is
    // at least 1, so the modulo never meets a zero.
    float room = table.ButtonInitPoint.x + GetScreen().GetSize().x / 2 - table.ButtonLimitPoint.x;
    size_t inRow = size_t(std::max(room / pitch, 0.f)) + 1;
    return table.ButtonInitPoint - Math::Vector2{float(place % inRow), float(place / inRow)} * pitch;
}

void TutorialHelpBar::Update(float seconds) {
    if (balloon) balloon->Update(seconds);
    // New buttons go to the end, so the oldest wait. Of 5, numbers 0 and 1 are hidden and 2 to 4
    // take places 0 to 2; when one of those is completed, number 1 comes in at place 0.
    size_t waiting = buttons.size() - std::min(buttons.size(), MostButtons);
    for (size_t number = 0; auto& button : buttons) {
        if (button->flash && button->flash->HasEnded()) button->flash.reset();
        const bool waits = number < waiting;
        Math::Vector2 at = GetButtonPosition(waits ? 0 : number - waiting);
        ++number;
        View view = button->window.GetRoot();
        if (std::exchange(button->position, at) != at)
            view.SetProperty(L"Position", Format(L"{{0,%g},{0,%g}}", at.x, at.y));
        // The button gives way to its flash and to its own open page; after Minimize, Shows is
        // false and the button is back.
        view.SetVisible(!hidden && !waits && !button->flash && !window.Shows(button->index));
    }
}

}
