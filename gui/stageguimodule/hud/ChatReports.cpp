/*
 * Writes chat lines for what the player gains, for new stage licences and for each further hour of
 * play. The first two come as events of state.player, while the hours are found by asking the
 * clock in Update. All of them go out through state.notices.
 */
#include "gui/stageguimodule/hud/ChatReports.h"

#include "Info/InfoDatabase.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

ChatReports::ChatReports(StageGUIBase& gui) : Feature(gui.state) {
    Hear(state.player.gained, [this](const auto& gain) { XpGain(gain); });
    Hear(state.player.licenseAcquired, [this](const auto& license) { ShowLicenseMessage(license); });
}

void ChatReports::XpGain(const LocalPlayerData::Gain& gain) {
    if (Setting(L"VorxenGUI", L"showlocalplayerreport_v2", false))
        for (auto [name, amount] : {std::pair(L"exp", gain.exp), {L"pvpExp", gain.pvpExp}})
            if (amount) state.notices.Info(Format(L"%s %s %d", name, amount > 0 ? L"+" : L"-", amount));
    // Only a reward with experience in it is told as a share of GetMaxExp(), and a maximum of zero
    // is left out because it would be the divisor. A gain of 50 with a maximum of 2000 reads
    // 2.50%.
    if (uint32_t max = state.player.GetMaxExp(); gain.isReward && gain.exp && max)
        state.notices.ServerMessage(SystemChatText(
            L"Stage_GetExpRewardText", {{L"Runtime.ExpReward", Format(L"%2.2f%%", 100. * gain.exp / max)}}));
}

// Level is an index into the group's Stages, so it is checked against the size before use. An
// entry may still be null, and then the log takes the hash from StageHashes at the same index. A
// licence that can't be resolved is only logged.
void ChatReports::ShowLicenseMessage(const StageLocation& license) {
    auto* group = Database::DatabaseInstance().stageGroupManager.Retrieve(license.StageGroupHash);
    if (!group)
        Log(Level::Warning, L"StageGUIBase::ShowLicenseMessage : can not found stage group : %d",
            license.StageGroupHash);
    else if (license.Level >= group->Stages.size())
        Log(Level::Warning, L"StageGUIBase::ShowLicenseMessage : have not stage hash for stage group %d,%d",
            license.StageGroupHash, license.Level);
    else if (auto* stage = group->Stages[license.Level])
        state.notices.ServerMessage(
            SystemChatText(L"Stage_AddStageLicense", {{L"Runtime.StageName", Locale::LocalizeText(stage->Title)}}));
    else
        Log(Level::Warning, L"StageGUIBase::ShowLicenseMessage : can not found stage info %d",
            group->StageHashes[license.Level]);
}

void ChatReports::Update(float) {
    // Static, so that a new ChatReports doesn't tell an hour again. The exchange below stores the
    // hours on each call, and if several have passed since the last one, only the newest is told.
    // Hours 1 and 2 take the first text, later ones the second.
    static int64_t toldHours = 0; // of all stages
    auto hours = std::chrono::duration_cast<std::chrono::hours>(std::chrono::steady_clock::now() - gameBegan).count();
    if (hours <= std::exchange(toldHours, hours)) return;
    state.notices.Info(std::to_wstring(hours) +
                           SystemChatText(Format(L"Stage_PlayGameLongTimeWarningMessageLevel%d", hours < 3 ? 1 : 2)),
        L"SystemInfoChat");
    state.notices.Info(SystemChatText(L"MirvoGamePlayCheckMessage"), L"SystemInfoChat");
}

}
