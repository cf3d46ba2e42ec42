/*
 * Gives monsters, other non-players and crates their health, their first messages to a client and
 * what they leave behind. A non-player with sight gets a Mind, and its status follows the size of
 * the party. Both kinds drop their items through Scatter, but a crate does so as soon as it falls,
 * and a non-player only when it comes to rest after its fall.
 */
#include "practice/stage/NonPlayer.h"

#include "net/protocol/Formulas.h"
#include "practice/stage/Mind.h"
#include "practice/stage/Stage.h"

namespace Kesk::Vorxen::Practice {

// An item that begins a quest drops only while somebody here still needs it.
static bool IsWanted(const Stage& stage, const Info::Name& item) {
    const auto* info = GetData().itemInfoManager.Retrieve(item.hash);
    const auto* use = info ? FindState(info->States, Info::StateInfo::NOLOGIC) : nullptr;
    // Anything that begins no quest is always wanted. A quest item whose quest is unknown never
    // drops.
    if (!use || use->params.text(L"Type") != L"QuestActivity") return true;
    const uint32_t hash = StringUtil::ToUInt(use->params.text(L"QuestHash"));
    const auto* quest = GetData().questInfoManager.Retrieve(hash);
    return quest && std::ranges::any_of(stage.players, [&](const Player* player) {
        return !player->resident && quest->IsCompleteable(FindOrEmpty(player->character.CompletedQuests, hash));
    });
}

// Draws what a fallen actor leaves, and lays it out around the place.
static void Scatter(const Actor& actor, const std::vector<Info::NonPlayerInfo::Item>& items) {
    Stage& stage = actor.stage;
    for (int angle = 0; const auto& item : items) {
        if (!stage.Chance(item.Probability) || !IsWanted(stage, item.Name)) continue;
        // The angle advances only for items that do drop: 130, 260, then 390, which is 30 again,
        // so neighbours don't cover each other. A place that can't be walked on is replaced by the
        // actor's own, where the item stays within reach.
        Math::Vector3 place = actor.position + RotateY({actor.radius, 0, 0}, angle += 130);
        stage.drops.Add({item.Name.hash}, stage.IsWalkable(place, 0) ? place : actor.position);
    }
}

NonPlayer::NonPlayer(Stage& stage, const Info::NonPlayerInfo& info)
    : Actor(stage, Constants::NonPlayer, info.Name.hash, info.TemplateName.hash), info(info) {
    radius = info.Radius;
    hpRegen = Info::GetNpcRegen(info);
    status = Calculate();
    // Without sight there is no mind, so it neither walks nor attacks by itself.
    if (info.Sight > 0) mind = std::make_unique<Mind>(*this, &info);
}

void NonPlayer::Introduce(Player& to) const {
    to.Send(FromServer::CreateNonPlayer{.objectserial = serial,
        .charactername = kind,
        .level = uint16_t(info.Lv),
        .position = position,
        .direction = direction,
        .hp = hp,
        .team = team});
    for (const Bundle& bundle : bundles) to.Send(FromServer::ChangeStage{serial, bundle.info->name.hash, 1});
    Actor::Introduce(to);
}

Actor::Status NonPlayer::Calculate() const {
    const auto* row = GetData().statusInfoManager.GetStat(int(info.Lv), info.BasicStat);
    if (!row) return {};
    Status sums = Summarize(Info::CalculateNpcStatus(*row, info, GetBundleInfos(), true, partySize));
    // The attack comes straight from the row and replaces the summed values: Str 30 and Dex 40
    // give 10 to 15.
    sums.attackMin = float(row->Str) / 3;
    sums.attackMax = sums.attackMin + float(row->Dex) / 8;
    return sums;
}

void NonPlayer::Step(float seconds) {
    if (int size = stage.GetPartySize(); std::exchange(partySize, size) != size) {
        // Health is a share of the maximum. Putting it back after Recalculate leaves a monster at
        // half health at half of its new maximum.
        const float share = hp;
        Recalculate();
        hp = share;
    }
    Actor::Step(seconds);
}

void NonPlayer::Rest() {
    if (IsAlive()) return Actor::Rest();
    stage.Remove(*this);
    // A copy, because the record is shared by all of its kind. The boxes join it with a
    // probability of 1. Scatter still reads this actor after Remove, which therefore must not
    // destroy it at once.
    auto items = info.Items;
    for (const Info::Name& box : info.UnidentifiedItems) items.push_back({1, box});
    Scatter(*this, items);
}

Crate::Crate(Stage& stage, const Info::MiscInfo& info) : Actor(stage, Constants::Misc, info.Name.hash, 0), info(info) {
    radius = info.Radius;
    status = Calculate();
}

void Crate::Introduce(Player& to) const {
    to.Send(FromServer::CreateStaticObject{.objectserial = serial,
        .objectname = kind,
        .objecttype = Constants::Misc,
        .position = position,
        .direction = direction});
    // The creation message carries no health, so a crate that is already damaged needs a second
    // one.
    if (hp < 1)
        to.Send(FromServer::ChangeStatus{.objectserial = serial,
            .position = position,
            .direction = direction,
            .hp = hp,
            .mp = mp,
            .flag = NoNumber});
}

void Crate::Fall(Actor* killer) {
    Actor::Fall(killer);
    stage.Remove(*this);
    Scatter(*this, info.Items);
}

}
