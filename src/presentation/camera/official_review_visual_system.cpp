/*
 * Connects the match's review state to what is seen of it. The first system shows the review's
 * view when a review exists and hides it when none does, and marks this on the visual with the
 * Visible flag. The second system reads only that flag and changes the look of the court's lines
 * when it changes.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/court_lines_visual_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/official_review_visual_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/camera/official_review_camera.h"
#include "presentation/effects/court_lines_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// While a close ball is reviewed, its mark is shown from above.
class OfficialReviewVisualSystem : public ecs::IExecuteSystem {
 public:
  // The Visible flag splits the visuals into two groups. Showing works on the hidden ones and
  // hiding on the visible ones, so a view is told only once about each change, although Execute
  // runs again and again.
  explicit OfficialReviewVisualSystem(match::Contexts& contexts)
      : _anchorPlayers(contexts.game.GetGroup(G::AllOf(G::Player, G::Position, G::CameraAnchor))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState))),
        _visibleVisuals(contexts.game.GetGroup(G::AllOf(G::OfficialReviewVisual, G::Visible))),
        _hiddenVisuals(contexts.game.GetGroup(G::AllOf(G::OfficialReviewVisual).NoneOf(G::Visible))),
        _reviews(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::OfficialReview))) {}

  // Without a ball in flight state or a player with the camera anchor, the loops do nothing, and
  // the next Execute tries again.
  void Execute() override {
    if (_reviews.IsEmpty()) return HideOfficialReview();
    for (const GameEntity& ball : _balls)
      for (const GameEntity& player : _anchorPlayers) ShowOfficialReview(ball, player);
  }

 private:
  void ShowOfficialReview(const GameEntity& ball, const GameEntity& player) {
    for (GameEntity& visual : _hiddenVisuals) {
      const match::NewRudaraBallTrajectory& flight = ball.flightState().Trajectory();
      // The mark comes from the trajectory and not from where the ball is now: position and
      // velocity at the first bounce give the ellipse its place and shape.
      const auto bounce = flight.PositionAndVelocityAtTime(flight.TimeTillNthBounce(1));
      // Up in the picture is the direction from the player's end towards z = 0. A player at z =
      // -12 gives (0, 0, 1), one at z = 12 gives (0, 0, -1).
      const core::Vector3 forward = core::Vector3{0, 0, -player.position().Position.z}.Normalized();
      visual.isVisible(true);
      visual.officialReviewVisual().View->Show(
          match::official_review::BallEllipse::FromBounce(bounce.position, bounce.velocity), forward);
    }
  }

  void HideOfficialReview() {
    for (GameEntity& visual : _visibleVisuals) {
      visual.isVisible(false);
      visual.officialReviewVisual().View->Hide();
    }
  }

  const ecs::Group<match::GameEntity> _anchorPlayers, _balls, _visibleVisuals, _hiddenVisuals;
  const ecs::Group<match::GameStateEntity> _reviews;
};

// The court's lines look different during a review.
class CourtLinesVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit CourtLinesVisualSystem(match::Contexts& contexts)
      : _courtLines(contexts.game.GetGroup(G::CourtLinesVisual)),
        _visibleVisuals(contexts.game.GetGroup(G::AllOf(G::OfficialReviewVisual, G::Visible))) {}

  void Execute() override {
    const bool isReviewed = !_visibleVisuals.IsEmpty();
    // Stores the new state and compares the old one with it in a single step, so the lines are
    // touched only when a review begins or ends.
    if (std::exchange(_isReviewed, isReviewed) == isReviewed) return;
    for (const GameEntity& lines : _courtLines) {
      ICourtLinesVisual& visual = *lines.courtLinesVisual().Visual;
      isReviewed ? visual.SetOfficialReviewVisual() : visual.SetGameplayVisual();
    }
  }

 private:
  const ecs::Group<match::GameEntity> _courtLines, _visibleVisuals;
  bool _isReviewed = false;
};

}  // namespace

// The system that sets the Visible flag is listed before the one that reads it.
void RegisterOfficialReviewVisualSystem(match::SystemRegistry& registry) {
  match::AddSystems<OfficialReviewVisualSystem, CourtLinesVisualSystem>(registry);
}

}  // namespace presentation
