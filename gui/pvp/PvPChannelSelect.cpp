/*
 * Lets the player choose a PvP channel and hands the choice to the listener as a destination. The
 * work starts from the window's own shown and hidden events, so it is done whoever makes the
 * window visible. The rows come from the session's list of channels and are built again whenever
 * placesListed is signalled. The join button is enabled only while a row is selected.
 */
#include "gui/pvp/PvPChannelSelect.h"

#include "gui/core/GUIManager.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/StageClient.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

static bool IsInStage() { return Net::ClientHolder::Instance().GetStageClient().IsConnected(); }

PvPChannelSelect::PvPChannelSelect(IPvPGUI::IEventListener& listener, std::function<void()> chooseSquare)
    : Dialog(L"PvPChannelSelect",
          {
              {L"", On::Shown, [this] { OnShown(); }},
              {L"", On::Hidden, [this] { OnHidden(); }},
              {L"", On::Accept, [this] { PushJoinChannel(); }},
              {L"/JoinChannel", On::Click, [this] { PushJoinChannel(); }},
              {L"/ChannelList", On::Change, [this] { ShowChoice(); }},
              {L"/Refresh", On::Click, [&listener] { listener.RefreshChannelList(); }},
              {L"/Exit", On::Click, [this, chooseSquare] { IsInStage() ? Hide() : chooseSquare(); }},
          }),
      listener(listener), rows(At(L"/ChannelList"), L"PvPChannelRow.layout",
                              {{L"", On::DoubleClick, [this](const std::wstring&) { PushJoinChannel(); }}}) {}

// Being in a stage decides how the window can be left: there it has a close button and the exit
// button just hides it. Otherwise the exit button leads to the choice of a square.
void PvPChannelSelect::OnShown() {
    bool inStage = IsInStage();
    At(L"/__auto_closebutton__").SetVisible(inStage);
    At(L"/Exit").SetText(LocalizeText(
        inStage ? L"$UI.PvP.Button.PvPChannelSelect_Exit$" : L"$UI.PvP.Button.PvPChannelSelect_SelectSquare$"));
    At(L"/Exit").SetTooltip(LocalizeText(inStage ? L"$UI.Tooltip.PvPmode_ChannelSelect_Out_Button$"
                                                 : L"$UI.Tooltip.PvPmode_ChannelSelect_SquareSelect_Button$"));
    rows.Unselect();
    ShowModal();
    // Connected before the refresh is requested, so that the answer finds its handler. Until it
    // comes, the list that the session already holds is shown.
    heard = GUIManager::Instance().GetSession().placesListed.Connect([this] { ShowChannels(); });
    ShowChannels();
    listener.RefreshChannelList();
}

void PvPChannelSelect::OnHidden() {
    heard.reset();
    Hide(); // ends the modal state, whoever hid it
}

void PvPChannelSelect::ShowChannels() {
    const auto& channels = GUIManager::Instance().GetSession().pvpChannels;
    rows.Show(channels, &PvpChannelInfo::Name, [](View row, const PvpChannelInfo& channel) {
        auto pieces = StringUtil::Split(channel.Name, L'.');
        row.At(L"/Hierarchy").SetText(pieces.size() > 1 ? pieces[0] : L"");
        // The comparison serves as index 0 or 1. "Low.3" shows "Low" as hierarchy and "3" as name
        // at 100, while "Free" leaves the hierarchy empty and puts "Free" at 10.
        row.At(L"/Name").SetText(pieces[pieces.size() > 1]);
        row.At(L"/Name").SetPosition(pieces.size() > 1 ? 100 : 10, 0);
        // A MinLevel of zero means that there is no limit. Levels 5 to 10 are shown as "05-10".
        row.At(L"/LevelLimit")
            .SetText(channel.MinLevel ? Format(L"%02d-%02d", channel.MinLevel, channel.MaxLevel)
                                      : LocalizeText(L"$UI.PvP.Label.PvPChannelSelect_NoLevelLimitText$"));
    });
    // Building the rows anew can change what is selected, so the button is brought into line.
    ShowChoice();
}

void PvPChannelSelect::ShowChoice() { At(L"/JoinChannel").SetEnabled(rows.GetSelected().has_value()); }

// Also reached by a double click and by the accept key, which the disabled button does not stop,
// hence the test for a selection.
void PvPChannelSelect::PushJoinChannel() {
    if (auto channel = rows.GetSelected()) listener.GoTo({Destination::Channel, *channel});
}

}
