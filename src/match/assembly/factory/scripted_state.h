#pragma once

#include "match/ecs/entity_blueprint.h"

namespace match {

class Contexts;
struct Replay;

// A moment of a match and the players' next inputs, as a document that can be staged in a sandbox match. Read
// and write it with json::Read and json::Write. Capture it while the ball is at rest: its flight isn't kept.
struct ScriptedState {
  struct Player {
    ecs::EntityBlueprint initialState;
    std::vector<ecs::EntityBlueprint> inputs;  // each is applied at the SimulationTick in its component
  };
  ecs::EntityBlueprint initialState;  // of the game state's entity
  ecs::EntityBlueprint initialBallState;
  std::vector<ecs::EntityBlueprint> initialTimeoutStates;
  std::vector<Player> players;

  static ScriptedState Of(Contexts& match);  // as it is now, without inputs
  // Applies this state to a match with the same number of players, and replaces the script's inputs.
  // Components that the blueprints lack stay as they are: if the match has run, call
  // StateOverrider::ClearState first.
  void Stage(Contexts& match, Replay& script) const;
};

}  // namespace match
