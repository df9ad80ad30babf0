/*
 * Watches for new stroke inputs, both received and simulated ones, and takes DelayStrokeTolerance
 * off the entities that carry it. Filter decides whether a stroke counts, by a different test for
 * each of the two kinds, and ExecuteOn does the removal.
 */
#include "match/ecs/reactive_system.h"
#include "match/model/components/player_component.h"
#include "match/model/components/pre_stroke_input_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_entity.h"
#include "match/model/input_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Removes the extra time that tutorials grant for a stroke, once the player has made one.
class RemoveDelayStrokeToleranceSystem : public ecs::ReactiveSystem<InputEntity> {
 public:
  explicit RemoveDelayStrokeToleranceSystem(Contexts& contexts)
      : ReactiveSystem(contexts.input,
                       {InputMatcher::StrokeInput.Added(), InputMatcher::PreStrokeInput.Added()}),
        _contexts(contexts),
        _players(contexts.game.GetGroup(GameMatcher::Player)),
        _tolerant(contexts.game.GetGroup(GameMatcher::DelayStrokeTolerance)) {}

 private:
  // A simulated stroke counts only if its owner has a saved stroke input. A received one counts
  // only if its owner is the first player of the group: if that player has id 1, a stroke by id 2
  // is passed over. Without players, no received stroke counts.
  bool Filter(InputEntity& entity) override {
    if (entity.hasStrokeInput())
      return !_contexts.game.GetEntitiesWithSavedStrokeInput(entity.strokeInput().OwnerId).IsEmpty();
    if (!entity.hasPreStrokeInput()) return false;
    for (const GameEntity& first : _players) return first.player().Id == entity.preStrokeInput().OwnerId;
    return false;
  }

  // The inputs serve only as a trigger. The tolerance goes from every entity that has it, whoever
  // made the stroke.
  void ExecuteOn(const std::vector<InputEntity*>&) override {
    for (GameEntity& entity : _tolerant) entity.RemoveDelayStrokeTolerance();
  }

  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _tolerant;
};

}  // namespace

void RegisterRemoveDelayStrokeToleranceSystem(SystemRegistry& registry) {
  AddSystem<RemoveDelayStrokeToleranceSystem>(registry);
}

}  // namespace match
