/*
 * Carries out the walks that PendingAutomaticWalkSystem has planned. A player is held back until
 * their clock reaches the end of the swing; then the plan becomes an ordinary movement and is
 * removed. The group asks for Stroking as well as the plan, so a plan whose player loses Stroking
 * early stays pending.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/pending_automatic_walk_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stamina_speed_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/players/simulation_utils.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Starts the planned walk when the stroke's animation is over.
class PlayerAutomaticWalkSystem : public ecs::IExecuteSystem {
 public:
  PlayerAutomaticWalkSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _config(std::move(config)),
        _strikers(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Position, GameMatcher::PendingAutomaticWalk, GameMatcher::Speed,
                               GameMatcher::GameplayAttributes, GameMatcher::Stroking, GameMatcher::Clockable,
                               GameMatcher::StaminaSpeed))) {}

  void Execute() override {
    for (GameEntity& player : _strikers) {
      const StrokingComponent& swing = player.stroking();
      // The end tick itself counts as over: a swing from tick 100 that lasts 30 lets the walk
      // start at 130.
      if (player.clock().Tick < swing.StartTick + swing.TicksDuration) continue;
      // Taken by value, so the plan's target and speed don't depend on the component while the
      // player is being changed.
      const PendingAutomaticWalkComponent walk = player.pendingAutomaticWalk();
      player.isJogging(true);
      // Stamina is given a scaled speed of its own; the run below uses the unscaled one.
      player.staminaSpeed().Value = SimulationUtils::GetRelaxedK(player, *_config) * walk.Speed;
      player.ReplaceMovement(player.position().Position, 0, walk.WalkPosition, walk.Speed);
      // Takes the player out of the group, so the walk starts once, and lets a later stroke plan a
      // new one.
      player.RemovePendingAutomaticWalk();
    }
  }

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _strikers;
};

}  // namespace

void RegisterPlayerAutomaticWalkSystem(SystemRegistry& registry) {
  AddSystem<PlayerAutomaticWalkSystem>(registry);
}

}  // namespace match
