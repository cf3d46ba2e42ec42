#pragma once

#include "base/Math.h"

#include <algorithm>
#include <cstdint>

namespace Kesk::Vorxen {

constexpr float GetLevelStatFactor(uint16_t level) { return level < 20 ? 5 : level < 60 ? 6 : 7; }
constexpr float GetStatMultiplier(int grade) { return grade >= 1 && grade <= 8 ? 1 + 0.1f * float(grade - 1) : 1.7f; }
constexpr double GetTwelfthFraction(int count) { return std::min(count, 12) * double(0.083333336f); }
constexpr float GetDecreasingRate(int count) { return 0.24f - 0.08f * float(count); }
constexpr uint16_t GetUpperLimit() { return 200; } // unused by the game

// The rank of a cleared mission, from 0 (best) to 8.
int GetMissionRank(int killedMonsters, int life, int combo);

// Where a command's digit leads: they lie as on a number pad. Of length 1; zero for 5 and for what is no digit.
Math::Vector3 GetDirection(int digit);

// Turns a vector about the vertical axis.
Math::Vector3 RotateY(Math::Vector3 vector, int degrees);

// Turns a direction on the ground by 10 x rate x seconds degrees towards another, and past it if the angle is smaller.
Math::Vector3 RotateTowards(Math::Vector3 direction, Math::Vector3 target, uint16_t rate, float seconds);

// The placement of an object that faces the direction. The second is unused by the game.
Math::Matrix4 MakeWorldMatrixWithUp(Math::Vector3 position, Math::Vector3 direction, Math::Vector3 up);
Math::Matrix4 MakeWorldMatrix(Math::Vector3 position, Math::Vector3 direction);

}
