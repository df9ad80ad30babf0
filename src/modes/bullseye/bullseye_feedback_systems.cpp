#include "engine/core/scene_object.h"
#include "foundation/client/haptic_service.h"
#include "match/bullseye/bullseye_ball_systems.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/bullseye_hit_result_type.h"
#include "match/model/bullseye_hit_target_type.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_machine_visual_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/bullseye_balls_left_component.h"
#include "match/model/components/bullseye_balls_left_hud_component.h"
#include "match/model/components/bullseye_camera_component.h"
#include "match/model/components/bullseye_hit_result_component.h"
#include "match/model/components/bullseye_hit_result_feedback_component.h"
#include "match/model/components/bullseye_hud_view_component.h"
#include "match/model/components/bullseye_message_component.h"
#include "match/model/components/bullseye_score_component.h"
#include "match/model/components/bullseye_slowdown_active_component.h"
#include "match/model/components/bullseye_target_anim_component.h"
#include "match/model/components/bullseye_target_component.h"
#include "match/model/components/bullseye_target_feedback_component.h"
#include "match/model/components/bullseye_target_msg_component.h"
#include "match/model/components/bullseye_target_position_component.h"
#include "match/model/components/bullseye_target_view_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/follow_player_component.h"
#include "match/model/components/stroke_type_indicator_view_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/bullseye/bullseye_gameplay_camera.h"
#include "modes/bullseye/bullseye_hud.h"
#include "modes/bullseye/bullseye_target.h"
#include "modes/practice/ball_machine.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/hud/messages/message_views.h"

// What a player sees of a bullseye game while it runs. None of it changes how the game goes.
namespace modes {

namespace {

using match::GameEntity;
using FeedbackMatcher = match::GameMatcher;
using FeedbackStateMatcher = match::GameStateMatcher;

bool HasBounced(const GameEntity& ball) {
  return ball.ball().ParametricTime >= ball.flightState().Trajectory().TimeTillNthBounce(1);
}

// Slow motion

// Shows the last ball in slow motion until it has landed, if it comes near the target.
class BullseyeSlowdownStartSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeSlowdownStartSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _states(contexts.gameState.GetGroup(FeedbackStateMatcher::BullseyeBallsLeft)),
        _cameras(contexts.game.GetGroup(FeedbackMatcher::BullseyeCamera)),
        _results(contexts.game.GetGroup(FeedbackMatcher::BullseyeHitResult)),
        _slowdowns(contexts.game.GetGroup(FeedbackMatcher::BullseyeSlowdownActive)) {}

  void Execute() override {
    constexpr float farthestMiss = 10, leastDepth = 2.5f;  // metres
    if (!_slowdowns.IsEmpty() || _results.IsEmpty() || _cameras.IsEmpty()) return;
    for (const match::GameStateEntity& state : _states) {
      const match::BullseyeHitResultComponent& result = (*_results.begin()).bullseyeHitResult();
      if (state.bullseyeBallsLeft().BallsLeft >= 1 || result.MissDistance >= farthestMiss ||
          result.ResType == match::BullseyeHitResultType::NoStroke || result.Pos.y <= leastDepth)
        continue;
      _cameras.Single().bullseyeCamera().Camera->PlaySlow();
      const float now = _contexts.game.timeScale().Factor;
      _contexts.game.CreateEntity().AddBullseyeSlowdownActive(now, now, -1);
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _states;
  const ecs::Group<match::GameEntity> _cameras, _results, _slowdowns;
};

class BullseyeSlowdownEndSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeSlowdownEndSystem(match::Contexts& contexts)
      : _balls(contexts.game.GetGroup(
            FeedbackMatcher::AllOf(FeedbackMatcher::Ball, FeedbackMatcher::FlightState))),
        _slowdowns(contexts.game.GetGroup(FeedbackMatcher::BullseyeSlowdownActive)) {}

  void Execute() override {
    for (GameEntity& slowdown : _slowdowns)
      for (const GameEntity& ball : _balls)
        if (slowdown.bullseyeSlowdownActive().CurrentDirection < 0 && HasBounced(ball))
          slowdown.bullseyeSlowdownActive().CurrentDirection = 1;
  }

 private:
  const ecs::Group<match::GameEntity> _balls, _slowdowns;
};

class BullseyeSlowdownUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeSlowdownUpdateSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _slowdowns(contexts.game.GetGroup(FeedbackMatcher::BullseyeSlowdownActive)),
        _balls(contexts.game.GetGroup(
            FeedbackMatcher::AllOf(FeedbackMatcher::Ball, FeedbackMatcher::FlightState))),
        _cameras(contexts.game.GetGroup(FeedbackMatcher::BullseyeCamera)) {}

