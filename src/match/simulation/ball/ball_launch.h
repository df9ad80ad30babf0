#pragma once

#include "engine/core/vector.h"

namespace match {

class Contexts;
class GameEntity;
class Rules;
struct GameplayConfig;

// Lets a machine shoot the ball. No player is chosen to receive it yet.
void LaunchBall(Contexts& contexts, GameEntity& ball, const GameEntity& machine, core::Vector3 velocity,
                const Rules& rules, const GameplayConfig& config);

}  // namespace match
