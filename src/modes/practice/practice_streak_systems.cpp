/*
 * Watches for failed swipes and plays an animated guide on the court as help. Counting systems
 * raise two streaks, for balls let pass and for targets missed, and reset systems set them to 0 on
 * a stroke or a target hit. The trigger system reads these streaks along with scores and swipe
 * strength, and gives a free helper entity a timer. Once that helper carries Expired, the present
 * system places it, shows it for the length of its animation and hides it. The helper's components
 * are thus the state that the two systems hand to each other.
 */
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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

// Shows players who keep failing how to swipe: with a hand on the court, between the ball's bounce and where
// they will meet it.
namespace modes {

namespace {

using match::GameEntity;
using StreakMatcher = match::GameMatcher;
using StreakTimeoutMatcher = match::TimeoutMatcher;

// Expiry alone isn't enough: the request must also bear the mark of a failed stroke. Removing
// receivers and counting the streak both use this definition, so they react to the same balls.
ecs::Group<match::TimeoutEntity> MissedBalls(match::Contexts& contexts) {
  return contexts.timeout.GetGroup(StreakTimeoutMatcher::AllOf(StreakTimeoutMatcher::BallMachineRequest,
                                                               StreakTimeoutMatcher::BallMachineStrokeFail,
                                                               StreakTimeoutMatcher::Expired));
}
// While such an entity exists, no new help is triggered or shown, but a guide that is already
// visible still runs out.
ecs::Group<match::GameStateEntity> EndedLocalGames(match::Contexts& contexts) {
  return contexts.gameState.GetGroup(match::GameStateMatcher::AllOf(match::GameStateMatcher::LocalGameState,
                                                                    match::GameStateMatcher::EndGame));
}

// A player who has let a ball pass no longer receives it.
class PracticeNoStrokeSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeNoStrokeSystem(match::Contexts& contexts)
      : _failed(MissedBalls(contexts)), _receivers(contexts.game.GetGroup(StreakMatcher::Receiver)) {}

  void Execute() override {
    if (_failed.IsEmpty()) return;
    for (GameEntity& player : _receivers) player.RemoveReceiver();
  }

 private:
  const ecs::Group<match::TimeoutEntity> _failed;
  const ecs::Group<match::GameEntity> _receivers;
};

// Adds all failed requests found in this run, so two at once raise the streak by 2. It keeps no
// record of them, and a request that stayed for a second run would count again.
class PracticeNoStrokeCountSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeNoStrokeCountSystem(match::Contexts& contexts)
      : _failed(MissedBalls(contexts)),
        _streaks(contexts.game.GetGroup(StreakMatcher::PracticeNoStrokeStreak)) {}

  void Execute() override {
    for (GameEntity& streak : _streaks)
      streak.practiceNoStrokeStreak().Streak += static_cast<int32_t>(_failed.Count());
  }

 private:
  const ecs::Group<match::TimeoutEntity> _failed;
  const ecs::Group<match::GameEntity> _streaks;
};

// The presence of a StrokeInput is enough to end the streak, wherever the ball goes afterwards.
class PracticeNoStrokeResetSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeNoStrokeResetSystem(match::Contexts& contexts)
      : _strokes(contexts.input.GetGroup(match::InputMatcher::StrokeInput)),
        _streaks(contexts.game.GetGroup(StreakMatcher::PracticeNoStrokeStreak)) {}

  void Execute() override {
    if (_strokes.IsEmpty()) return;
    for (GameEntity& streak : _streaks) streak.practiceNoStrokeStreak().Streak = 0;
  }

 private:
  const ecs::Group<match::InputEntity> _strokes;
  const ecs::Group<match::GameEntity> _streaks;
};

// Counts how many balls in a row have missed all targets.
class PracticeTargetMissCountSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeTargetMissCountSystem(match::Contexts& contexts)
      : _misses(contexts.game.GetGroup(StreakMatcher::TargetMissEvent)),
        _streaks(contexts.game.GetGroup(StreakMatcher::PracticeTargetMissStreak)) {}

  void Execute() override {
    for (GameEntity& streak : _streaks)
      streak.practiceTargetMissStreak().Streak += static_cast<int32_t>(_misses.Count());
  }

 private:
  const ecs::Group<match::GameEntity> _misses, _streaks;
};

