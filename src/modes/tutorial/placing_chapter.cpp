/*
 * Teaches the player to aim, with two points that are each repeated until the ball lands in the
 * target shown. For each attempt the coach speaks, players and target are rearranged while the
 * screen is dark, and one ball is thrown; its outcome selects the next text. Move input is locked
 * from the start, so all that is left to the player is the stroke.
 */
#include "modes/tutorial/placing_chapter.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/ground_target_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/ball/ball_trajectory_helper.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/practice/ground_targets.h"
#include "modes/tutorial/lesson_screen.h"
#include "presentation/aim/ground_target_visual.h"

namespace modes {

core::Task<> PlacingChapter::Play() {
  constexpr int32_t points = 2;
  ILessonScreen& screen = *_court.Screen;
  Player().isLockedMoveInput(true);
  OverrideBallScore(85);
  std::string_view next = "tutorial_placing_intro";
  for (int32_t point = 0; point < points;) {
    const core::Task<> explanation = screen.Say(next);
    co_await explanation;
    const core::Task<> dark = screen.FadeOut();
    co_await dark;
    PlacePlayers(point);
    const core::Task<> bright = screen.FadeIn();
    co_await bright;
    const bool isPlaced = co_await PlayBall();
    // After a miss `point` stays, so the same places and target come again. The text chosen after
    // the second success is never said, because the loop ends.
    next = isPlaced ? "tutorial_placing_other_side" : "tutorial_placing_again";
    if (isPlaced) ++point;
  }
  _court.Targets->FadeAway();
}

void PlacingChapter::PlacePlayers(int32_t point) const {
  // Point 0 puts the player at x = 2 and the coach at x = -2; point 1 swaps the signs.
  const float side = point == 0 ? 1 : -1;
  match::GameEntity &player = Player(), &coach = Coach();
  Release(player);
  player.ReplacePosition(core::Vector3{2 * side, 0, -12});
  coach.ReplacePosition(core::Vector3{-2 * side, 0, 12});
  ShowCoach();
  _court.Targets->FadeAway();
  _court.Targets->Show(GroundTargetFactorySimulationMatch().GenerateTarget(point));
}

core::Task<bool> PlacingChapter::PlayBall() {
  constexpr float untilThrow = 3;  // seconds
  Throw({0, 6, -19}, untilThrow);
  // The two extra steps carry the wait past the moment the throw is due, so that the loop doesn't
  // judge the ball of the attempt before.
  co_await Wait(untilThrow + 2 * _court.Contexts.time.FixedStep);
  for (;;) {
    co_await NextStep();
    const match::GameEntity& ball = Ball();
    // Has to come before the trajectory is read, which needs the flight state.
    if (!ball.hasFlightState() || Player().isMissedStroke()) co_return false;
    const match::NewRudaraBallTrajectory& flight = ball.flightState().Trajectory();
    // The first target in the group decides, since the loop body returns.
    if (RollIfLanded())
      for (const match::GameEntity& target :
           _court.Contexts.game.GetGroup(match::GameMatcher::GroundTargetVisual))
        co_return match::BallTrajectoryHelper::BallWillLandInBounds(
            target.groundTargetVisual().Visual->TargetAreaRect(), flight);
    // Ends an attempt in which no landing was seen, so the chapter can't wait forever.
    if (ball.ball().ParametricTime >= flight.TimeTillBallOutOfGame()) co_return false;
  }
}

}  // namespace modes
