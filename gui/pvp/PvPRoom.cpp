/*
 * Shows the room that the player is in and turns his clicks into requests to the listener. Nothing
 * here changes the room: a click sends a request, and the window follows when RefreshRoom is
 * called after the room has changed. The buttons are enabled or disabled by the same state that
 * Start and ChangeTeam check once more when they are clicked. While a game runs, SetGameRunning
 * can disable the window as a whole.
 */
#include "gui/pvp/PvPRoom.h"

#include "base/Log.h"
#include "gui/pvp/Prompts.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

// Indexed by BlueTeam and RedTeam, so the entries must stand in the order of those values.
constexpr struct {
    const wchar_t *list, *button, *bar;
} Teams[] = {{L"/BlueTeam", L"/BlueTeamButton", L"Ring/bar-blue"}, {L"/RedTeam", L"/RedTeamButton", L"Ring/bar-red"}};

static void SetCaption(View button, const std::wstring& text, const std::wstring& tooltip) {
    button.SetText(LocalizeText(L"$UI.PvP.Button.PvPRoom_" + text + L'$'));
    button.SetTooltip(LocalizeText(L"$UI.Tooltip.PvPmode_WaitingRoom_" + tooltip + L"_Button$"));
}

// The spectator button works both ways: it makes a player a spectator, and a spectator a member of
// a team with a free place. If there is none, ChangeTeam gets an empty value and reports that the
// teams are full.
PvPRoom::PvPRoom(View parent, const Room& room, IPvPGUI::IEventListener& listener, UserMenu showMenu,
    std::function<void()> openRoomChange)
    : Dialog(L"PvPRoom",
          {
              {L"/StartButton", On::Click, [this] { Start(); }},
              {L"/TeamChangeButton", On::Click, [this] { OnTeamChangeButton(); }},
              {L"/SpectatorButton", On::Click,
                  [this, &room] { ChangeTeam(room.GetLocal().team == Spectator ? room.FindFreeTeam() : Spectator); }},
              {L"/RoomInfoChangeButton", On::Click, openRoomChange},
          },
          parent),
      room(room), listener(listener) {
    // The lists are appended in this order and later found by lists[team], so blue has to come
    // before red.
    for (uint32_t team : {BlueTeam, RedTeam}) {
        lists.emplace_back(At(Teams[team].list), L"PvpMemberRow.layout",
            std::vector<RowList<std::wstring>::Binding>{{L"", On::RightClick, showMenu}});
        At(Teams[team].button).Bind(On::Click, [this, team] { ChangeTeam(team); });
    }
}

void PvPRoom::Hide() {
    CloseQuestions();
    // A game may have left the window disabled, and it would still be so the next time it is
    // shown.
    GetRoot().SetEnabled(true);
    Dialog::Hide();
}

void PvPRoom::RefreshRoom() {
    const PvpRoomInfo& info = room.info;
    // Members include the spectators, so these are subtracted to count the players. With 7
    // members, 2 of them watching, and 4 places in each team, the line says 5/8 players.
    size_t spectators = room.GetTeam(Spectator).size();
    // The title is added outside of LocalizeText, so what a player has written is not read as a
    // text key.
    At(L"/InfoBack/Info")
        .SetText(LocalizeText(Format(
                     L"[%d$UI.PvP.Label.PvPRoom_RoomNumberCount$][%d/%d$UI.PvP.Label.PvPRoom_NumberOfMemeber$][%d/%d] ",
                     info.Id, room.members.size() - spectators, 2 * info.MaxNumberOfMembersPerTeam, spectators,
                     info.MaxNumberOfSpectator)) +
                 info.Title + LocalizeText(info.IsPrivateRoom ? L" $UI.PvP.Label.PvPRoom_SecretRoom$" : L""));
    bool watches = room.GetLocal().team == Spectator;
    if (watches) SetCaption(At(L"/SpectatorButton"), L"JoinPvP", L"JoinGameTeam");
    else SetCaption(At(L"/SpectatorButton"), L"Spectator", L"JoinSpectatorTeam");
    // Teams cannot be picked by a spectator, who enters by his own button, nor in a room with
    // random teams.
    for (const wchar_t* button : {L"/TeamChangeButton", Teams[BlueTeam].button, Teams[RedTeam].button})
        At(button).SetEnabled(!watches && !info.IsRandomTeam);
    At(L"/RoomInfoChangeButton").SetEnabled(room.IsOwner());
    for (uint32_t team : {BlueTeam, RedTeam}) ShowTeam(team);
    ShowStartButton();
}

