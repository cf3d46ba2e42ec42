#pragma once

#include "gui/clientlogic/QuestSystem.h"
#include "gui/core/View.h"

// The texts that the quest windows share, translated.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class Inventory;

// The name of a picture; empty for a type that has none.
std::wstring GetQuestIconName(uint8_t type);

// For a quest that is not being worked on they tell whether it could be accepted.
std::wstring GetQuestStateText(uint8_t state, bool acceptable = true);
uint32_t GetQuestStateColor(uint8_t state, bool acceptable = true);
uint32_t GetAcceptColor(bool acceptable);

std::wstring GetRepeatText(bool repeatable);
std::wstring GetOptimumLevelText(const QuestSystem::QuestInfo& quest);
std::wstring GetQuestRewardText(const QuestSystem::QuestInfo& quest);

// A line for each thing that it asks for, with how far the player has come.
std::wstring GetQuestObjectiveText(const QuestSystem::QuestInfo& quest, const Inventory& inventory);

// The head of a quest, in a row or a window.
struct QuestHeading {
    View icon, mainTopic, subTopic, state, repeatable;

    void Show(const QuestSystem::QuestInfo& quest, bool acceptable) const;
};

}
