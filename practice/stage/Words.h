#pragma once

#include <string>

namespace Kesk::Vorxen::Practice {

class Player;

// Carries out a chat line such as ".give HealingPotion 5", by which a player reaches a late state at once. False when
// the line is none of these.
bool SayWord(Player& player, const std::wstring& line);

// A line for each word.
std::wstring DescribeWords();

}