void PvPRoom::ShowTeam(uint32_t team) {
    View button = At(Teams[team].button);
    // The bar image is set for all four states, so that the colour does not change when the button
    // is pressed or disabled.
    for (const wchar_t* state : {L"NormalImage", L"HoverImage", L"PushedImage", L"DisabledImage"})
        button.SetProperty(state, room.info.IsRandomTeam ? L"Ring/bar-random" : Teams[team].bar);
    button.At(L"/Arrow").SetAlpha(room.info.IsRandomTeam || room.GetLocal().team == Spectator ? 0.3f : 1);

    auto getName = [](const Room::Member& member) { return member.user.CharacterName; };
    // Only one state fits in a row: playing comes before owner, and owner before ready. The owner
    // is therefore not marked as ready.
    lists[team].Show(room.GetTeam(team), getName, [this](View row, const Room::Member& member) {
        auto setState = [&](const wchar_t* text, uint32_t color) {
            row.At(L"/State").SetText(LocalizeText(text));
            row.At(L"/State").SetColor(color);
        };
        FillUserRow(row, member.user);
        if (room.IsPlaying()) setState(L"$UI.PvP.Label.PvPRoom_PlayingGame$", 0xFFFF6318);
        else if (member.user.CharacterName == room.info.Owner)
            setState(L"$UI.PvP.Label.PvPRoom_RoomOwner$", 0xFFFDD06D);
        else setState(member.ready ? L"$UI.PvP.Label.PvPRoom_Ready$" : L"", 0xFF66A2FF);
    });
}

// The cases are tried from top to bottom, and their order matters. A spectator who does not own
// the room can only enter a running game, so his button is disabled before it starts. An owner who
// watches falls through to the owner's case and can still start the game. The rest switch between
// ready and not ready.
void PvPRoom::ShowStartButton() {
    auto show = [button = At(L"/StartButton")](const wchar_t* text, const wchar_t* tooltip, bool enabled = true) {
        SetCaption(button, text, tooltip);
        button.SetEnabled(enabled);
    };
    Room::Member local = room.GetLocal();
    if (local.team == Spectator && (room.IsPlaying() || !room.IsOwner()))
        show(L"SpectatorStart", L"SpectatorGameStart", room.IsPlaying());
    else if (room.IsPlaying() && room.IsBattleGround()) show(L"Start", L"GameStart");
    else if (room.IsOwner()) show(L"Start", L"GameStart", room.AreTeamsBalanced() && room.AreAllReady());
    else if (local.ready) show(L"CancelReady", L"ReadyCancel");
    else show(L"Ready", L"Ready");
}

// One button with several meanings, told apart by the state at the time of the click. During a
// game it lets spectators enter, and in a battle ground everybody. Before it, those who do not own
// the room send the same Ready call whether the button says ready or cancel. The owner is told the
// first reason why the game cannot start.
void PvPRoom::Start() {
    if (room.IsPlaying()) {
        if (room.GetLocal().team == Spectator || room.IsBattleGround()) listener.IntrusiveGame();
    } else if (!room.IsOwner()) listener.Ready();
    else if (!room.AreTeamsBalanced()) ShowPvpError(L"StartGame_MemberMismatched");
    else if (!room.AreAllReady()) ShowPvpError(L"StartGame_NotReady");
    else if (room.info.Map.StageGroupHash) listener.StartGame(room.info.Map);
    else if (auto map = room.GetAvailableRandomMap()) listener.StartGame(*map);
    else ShowPvpError(L"StartGame_MapSelectionFailed");
}

// No team: both are full.
void PvPRoom::ChangeTeam(std::optional<uint32_t> team) {
    // The first obstacle found is the one reported. A player who is ready must cancel that before
    // he changes, but the owner and spectators are exempt. Asking for the team that he is already
    // in does nothing.
    Room::Member local = room.GetLocal();
    if (room.IsPlaying() && !room.IsBattleGround()) ShowPvpError(L"Room_GameStarted");
    else if (local.ready && local.team != Spectator && !room.IsOwner()) ShowPvpError(L"ChangeTeam_GotReady");
    else if (!team) ShowPvpError(L"ChangeTeam_Full");
    else if (team != local.team) listener.ChangeTeam(*team);
}

void PvPRoom::OnTeamChangeButton() { ChangeTeam(room.GetLocal().team == BlueTeam ? RedTeam : BlueTeam); }

void PvPRoom::SetGameRunning(bool running) {
    Log(Level::Info,
        running ? L"PvpRoom::SetGameStarted() - Disable window " : L"PvpRoom::MissionCleared() - Enable window ");
    // Spectators, and everybody in a battle ground, can enter a game that is under way, so they
    // need the start button while it runs. For others the window stays disabled until this is
    // called with false or the window is hidden.
    GetRoot().SetEnabled(!running || room.GetLocal().team == Spectator || room.IsBattleGround());
}

// Repeated calls do not pile up boxes: while the question is shown, another call changes nothing.
void PvPRoom::AskIntrusiveJoin() {
    if (Boxes().IsShown(intrusionBox)) return;
    auto box = IntrusionQuestion([this] { listener.IntrusiveGame(); });
    box.seconds = 10;
    box.place = {0, -110}; // off the button below
    intrusionBox = Ask(box);
}

}
