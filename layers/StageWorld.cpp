/*
 * Keeps the figures in step with the server, and shows the hero's own actions before the answer
 * comes. Other players wait in `pendingPlayers` for a figure, one a frame, or sooner if a message
 * needs them. For the hero, InputCommand sends the command and hands the expected step to
 * ShowAhead, ActionChanged checks the server's word against it, and Update shifts him by what
 * `ahead` returns. `isFree` decides whether a step can be shown at once or is just noted.
 */
#include "layers/StageWorld.h"

#include "Info/InfoDatabase.h"
#include "base/Random.h"
#include "displaydata/CharacterRecords.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/SkillBook.h"
#include "gui/clientlogic/StageState.h"
#include "net/protocol/Formulas.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Party.h"
#include "net/protocol/stage/PlayerStore.h"
#include "net/protocol/stage/Trade.h"
#include "runtime/config/Config.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using Database::DatabaseInstance;
using StringUtil::Hash;

StageWorld::StageWorld(GUI::StageState& state, StageRenderer::StageRenderer& scene, StageInput& input)
    : Feature(state), scene(scene), input(input), loadFrameDivider(Setting(L"CharacterLoad", L"LoadFrame", 0)) {
    scene.ResetLocalPlayerSpeed(); // he moves ahead of the server, with no delay to make up for
    ReceiveCreations();
    ReceiveChanges();
    HearObjects();
}

// ObjectTable handles these messages first, and drops those with a record that the data lack.
void StageWorld::ReceiveCreations() {
    Receive<FromServer::CreatePlayer>([this](const auto& m) {
        // A repeated creation replaces the one still waiting, so a serial stands in the queue once
        // at most.
        std::erase_if(pendingPlayers, [&](auto& waiting) { return waiting.playerserial == m.playerserial; });
        // The hero gets his figure at once, since camera and input depend on it.
        if (state.objects.IsLocal(m.playerserial)) PlayerCreated(m);
        else pendingPlayers.push_back(m);
    });
    Receive<FromServer::CreateNonPlayer>([this](const auto& m) {
        scene.CreateNonPlayer(m.objectserial, *state.objects.FindNpc(m.objectserial)->info, m.position, m.direction);
        state.objects.FigureMade(m.objectserial);
    });
    Receive<FromServer::CreateItem>([this](const auto& m) {
        scene.CreateItem(
            m.objectserial, *state.objects.Find<GUI::DroppedItemData>(m.objectserial)->info, m.position, m.direction);
        state.objects.FigureMade(m.objectserial);
    });
    Receive<FromServer::CreateProjectile>([this](const auto& m) {
        auto* info = DatabaseInstance().projectileInfoManager.Retrieve(m.tilename);
        if (!info) throw Fail<Exception>(L"unalbe to find projectile information : %d ", m.tilename);
        // A projectile gets no entry in the table here, so a serial that is in use there would
        // stand for two things in the scene.
        if (state.objects.Find(m.objectserial)) throw Fail<Exception>(L"serial %d is taken", m.objectserial);
        scene.CreateProjectile(m.objectserial, *info, m.position, m.direction, m.targetpos, m.serial);
    });
    Receive<FromServer::CreateStaticObject>([this](const auto& m) { StaticObjectCreated(m); });
    Receive<FromServer::DestroyObject>([this](const auto& m) {
        // Without this, a player who left while waiting would still be taken up by a later Update.
        std::erase_if(pendingPlayers, [&](auto& waiting) { return waiting.playerserial == m.Serial; });
        // The hero's figure goes with the table's `removed` signal instead, in HearObjects.
        if (!state.objects.IsLocal(m.Serial)) scene.DestroyObject(m.Serial);
    });
}

