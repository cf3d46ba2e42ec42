/*
 * Keeps one ScreenObject per serial in step with the game. Events add, relabel and remove entries
 * and start their timed parts; Update copies positions, visibility and ratios into them each frame
 * and then lets them arrange themselves. Labels and balloons are drawn in separate passes, both in
 * the same layers. Handlers look entries up through Find and pass over a serial that has none, so
 * events may come for objects that are not shown.
 */
#include "gui/stageguimodule/objects/ScreenObjects.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/ChatRules.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/core/Community.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

ScreenObjects::ScreenObjects(StageGUIBase& gui)
    : Feature(gui.state), gui(gui), largeFont(Setting(L"vorxengui", L"LargeCharacterFont", 0)) {
    Hear(state.objects.added, [this](const ObjectData& object) { Add(object); });
    Hear(state.objects.removed, [this](const ObjectData& object) { objects.erase(object.serial); });
    HearPlayers();

    Hear(state.store.signChanged, [this](uint32_t serial) { ShowSign(serial); });
    Hear(gui.clicked, [this](const WorldClick& click) {
        // FindSignAt gives 0 where there is no sign, so other clicks in the world do nothing here.
        if (uint32_t keeper = FindSignAt(click.position); keeper && click.button == Event::LeftButton)
            state.store.ListPlayerStore(keeper);
    });
    Hear(gui.commands[L"SwitchPartyDirectionDisplay"], [](const auto&) { ObjectDirectionDisplay::CycleMode(); });

    // Players over non-players, and the own one over all.
    auto draw = [this](auto render) {
        // The two tests add up to the layer: 0 for a non-player, 1 for another player, 2 for the
        // own one. Later layers cover earlier ones.
        for (int layer = 0; layer < 3; ++layer)
            for (auto& [serial, object] : objects)
                if (bool(state.objects.FindPlayer(serial)) + state.objects.IsLocal(serial) == layer) render(object);
    };
    Hear(gui.draw[StageGUIBase::Labels], [=] { draw([](ScreenObject& object) { object.RenderLabels(); }); });
    Hear(gui.draw[StageGUIBase::Balloons], [=, this] {
        // Calls are drawn relative to the feet of the watched player, or to the middle of the
        // screen when he has no entry.
        ScreenObject* viewer = Find(state.match.GetWatched());
        draw(
            [=](ScreenObject& object) { object.RenderOverlays(viewer ? viewer->feet : GetScreen().GetSize() * 0.5f); });
    });
}

void ScreenObjects::HearPlayers() {
    auto with = [this](uint32_t serial, auto act) {
        if (ScreenObject* object = Find(serial)) act(*object);
    };
    Hear(state.objects.playerChanged, [this](const PlayerData& player) { Relabel(player); });
    // A mark belongs to a whole guild, so every player of that guild is labelled anew.
    Hear(GetGuild().markChanged, [this](int guildId) {
        for (const PlayerData& player : state.objects.All<PlayerData>())
            if (player.guild && player.guild->GuildId == guildId) Relabel(player);
    });
    Hear(state.objects.levelUp, [=](const PlayerData& player, bool story) {
        if (story) with(player.serial, [](auto& object) { object.RunLevelUpAnimation(); });
    });
    Hear(state.objects.died, [=, this](const PlayerData& player, uint32_t) {
        const Database::Info::StageGroup& group = *state.place.group;
        // The countdown is for the own player alone, and just where the stage revives after a
        // count and he has lives left.
        if (state.objects.IsLocal(player.serial) && group.GhostRule == group.AfterCount && player.lives)
            with(player.serial, [](auto& object) { object.StartReviveCountdown(); });
    });
    Hear(state.objects.revived,
        [=](const PlayerData& player) { with(player.serial, [](auto& object) { object.reviveCount.reset(); }); });
    Hear(state.chat.spoke, [=](const ChatRules::Speech& speech) {
        with(speech.serial, [&](auto& object) { object.ShowChatBalloon(speech.text, speech.type); });
    });
    Hear(state.chat.called, [=](const ChatRules::Call& call) {
        // A negative number means a call without an icon. A new call replaces a running one and
        // starts its time again.
        if (call.icon >= 0)
            with(call.serial, [&](auto& object) { object.call.emplace(call.icon, call.overHead, call.atScreenEdge); });
    });
    Hear(state.chat.iconChanged, [=, this](uint32_t serial, ChatRules::Icon icon, bool shown) {
        with(serial, [&](auto& object) {
            if (!shown) object.icons.erase(icon);
            else if (object.icons.try_emplace(icon, icon).second) state.chat.TellIcon(icon);
        });
    });
}

ScreenObject* ScreenObjects::Find(uint32_t serial) {
    auto found = objects.find(serial);
    return found == objects.end() ? nullptr : &found->second;
}

std::wstring ScreenObjects::GetLook(const CharacterData& character) const {
    constexpr int OwnSide = -1, PlayersTeam = 1;
    auto look = [](const std::wstring& table, int index) -> std::wstring {
        // An index that the table lacks falls back to the common label font.
        auto* font = Kesk::Find(GetUiTable<StringIndexTable>(L"ui2/Stage/" + table + L".xml"), index);
        return font ? font->WString : L"ObjectNameLabel";
    };
    bool pvp = state.place.IsPvp(), spectator = state.place.spectator;
    // Whoever shares the player's team counts as side -1, whatever the team's number: for a player
    // of team 2, team 2 gives -1 and team 3 stays 3. A spectator has no own side and sees the
    // plain numbers.
    int side = !spectator && character.team == state.player.team ? OwnSide : character.team;
    // Outside PvP a non-player's font goes by level, except that those on the players' team use
    // the entry for the own side.
    if (character.AsNpc())
        return pvp ? look(L"NpcLabelFontTable", side)
                   : look(L"NpcLabelFontTableForStage", character.team == PlayersTeam ? OwnSide : character.level);
    if (spectator && (side == Match::Blue || side == Match::Red))
        return Format(
            L"%sPlayerLabel%s", side == Match::Blue ? L"Blue" : L"Red", largeFont ? L"LargeCharacterFont" : L"");
    // The own name keeps the common font even in PvP, unless the player is a spectator and on the
    // blue or red side.
    return pvp && !state.objects.IsLocal(character.serial) ? look(L"PlayerLabelFontTable", side) : L"ObjectNameLabel";
}

