#include "modes/bullseye/bullseye_feedback_systems.h"

#include "engine/core/scene_object.h"
#include "foundation/client/haptic_service.h"
#include "match/bullseye/bullseye_ball_systems.h"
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
#include "match/model/components/time_scale_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/bullseye/bullseye_gameplay_camera.h"
#include "modes/bullseye/bullseye_hud.h"
#include "modes/bullseye/bullseye_target.h"
#include "modes/practice/ball_machine.h"
#include "presentation/ball/ball_visual.h"

namespace modes {

using match::GameEntity;
using FeedbackMatcher = match::GameMatcher;
using FeedbackStateMatcher = match::GameStateMatcher;

static bool HasBounced(const GameEntity& ball) {
  return ball.ball().ParametricTime >= ball.flightState().Trajectory().TimeTillNthBounce(1);
}

// Slow motion

BullseyeSlowdownStartSystem::BullseyeSlowdownStartSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _states(contexts.gameState.GetGroup(FeedbackStateMatcher::BullseyeBallsLeft)),
      _cameras(contexts.game.GetGroup(FeedbackMatcher::BullseyeCamera)),
      _results(contexts.game.GetGroup(FeedbackMatcher::BullseyeHitResult)),
      _slowdowns(contexts.game.GetGroup(FeedbackMatcher::BullseyeSlowdownActive)) {}

void BullseyeSlowdownStartSystem::Execute() {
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

BullseyeSlowdownEndSystem::BullseyeSlowdownEndSystem(match::Contexts& contexts)
    : _balls(contexts.game.GetGroup(
          FeedbackMatcher::AllOf(FeedbackMatcher::Ball, FeedbackMatcher::FlightState))),
      _slowdowns(contexts.game.GetGroup(FeedbackMatcher::BullseyeSlowdownActive)) {}

void BullseyeSlowdownEndSystem::Execute() {
  for (GameEntity& slowdown : _slowdowns)
    for (const GameEntity& ball : _balls)
      if (slowdown.bullseyeSlowdownActive().CurrentDirection < 0 && HasBounced(ball))
        slowdown.bullseyeSlowdownActive().CurrentDirection = 1;
}

BullseyeSlowdownUpdateSystem::BullseyeSlowdownUpdateSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _slowdowns(contexts.game.GetGroup(FeedbackMatcher::BullseyeSlowdownActive)),
      _balls(contexts.game.GetGroup(
          FeedbackMatcher::AllOf(FeedbackMatcher::Ball, FeedbackMatcher::FlightState))),
      _cameras(contexts.game.GetGroup(FeedbackMatcher::BullseyeCamera)) {}

void BullseyeSlowdownUpdateSystem::Execute() {
  constexpr float slowest = 0.2f;
  if (_balls.IsEmpty() || _cameras.IsEmpty()) return;
  BullseyeGameplayCamera& camera = *_cameras.Single().bullseyeCamera().Camera;
  const GameEntity& ball = _balls.Single();
  for (GameEntity& entity : _slowdowns) {
    match::BullseyeSlowdownActiveComponent& slowdown = entity.bullseyeSlowdownActive();
    // Where it lands there is its result to read.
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

// The target

BullseyeTargetAnimSystem::BullseyeTargetAnimSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _targets(contexts.game.GetGroup(
          FeedbackMatcher::AllOf(FeedbackMatcher::BullseyeTargetPosition, FeedbackMatcher::BullseyeTargetAnim,
                                 FeedbackMatcher::BullseyeTargetView, FeedbackMatcher::InGame))),
      _slowdowns(contexts.game.GetGroup(FeedbackMatcher::BullseyeSlowdownActive)) {}

void BullseyeTargetAnimSystem::Execute() {
  float seconds = _contexts.time.FrameStep;
  for (const GameEntity& slowdown : _slowdowns) seconds *= slowdown.bullseyeSlowdownActive().CurrentValue;
  for (GameEntity& target : _targets) {
    match::BullseyeTargetAnimComponent& anim = target.bullseyeTargetAnim();
    anim.TimeCur += seconds;
    const core::Vector2 place = match::BullseyeBallHitResultSystem::TargetPositionAtTime(anim.TimeCur, anim);
    target.bullseyeTargetPosition().Position = place;
    target.bullseyeTargetView().View->PositionUpdate(place);
  }
}

BullseyeTargetHitFeedbackSystem::BullseyeTargetHitFeedbackSystem(match::Contexts& contexts)
    : _huds(contexts.game.GetGroup(FeedbackMatcher::BullseyeHUDView)),
      _balls(contexts.game.GetGroup(
          FeedbackMatcher::AllOf(FeedbackMatcher::Ball, FeedbackMatcher::FlightState))),
      _targets(contexts.game.GetGroup(FeedbackMatcher::AllOf(FeedbackMatcher::BullseyeTarget,
                                                             FeedbackMatcher::BullseyeTargetFeedback,
                                                             FeedbackMatcher::BullseyeTargetMsg))),
      _pending(contexts.game.GetGroup(FeedbackMatcher::BullseyeHitResult)),
      _feedback(contexts.game.GetGroup(FeedbackMatcher::BullseyeHitResultFeedback)) {}

// Once a ball has been counted the next one may fly already.
void BullseyeTargetHitFeedbackSystem::Execute() {
  if (_feedback.IsEmpty() || _targets.IsEmpty()) return;
  for (const GameEntity& ball : _balls)
    if (!_pending.IsEmpty() && !HasBounced(ball)) return;
  const bool isPremiumRound = _huds.Single().bullseyeHUDView().View->HasGoldenBalls();
  for (GameEntity& feedback : _feedback) {
    Show(feedback, _targets.Single(), isPremiumRound);
    feedback.Destroy();
  }
}

void BullseyeTargetHitFeedbackSystem::Show(const GameEntity& feedback, const GameEntity& target,
                                           bool isPremiumRound) const {
  constexpr float almost = 0.75f;  // metres
  const match::BullseyeHitResultFeedbackComponent& result = feedback.bullseyeHitResultFeedback();
  BullseyeTargetMsg& message = *target.bullseyeTargetMsg().View;
  if (result.ResType == match::BullseyeHitResultType::Hit) {
    message.SetupScore(result.Score, result.Pos, isPremiumRound);
    foundation::HapticService::PlayBullseyeHit();
    target.bullseyeTargetFeedback().View->PlayHit(result.TargetType, result.Pos,
                                                  target.bullseyeTarget().RadiusC);
  } else if (result.ResType == match::BullseyeHitResultType::Miss) {
    message.Setup(result.MissDistance <= almost ? "bullseye_message_almost" : "referee_message_miss",
                  result.Pos, isPremiumRound);
  }
}

// Machine and numbers

BullseyeMachineAnim::BullseyeMachineAnim(match::Contexts& contexts)
    : _contexts(contexts),
      _machines(contexts.game.GetGroup(FeedbackMatcher::BallMachineVisual)),
      _launches(contexts.game.GetGroup(FeedbackMatcher::BallMachineLaunch)) {}

void BullseyeMachineAnim::Execute() {
  constexpr core::Vector3 kicked{0, 0.5f, -1};
  const core::Quaternion rest = core::Quaternion::LookRotation(core::Vector3::Back);
  for (const GameEntity& machine : _machines) {
    core::Transform& head = machine.ballMachineVisual().Visual->HeadTransform();
    head.SetRotation(_launches.IsEmpty()
                         ? Slerp(head.Rotation(), rest, core::Clamp01(2 * _contexts.time.FixedStep))
                         : core::Quaternion::LookRotation(kicked));
  }
}

BullseyeHUDUpdateSystem::BullseyeHUDUpdateSystem(match::Contexts& contexts)
    : _states(contexts.gameState.GetGroup(FeedbackStateMatcher::AllOf(
          FeedbackStateMatcher::BullseyeMessage, FeedbackStateMatcher::BullseyeScore,
          FeedbackStateMatcher::BullseyeBallsLeftHud))),
      _huds(contexts.game.GetGroup(FeedbackMatcher::BullseyeHUDView)) {}

void BullseyeHUDUpdateSystem::Execute() {
  for (match::GameStateEntity& state : _states)
    for (const GameEntity& entity : _huds) {
      BullseyeHUDView& hud = *entity.bullseyeHUDView().View;
      if (const auto turn = std::exchange(state.bullseyeMessage().MessageTurn, std::nullopt))
        hud.DisplayRoundMessage(*turn);
      hud.SetScore(state.bullseyeScore().Score);
      hud.SetBallsLeft(state.bullseyeBallsLeftHud().BallsLeft);
    }
}

}  // namespace modes
