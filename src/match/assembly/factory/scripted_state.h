#pragma once

#include "match/ecs/entity_blueprint.h"

namespace match {

class Contexts;
struct Replay;

// A moment of a match with what the players do next, as a document: to stage in a sandbox match. Read and
// write it with json::Read and json::Write. Take it while the ball rests: its flight isn't kept.
struct ScriptedState {
  struct Player {
    ecs::EntityBlueprint initialState;
    std::vector<ecs::EntityBlueprint> inputs;  // each component for its SimulationTick
  };
  ecs::EntityBlueprint initialState;  // of the game
  ecs::EntityBlueprint initialBallState;
  std::vector<ecs::EntityBlueprint> initialTimeoutStates;
  std::vector<Player> players;

  static ScriptedState Of(Contexts& match);  // as it is now, without inputs
  // The match must have as many players. What the blueprints don't say stays: clear a match that has run with
  // its StateOverrider first.
  void Stage(Contexts& match, Replay& script) const;
};

}  // namespace match