void ScreenObjects::Add(const ObjectData& object) {
    constexpr uint32_t OverHead = 1;
    auto& looks = MirvoBase::DisplayDatabase::Instance().ObjectInfos;
    auto& tables = UiResourceTables::Instance();
    bool gauges = !state.place.IsSquare();
    if (const PlayerData* player = object.AsPlayer()) {
        // This creates the entry, which must be there before Relabel and ShowSign, as both give up
        // when Find returns null.
        ScreenObject& shown = objects[object.serial];
        if (gauges) shown.hpGauge.emplace(tables.playerHpGauge);
        if (gauges && state.objects.IsLocal(object.serial)) shown.mpGauge.emplace(tables.playerMpGauge);
        Relabel(*player);
        ShowSign(object.serial);
    } else if (const NpcData* npc = object.AsNpc()) {
        ScreenObject& shown = objects[object.serial];
        shown.SetNameLabel(Locale::LocalizeText(npc->info->DisplayName), GetLook(*npc));
        // The other gauge types, 2 and 3, are shown by SpecialGauges instead of over the head.
        if (auto* look = looks.NonPlayerInfos.Find(npc->hash); gauges && look && look->GaugeType == OverHead)
            shown.hpGauge.emplace(tables.npcHpGauge);
    } else if (auto* look = looks.MiscInfos.Find(object.hash); look && object.type == Constants::Misc) {
        // A thing with neither a gauge nor an event gets no entry, and so no name.
        if (!look->EnableObjectGauge && !look->Event.Type) return;
        ScreenObject& shown = objects[object.serial];
        shown.SetNameLabel(Locale::LocalizeText(look->DisplayName), L"QuestObjectLabel");
        if (look->EnableObjectGauge) shown.hpGauge.emplace(tables.npcHpGauge);
    }
}

// The font depends on the side, so a change of team must pass through here as well as a change of
// name or guild.
void ScreenObjects::Relabel(const PlayerData& player) {
    ScreenObject* shown = Find(player.serial);
    if (!shown) return;
    shown->SetNameLabel(player.name, GetLook(player));
    shown->SetGuild(player.guild, largeFont ? L"ObjectGuildLabelLargeCharacterFont" : L"ObjectGuildLabel",
        player.guild ? GetGuild().GetGuildMarkFile(player.guild->GuildId) : L"");
}

void ScreenObjects::ShowSign(uint32_t serial) {
    ScreenObject* shown = Find(serial);
    const PlayerData* keeper = state.objects.FindPlayer(serial);
    if (!shown || !keeper) return;
    // Dropping the old sign first makes it vanish when the store has closed. A new one starts
    // unlit until the next Follow.
    shown->store.reset();
    if (auto* sign = Kesk::Find(state.store.GetSigns(), serial))
        shown->store.emplace(sign->title, sign->terms.IsSpecial() ? keeper->name : L"");
}

uint32_t ScreenObjects::FindSignAt(Math::Vector2 point) const {
    // Where signs overlap, the lowest serial wins. The own sign is passed over, so the player
    // cannot open his own store by it.
    for (const auto& [serial, object] : objects)
        if (object.visible && object.store && object.store->Contains(point) && !state.objects.IsLocal(serial))
            return serial;
    return 0;
}

void ScreenObjects::Update(float seconds) {
    // Must come before the loop, since Follow compares each keeper with it. It tests the signs
    // where the previous Update placed them.
    hoveredSign = FindSignAt(GetMousePosition());
    for (auto& [serial, shown] : objects) {
        const ObjectData* object = state.objects.Find(serial);
        if (!object) continue;
        shown.feet = gui.ToScreen(serial, L"root");
        shown.head = gui.ToScreen(serial, L"Head");
        // Holds for non-players and things; for a player Follow overrides it.
        shown.visible = !object->AsNpc() || !object->AsNpc()->IsInvisible();
        if (shown.hpGauge) shown.hpGauge->SetValue(object->hpRatio);
        if (const PlayerData* player = object->AsPlayer()) Follow(*player, shown);
        // Must come last, as it arranges the labels from the values set above.
        shown.Update(seconds);
    }
}

void ScreenObjects::Follow(const PlayerData& player, ScreenObject& shown) {
    shown.visible = state.objects.IsSeen(player);
    // The own labels go while the player lies dead, but his icons and balloon may still show.
    shown.labelsShown = !(player.dead && state.objects.IsLocal(player.serial));
    if (shown.mpGauge) shown.mpGauge->SetValue(player.mpRatio);
    if (shown.store) shown.store->SetHighlighted(player.serial == hoveredSign);

    const Party::Member* member = state.party.Find(player.serial);
    // The number is fixed once a display is built, so a member who moves from 2 to 3 needs a new
    // one. One who left the party loses his.
    if (!member) shown.direction.reset();
    else if (!shown.direction || shown.direction->number != member->number)
        shown.direction.emplace(player.name, member->number);
}

}
