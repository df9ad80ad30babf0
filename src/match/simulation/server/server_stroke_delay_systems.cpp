#include "match/simulation/server/server_stroke_delay_systems.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/time_to_opponent_strike_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"

namespace match {

ServerPlayerStrokeDelayCreateSystem::ServerPlayerStrokeDelayCreateSystem(Contexts& contexts)
    : _contexts(contexts), _strokes(contexts.input.GetGroup(InputMatcher::StrokeInput)) {}

void ServerPlayerStrokeDelayCreateSystem::Execute() {
  for (const InputEntity& input : _strokes) {
    const StrokeInputComponent& stroke = input.strokeInput();
    for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(stroke.OwnerId)) {
      const int32_t now = player.clock().Tick;
      if (!player.hasStroking() || player.stroking().StartTick != now) continue;  // he could not swing
      const int32_t duration = player.stroking().CollisionTick - now;
      TimeoutEntity& delay = _contexts.timeout.CreateEntity();
      delay.AddStrokeDelay(stroke.OwnerId, stroke.BallId, now, duration);
      delay.AddFixedTimer(duration);
      delay.isDestroyWhenExpired(true);
    }
  }
}

ServerPlayerStrokeDelayCancelSystem::ServerPlayerStrokeDelayCancelSystem(Contexts& contexts)
    : _contexts(contexts),
      _timesToOpponentStrike(contexts.input.GetGroup(InputMatcher::TimeToOpponentStrikeInput)) {}

void ServerPlayerStrokeDelayCancelSystem::Execute() {
  for (const InputEntity& input : _timesToOpponentStrike) {
    const int32_t owner = input.timeToOpponentStrikeInput().OwnerId;
    for (TimeoutEntity& delay : _contexts.timeout.GetEntitiesWithStrokeDelay(owner)) delay.isExpired(true);
  }
}

}  // namespace match
