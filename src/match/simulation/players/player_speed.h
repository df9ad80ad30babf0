#pragma once

#include "engine/core/vector.h"

namespace match {

class GameEntity;
class Rules;

// How fast a player who runs at `speed` gets on in a direction: he is slower away from the net.
float SpeedTowards(const GameEntity& player, core::Vector3 direction, float speed, const Rules& rules);

}  // namespace match
