#include "match/simulation/players/player_recover_system.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

PlayerRecoverSystem::PlayerRecoverSystem(Contexts& contexts)
    : _strikers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Position, GameMatcher::Speed,
                                                          GameMatcher::GameplayAttributes,
                                                          GameMatcher::Stroking, GameMatcher::Clockable))) {}

void PlayerRecoverSystem::Execute() {
  for (GameEntity& player : _strikers) {
    const StrokingComponent& swing = player.stroking();
    if (player.clock().Tick < swing.StartTick + swing.TicksDuration) continue;
    if (player.hasResponseTime() || !player.hasMovement()) continue;
    const MovementComponent run = player.movement();
    player.ReplaceMovement(player.position().Position, 0, run.TargetPosition, run.Speed);
  }
}

}  // namespace match
