#include "match/simulation/strokes/player_stroke_fail_system.h"

#include "match/model/components/no_stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"

namespace match {

PlayerStrokeFailSystem::PlayerStrokeFailSystem(Contexts& contexts)
    : _contexts(contexts), _noStrokeInputs(contexts.input.GetGroup(InputMatcher::NoStrokeInput)) {}

void PlayerStrokeFailSystem::Execute() {
  for (const InputEntity& input : _noStrokeInputs)
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.noStrokeInput().OwnerId))
      player.isMissedStroke(true);
}

}  // namespace match