void StageWorld::ReceiveChanges() {
    Receive<FromServer::ChangeAction>([this](const auto& m) { ActionChanged(m); });
    Receive<FromServer::ChangeColState>([this](const auto& m) {
        // A waiting player has no figure to change yet, so he is made first; other handlers here
        // do the same.
        FlushPendingPlayer(m.objectserial);
        scene.SetFrozen(m.objectserial, m.collision);
    });
    Receive<FromServer::UseItem>([this](const auto& m) {
        FlushPendingPlayer(m.playerserial);
        if (auto* item = DatabaseInstance().itemInfoManager.Retrieve(m.itemid)) scene.ItemUsed(m.playerserial, *item);
        else Log(Level::Data, L"UseItem : cant not found item info : %d", m.itemid);
    });
    Receive<FromServer::AcquirePvPItem>([this](const auto& m) {
        if (state.objects.IsLocal(m.playerserial)) ahead.Forget(); // a blow that is on its way will use it instead
    });
    Receive<FromServer::LevelUp>([this](const auto& m) { LevelUp(m.playerserial); });
    Receive<FromServer::PlayerDied>([this](const auto& m) {
        scene.PvpPlayerDie(m.playerserial, true, state.objects.IsLocal(m.playerserial), state.place.IsPvp());
    });
    Receive<FromServer::Revive>([this](const auto& m) {
        scene.PvpPlayerDie(m.playerserial, false, state.objects.IsLocal(m.playerserial), false);
    });
    Receive<FromServer::MissionClear>([this](const auto&) { scene.MissionClear(); });
    Receive<FromServer::Pause>([this](const auto&) { input.StopMoving(); });
    auto keepStore = [this](uint32_t serial, bool open) {
        if (state.objects.IsLocal(serial)) {
            // The hero's store counts as open just while he is still selling, whatever the message
            // says. Other players' stores follow the message.
            open = open && state.doing.selling;
            input.movementAllowed = !open;
        }
        FlushPendingPlayer(serial);
        // The flush makes no figure for a serial that wasn't waiting, and the place and direction
        // below are read from one.
        if (!scene.HasObject(serial)) return;
        // Passes the figure's present place and direction, so that the pose changes without a
        // jump.
        ActionChanged({serial, Hash(open ? L"Campfire" : L"Stand"), scene.GetObjectPosition(serial),
            scene.GetObjectDirection(serial), 0});
    };
    Receive<FromServer::PlayerStore::Open>([=](const auto& m) { keepStore(m.PlayerSerial, true); });
    Receive<FromServer::PlayerStore::Close>([=](const auto& m) { keepStore(m.PlayerSerial, false); });

    // Known, but unused.
    Receive<FromServer::Notice>([](const auto&) {});
    Receive<FromServer::VoteOn>([](const auto&) {});
    Receive<FromServer::PvpLevelExp>([](const auto&) {});
    Receive<FromServer::StylePoint::ChangeState>([](const auto&) {});
}

void StageWorld::HearObjects() {
    GUI::ObjectTable& objects = state.objects;
    Hear(objects.figureWanted, [this](uint32_t serial) { FlushPendingPlayer(serial); });
    Hear(objects.statusReported, [this](const auto& m) {
        scene.ChangeStatus(
            m.objectserial, GetPlace(m.objectserial, m.position), m.direction, m.bywhom, m.bywhat, m.hp <= 0, m.flag);
    });
    Hear(objects.stateChanged, [this](uint32_t serial, const auto& bundle, int level) {
        scene.ChangeState(serial, bundle, level);
        // The server will reverse or refuse the keys that are on their way, too.
        if (state.objects.IsLocal(serial) && (scene.HasReversedControls(serial) || IsHeld(false))) ahead.Forget();
    });
    Hear(state.skills.cast, [this](uint32_t action) {
        // Shown ahead under the same conditions as a blow: he must be free, and neither selling,
        // asleep nor frozen.
        if (isFree && !IsHeld(false)) ShowAhead(action, this->scene.GetObjectDirection(state.player.serial));
    });
    Hear(objects.drained, [this](const auto& character) { scene.SetHp(character.serial, 0); });
    Hear(objects.equipped, [this](const auto& m, const auto* former) {
        scene.FlushEquipment(m.PlayerSerial);
        scene.ChangeEquipment(
            m.PlayerSerial, DatabaseInstance().itemInfoManager.Retrieve(m.ItemHash), former, m.Position, m.Instance);
    });
    Hear(objects.removed, [this](const GUI::ObjectData& object) { // the hero's figure goes when he gets a new serial
        if (state.objects.IsLocal(object.serial)) this->scene.DestroyObject(object.serial);
    });
    Hear(objects.died, [this](const GUI::PlayerData& player, uint32_t) {
        if (state.objects.IsLocal(player.serial)) this->input.StopMoving(); // the hero stays where he fell
    });
    Hear(objects.playerChanged, [this](const GUI::PlayerData& player) {
        if (state.place.IsSquare()) scene.HideObject(player.serial, player.shopping);
    });
}

void StageWorld::Update(float seconds) {
    // One figure a frame spreads the work when a crowd arrives together.
    if (!pendingPlayers.empty()) FlushPendingPlayer(pendingPlayers.front().playerserial);
    // With a divider of 3 the counter runs 1, 2, 0, and every third frame passes true below.
    // Dividers 0 and 1 both give true in every frame.
    if (++loadFrameCounter >= loadFrameDivider) loadFrameCounter = 0;
    // Read before the shift: the ways that `ahead` asks about are offsets from this place.
    const Math::Vector3 place = scene.GetObjectPosition(state.player.serial);
    auto isWalkable = [&](Math::Vector3 way) { return scene.IsWalkable(state.player.serial, place + way); };
    scene.Shift(state.player.serial, ahead.Update(seconds, isWalkable));
    scene.Update(seconds, loadFrameCounter == 0);
}

