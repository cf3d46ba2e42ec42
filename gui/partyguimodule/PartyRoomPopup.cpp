/*
 * Shows the room that the player is in, with its members, its chat and the buttons that suit the
 * player's state. The buttons pass their actions to PartyGUI or its party and don't change the
 * display themselves. Fill redraws title, room facts, member rows and buttons from the data it is
 * given, so it has to be called again after a change. The chat is separate from this: Fill leaves
 * its lines alone.
 */
#include "gui/partyguimodule/PartyRoomPopup.h"

#include "gui/core/PartyLabels.h"
#include "gui/partyguimodule/PartyGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The member list and the chat are both built on body, so body has to stay declared before them.
// The handlers refer to gui, which must outlive the popup.
PartyRoomPopup::PartyRoomPopup(PartyGUI& gui)
    : RollUpDialog(L"PartyRoomWindow", {{L"/Body/StartGame.Button", On::Click,
                                            [&] {
                                                // The game is requested only if the party agrees
                                                // that it can start.
                                                if (gui.party.CanStartGame(true)) gui.startGameRequested();
                                            }},
                                           {L"/Body/ReadyGame.Button", On::Click, [&] { gui.party.SetReady(true); }},
                                           {L"/Body/CancelReady.Button", On::Click, [&] { gui.party.SetReady(false); }},
                                           {L"/Body/QuitParty.Button", On::Click, [&] { gui.party.LeaveParty(); }},
                                           {L"/Body/RequestReady.Button", On::Click, [&] { gui.party.RequestReady(); }},
                                           {L"/Body/ChangeInfo.Button", On::Click, [&] { gui.OpenChangeWindow(); }},
                                           {L"/Body/Invite.Button", On::Click, [&] { gui.inviteRequested(); }},
                                           {L"/Close", On::Click, [this] { Hide(); }}}), // Esc leaves it open
      members(body.At(L"/MemberList.ItemListBox"), L"PartyPlayerRow.layout",
          {{L"", On::RightClick, [&](const std::wstring& name) { gui.ShowPlayerOptions(name); }}}),
      chat(GetRoot(), body, GetRoot().GetSize(), {GetRoot().GetSize().x, 2000},
          [&](const std::wstring& typed) { gui.party.SendRoomChat(typed); }) {
    // Tab throws away the unsent text and gives the keyboard back.
    chat.input.Bind(On::Tab, [this] {
        chat.input.SetText(L"");
        ReleaseKeyboard();
    });
}

void PartyRoomPopup::SetTitle(const std::wstring& title, const std::wstring& facts) {
    constexpr float Margins = 62;
    View bar = At(L"/__auto_titlebar__");
    // Only the title is shortened; the facts are measured first and added whole. In a bar 400 wide
    // with facts of 80, the title gets 400 - 62 - 80 = 258.
    GetRoot().SetText(bar.Shorten(title, bar.GetSize().x - Margins - bar.GetTextWidth(facts)) + facts);
    // The tooltip holds the full title, since the bar may show only part of it.
    bar.SetTooltip(title);
}

void PartyRoomPopup::Fill(const CommunityRoomInfo& room, const std::vector<std::wstring>& names,
    const PartyPlayerRegistry& players, PlayerInfo::State own) {
    // The count comes from the room and not from the rows below, so the title can say 4 while
    // fewer members are listed.
    SetTitle(room.title, Format(L"[%s][%d/%d]", GetPartyCategoryLabel(room.category), room.userCount, room.maxUsers));
    body.At(L"/SecretRoom.Image").SetAlpha(room.locked ? 1 : 0.15f);
    body.At(L"/RoomKey.Text").SetText(room.key);
    body.At(L"/LevelLimit.Label").SetVisible(room.HasLevelLimit());
    body.At(L"/LevelLimit.Text").SetText(room.HasLevelLimit() ? Format(L"%d~%d", room.lowLevel, room.highLevel) : L"");

    // The names decide who is listed, and the registry supplies the details. A name that the
    // registry doesn't have yet is left out, and the filter must come first because getPlayer
    // expects an entry.
    auto isKnown = [&](const std::wstring& name) { return players.contains(name); };
    auto getPlayer = [&](const std::wstring& name) { return players.at(name); };
    auto listed = names | std::views::filter(isKnown) | std::views::transform(getPlayer);
    // The first three cells are filled as in the preview window; only the state is added here.
    members.Show(listed, &PlayerInfo::name, [](View row, const PlayerInfo& player) {
        FillPlayerRow(row, player);
        row.At(L"/State").SetText(GetPartyRoomStateLabel(player.state));
    });
    // The master can invite, start the game and ask the others to be ready. The others see one
    // button at a time: ReadyGame while not ready, CancelReady once ready. In a state other than
    // these three, all five are hidden.
    for (auto button : {L"/Invite.Button", L"/StartGame.Button", L"/RequestReady.Button"})
        body.At(button).SetVisible(own == PlayerInfo::Master);
    body.At(L"/ReadyGame.Button").SetVisible(own == PlayerInfo::NotReady);
    body.At(L"/CancelReady.Button").SetVisible(own == PlayerInfo::Ready);
}

}
