#pragma once

#include "engine/core/vector.h"

namespace match {
class GameEntity;
struct PlayerMovementVisualParameters;
}  // namespace match

namespace presentation {

enum class StepDirection : uint8_t { Forward, Sideway, Backward };

// How a player's character shows the player's movement.
struct Stepping {
  core::Vector3 toNet;  // straight towards the net
  core::Vector3 way;    // where the character turns: along its run, or to the net while it waits for a ball
  StepDirection direction;
  bool isShort;  // so few steps that the character needn't turn for them
};
Stepping SteppingOf(const match::GameEntity& player, const match::PlayerMovementVisualParameters& limits);

}  // namespace presentation