void StageWorld::FlushPendingPlayer(uint32_t serial) {
    auto waiting = std::ranges::find(pendingPlayers, serial, &FromServer::CreatePlayer::playerserial);
    if (waiting == pendingPlayers.end()) return;
    FromServer::CreatePlayer message = std::move(*waiting);
    // Taken out of the queue before the figure is made, because PlayerCreated signals the table at
    // its end, and a flush for the same serial from there must find nothing.
    pendingPlayers.erase(waiting);
    PlayerCreated(message);
}

// Place, direction and team come from the message, but class, name, clothes, health and states
// from the table, which may have changed while the message waited.
void StageWorld::PlayerCreated(const FromServer::CreatePlayer& m) {
    const GUI::PlayerData* player = state.objects.FindPlayer(m.playerserial);
    if (!player) return; // another object has taken the serial meanwhile
    const bool isLocal = state.objects.IsLocal(m.playerserial);
    std::vector<ItemSlot> equipment;
    for (const auto& worn : player->equipment)
        equipment.push_back({worn.info->Id.hash, {0, uint8_t(worn.position)}, 1, worn.instance});
    if (isLocal) scene.SetLocalSerial(m.playerserial);
    scene.CreatePlayer(
        m.playerserial, player->classType, m.team, player->name, m.position, m.direction, equipment, isLocal);
    if (isLocal) {
        Log(Level::Info, L"Created local player %s", player->name);
        loadFrameCounter = 0;
        // Steps guessed for a former figure must not move the new one.
        ahead = {};
        // A hero who is selling stays put with a new figure too, as in keepStore.
        input.movementAllowed = !state.doing.selling;
        scene.SetLocalPlayer(m.playerserial);
        scene.ResetCamera(m.playerserial);
    }
    scene.SetHp(m.playerserial, player->hpRatio);
    if (player->dead) scene.PvpPlayerDie(m.playerserial, true, isLocal, false);
    if (player->shopping && state.place.IsSquare()) scene.HideObject(m.playerserial, true);
    if (player->announced) { // told of again: what he has on him goes over to the new figure
        for (const auto& [hash, bundle] : player->stateBundles) scene.ChangeState(m.playerserial, *bundle.info, true);
        if (const auto* item = FindOrEmpty(state.match.fighters, m.playerserial).item)
            scene.AddPvpItem(m.playerserial, item);
    }
    // Signalled last, when the figure has its health, states and item.
    state.objects.FigureMade(m.playerserial);
}

void StageWorld::StaticObjectCreated(const FromServer::CreateStaticObject& m) {
    // Misc objects need their entry in the table, tombstones the opposite: one is made just when
    // no object has its serial. Other types are ignored.
    if (m.objecttype == Constants::Misc) {
        scene.CreateMisc(
            m.objectserial, *state.objects.Find<GUI::MiscObjectData>(m.objectserial)->info, m.position, m.direction);
        state.objects.FigureMade(m.objectserial);
    } else if (m.objecttype == Constants::Tombstone && !state.objects.Find(m.objectserial))
        scene.CreateTombstone(m.objectserial, Constants::Tombstone, m.position, m.direction);
}

void StageWorld::ActionChanged(const FromServer::ChangeAction& m) {
    // Other players and creatures are shown as told; the guesswork below concerns the hero alone.
    if (!state.objects.IsLocal(m.objectserial)) return void(Show(m));
    // Word that `ahead` doesn't count as news ends here, so an action already shown doesn't start
    // again.
    if (!ahead.IsNews(m, scene.GetObjectPosition(m.objectserial))) return;
    constexpr int Parts = 50; // small ones, to lead the hero up to a wall but not behind it
    // Velocity times delay is how far he gets before the server's word reaches him. A velocity of
    // 200 and a delay of 0.1 give a lead of 20, in parts of 0.4.
    const Math::Vector3 part = Show(m) * (ahead.GetDelay() / Parts);
    // Stops at the first part that isn't walkable: if the 11th is blocked, 10 parts are followed,
    // a lead of 4 in the example above. Without a held direction he gets no lead, as he is about
    // to stop.
    if (holdsDirection && StepsAhead::IsWalk(m.animation))
        for (int i = 1; i <= Parts && scene.IsWalkable(m.objectserial, m.positoin + part * float(i)); ++i)
            ahead.Follow(part);
    // While he is busy, the noted actions stay with `ahead` for a later message.
    if (!isFree) return;
    // Actions noted while he was busy are shown now, with their age. If one of them makes him busy
    // again, ShowAhead merely notes those after it.
    for (const auto& [action, direction, place, age] : ahead.TakeUnknown())
        if (const bool goes = StepsAhead::IsWalk(action); !IsHeld(goes))
            ShowAhead(action, goes ? direction : scene.GetObjectDirection(m.objectserial), age);
}