// A target hit event ends the streak whatever the target's type, so even a hit on an Out target
// sets it to 0.
class PracticeTargetMissResetSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeTargetMissResetSystem(match::Contexts& contexts)
      : _hits(contexts.game.GetGroup(StreakMatcher::TargetHitEvent)),
        _streaks(contexts.game.GetGroup(StreakMatcher::PracticeTargetMissStreak)) {}

  void Execute() override {
    if (_hits.IsEmpty()) return;
    for (GameEntity& streak : _streaks) streak.practiceTargetMissStreak().Streak = 0;
  }

 private:
  const ecs::Group<match::GameEntity> _hits, _streaks;
};

// Decides when the player needs help.
class PracticeSwipeHelperTriggerSystem : public ecs::IExecuteSystem {
 public:
  // Helpers that have a timer, are expired or are paused stay out of _helpers, so one that already
  // waits for its turn isn't given a second timer.
  explicit PracticeSwipeHelperTriggerSystem(match::Contexts& contexts)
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

  void Execute() override {
    if (!_ended.IsEmpty()) return;
    // These are separate checks rather than one joined with ||, because the two streak checks also
    // lower the streaks they read, and a short circuit would skip that.
    if (HasNoPointsYet()) Start();
    if (HasSwipedWeakly()) Start();
    if (TakeNoStrokeStreak()) Start();
    if (CountsTargetMisses()) Start();
  }

 private:
  // True if the player has no points yet when the next ball is about to come.
  bool HasNoPointsYet() const {
    bool hasNothing = false, ballComes = false;
    for (const GameEntity& score : _scores) hasNothing |= score.practiceScore().Score == 0;
    // Comparing with exactly 1 picks a single tick of the countdown, so help isn't requested
    // during the whole wait for the ball.
    for (const match::TimeoutEntity& request : _requests) ballComes |= request.fixedTimer().Ticks == 1;
    return hasNothing && ballComes;
  }

  // The strength comes from the aim's speed, but it counts only when a ball has just hit or missed
  // a target, and only in a drill for strong shots. One weak aim among several is enough.
  bool HasSwipedWeakly() const {
    bool isWeak = false;
    for (const GameEntity& swipe : _aims)
      isWeak |= !PracticeUtil::IsStrongShot(PracticeUtil::GetStrokeStrength(swipe.aim().NormalizedSpeed));
    return isWeak && !_landings.IsEmpty() && !_strongDrills.IsEmpty();
  }

  // True after two balls in a row without a stroke, then after each further one.
  bool TakeNoStrokeStreak() {
    constexpr int32_t most = 2;
    bool isDue = false;
    for (GameEntity& entity : _noStrokes) {
      int32_t& streak = entity.practiceNoStrokeStreak().Streak;
      if (streak < most) continue;
      // Leaving 1 instead of 0 is what makes each further ball count: the streak reaches 2, falls
      // back to 1, and the next failed ball makes it 2 again. After a stroke it is 0, and two
      // failed balls are needed once more. CountsTargetMisses does the same with 3 and 2.
      streak = most - 1;
      isDue = true;
    }
    return isDue;
  }

  // True after three balls in a row that missed the targets, then after each further one. The next ball
  // without a stroke then brings help at once, too.
  bool CountsTargetMisses() {
    constexpr int32_t most = 3;
    bool isDue = false;
    if (_targetDrills.IsEmpty()) return false;
    for (GameEntity& entity : _targetMisses) {
      int32_t& streak = entity.practiceTargetMissStreak().Streak;
      if (streak < most) continue;
      streak = most - 1;
      isDue = true;
    }
    // Only done when a helper is free to start. The value 1 is one short of the limit in
    // TakeNoStrokeStreak.
    if (isDue && !_helpers.IsEmpty())
      for (GameEntity& streak : _noStrokes) streak.practiceNoStrokeStreak().Streak = 1;
    return isDue;
  }

  // Only sets the delay; the guide appears once the helper carries Expired and there is a ball to
  // place it by.
  void Start() {
    for (GameEntity& helper : _helpers) helper.AddFixedTimer(_startDelay);
  }

