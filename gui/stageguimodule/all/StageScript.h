#pragma once

#include "gui/stageguimodule/frame/StageGUIBase.h"

// What a script or a developer can ask of a stage's windows. The game itself needs none of it.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// "Rebirth", "CoinRebirth", "MissionClear", "탈퇴", "ShowFrameForSecond", and "OpenShop" with a number.
void ProcessServerText(StageGUIBase& gui, const std::wstring& command, const std::wstring& argument = {});

// The windows become those of another stage; the scene stays. False for an id that no stage group has.
bool LoadStageById(StageGUIBase& gui, const std::wstring& id);

// Counted in the list of the player's class.
void CastSkillByNumber(StageState& state, size_t number);

// Tells a living player that something is not ready yet.
void CheckReady(StageState& state);

void AddDefaultChat(StageState& state, float number);
void WriterLocalPlayerLog(const LocalPlayerData& player);

// Requests of the protocol to which no window leads. Parties are made in party rooms instead.
void RequestInvite(StageLink& link, uint32_t serial);
void RequestLeave(StageLink& link);
void RequestMinimapPing(StageLink& link, int x, int z);
void InstantCoinReviveRollBack(StageLink& link);

}
