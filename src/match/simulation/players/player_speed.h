#pragma once

#include "engine/core/vector.h"

namespace match {

class GameEntity;
class Rules;

// Returns the speed in a direction of a player who runs at `speed`: slower away from the net than towards it.
float SpeedTowards(const GameEntity& player, core::Vector3 direction, float speed, const Rules& rules);

}  // namespace match
