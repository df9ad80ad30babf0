/*
 * Gives the chapters their clock and the actions on the court that they share. Step runs the
 * chapter's OnStep and then completes the pending step, which resumes the code waiting in
 * NextStep, so all waits here are counted in match steps. The helpers look up player, ball and
 * coach anew at each call and rely on there being exactly one of each. The ball on court is thrown
 * again and again, which is why a landed one is handed to the rolling balls as a copy.
 */
#include "modes/tutorial/lesson_chapter.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/scene_object.h"
#include "engine/core/transform.h"
#include "match/ecs/remove_present.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "modes/practice/ball_machine_systems.h"
#include "modes/tutorial/rolling_balls.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/camera/i_gameplay_camera.h"

namespace modes {

using LessonMatcher = match::GameMatcher;

// Replaces `_nextStep` before completing it, because the resumed code may wait for the next step at once.
void LessonChapter::Step() {
  // Comes first, so the resumed code sees what OnStep has changed in this step.
  OnStep();
  std::exchange(_nextStep, {}).Complete();
}

// If Ticks gives 25, the caller goes on in the 25th step from now. With 0 or less it goes on at
// once, without waiting for a step.
core::Task<> LessonChapter::Wait(float seconds) {
  for (int32_t left = Ticks(seconds); left > 0; --left) co_await NextStep();
}

int32_t LessonChapter::Ticks(float seconds) const {
  return core::SecondsToTicks(seconds, _court.Contexts.time.FixedStep);
}

match::GameEntity& LessonChapter::Player() const {
  return _court.Contexts.game.GetGroup(LessonMatcher::LocalPlayer).Single();
}
match::GameEntity& LessonChapter::Ball() const {
  return _court.Contexts.game.GetGroup(LessonMatcher::Ball).Single();
}
match::GameEntity& LessonChapter::Coach() const {
  return _court.Contexts.game.GetGroup(LessonMatcher::FakePlayer).Single();
}

void LessonChapter::ShowCoach() const {
  Coach().isInvisible(false);
  // The cameras need the transform to look at, so without one only the flag is changed.
  if (!Coach().hasRootTransform()) return;
  core::Transform& place = *Coach().rootTransform().Transform;
  place.GetObject().SetActive(true);
  for (const match::GameEntity& camera : _court.Contexts.game.GetGroup(LessonMatcher::GameplayCamera))
    camera.gameplayCamera().Interface->SetOpponentTransform(place);
}

void LessonChapter::Throw(core::Vector3 velocity, float delay) const {
  match::Contexts& contexts = _court.Contexts;
  for (match::TimeoutEntity& request : contexts.timeout.GetGroup(match::TimeoutMatcher::BallMachineRequest))
    request.Destroy();
  match::GameEntity& command = contexts.game.CreateEntity();
  command.AddBallMachineCommand(0);
  command.AddBallMachineRepetitions(1);
  command.AddBallMachineVelocity(velocity);
  // The request names the ball that is already there, and its delay is counted in ticks, not
  // seconds.
  RequestBall(contexts, Ball().ball().Id, Ticks(delay));
}

const match::Rules& LessonChapter::Rules() const {
  return *_court.Contexts.gameState.GetGroup(match::GameStateMatcher::Rules).Single().rules().Rules;
}

// The ball's owner counts as the last to have struck it. Without an owner this is false for
// everyone.
bool LessonChapter::HasStruckLast(const match::GameEntity& player) const {
  const match::GameEntity& ball = Ball();
  return ball.hasOwner() && ball.owner().Id == player.player().Id;
}

// Tells only of a bounce that has just happened, so it has to be asked in every step or a landing
// goes unnoticed. Bounces of balls that someone else owns don't count.
bool LessonChapter::HasLanded() const {
  const match::GameEntity& ball = Ball();
  return ball.hasFlightState() && HasStruckLast(Player()) && presentation::HasJustBounced(ball);
}

// Each call that returns true adds another rolling copy, so call it once per step at most.
bool LessonChapter::RollIfLanded() const {
  const bool hasLanded = HasLanded();
  if (hasLanded) _court.Balls->Follow(Ball());
  return hasLanded;
}

void LessonChapter::OverrideBallScore(int32_t ballScore) {
  Player().ReplaceBallScoreOverride(Player().player().Id, ballScore);
}

// Also takes away Movement, so a run under way ends; call this before giving the player a new one,
// not after.
void LessonChapter::Release(match::GameEntity& player) const {
  ecs::RemoveIfPresent(player,
                       {LessonMatcher::StrokeContact, LessonMatcher::RecoverMovement, LessonMatcher::Receiver,
                        LessonMatcher::Movement, LessonMatcher::PendingAutomaticWalk});
  player.isMissedStroke(false);
  player.isStroker(false);
  player.isGiveUp(false);
  player.isFlyBy(false);
  player.isJogging(false);
}

void LessonChapter::Report(Event event) const {
  // `event` points to a member function, which is called on the analytics object; without that
  // object the event is dropped.
  if (_court.Analytics) (*_court.Analytics.*event)();
}

}  // namespace modes
