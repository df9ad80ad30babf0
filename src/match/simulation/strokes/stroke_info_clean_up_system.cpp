/*
 * Takes StrokeInfo off every player who has one, so that a stroke isn't processed again in the
 * next step. Systems that read the stroke, such as FillAimWithStrokeInfoSystem and
 * StrokeOverrideSystem, must run between its creation and this removal. Entities without a Player
 * component keep theirs.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Removes the StrokeInfo of the last step.
class StrokeInfoCleanUpSystem : public ecs::OccasionalSystem {
 public:
  explicit StrokeInfoCleanUpSystem(GameContext& gameContext)
      : OccasionalSystem(gameContext.GetGroup(GameMatcher::StrokeInfo)),
        _strokers(gameContext.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::StrokeInfo))) {}

  void Execute() override {
    for (GameEntity& player : _strokers) player.RemoveStrokeInfo();
  }

 private:
  const ecs::Group<GameEntity> _strokers;
};

}  // namespace

void RegisterStrokeInfoCleanUpSystem(SystemRegistry& registry) {
  AddSystem<StrokeInfoCleanUpSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<StrokeInfoCleanUpSystem>(build.Contexts.game);
  });
}

}  // namespace match
