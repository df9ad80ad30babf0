/*
 * Judges the balls in flight on the client and writes the outcome to the local game state as
 * Point, Fault or Let. Each run takes a snapshot of a ball at its current parametric time and
 * hands it to one of two judges, chosen by whether its trajectory counts as good. A written mark
 * takes the local state out of the group of undecided states, so it is not judged again until the
 * marks are gone. Balls marked CloseToLine are in neither ball group and get no early verdict.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/football_rules_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/team_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/team.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

// The goal check uses the start of the flight, not the ball's present position. Without
// FootballRules the component is not read and the point is an ordinary one.
void AddEarlyPoint(GameStateEntity& local, Team team, const FlightStateComponent& flight) {
  local.AddPoint(team, local.hasFootballRules() && local.footballRules().CheckIfBallHasReachedFootballGoal(
                                                       flight.InitialPosition(), flight.InitialVelocity()));
}

// Shows a point, fault or let as soon as the ball's flight leaves no doubt, without waiting for the server.
class ClientEarlyPointSystem : public ecs::IExecuteSystem {
 public:
  // The two ball groups cannot overlap, since one needs a mark that the other excludes. A ball
  // marked Serving can be judged as valid but not as invalid.
  explicit ClientEarlyPointSystem(Contexts& contexts)
      : _contexts(contexts),
        _localStates(contexts.gameState.GetGroup(S::LocalGameState.NoneOf(
            S::Point, S::Fault, S::Let, S::Intermission, S::OfficialReview, S::NoReview, S::EndGame))),
        _rules(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::Rules).NoneOf(S::EndGame))),
        _localReceivers(contexts.game.GetGroup(G::AllOf(G::Player, G::Receiver, G::LocalPlayer))),
        // LandInbounds adds balls that touch the net and still land in the court: the server counts them, but
        // nobody can receive them.
        _validBalls(contexts.game.GetGroup(
            G::AllOf(G::Owner, G::Ball, G::FlightState, G::WarpedParametricTime, G::ExpectedReceiver)
                .AndAnyOf(G::ValidTrajectory, G::LandInbounds)
                .NoneOf(G::CloseToLine))),
        _invalidBalls(contexts.game.GetGroup(
            G::AllOf(G::Owner, G::Ball, G::FlightState, G::WarpedParametricTime, G::ExpectedReceiver)
                .NoneOf(G::ValidTrajectory, G::LandInbounds, G::CloseToLine, G::Serving))) {}

  // The rules come from the GameState entity, not the local one. Without such an entity nothing is
  // judged, not even valid balls, which do not use the rules.
  void Execute() override {
    for (GameStateEntity& local : _localStates) {
      for (const GameStateEntity& rules : _rules) {
        // Once this is true the short circuit skips both the snapshot and the judge for the
        // remaining balls, so a second ball cannot add another mark to the same state.
        bool isDecided = false;
        for (const GameEntity& ball : _validBalls)
          isDecided = isDecided || JudgeValidBall(local, GetBallState(ball));
        for (const GameEntity& ball : _invalidBalls)
          isDecided = isDecided || JudgeInvalidBall(local, rules, GetBallState(ball));
      }
    }
  }

 private:
  // Holds references into the ball and its striker, so it must not outlive the judging call it is
  // built for.
  struct BallState {
    const FlightStateComponent& Flight;
    const GameEntity& Striker;
    BallMotion Motion;
    int32_t Bounces;

    Team StrikersTeam() const { return Striker.team().Team; }
    // Decides between Fault and Point for a bad ball: TimesTried of 0 gives a fault, while 1, or a
    // striker without Server, gives the opponents a point.
    bool IsFirstServe() const { return Striker.hasServer() && Striker.server().TimesTried == 0; }
  };

  BallState GetBallState(const GameEntity& ball) const {
    const FlightStateComponent& flight = ball.flightState();
    const NewRudaraBallTrajectory& trajectory = flight.Trajectory();
    const float time = ball.warpedParametricTime().ParametricTime;
    // Bounces adds two comparisons, so it stays between 0 and 2. With bounces at 0.8 and 1.5, a
    // time of 0.8 gives 0, 1.0 gives 1 and 1.6 gives 2.
    return {.Flight = flight,
            .Striker = _contexts.game.GetEntitiesWithPlayer(ball.owner().Id).Single(),
            .Motion = trajectory.PositionAndVelocityAtTime(time),
            .Bounces = (time > trajectory.TimeTillNthBounce(1)) + (time > trajectory.TimeTillNthBounce(2))};
  }

  // JudgeValidBall and JudgeInvalidBall return true once the ball has decided the rally.
  bool JudgeValidBall(GameStateEntity& local, const BallState& ball) const {
    // Comes before the receivers, so a let on a serve is never turned into a point, and it needs
    // no bounce to be declared.
    if (ball.Striker.hasServer() && ball.Flight.IsLet()) {
      local.isLet(true);
      return true;
    }
    // Without a local receiver the loop is empty and a valid ball stays undecided here.
    for (const GameEntity& receiver : _localReceivers) {
      // The sign follows the ball's direction along z. A ball at -12 moving towards negative z,
      // with the receiver at -10, gives -2, which is flipped to 2: it has passed.
      const float behind = ball.Motion.position.z - receiver.position().Position.z;
      const bool hasPassed = (ball.Motion.velocity.z < 0 ? -behind : behind) > 0;
      // A second bounce loses the rally in every case. Before that, a receiver with a
      // StrokeContact loses only by missing the stroke; one without it loses at the first bounce
      // or once the ball has passed.
      const bool isLost = ball.Bounces >= 2 || (receiver.hasStrokeContact() ? receiver.isMissedStroke()
                                                                            : ball.Bounces == 1 || hasPassed);
      if (!isLost) continue;
      AddEarlyPoint(local, ball.StrikersTeam(), ball.Flight);
      return true;
    }
    return false;
  }

  bool JudgeInvalidBall(GameStateEntity& local, const GameStateEntity& rules, const BallState& ball) const {
    const Team opponents = GetOpposingTeam(ball.StrikersTeam());
    const core::Rect& limits = rules.rules().Rules->GetCourtLimits();
    // Tests where the ball is now, seen from above, not where it will land.
    const bool isOut = !limits.Contains({ball.Motion.position.x, ball.Motion.position.z});

    for (const GameEntity& receiver : _localReceivers) {
      const bool letsItFly = !receiver.hasStrokeContact() || receiver.isMissedStroke();
      // Before the first bounce the receiver could still play the ball, so a verdict needs both:
      // no stroke left to come, and the ball already outside the court. After a bounce neither
      // matters.
      if (ball.Bounces == 0 && !(letsItFly && isOut)) continue;
      if (ball.IsFirstServe()) {
        local.isFault(true);
      } else if (ball.Bounces == 0) {
        AddEarlyPoint(local, opponents, ball.Flight);
      } else {
        local.AddPoint(opponents, false);
      }
      return true;
    }

    // Reached when no local receiver has settled it. A local striker waits for the bounce, even if
    // the ball is already outside the limits.
    if (ball.Bounces == 0 || !ball.Striker.isLocalPlayer()) return false;
    if (ball.IsFirstServe()) {
      local.isFault(true);
    } else {
      local.AddPoint(opponents, false);
    }
    return true;
  }

  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _localStates;
  const ecs::Group<GameStateEntity> _rules;
  const ecs::Group<GameEntity> _localReceivers;
  const ecs::Group<GameEntity> _validBalls;
  const ecs::Group<GameEntity> _invalidBalls;
};

}  // namespace

void RegisterClientEarlyPointSystem(SystemRegistry& registry) { AddSystem<ClientEarlyPointSystem>(registry); }

}  // namespace match
