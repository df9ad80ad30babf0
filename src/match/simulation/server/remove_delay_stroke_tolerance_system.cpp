#include "match/simulation/server/remove_delay_stroke_tolerance_system.h"

#include "match/model/components/player_component.h"
#include "match/model/components/pre_stroke_input_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"

namespace match {

RemoveDelayStrokeToleranceSystem::RemoveDelayStrokeToleranceSystem(Contexts& contexts)
    : ReactiveSystem(contexts.input,
                     {InputMatcher::StrokeInput.Added(), InputMatcher::PreStrokeInput.Added()}),
      _contexts(contexts),
      _players(contexts.game.GetGroup(GameMatcher::Player)),
      _tolerant(contexts.game.GetGroup(GameMatcher::DelayStrokeTolerance)) {}

bool RemoveDelayStrokeToleranceSystem::Filter(InputEntity& entity) {
  if (entity.hasStrokeInput())
    return !_contexts.game.GetEntitiesWithSavedStrokeInput(entity.strokeInput().OwnerId).IsEmpty();
  if (!entity.hasPreStrokeInput()) return false;
  for (const GameEntity& first : _players) return first.player().Id == entity.preStrokeInput().OwnerId;
  return false;
}

void RemoveDelayStrokeToleranceSystem::ExecuteOn(const std::vector<InputEntity*>&) {
  for (GameEntity& entity : _tolerant) entity.RemoveDelayStrokeTolerance();
}

}  // namespace match
