/*
 * Decides whether the match is over, by a timeout or by the state of the ball once game time has
 * finished.
 */
#include "match/model/components/pop_a_barrel_end_game_component.h"

#include "engine/core/numbers.h"
#include "match/model/game_entity.h"

namespace match {

bool PopABarrelEndGameComponent::MatchFinished(const GameEntity& ball, int32_t currentTick,
                                               float unscaledFixedDeltaTime) const {
  const int64_t timeout = core::SecondsToTicks(EndMatchTimeoutSeconds, unscaledFixedDeltaTime);
  // With EndMatchTick 100 and a timeout of 40 ticks, tick 141 is the first to end the match. The
  // 64-bit timeout keeps the sum from overflowing.
  if (EndMatchTick + timeout < currentTick) return true;
  return GameTimeFinished && (ball.isInvisible() || !ball.isInGame());
}

}  // namespace match
