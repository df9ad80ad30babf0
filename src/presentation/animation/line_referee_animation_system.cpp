#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/line_referee_visual_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/effects/line_referee_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// The line referees sit while a serve is tossed, stand when a point is decided, and call balls that land out.
class LineRefereeAnimationSystem : public ecs::IExecuteSystem {
 public:
  explicit LineRefereeAnimationSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _lineReferees(contexts.game.GetGroup(G::LineRefereeVisual)),
        _invalidBalls(contexts.game.GetGroup(
            G::AllOf(G::Ball, G::FlightState, G::WarpedParametricTime, G::ExpectedReceiver)
                .NoneOf(G::ValidTrajectory, G::LandInbounds, G::CloseToLine))),
        _throws(contexts.game.GetGroup(G::AllOf(G::Clock, G::ThrowAnimation))),
        _localPlayers(contexts.game.GetGroup(G::AllOf(G::Player, G::Team).NoneOf(G::Remote))),
        _decidedPoints(contexts.gameState.GetGroup(
            S::AllOf(S::GameState, S::Point, S::Score, S::Rules).NoneOf(S::ScoreIncreaseSkip))) {}

  void Execute() override {
    if (_lineReferees.IsEmpty()) return;
    const LineRefereeVisual& referees = *(*_lineReferees.begin()).lineRefereeVisual().Visual;
    for (const GameEntity& ball : _invalidBalls)
      if (HasJustBounced(ball)) return referees.RunOutAnimation(WhoCalls(ball));
    if (!_decidedPoints.IsEmpty())
      referees.RunInAnimation();
    else if (!_throws.IsEmpty())
      referees.RunBeginServeAnimation();
  }

 private:
  // Returns a LineRefereeMask.
  int WhoCalls(const GameEntity& ball) const {
    const match::NewRudaraBallTrajectory& flight = ball.flightState().Trajectory();
    const float x = flight.PositionAtTime(flight.TimeTillNthBounce(1)).x;
    int mask = LineRefereeVisual::Both;
    for (const GameEntity& player : _localPlayers) {
      const bool isLeft = player.team().Team == match::Team::A ? x < 0 : x > 0;
      mask = isLeft ? LineRefereeVisual::LineRefereeLeft : LineRefereeVisual::LineRefereeRight;
    }
    return mask;
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _lineReferees, _invalidBalls, _throws, _localPlayers;
  const ecs::Group<match::GameStateEntity> _decidedPoints;
};

}  // namespace

void RegisterLineRefereeAnimationSystem(match::SystemRegistry& registry) {
  match::AddSystem<LineRefereeAnimationSystem>(registry);
}

}  // namespace presentation
