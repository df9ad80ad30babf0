/*
 * Settles a rally once a deciding flight timer has expired. For each undecided game state it looks
 * up the player who owns the flight, then sets a let, a fault or a point from the flags that the
 * timer copied from the ball. The result takes the state out of the undecided group, and the later
 * systems of the flow continue from that component.
 */
#include "match/ecs/group.h"
#include "match/ecs/remove_present.h"
#include "match/ecs/system.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/football_rules_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_entity.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_entity.h"
#include "match/rules/flow/flight_end.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using S = GameStateMatcher;

// Turns a flight that nobody returned into a let, a fault or a point.
class FlightOutcomeSystem : public ecs::IExecuteSystem {
 public:
  explicit FlightOutcomeSystem(Contexts& contexts)
      : _contexts(contexts),
        _undecided(contexts.gameState.GetGroup(S::GameState.NoneOf(S::Fault, S::Let, S::Point, S::EndGame))),
        _scores(contexts.gameState.GetGroup(S::Score)),
        _serveTimers(contexts.gameState.GetGroup(S::AllOf(S::Serve).AndAnyOf(S::FixedTimer, S::Expired))),
        _flights(DecidingFlights(contexts.timeout)) {}

  void Execute() override {
    // Only the first flight decides, because the state then leaves `_undecided`.
    for (const TimeoutEntity& flight : _flights) {
      for (GameStateEntity& state : _undecided) {
        Decide(state, flight);
        // Runs only after a decision, so that a serve timer still pending or already expired can't
        // act on a rally that is over.
        for (GameStateEntity& timer : _serveTimers)
          ecs::RemoveIfPresent(timer, {S::FixedTimer, S::Expired, S::Serve});
      }
    }
  }

 private:
  void Decide(GameStateEntity& state, const TimeoutEntity& flight) {
    const GameEntity& striker = _contexts.game.GetEntitiesWithPlayer(flight.owner().Id).Single();
    const FlightStateComponent& ball = flight.flightState();

    // Must come first: a let serve that lands in also has ValidTrajectory and would otherwise win
    // the point.
    if (flight.isService() && flight.isLandInbounds() && ball.IsLet()) {
      state.isLet(true);
    } else if (flight.isValidTrajectory()) {
      const bool isGoal = state.hasFootballRules() && state.footballRules().CheckIfBallHasReachedFootballGoal(
                                                          ball.InitialPosition(), ball.InitialVelocity());
      GivePoint(_contexts.game, state, striker.team().Team, isGoal);
    } else if (flight.isService() && striker.server().TimesTried < 1) {
      // A first serve has TimesTried 0 and gets a fault. EndServeSystem orders the retry with
      // TimesTried + 1, so the next miss has 1 and gives the opponent the point. For a player who
      // may retry indefinitely nothing is added, and each miss is a fault again.
      state.isFault(true);
      // Takes the failed serve out of the length that EndRallySystem later stores for the rally.
      for (GameStateEntity& scored : _scores) --scored.score().CurrentRallyLength;
    } else {
      GivePoint(_contexts.game, state, striker.team().GetOpponentTeam());
    }
  }

  // Kept by reference, so the contexts must outlive the system.
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _undecided;
  const ecs::Group<GameStateEntity> _scores;
  const ecs::Group<GameStateEntity> _serveTimers;
  const ecs::Group<TimeoutEntity> _flights;
};

}  // namespace

void RegisterFlightOutcomeSystem(SystemRegistry& registry) { AddSystem<FlightOutcomeSystem>(registry); }

}  // namespace match
