#include "match/rules/flow/winner_counter_system.h"

#include "match/model/components/flight_state_component.h"
#include "match/model/components/match_stats_winner_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_entity.h"
#include "match/rules/flow/flight_end.h"

namespace match {

WinnerCounterSystem::WinnerCounterSystem(Contexts& contexts)
    : _contexts(contexts),
      _points(contexts.gameState.GetGroup(GameStateMatcher::Point)),
      _flights(WinningFlights(contexts.timeout)) {}

void WinnerCounterSystem::Execute() {
  if (_points.IsEmpty()) return;
  for (const TimeoutEntity& flight : _flights) {
    const StrokeType stroke = flight.flightState().StrokeType();
    for (GameStateEntity& entity : _contexts.gameState.GetEntitiesWithMatchStatsWinner(flight.owner().Id)) {
      MatchStatsWinnerComponent& winners = entity.matchStatsWinner();
      winners.Serve += IsService(stroke);
      winners.Volley += IsVolley(stroke);
      winners.Forehand += IsForehandGroundStroke(stroke);
      winners.Backhand += IsBackhandGroundStroke(stroke);
    }
  }
}

}  // namespace match
