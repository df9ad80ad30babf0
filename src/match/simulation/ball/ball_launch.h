#pragma once

#include "engine/core/vector.h"

namespace match {

class Contexts;
class GameEntity;
class Rules;
struct GameplayConfig;

// A machine sends the ball off. Nobody is to receive it yet.
void LaunchBall(Contexts& contexts, GameEntity& ball, const GameEntity& machine, core::Vector3 velocity,
                const Rules& rules, const GameplayConfig& config);

}  // namespace match