  void Execute() override {
    constexpr float slowest = 0.2f;
    if (_balls.IsEmpty() || _cameras.IsEmpty()) return;
    BullseyeGameplayCamera& camera = *_cameras.Single().bullseyeCamera().Camera;
    const GameEntity& ball = _balls.Single();
    for (GameEntity& entity : _slowdowns) {
      match::BullseyeSlowdownActiveComponent& slowdown = entity.bullseyeSlowdownActive();
      // The camera follows the ball until it lands, and stays there to show the result.
      if (slowdown.CurrentDirection < 0 && ball.hasBallVisual())
        camera.PlaySlowUpdateTarget(ball.ballVisual().Visual->GetTransform().Position());
      slowdown.CurrentValue =
          std::clamp(slowdown.CurrentValue + slowdown.CurrentDirection * _contexts.time.FrameStep, slowest,
                     slowdown.OriginalValue);
      _contexts.game.ReplaceTimeScale(slowdown.CurrentValue);
      if (slowdown.CurrentDirection < 0 || slowdown.CurrentValue < slowdown.OriginalValue) continue;
      entity.Destroy();
      camera.SetMainCamera();
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _slowdowns, _balls, _cameras;
};

// The target

// Moves the visible target along the path that the rules use to judge hits. The rules judge each ball as if
// it landed about a tenth of a second later than players see it land. So the target moves a little faster
// while a struck ball flies, to reach the place that counts by the time players see the ball land.
class BullseyeTargetAnimSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeTargetAnimSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _targets(contexts.game.GetGroup(FeedbackMatcher::AllOf(
            FeedbackMatcher::BullseyeTargetPosition, FeedbackMatcher::BullseyeTargetAnim,
            FeedbackMatcher::BullseyeTargetView, FeedbackMatcher::InGame))),
        _balls(contexts.game.GetGroup(FeedbackMatcher::AllOf(
            FeedbackMatcher::Ball, FeedbackMatcher::FlightState, FeedbackMatcher::WarpedParametricTime))),
        _results(contexts.game.GetGroup(FeedbackMatcher::BullseyeHitResultFeedback)),
        _slowdowns(contexts.game.GetGroup(FeedbackMatcher::BullseyeSlowdownActive)) {}

  void Execute() override {
    for (GameEntity& target : _targets) {
      match::BullseyeTargetAnimComponent& anim = target.bullseyeTargetAnim();
      anim.TimeCur = TimeAfter(anim.TimeCur);
      const core::Vector2 place =
          match::BullseyeBallHitResultSystem::TargetPositionAtTime(anim.TimeCur, anim);
      target.bullseyeTargetPosition().Position = place;
      target.bullseyeTargetView().View->PositionUpdate(place);
    }
  }

 private:
  // Returns the time on the target's path one frame after `time`.
  float TimeAfter(float time) {
    for (const GameEntity& ball : _balls) {
      const float flown = presentation::ShownFlightTime(ball, _contexts), last = std::exchange(_flown, flown),
                  before = last <= flown ? last : 0;  // 0: the ball has just been struck
      for (const GameEntity& entity : _results) {
        const match::BullseyeHitResultFeedbackComponent& result = entity.bullseyeHitResultFeedback();
        if (result.ResType == match::BullseyeHitResultType::NoStroke) continue;
        const float bounce = ball.flightState().Trajectory().TimeTillNthBounce(1);
        if (flown >= bounce) return result.Time + flown - bounce;
        return core::Lerp(time, result.Time, (flown - before) / (bounce - before));
      }
    }
    float seconds = _contexts.time.FrameStep;
    for (const GameEntity& slowdown : _slowdowns) seconds *= slowdown.bullseyeSlowdownActive().CurrentValue;
    return time + seconds;
  }

  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _targets, _balls, _results, _slowdowns;
  float _flown = 0;  // the ball's ShownFlightTime in the last frame
};

// Shows a ball's result once it has landed: beside the player, or at the target while the slow-motion camera
// looks there.
class BullseyeTargetHitFeedbackSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeTargetHitFeedbackSystem(match::Contexts& contexts)
      : _setups(contexts.gameState.GetGroup(match::GameStateMatcher::BullseyeMatchSetup)),
        _balls(contexts.game.GetGroup(
            FeedbackMatcher::AllOf(FeedbackMatcher::Ball, FeedbackMatcher::FlightState))),
        _targets(contexts.game.GetGroup(FeedbackMatcher::AllOf(FeedbackMatcher::BullseyeTarget,
                                                               FeedbackMatcher::BullseyeTargetFeedback,
                                                               FeedbackMatcher::BullseyeTargetMsg))),
        _pending(contexts.game.GetGroup(FeedbackMatcher::BullseyeHitResult)),
        _slowdowns(contexts.game.GetGroup(FeedbackMatcher::BullseyeSlowdownActive)),
        _indicators(contexts.game.GetGroup(
            FeedbackMatcher::AllOf(FeedbackMatcher::StrokeTypeIndicatorView, FeedbackMatcher::FollowPlayer))),
        _feedback(contexts.game.GetGroup(FeedbackMatcher::BullseyeHitResultFeedback)) {}

  // Waits for the ball to land only while its result is pending. Once the result has been counted, the ball
  // may already be flying again.
  void Execute() override {
    if (_feedback.IsEmpty() || _targets.IsEmpty()) return;
    for (const GameEntity& ball : _balls)
      if (!_pending.IsEmpty() && !HasBounced(ball)) return;
    const bool isPremiumRound = _setups.Single().bullseyeMatchSetup().Setup->IsPremiumRound();
    for (GameEntity& feedback : _feedback) {
      Show(feedback, _targets.Single(), isPremiumRound);
      feedback.Destroy();
    }
  }

