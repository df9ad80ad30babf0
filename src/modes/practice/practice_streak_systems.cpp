#include "modes/practice/practice_streak_systems.h"

#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/practice_no_stroke_streak_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/practice_target_miss_streak_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/swipe_to_serve_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/practice/practice_message_systems.h"
#include "modes/practice/practice_util.h"
#include "presentation/camera/i_gameplay_camera.h"
#include "presentation/input/swipe_helper.h"

namespace modes {

using match::GameEntity;
using StreakMatcher = match::GameMatcher;
using StreakTimeoutMatcher = match::TimeoutMatcher;

static ecs::Group<match::TimeoutEntity> BallsLetPass(match::Contexts& contexts) {
  return contexts.timeout.GetGroup(StreakTimeoutMatcher::AllOf(StreakTimeoutMatcher::BallMachineRequest,
                                                               StreakTimeoutMatcher::BallMachineStrokeFail,
                                                               StreakTimeoutMatcher::Expired));
}
static ecs::Group<match::GameStateEntity> EndedLocalGames(match::Contexts& contexts) {
  return contexts.gameState.GetGroup(match::GameStateMatcher::AllOf(match::GameStateMatcher::LocalGameState,
                                                                    match::GameStateMatcher::EndGame));
}

PracticeNoStrokeSystem::PracticeNoStrokeSystem(match::Contexts& contexts)
    : _failed(BallsLetPass(contexts)), _receivers(contexts.game.GetGroup(StreakMatcher::Receiver)) {}

void PracticeNoStrokeSystem::Execute() {
  if (_failed.IsEmpty()) return;
  for (GameEntity& player : _receivers) player.RemoveReceiver();
}

PracticeNoStrokeCountSystem::PracticeNoStrokeCountSystem(match::Contexts& contexts)
    : _failed(BallsLetPass(contexts)),
      _streaks(contexts.game.GetGroup(StreakMatcher::PracticeNoStrokeStreak)) {}

void PracticeNoStrokeCountSystem::Execute() {
  for (GameEntity& streak : _streaks)
    streak.practiceNoStrokeStreak().Streak += static_cast<int32_t>(_failed.Count());
}

PracticeNoStrokeResetSystem::PracticeNoStrokeResetSystem(match::Contexts& contexts)
    : _strokes(contexts.input.GetGroup(match::InputMatcher::StrokeInput)),
      _streaks(contexts.game.GetGroup(StreakMatcher::PracticeNoStrokeStreak)) {}

void PracticeNoStrokeResetSystem::Execute() {
  if (_strokes.IsEmpty()) return;
  for (GameEntity& streak : _streaks) streak.practiceNoStrokeStreak().Streak = 0;
}

PracticeTargetMissCountSystem::PracticeTargetMissCountSystem(match::Contexts& contexts)
    : _misses(contexts.game.GetGroup(StreakMatcher::TargetMissEvent)),
      _streaks(contexts.game.GetGroup(StreakMatcher::PracticeTargetMissStreak)) {}

void PracticeTargetMissCountSystem::Execute() {
  for (GameEntity& streak : _streaks)
    streak.practiceTargetMissStreak().Streak += static_cast<int32_t>(_misses.Count());
}

PracticeTargetMissResetSystem::PracticeTargetMissResetSystem(match::Contexts& contexts)
    : _hits(contexts.game.GetGroup(StreakMatcher::TargetHitEvent)),
      _streaks(contexts.game.GetGroup(StreakMatcher::PracticeTargetMissStreak)) {}

void PracticeTargetMissResetSystem::Execute() {
  if (_hits.IsEmpty()) return;
  for (GameEntity& streak : _streaks) streak.practiceTargetMissStreak().Streak = 0;
}

PracticeSwipeHelperTriggerSystem::PracticeSwipeHelperTriggerSystem(match::Contexts& contexts)
    : _startDelay(core::SecondsToTicks(0.6f, contexts.time.FixedStep)),
      _ended(EndedLocalGames(contexts)),
      _requests(
          contexts.timeout.GetGroup(StreakTimeoutMatcher::AllOf(StreakTimeoutMatcher::BallMachineRequest,
                                                                StreakTimeoutMatcher::FixedTimer)
                                        .NoneOf(StreakTimeoutMatcher::Paused))),
      _helpers(contexts.game.GetGroup(StreakMatcher::SwipeToServeVisual.NoneOf(
          StreakMatcher::FixedTimer, StreakMatcher::Expired, StreakMatcher::Paused))),
      _scores(contexts.game.GetGroup(StreakMatcher::PracticeScore)),
      _landings(contexts.game.GetGroup(
          StreakMatcher::AnyOf(StreakMatcher::TargetHitEvent, StreakMatcher::TargetMissEvent))),
      _strongDrills(contexts.game.GetGroup(
          StreakMatcher::AllOf(StreakMatcher::PracticeScore, StreakMatcher::PracticeScoreOnStrongStroke))),
      _targetDrills(contexts.game.GetGroup(
          StreakMatcher::AllOf(StreakMatcher::PracticeScore, StreakMatcher::PracticeScoreOnTargetHit))),
      _aims(contexts.game.GetGroup(StreakMatcher::Aim)),
      _noStrokes(contexts.game.GetGroup(StreakMatcher::PracticeNoStrokeStreak)),
      _targetMisses(contexts.game.GetGroup(StreakMatcher::PracticeTargetMissStreak)) {}

void PracticeSwipeHelperTriggerSystem::Execute() {
  if (!_ended.IsEmpty()) return;
  if (HasNothingYet()) Start();
  if (HasSwipedWeakly()) Start();
  if (CountsNoStrokes()) Start();
  if (CountsTargetMisses()) Start();
}

void PracticeSwipeHelperTriggerSystem::Start() {
  for (GameEntity& helper : _helpers) helper.AddFixedTimer(_startDelay);
}

bool PracticeSwipeHelperTriggerSystem::HasNothingYet() const {
  bool hasNothing = false, ballComes = false;
  for (const GameEntity& score : _scores) hasNothing |= score.practiceScore().Score == 0;
  for (const match::TimeoutEntity& request : _requests) ballComes |= request.fixedTimer().Ticks == 1;
  return hasNothing && ballComes;
}

bool PracticeSwipeHelperTriggerSystem::HasSwipedWeakly() const {
  bool isWeak = false;
  for (const GameEntity& swipe : _aims)
    isWeak |= !PracticeUtil::IsStrongShot(PracticeUtil::GetStrokeStrength(swipe.aim().NormalizedSpeed));
  return isWeak && !_landings.IsEmpty() && !_strongDrills.IsEmpty();
}

// After two in a row, then after each further one.
bool PracticeSwipeHelperTriggerSystem::CountsNoStrokes() {
  constexpr int32_t most = 2;
  bool isDue = false;
  for (GameEntity& entity : _noStrokes) {
    int32_t& streak = entity.practiceNoStrokeStreak().Streak;
    if (streak < most) continue;
    streak = most - 1;
    isDue = true;
  }
  return isDue;
}

// The same after three. A ball let pass brings it at once then.
bool PracticeSwipeHelperTriggerSystem::CountsTargetMisses() {
  constexpr int32_t most = 3;
  bool isDue = false;
  if (_targetDrills.IsEmpty()) return false;
  for (GameEntity& entity : _targetMisses) {
    int32_t& streak = entity.practiceTargetMissStreak().Streak;
    if (streak < most) continue;
    streak = most - 1;
    isDue = true;
  }
  if (isDue && !_helpers.IsEmpty())
    for (GameEntity& streak : _noStrokes) streak.practiceNoStrokeStreak().Streak = 1;
  return isDue;
}

PracticeSwipeHelperPresentSystem::PracticeSwipeHelperPresentSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _animationTicks(core::SecondsToTicks(0.833f, contexts.time.FixedStep)),
      _ended(EndedLocalGames(contexts)),
      _due(contexts.game.GetGroup(
          StreakMatcher::AllOf(StreakMatcher::SwipeToServeVisual, StreakMatcher::Expired))),
      _visible(contexts.game.GetGroup(
          StreakMatcher::AllOf(StreakMatcher::SwipeToServeVisual, StreakMatcher::Visible))),
      _balls(contexts.game.GetGroup(StreakMatcher::AllOf(StreakMatcher::Ball, StreakMatcher::FlightState,
                                                         StreakMatcher::StrokeContact))),
      _cameras(contexts.game.GetGroup(StreakMatcher::GameplayCamera)),
      _strongDrills(contexts.game.GetGroup(
          StreakMatcher::AllOf(StreakMatcher::PracticeScore, StreakMatcher::PracticeScoreOnStrongStroke))),
      _swipers(contexts.game.GetGroup(StreakMatcher::AllOf(StreakMatcher::Player, StreakMatcher::SwipeTime))),
      _moves(contexts.game.GetGroup(StreakMatcher::SavedMoveInput)) {}

void PracticeSwipeHelperPresentSystem::Execute() {
  Show();
  for (GameEntity& helper : _visible) Place(helper);
  Hide();
}

void PracticeSwipeHelperPresentSystem::Show() {
  constexpr float slow = 0.45f, fast = 0.8f;
  constexpr int32_t messageTicks = 10;
  if (_balls.IsEmpty() || !_ended.IsEmpty()) return;
  for (GameEntity& helper : _due) {
    match::SwipeToServeVisualComponent& guide = helper.swipeToServeVisual();
    Place(helper);
    if (!_strongDrills.IsEmpty()) guide.Visual->SetColorToStrongShot();
    const float speed = !_strongDrills.IsEmpty() && !_swipers.IsEmpty() ? fast : slow;
    guide.Visual->SetAnimationSpeed(speed);
    guide.TicksRemaining = core::RoundToInt32(static_cast<float>(_animationTicks) / speed);
    guide.Visual->GetObject().SetActive(true);
    helper.isVisible(true);
    helper.isExpired(false);
    if (!_moves.IsEmpty()) RequestShortLivedMessage(_contexts.game, "swipe_to_hit_the_ball", messageTicks);
  }
}

void PracticeSwipeHelperPresentSystem::Hide() {
  for (GameEntity& helper : _visible) {
    match::SwipeToServeVisualComponent& guide = helper.swipeToServeVisual();
    if (--guide.TicksRemaining >= 1) continue;
    guide.TicksRemaining = 0;
    guide.Visual->GetObject().SetActive(false);
    helper.isVisible(false);
  }
}

void PracticeSwipeHelperPresentSystem::Place(GameEntity& helper) const {
  for (const GameEntity& ball : _balls)
    for (const GameEntity& camera : _cameras) {
      core::Vector3 place =
          Lerp(ball.flightState().Trajectory().BouncePosition(1), ball.strokeContact().StrokePoint, 0.5f);
      core::Vector3 way = camera.gameplayCamera().Interface->Camera().GetTransform().Forward();
      place.y = way.y = 0;
      core::Transform& guide = helper.swipeToServeVisual().Visual->GetTransform();
      guide.SetPosition(place);
      guide.SetRotation(core::Quaternion::LookRotation(way));
    }
}

void RegisterPracticeStreakSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  static const match::FeatureOrder features[] = {
      {"PracticeNoStreakSystems",
       "Practice No Stroke Streak",
       {"PracticeNoStrokeSystem", "PracticeNoStrokeCountSystem", "PracticeNoStrokeResetSystem",
        "PracticeTargetMissCountSystem", "PracticeTargetMissResetSystem", "PracticeSwipeHelperTriggerSystem",
        "PracticeSwipeHelperPresentSystem"}},
  };
  RegisterFeatures(registry, features);
  AddSystem<PracticeNoStrokeSystem>(registry);
  AddSystem<PracticeNoStrokeCountSystem>(registry);
  AddSystem<PracticeNoStrokeResetSystem>(registry);
  AddSystem<PracticeTargetMissCountSystem>(registry);
  AddSystem<PracticeTargetMissResetSystem>(registry);
  AddSystem<PracticeSwipeHelperTriggerSystem>(registry);
  AddSystem<PracticeSwipeHelperPresentSystem>(registry);
}

}  // namespace modes