// Returns the figure's velocity.
Math::Vector3 StageWorld::Show(const FromServer::ChangeAction& m) {
    if (state.objects.IsLocal(m.objectserial)) {
        // Set by guessed and told actions alike, so a blow shown ahead already makes him busy for
        // the next key.
        isFree = StepsAhead::IsFree(m.animation);
        // Standing or running ends a dash, and the dash key's next press must then start one
        // instead of going back to running.
        if (isFree && m.animation != Hash(L"Dash")) input.ClearDashToggle();
    }
    return scene.ChangeAction(m.objectserial, m.animation, GetPlace(m.objectserial, m.positoin), m.direction, m.param);
}

// The hero acts where he is shown, and `ahead` moves him to the server's place by and by.
Math::Vector3 StageWorld::GetPlace(uint32_t serial, Math::Vector3 told) const {
    if (!state.objects.IsLocal(serial)) return told;
    const Math::Vector3 shown = scene.GetObjectPosition(serial);
    // Height comes from the server, the other two axes from the figure. Told (10, 5, 20) while
    // shown at (12, 4, 20), he acts at (12, 5, 20).
    return {shown.x, told.y, shown.z};
}

void StageWorld::InputCommand(StageInput::Code code, const std::wstring& text) {
    if (code == StageInput::Cast) {
        // The next action that Show handles for him sets it anew.
        isFree = false; // only the server knows what the skill does
        return state.link.Send(ToServer::Cast{Hash(text)});
    }
    if (text == L"UserZoom") return scene.NotifyObject(0, text);
    const int digit = StringUtil::ToInt(text);
    // Sent before the checks below, which decide just what is shown ahead: the server hears of the
    // command even when the hero is held.
    state.link.Send(ToServer::Command{code, digit});

    const bool goes = code == StageInput::Move || code == StageInput::Dash;
    // Blows leave it alone, so a direction held through a blow still earns the lead in
    // ActionChanged.
    if (goes || code == StageInput::Stop) holdsDirection = goes;
    // A command that isn't in this table is sent but not shown ahead; the figure waits for the
    // server.
    static const std::map<StageInput::Code, uint32_t> steps{{StageInput::Move, Hash(L"Run")},
        {StageInput::Dash, Hash(L"Dash")}, {StageInput::Stop, Hash(L"Stand")}, {StageInput::AttackA, Hash(L"AtkA1")},
        {StageInput::AttackB, Hash(L"AtkB1")}, {StageInput::DownAttack, Hash(L"DownAtk")}};
    const uint32_t me = state.player.serial, *step = Find(steps, code);
    // With an item in hand, this key uses the item, so AtkB1 would be the wrong guess.
    const bool usesItem = code == StageInput::AttackB && FindOrEmpty(state.match.fighters, me).item;
    if (!me || !step || usesItem || IsHeld(goes)) return;
    if (isFree && code != StageInput::Stop) state.link.Expect(); // who stands already may get no answer
    ShowAhead(*step, goes ? GetDirection(digit) : scene.GetObjectDirection(me));
}

// Selling, sleep and freeze hold back every action; root and reversed controls just those that
// move him. A rooted hero gives true for a step and false for a blow, so his blows are still shown
// ahead.
bool StageWorld::IsHeld(bool goes) const {
    using Database::Info::StateInfo;
    const GUI::LocalPlayerData& hero = state.player;
    return state.doing.selling || hero.HasState(StateInfo::SLEEP) || hero.HasState(StateInfo::FREEZE) ||
           (goes && (hero.HasState(StateInfo::ROOT) || scene.HasReversedControls(hero.serial)));
}

// Shows what the server is about to tell. Not for a busy hero: he may already be free there, or do it later.
void StageWorld::ShowAhead(uint32_t action, Math::Vector3 direction, float age) {
    // Noted with an empty place, for ActionChanged to take up once he is free.
    if (!isFree) return ahead.Begin(action, direction, {}, age);
    const Math::Vector3 place = scene.GetObjectPosition(state.player.serial);
    // Begun before Show, which may clear `isFree` and start the animation.
    ahead.Begin(action, direction, place, age);
    Show({state.player.serial, action, place, direction});
}

void StageWorld::LevelUp(uint32_t serial) {
    scene.LevelUp(serial);
    for (uint32_t familiar : state.objects.GetTamedFamiliars(serial)) {
        // Drawn anew for each familiar: 0 gives "WinPose" and 3 gives "WinPose3".
        uint32_t pose = Random::GlobalNext(0, 11);
        scene.PlayNonPlayerEmote(familiar, {.AnimationName = pose ? Format(L"WinPose%d", pose) : L"WinPose"});
    }
}

}