  const int32_t _startDelay;
  const ecs::Group<match::GameStateEntity> _ended;
  const ecs::Group<match::TimeoutEntity> _requests;
  const ecs::Group<match::GameEntity> _helpers, _scores, _landings, _strongDrills, _targetDrills, _aims,
      _noStrokes, _targetMisses;
};

class PracticeSwipeHelperPresentSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeSwipeHelperPresentSystem(match::Contexts& contexts)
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
        _swipers(
            contexts.game.GetGroup(StreakMatcher::AllOf(StreakMatcher::Player, StreakMatcher::SwipeTime))),
        _moves(contexts.game.GetGroup(StreakMatcher::SavedMoveInput)) {}

  // Show comes first and places a helper before it appears. Place is repeated on each run because
  // the ball's path and the camera can change. Hide comes last and counts down the remaining
  // ticks.
  void Execute() override {
    Show();
    for (GameEntity& helper : _visible) Place(helper);
    Hide();
  }

 private:
  void Show() {
    constexpr float slow = 0.45f, fast = 0.8f;
    constexpr int32_t messageTicks = 10;
    // Without a ball to place the guide by, the helper keeps Expired and stays due, so the help is
    // put off rather than lost.
    if (_balls.IsEmpty() || !_ended.IsEmpty()) return;
    for (GameEntity& helper : _due) {
      match::SwipeToServeVisualComponent& guide = helper.swipeToServeVisual();
      Place(helper);
      if (!_strongDrills.IsEmpty()) guide.Visual->SetColorToStrongShot();
      const float speed = !_strongDrills.IsEmpty() && !_swipers.IsEmpty() ? fast : slow;
      guide.Visual->SetAnimationSpeed(speed);
      // A slower animation takes longer: 40 ticks at full speed become 89 at 0.45 and 50 at 0.8,
      // so the guide stays for one run of the animation.
      guide.TicksRemaining = core::RoundToInt32(static_cast<float>(_animationTicks) / speed);
      guide.Visual->GetObject().SetActive(true);
      helper.isVisible(true);
      // Dropping Expired takes the helper out of _due, or it would start anew on each run, and
      // lets the trigger system choose it again.
      helper.isExpired(false);
      if (!_moves.IsEmpty()) RequestShortLivedMessage(_contexts.game, "swipe_to_hit_the_ball", messageTicks);
    }
  }

  void Hide() {
    for (GameEntity& helper : _visible) {
      match::SwipeToServeVisualComponent& guide = helper.swipeToServeVisual();
      if (--guide.TicksRemaining >= 1) continue;
      guide.TicksRemaining = 0;
      guide.Visual->GetObject().SetActive(false);
      helper.isVisible(false);
    }
  }

  void Place(GameEntity& helper) const {
    for (const GameEntity& ball : _balls)
      for (const GameEntity& camera : _cameras) {
        // Halfway between bounce and stroke point: (2, 0, 4) and (4, 1, 8) give (3, 0.5, 6). The
        // height is then set to 0, which leaves (3, 0, 6).
        core::Vector3 place =
            Lerp(ball.flightState().Trajectory().BouncePosition(1), ball.strokeContact().StrokePoint, 0.5f);
        core::Vector3 way = camera.gameplayCamera().Interface->Camera().GetTransform().Forward();
        // With the height taken out of the camera's direction, the guide turns with the camera but
        // doesn't tilt.
        place.y = way.y = 0;
        core::Transform& guide = helper.swipeToServeVisual().Visual->GetTransform();
        guide.SetPosition(place);
        guide.SetRotation(core::Quaternion::LookRotation(way));
      }
  }

  match::Contexts& _contexts;
  const int32_t _animationTicks;
  const ecs::Group<match::GameStateEntity> _ended;
  const ecs::Group<match::GameEntity> _due, _visible, _balls, _cameras, _strongDrills, _swipers, _moves;
};

}  // namespace

void RegisterPracticeStreakSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  // The order follows the data: resets come after counts, so a stroke in the same tick as a failed
  // ball leaves a streak of 0, and the trigger reads the finished streaks before the helper is
  // presented.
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
