/*
 * Selects the expired flight timers that settle a rally, and writes the point that results from
 * one to the game state.
 */
#include "match/rules/flow/flight_end.h"

#include "match/model/game_context.h"
#include "match/model/game_entity.h"
#include "match/model/game_state_entity.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"

namespace match {

using T = TimeoutMatcher;

// Strokable timers are left out because StrokeTimeoutSystem first replaces them with a Decisive
// one, and Throw timers because a toss decides no point.
ecs::Group<TimeoutEntity> DecidingFlights(TimeoutContext& timeout) {
  return timeout.GetGroup(
      T::AllOf(T::FlightTimeout, T::FlightState, T::Decisive, T::InGame, T::Owner, T::Expired)
          .NoneOf(T::Strokable, T::Throw));
}

ecs::Group<TimeoutEntity> WinningFlights(TimeoutContext& timeout) {
  return timeout.GetGroup(T::AllOf(T::FlightTimeout, T::FlightState, T::Decisive, T::InGame, T::Owner,
                                   T::Expired, T::ValidTrajectory)
                              .NoneOf(T::Strokable, T::Throw));
}

void GivePoint(GameContext& game, GameStateEntity& state, Team team, bool isFootballGoal) {
  state.AddPoint(team, isFootballGoal);
  // One flagged player is enough to mark the state, and an unflagged team leaves an earlier mark
  // untouched.
  for (GameEntity& player : game.GetEntitiesWithTeam(team))
    if (player.isScoreIncreaseSkip()) state.isScoreIncreaseSkip(true);
}

}  // namespace match
