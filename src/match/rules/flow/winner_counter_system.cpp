/*
 * When a point is on the game state, sorts the stroke of the winning flight into a kind and raises
 * the matching counter on the statistics of the flight's owner. Without a point, or without a
 * winning flight, nothing changes.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/match_stats_winner_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_entity.h"
#include "match/rules/flow/flight_end.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Counts each player's winners by kind of stroke, for the match's statistics.
class WinnerCounterSystem : public ecs::IExecuteSystem {
 public:
  explicit WinnerCounterSystem(Contexts& contexts)
      : _contexts(contexts),
        _points(contexts.gameState.GetGroup(GameStateMatcher::Point)),
        _flights(WinningFlights(contexts.timeout)) {}

  void Execute() override {
    if (_points.IsEmpty()) return;
    for (const TimeoutEntity& flight : _flights) {
      // The kind is read from the flight that won the point, not from the player's present state.
      const StrokeType stroke = flight.flightState().StrokeType();
      for (GameStateEntity& entity : _contexts.gameState.GetEntitiesWithMatchStatsWinner(flight.owner().Id)) {
        MatchStatsWinnerComponent& winners = entity.matchStatsWinner();
        // Each test adds one or nothing. Counters of 1, 0, 4 and 2 become 1, 0, 5 and 2 if only
        // the forehand test holds, and a stroke that passes no test leaves them as they are.
        winners.Serve += IsService(stroke);
        winners.Volley += IsVolley(stroke);
        winners.Forehand += IsForehandGroundStroke(stroke);
        winners.Backhand += IsBackhandGroundStroke(stroke);
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<TimeoutEntity> _flights;
};

}  // namespace

void RegisterWinnerCounterSystem(SystemRegistry& registry) { AddSystem<WinnerCounterSystem>(registry); }

}  // namespace match
