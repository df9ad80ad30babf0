#pragma once

#include "engine/core/vector.h"

namespace match {

class GameEntity;
class Rules;

// Returns how fast a player who runs at `speed` moves in a direction: players are slower away from the net.
float SpeedTowards(const GameEntity& player, core::Vector3 direction, float speed, const Rules& rules);

}  // namespace match
