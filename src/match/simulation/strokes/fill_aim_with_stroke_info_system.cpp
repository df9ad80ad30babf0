/*
 * Rebuilds the Aim of each player who has both an Aim and a StrokeInfo from that StrokeInfo. It
 * has to run after the systems that fill in the stroke, or the aim receives unfinished values, and
 * before StrokeInfoCleanUpSystem, which leaves nothing to copy.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Copies the computed stroke to the player's aim.
class FillAimWithStrokeInfoSystem : public ecs::IExecuteSystem {
 public:
  explicit FillAimWithStrokeInfoSystem(GameContext& gameContext)
      : _aiming(gameContext.GetGroup(
            GameMatcher::AllOf(GameMatcher::Player, GameMatcher::StrokeInfo, GameMatcher::Aim))) {}

  void Execute() override {
    // The whole Aim is replaced, not merged. Players without an Aim aren't in the group and don't
    // gain one here.
    for (GameEntity& player : _aiming) player.ReplaceAim({player.strokeInfo()});
  }

 private:
  const ecs::Group<GameEntity> _aiming;
};

}  // namespace

void RegisterFillAimWithStrokeInfoSystem(SystemRegistry& registry) {
  AddSystem<FillAimWithStrokeInfoSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<FillAimWithStrokeInfoSystem>(build.Contexts.game);
  });
}

}  // namespace match