 private:
  void Show(const GameEntity& feedback, const GameEntity& target, bool isPremiumRound) const {
    const match::BullseyeHitResultFeedbackComponent& result = feedback.bullseyeHitResultFeedback();
    if (result.ResType == match::BullseyeHitResultType::Hit) {
      foundation::HapticService::PlayBullseyeHit();
      target.bullseyeTargetFeedback().View->PlayHit(result.TargetType, result.Pos,
                                                    target.bullseyeTarget().RadiusC);
    }
    BullseyeTargetMsg& message = *target.bullseyeTargetMsg().View;
    if (!_slowdowns.IsEmpty()) return SayAtTarget(message, result, isPremiumRound);
    if (result.ResType != match::BullseyeHitResultType::NoStroke)
      message.SetupMark(result.Pos, isPremiumRound);
    for (const GameEntity& indicator : _indicators) {
      indicator.followPlayer().Lerp = false;
      SayBesidePlayer(*indicator.strokeTypeIndicatorView().View, result);
    }
  }

  static bool IsNearMiss(const match::BullseyeHitResultFeedbackComponent& result) {
    constexpr float almost = 0.75f;  // metres
    return result.ResType == match::BullseyeHitResultType::Miss && result.MissDistance <= almost;
  }
  static void SayAtTarget(BullseyeTargetMsg& message, const match::BullseyeHitResultFeedbackComponent& result,
                          bool isPremiumRound) {
    if (result.ResType == match::BullseyeHitResultType::Hit)
      message.SetupScore(result.Score, result.Pos, isPremiumRound);
    else
      message.Setup(IsNearMiss(result) ? "bullseye_message_almost" : "referee_message_miss", result.Pos,
                    isPremiumRound);
  }
  static void SayBesidePlayer(presentation::IStrokeTypeIndicatorView& view,
                              const match::BullseyeHitResultFeedbackComponent& result) {
    if (result.ResType == match::BullseyeHitResultType::Hit)
      view.PlayScoreAnimation(result.Score, result.TargetType == match::BullseyeHitTargetType::TargetA);
    else
      IsNearMiss(result) ? view.PlayAlmostAnimation() : view.PlayMissAnimation();
  }

  const ecs::Group<match::GameStateEntity> _setups;
  const ecs::Group<match::GameEntity> _balls, _targets, _pending, _slowdowns, _indicators, _feedback;
};

// Machine and numbers

// Each ball kicks the machine's head up. Then it sinks back.
class BullseyeMachineAnim : public ecs::IExecuteSystem {
 public:
  explicit BullseyeMachineAnim(match::Contexts& contexts)
      : _contexts(contexts),
        _machines(contexts.game.GetGroup(FeedbackMatcher::BallMachineVisual)),
        _launches(contexts.game.GetGroup(FeedbackMatcher::BallMachineLaunch)) {}

  void Execute() override {
    constexpr core::Vector3 kicked{0, 0.5f, -1};
    const core::Quaternion rest = core::Quaternion::LookRotation(core::Vector3::Back);
    for (const GameEntity& machine : _machines) {
      core::Transform& head = machine.ballMachineVisual().Visual->HeadTransform();
      head.SetRotation(_launches.IsEmpty()
                           ? Slerp(head.Rotation(), rest, core::Clamp01(2 * _contexts.time.FixedStep))
                           : core::Quaternion::LookRotation(kicked));
    }
  }

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _machines, _launches;
};

class BullseyeHUDUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeHUDUpdateSystem(match::Contexts& contexts)
      : _states(contexts.gameState.GetGroup(FeedbackStateMatcher::AllOf(
            FeedbackStateMatcher::BullseyeMessage, FeedbackStateMatcher::BullseyeScore,
            FeedbackStateMatcher::BullseyeBallsLeftHud))),
        _huds(contexts.game.GetGroup(FeedbackMatcher::BullseyeHUDView)) {}

  void Execute() override {
    for (match::GameStateEntity& state : _states)
      for (const GameEntity& entity : _huds) {
        BullseyeHUDView& hud = *entity.bullseyeHUDView().View;
        if (const auto turn = std::exchange(state.bullseyeMessage().MessageTurn, std::nullopt))
          hud.DisplayRoundMessage(*turn);
        hud.SetScore(state.bullseyeScore().Score);
        hud.SetBallsLeft(state.bullseyeBallsLeftHud().BallsLeft);
      }
  }

 private:
  const ecs::Group<match::GameStateEntity> _states;
  const ecs::Group<match::GameEntity> _huds;
};

}  // namespace

void RegisterBullseyeFeedbackSystems(match::SystemRegistry& registry) {
  match::AddSystems<BullseyeSlowdownStartSystem, BullseyeSlowdownEndSystem, BullseyeSlowdownUpdateSystem,
                    BullseyeTargetAnimSystem, BullseyeTargetHitFeedbackSystem, BullseyeMachineAnim,
                    BullseyeHUDUpdateSystem>(registry);
}

}  // namespace modes
