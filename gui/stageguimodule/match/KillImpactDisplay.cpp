/*
 * Plays short reward movies for blows, kills and rescues. The handlers choose a file and pass it
 * to Play, which shows the window and sets its remaining time; Update hides it when that runs out.
 * There is one movie, so a later reward replaces an earlier one.
 */
#include "gui/stageguimodule/match/KillImpactDisplay.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"
#include "runtime/config/Config.h"
#include "stagerenderer/Object.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The same of the eight directions, or the next one.
static bool IsNearDirection(Math::Vector3 a, Math::Vector3 b) {
    // The dot product exceeds half the product of the lengths when the angle is under 60 degrees,
    // as cos 60 is 0.5. Directions 45 degrees apart pass with 0.71, those 90 apart fail with 0.
    // Height is ignored, and a vector without length fails.
    return a.x * b.x + a.z * b.z > 0.5f * std::hypot(a.x, a.z) * std::hypot(b.x, b.z);
}

KillImpactDisplay::KillImpactDisplay(StageGUIBase& gui)
    : StageDialog(gui, L"KillImpactDisplay"), timeOut(Setting(L"Stage", L"KillImpactDisplayTimeOut", 3.0f)) {
    Hear(state.objects.hit, [this](const Hit& hit) { Struck(hit); });
    Hear(state.match.deaths.killed, [this](uint32_t victim, uint32_t killer, int count) {
        if (state.objects.IsLocal(killer) && victim != DeathManager::Nobody) ShowKillCount(count);
    });
    Hear(state.match.deaths.revived, [this](uint32_t saved, uint32_t saver) {
        if (!state.objects.IsLocal(saver)) return;
        // Who revives himself gets no movie, and whatever is still playing is cleared.
        if (saved == saver) Hide();
        else Play(L"Flash/PvpStage/KillImpact/FantasticSave.swf");
    });
}

void KillImpactDisplay::ShowKillCount(int count) {
    // A first kill has no movie and clears the last one; from the fourth on it is always Ultra.
    if (count == 1) return Hide();
    Play(Format(L"Flash/PvpStage/KillImpact/%sKill.swf", count == 2 ? L"Double" : count == 3 ? L"Triple" : L"Ultra"));
}

void KillImpactDisplay::Struck(const Hit& hit) {
    if (!state.match.IsWatchedBlow(hit)) return;
    // Both calls may play a movie for the same blow, and the multi-hit comes last so that it wins.
    OnActionEvent(hit.attacker, hit.target.serial);
    CountMultiHit();
}

void KillImpactDisplay::OnActionEvent(uint32_t actor, uint32_t target) {
    using Database::Info::ActionInfo;
    constexpr uint32_t DownAttack = StringUtil::Hash(L"DownAtk");
    const auto *one = gui.scene.FindObject(actor), *other = gui.scene.FindObject(target);
    if (!one || !other || !one->actionInfo) return;
    // Facing roughly the same way as the target counts as striking from behind; positions are not
    // compared.
    if (one->classType == Constants::Dod && one->actionInfo->actionName.text.find(L"Skill05") != std::wstring::npos &&
        IsNearDirection(one->direction, other->direction))
        Play(L"Flash/Stage/ImpactReward/BackStab.swf");
    auto kind = one->actionInfo->classType;
    if (one->action == DownAttack && kind != ActionInfo::STUN && kind != ActionInfo::DOWNSTART)
        Play(L"Flash/Stage/ImpactReward/DownAttack.swf");
}

void KillImpactDisplay::CountMultiHit() {
    const auto& rules = Database::DatabaseInstance().generalInfoManager.GeneralInfos;
    // The time is in seconds and the rule in milliseconds, so 0.6 is compared as 600. Only the
    // first hit of a series resets the time, so the whole series must fit into the limit.
    if (multiHitTime * 1000 > float(rules.MultiHitTimeInMSec)) multiHitCount = 0;
    if (!multiHitCount) multiHitTime = 0;
    if (++multiHitCount < rules.MultiHitCount) return;
    multiHitCount = 0;
    Play(L"Flash/Stage/MultiHit/MultiHit.swf");
}

void KillImpactDisplay::Play(const std::wstring& path) {
    Log(Level::Info, L"CreateMovie: %s", path);
    // The callback only uses up the time and leaves the hiding to the next Update, so the movie is
    // not cleared from within its own call.
    if (!movie.LoadFile(0, path, {[this] { remaining = 0; }}, GetRoot())) return Hide();
    remaining = timeOut;
    Show();
    movie.PlayPassively();
}

void KillImpactDisplay::Hide() {
    StageDialog::Hide();
    movie.Clear();
}

void KillImpactDisplay::Update(float seconds) {
    // This runs while the window is hidden too, since hits are counted without a movie showing.
    multiHitTime += seconds;
    if (IsVisible() && (remaining -= seconds) < 0) Hide();
}

}
