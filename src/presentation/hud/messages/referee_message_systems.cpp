/*
 * Turns the match's decisions into visible calls of the umpire and the line referees.
 * RefereeMessageSystem prepares a call when a ball bounces, keeps it for as many runs as needed
 * and plays it once the match agrees; a new stroke drops it. RefereeOfficialReviewMessageSystem
 * keeps no call and plays the verdict at one fixed tick of the review's timer. Both speak through
 * IRefereeMessageView, where PointAt has to come before the call it belongs to.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/line_referee_visual_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/referee_message_view_visual_component.h"
#include "match/model/components/team_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/team.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/effects/line_referee_visual.h"
#include "presentation/hud/messages/message_views.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Shows the umpire's call for a ball as soon as it is seen to bounce and the match has decided the same, and
// the call for a serve that never came. Close balls wait for the review.
class RefereeMessageSystem : public ecs::IExecuteSystem {
 public:
  explicit RefereeMessageSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _views(contexts.game.GetGroup(G::RefereeMessageViewVisual)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::WarpedParametricTime)
                                          .NoneOf(G::CloseToLine, G::StrokeContact))),
        _strokes(contexts.game.GetGroup(G::StrokeCollision)),
        _running(contexts.gameState.GetGroup(S::AllOf(S::GameState).NoneOf(S::EndGame))),
        _scores(contexts.gameState.GetGroup(S::Score)),
        _serves(contexts.gameState.GetGroup(S::AllOf(S::Serve, S::FixedTimer))),
        _decided(contexts.gameState.GetGroup(S::AnyOf(S::Fault, S::Let, S::Point))) {}

  void Execute() override {
    // A stroke makes both memories stale: the serve did come, and the earlier bounce no longer
    // matters.
    if (!_strokes.IsEmpty()) {  // play goes on
      _wasServeDue = false;
      _call.reset();
    }
    // Asked before the test for a running game, because it has to follow the serve's timer on each
    // run.
    const bool isServeMissed = IsServeMissed();
    if (_running.IsEmpty()) return;
    for (const GameEntity& ball : _balls)
      if (HasJustBounced(ball)) _call = CallOf(ball);
    const bool isCalled = _call && IsDecided(*_call);
    for (const GameEntity& view : _views) {
      IRefereeMessageView& umpire = *view.refereeMessageViewVisual().refereeMessageView;
      if (isServeMissed) umpire.PlayFaultAnimation();
      if (!isCalled) continue;
      umpire.PointAt(_call->Bounce);
      (umpire.*_call->Play)();
    }
    // Cleared after the loop, so that all views show the call, and show it once.
    if (isCalled) _call.reset();
  }

 private:
  struct Call {
    // A pointer to the view's method, so the call can be chosen now and played on a later run.
    void (IRefereeMessageView::*Play)();
    core::Vector3 Bounce;
    match::Team Striker;
  };
  // Chooses the call for a ball that has bounced, or none if it was good. A let is tested first,
  // since such a serve lands in and would otherwise pass as good. Any other bad serve is a fault,
  // even one into the net; in a rally the net comes before out.
  std::optional<Call> CallOf(const GameEntity& ball) const {
    const match::NewRudaraBallTrajectory& flight = ball.flightState().Trajectory();
    const GameEntity& striker = _contexts.game.GetEntitiesWithPlayer(ball.owner().Id).Single();
    const bool isServe = striker.hasServer(), isLet = isServe && ball.isLandInbounds() && flight.IsLet();
    if (!isLet && LandsIn(ball)) return std::nullopt;
    return Call{isLet            ? &IRefereeMessageView::PlayLetAnimation
                : isServe        ? &IRefereeMessageView::PlayFaultAnimation
                : flight.IsNet() ? &IRefereeMessageView::PlayNetAnimation
                                 : &IRefereeMessageView::PlayOutAnimation,
                flight.BouncePosition(1), striker.team().Team};
  }

  // True if the match's decision agrees with the call. Until the server confirms the flight, a good ball may
  // seem to be out. Where no points are counted, no decision is needed.
  bool IsDecided(const Call& call) const {
    for (const GameStateEntity& state : _decided)
      if (!state.hasPoint() || state.point().ScoringTeam != call.Striker) return true;
    return _scores.IsEmpty();
  }

  // Returns true once when the match penalises a player who didn't serve in time.
  bool IsServeMissed() {
    constexpr int32_t due = 2;  // ticks before the end; the server's decision may come a tick later
    const bool isOver = _serves.IsEmpty();
    // Notes on each run whether the timer is nearly over. If the serve's entity vanishes after
    // showing 2 ticks or fewer, the time ran out; if it was last seen at 50, the note is false and
    // no fault is shown.
    for (const GameStateEntity& serve : _serves) _wasServeDue = serve.fixedTimer().Ticks <= due;
    // The note is cleared only when a decision is there. Until then it stays, so a decision that
    // comes a little later still brings the fault, and just once.
    return isOver && !_decided.IsEmpty() && std::exchange(_wasServeDue, false);
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _views, _balls, _strokes;
  const ecs::Group<match::GameStateEntity> _running, _scores, _serves, _decided;
  bool _wasServeDue = false;
  std::optional<Call> _call;  // shown when the match's decision agrees
};

// Shows the verdict of a review during the review's last quarter.
class RefereeOfficialReviewMessageSystem : public ecs::IExecuteSystem {
 public:
  RefereeOfficialReviewMessageSystem(match::Contexts& contexts,
                                     std::shared_ptr<const match::GameplayConfig> config)
      : _config(std::move(config)),
        _views(contexts.game.GetGroup(G::RefereeMessageViewVisual)),
        _lineReferees(contexts.game.GetGroup(G::LineRefereeVisual)),
        _balls(contexts.game.GetGroup(G::Ball)),
        _reviews(contexts.gameState.GetGroup(S::AllOf(S::OfficialReview, S::FixedTimer).NoneOf(S::Paused))) {}

  void Execute() override {
    // A quarter of the review, rounded up: 100 ticks give 25, and 101 give 26.
    const int32_t verdictTick = (_config->IntermissionParameters.OfficialReviewTicks + 3) / 4;
    for (const GameStateEntity& review : _reviews)
      if (review.fixedTimer().Ticks == verdictTick)
        for (const GameEntity& ball : _balls) Announce(LandsIn(ball));
  }

 private:
  void Announce(bool isIn) {
    for (const GameEntity& view : _views) {
      IRefereeMessageView& umpire = *view.refereeMessageViewVisual().refereeMessageView;
      for (const GameEntity& ball : _balls)
        if (ball.hasFlightState()) umpire.PointAt(ball.flightState().Trajectory().BouncePosition(1));
      isIn ? umpire.PlayInAnimation() : umpire.PlayOutAnimation();
    }
    for (const GameEntity& referees : _lineReferees) {
      LineRefereeVisual& visual = *referees.lineRefereeVisual().Visual;
      // The verdict doesn't tell which side the ball missed, so both line referees signal an out.
      isIn ? visual.RunInAnimation() : visual.RunOutAnimation(LineRefereeVisual::Both);
    }
  }

  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _views, _lineReferees, _balls;
  const ecs::Group<match::GameStateEntity> _reviews;
};

}  // namespace

void RegisterRefereeMessageSystems(match::SystemRegistry& registry) {
  // Both systems stay private to this namespace block, so this function is the way to add them to
  // a match.
  match::AddSystems<RefereeMessageSystem, RefereeOfficialReviewMessageSystem>(registry);
}

}  // namespace presentation
