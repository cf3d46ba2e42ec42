/*
 * Opens a menu on a right click on a player and closes it when that player is removed or starts
 * shopping. Show works out from the place and the party which items are enabled, and the items act
 * through stage commands, the community or the trade state. The target and the menu's number are
 * remembered together, so the handlers react to that player alone.
 */
#include "gui/stageguimodule/social/PlayerContextMenu.h"

#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/item/TradeState.h"
#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

PlayerContextMenu::PlayerContextMenu(StageGUIBase& gui) : Feature(gui.state), gui(gui) {
    Hear(gui.clicked, [this](const WorldClick& click) {
        const PlayerData* player = state.objects.FindPlayer(click.player);
        if (click.button != Event::RightButton || !player) return;
        // In a square the local player gets a menu too, for leaving the party.
        if (state.place.IsSquare() || !state.objects.IsLocal(click.player)) Show(*player, click.position);
    });
    Hear(state.objects.removed, [this](const ObjectData& object) {
        if (object.serial == target) GUIManager::Instance().HideContextMenu(menu);
    });
    Hear(state.objects.playerChanged, [this](const PlayerData& player) {
        if (player.serial == target && player.shopping) GUIManager::Instance().HideContextMenu(menu);
    });
}

void PlayerContextMenu::Show(const PlayerData& player, Math::Vector2 place) {
    GUIManager& manager = GUIManager::Instance();
    // Copied, since the commands run later, when the player may be gone.
    const std::wstring name = player.name;
    const uint32_t serial = target = player.serial;
    bool other = !state.objects.IsLocal(serial), peaceful = other && !state.place.IsPvp();
    // Outside a square nobody counts as a stranger, so Kick is listed for every other player there
    // and Invite is disabled.
    bool stranger = other && state.place.IsSquare() && !state.party.Find(name);

    std::vector<ContextMenuItem> items;
    auto add = [&](const wchar_t* label, const wchar_t* tooltip, bool enabled, std::function<void()> command) {
        items.push_back({Locale::LocalizeText(Format(L"$UI.Stage.DlgButton.BtnSelectChar_%s$", label)), command,
            enabled, Locale::LocalizeText(Format(L"$UI.Tooltip.ClickMouseRight_%s$", tooltip))});
    };
    auto command = [this, name](const wchar_t* word) {
        // For Ann, the word PartnerInfo gives the line "PartnerInfo Ann".
        return [this, line = word + (L' ' + name)] { gui.ProcessCommand(line); };
    };
    add(L"Quit", L"LeaveParty", !other && GetParty().IsJoined(), [&manager] { GetParty().LeaveParty(); });
    add(L"ViewInfo", L"AnotherPlayerInfo", other, command(L"PartnerInfo"));
    add(L"Follow", L"FollowAnotherPlayer", false, [] {});
    add(L"AddFriend", L"AddFriend", other, [&manager, name] { GetMessenger().AddFriend(name); });
    add(L"InviteGuild", L"InviteGuild", peaceful && GetGuild().CanInvite(), command(L"InviteGuild"));
    // Enabled at once in a square, elsewhere only if CanVoteKick agrees, and never in PvP.
    if (other && !stranger)
        add(L"Kick", L"KickPlayer", peaceful && (state.place.IsSquare() || state.party.CanVoteKick()),
            [this, name] { Kick(name); });
    add(L"Invite", L"InviteParty", stranger, command(L"InviteParty"));
    add(L"OfferTrade", L"RequestTrade", peaceful, [this, serial] { state.trade.RequestTrade(serial); });
    add(L"Whisper", L"Whisper", other, [&manager, name] { GetMessenger().startWhisper(name); });
    menu = manager.ShowContextMenu(name, items, place.x, place.y);
}

void PlayerContextMenu::Kick(const std::wstring& name) {
    // The command ends in PartyLink, which turns to the party room, while on other stages the
    // party has to vote.
    if (state.place.IsSquare()) gui.ProcessCommand(L"PartyKick " + name);
    else state.party.RequestVoteKick(name);
}

}
