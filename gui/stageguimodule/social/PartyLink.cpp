/*
 * Passes news between the party room, held in windows.party, and the state of the current stage.
 * Changes of the local player go out through TellOfPlayer, and in a square the room's members come
 * back through ShowRoomMembers. Requests from the windows become stage commands or destinations
 * for the listener. The constructor enters the stage and the destructor leaves it.
 */
#include "gui/stageguimodule/social/PartyLink.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/core/Community.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Text = const std::wstring&;

PartyLink::PartyLink(StageGUIBase& gui, PartyGUI& windows, TimedQuestions& questions)
    : Feature(gui.state), gui(gui), windows(windows), messenger(GetMessenger()) {
    Hear(state.player.changed, [this] { TellOfPlayer(); });
    Hear(party.changed, [this] { ShowRoomMembers(); });
    Hear(windows.startGameRequested, [&] { gui.ProcessCommand(L"SelectStage"); });
    Hear(windows.pvpChannelsRequested, [&] { gui.ProcessCommand(L"SelectPvP"); });
    Hear(windows.inviteRequested, [&] { gui.ProcessCommand(L"InputParty"); });
    // No late action is given, so silence for fifteen seconds answers no.
    Hear(party.invited, [&](Text inviter) {
        questions.Ask({Message(L"Party_Ask_InviteParty", {{L"Runtime.Inviter", inviter}}),
            [this] { party.AnswerInvite(true); }, [this] { party.AnswerInvite(false); }});
    });
    Hear(party.createStage, [&](const auto& stage, Text password) {
        gui.listener.GoTo({Destination::NewStage, password, stage});
    });
    Hear(party.joinStage, [&](Text password) { gui.listener.GoTo({Destination::OpenStage, password}); });
    // This captures the link, but the party lives longer, so the destructor has to clear it.
    party.isReadyImpossible = [this] { return state.store.IsOwn(); };

    Hear(gui.commands[L"PartyList"], [&](Text) {
        windows.ToggleListWindow();
        windows.ShowRoomWindow(true);
    });
    Hear(gui.commands[L"PartyKick"], [this](Text name) { SendAway(name); });
    Hear(gui.commands[L"Community"], [this](Text) {
        if (messenger.IsMessengerVisible()) messenger.HideMessenger();
        else messenger.ShowMessenger();
    });
    Hear(gui.commands[L"SelectStage"], [&](Text) { windows.CloseWindows(); });

    windows.EnterStage(state.place.GetGameType());
    if (!state.place.spectator) messenger.WatchFriends();
}

PartyLink::~PartyLink() {
    // Set before LeaveStage, so that a change of the party on the way out no longer writes to the
    // state.
    leaving = true;
    party.isReadyImpossible = {};
    windows.LeaveStage();
}

void PartyLink::TellOfPlayer() {
    const LocalPlayerData& own = state.player;
    if (!own.IsCreated()) return;
    party.SetLocalPlayer({.classType = own.classType,
        .level = own.level,
        .pvpLevel = own.pvpLevel,
        .lives = own.lives,
        .pcRoom = own.pcRoom,
        .licenses = own.stageLicenses});
}

void PartyLink::ShowRoomMembers() {
    if (leaving || !state.place.IsSquare()) return;
    state.party.isReadyInRoom = party.IsReady();
    state.party.isRoomMaster = party.IsMaster();
    std::vector<Party::Member> others;
    for (const auto& [name, player] : party.GetPlayers())
        if (name != party.GetLocalPlayer().name)
            others.push_back({0, name, player.classType, player.level, player.lives, player.pcRoom, player.licenses});
    state.party.SetRoomMembers(std::move(others));
}

void PartyLink::SendAway(Text name) {
    // Holds its own copy of the name, as the box may be answered after the caller's string is
    // gone.
    auto kick = [this, name] { party.RequestKickPartyPlayer(name); };
    if (!party.GetPlayers().contains(name)) {
        // Without a party of one's own the command ends here with no message.
        if (party.IsJoined()) state.notices.Box(L"Stage_VoteKick_HaveNotPlayerFromParty");
    } else if (party.IsMaster()) gui.Ask(Message(L"Party_Ask_KickPlayer", {{L"Runtime.UserName", name}}), kick);
    else kick(); // tells the player that only the master may
}

}
