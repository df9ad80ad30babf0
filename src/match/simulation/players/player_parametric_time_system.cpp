#include "match/simulation/players/player_parametric_time_system.h"

#include "match/model/components/movement_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

PlayerParametricTimeSystem::PlayerParametricTimeSystem(Contexts& contexts)
    : _contexts(contexts),
      _runners(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Movement, GameMatcher::Clockable))) {}

void PlayerParametricTimeSystem::Execute() {
  const float step = _contexts.ScaledFixedStep();
  for (GameEntity& runner : _runners) runner.movement().ParametricTime += step;
}

}  // namespace match
