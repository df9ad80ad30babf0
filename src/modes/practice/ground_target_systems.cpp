/*
 * Turns the bounce of a ball into a hit or a miss, shows hits to the player and then clears the
 * events. The collision system finds the target under the landing point, applies the lesson's rule
 * and updates the practice scores. A hit becomes a component on the target's own entity, which the
 * animation system reads to choose texts and sounds; a miss becomes an entity of its own. The
 * cleanup has to run after the readers of one step and before the next collision check, or the
 * same hit would be shown again.
 */
#include "modes/practice/ground_target_systems.h"

#include <random>

#include "engine/core/scene_object.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/ground_target_visual_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/practice_stroke_component.h"
#include "match/model/components/target_hit_event_component.h"
#include "match/model/components/target_hit_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/simulation/ball/ball_trajectory_helper.h"
#include "match/simulation/systems/add_system.h"
#include "modes/practice/practice_util.h"
#include "presentation/aim/ground_target_visual.h"
#include "presentation/aim/target_hit_visual.h"
#include "presentation/audio/sound_requests.h"
#include "presentation/ball/ball_warp_systems.h"
#include "ui/kit/localization/localizer.h"

namespace modes {

using match::GameEntity;
using match::GroundTargetType;
using match::TargetHitEventComponent;
using TargetMatcher = match::GameMatcher;

namespace {

constexpr float kTextSize = 32;

// The entity must have a TargetHitVisual. Callers take it from _visuals or _plainVisuals, which
// both require one.
void ShowOut(const GameEntity& visual, const TargetHitEventComponent& hit) {
  visual.targetHitVisual().Visual->PlayHitAnimationText(
      hit.HitPosition, ui::Localizer::Localize("referee_message_out"), kTextSize);
}

}  // namespace

GroundTargetCollisionSystem::GroundTargetCollisionSystem(match::Contexts& contexts,
                                                         std::shared_ptr<const TargetScoreRule> rule)
    : _game(contexts.game),
      _gameState(contexts.gameState),
      _rule(std::move(rule)),
      _targets(contexts.game.GetGroup(TargetMatcher::GroundTargetVisual)),
      _balls(contexts.game.GetGroup(TargetMatcher::AllOf(TargetMatcher::Ball, TargetMatcher::FlightState,
                                                         TargetMatcher::Local,
                                                         TargetMatcher::WarpedParametricTime))),
      _scores(contexts.game.GetGroup(TargetMatcher::PracticeScore)),
      _strokes(contexts.game.GetGroup(TargetMatcher::PracticeStroke)) {}

void GroundTargetCollisionSystem::Execute() {
  for (GameEntity& ball : _balls) {
    if (!presentation::HasJustBounced(ball)) continue;
    ball.isInvisible(true);
    // A rejected hit takes the same path as a ball that found no target, so it also counts in
    // BallsOut. The target is tested first because RejectWithAdvice needs one, and may already
    // send the player a message.
    if (GameEntity* target = FindTarget(ball); target && !RejectWithAdvice(*target))
      AddTargetHitEvent(*target);
    else
      AddTargetMissEvent();
  }
}

// If the ball lands in several targets, the one that is worth most counts.
GameEntity* GroundTargetCollisionSystem::FindTarget(const GameEntity& ball) const {
  GameEntity* best = nullptr;
  const auto points = [](const GameEntity& target) {
    return target.groundTargetVisual().Visual->GetPoints();
  };
  // Asks where the trajectory lands, not where the ball is now. The first match is taken even at 0
  // points, and on a tie the later one replaces it. Where a court worth 1 and an out region worth
  // 0 both match, the court wins in either order.
  for (GameEntity& target : _targets)
    if (match::BallTrajectoryHelper::BallWillLandInBounds(
            target.groundTargetVisual().Visual->TargetAreaRect(), ball.flightState().Trajectory()) &&
        (!best || points(target) >= points(*best)))
      best = &target;
  return best;
}

// Judges just targets of type Score, so Out and Trigger hits pass whatever the stroke. The first
// stroke with a strength that isn't allowed rejects the hit; without strokes, nothing is rejected.
bool GroundTargetCollisionSystem::RejectWithAdvice(const GameEntity& target) {
  if (!_rule || _rule->Allowed.empty() ||
      target.groundTargetVisual().Visual->GetTargetType() != GroundTargetType::Score)
    return false;
  for (const GameEntity& stroke : _strokes) {
    const auto strength = PracticeUtil::GetStrokeStrength(stroke.practiceStroke().NormalizedSpeed);
    if (std::ranges::find(_rule->Allowed, strength) != _rule->Allowed.end()) continue;
    // Compares with the front alone, so Allowed must list its lowest strength first. If the second
    // and third strengths are allowed, the first gets the advice to swipe faster and the fourth to
    // swipe slower.
    const char* const advice =
        strength < _rule->Allowed.front() ? "tutorial_v2_swipe_faster" : "tutorial_v2_swipe_slower";
    _gameState.CreateEntity().AddPracticeOnBallHitGenericShortLivedMessageRequest(
        ui::Localizer::Localize(advice).Text);
    return true;
  }
  return false;
}

// Stores the target's own position, not the exact landing point, so the texts appear at the
// target. The event needs a PracticeStroke for its strength: without one, nothing is recorded.
// With several, the last one's strength stays in the event, while BallsIn rises for each.
void GroundTargetCollisionSystem::AddTargetHitEvent(GameEntity& target) {
  presentation::IGroundTarget& visual = *target.groundTargetVisual().Visual;
  for (const GameEntity& stroke : _strokes) {
    const auto strength = PracticeUtil::GetStrokeStrength(stroke.practiceStroke().NormalizedSpeed);
    target.ReplaceTargetHitEvent(visual.GetPosition(), visual.GetPoints(), strength, visual.GetTargetType());
    visual.PlayHighlight(nullptr);
    // The type decides, not the points: a Score target worth 0 counts as in, while Out and Trigger
    // targets leave both counters alone here.
    if (visual.GetTargetType() == GroundTargetType::Score)
      for (GameEntity& score : _scores) ++score.practiceScore().BallsIn;
  }
}

void GroundTargetCollisionSystem::AddTargetMissEvent() {
  _game.CreateEntity().isTargetMissEvent(true);
  for (GameEntity& score : _scores) ++score.practiceScore().BallsOut;
}

// The score entities that exist decide what a hit shows. _countingScores leaves out drills that
// score target hits or strong strokes, since those have their own displays. _plainVisuals is the
// part of _visuals that shows no multiplier.
TargetHitEventAnimationSystem::TargetHitEventAnimationSystem(match::Contexts& contexts,
                                                             std::shared_ptr<const TargetScoreRule> rule)
    : _game(contexts.game),
      _rule(std::move(rule)),
      _hits(contexts.game.GetGroup(TargetMatcher::TargetHitEvent)),
      _visuals(contexts.game.GetGroup(TargetMatcher::TargetHitVisual)),
      _plainVisuals(contexts.game.GetGroup(TargetMatcher::AllOf(
          TargetMatcher::TargetHitVisual, TargetMatcher::PracticeNoPointsPerInputMultiplier))),
      _targetScores(contexts.game.GetGroup(TargetMatcher::AllOf(
          TargetMatcher::Clockable, TargetMatcher::PracticeScore, TargetMatcher::PracticeScoreOnTargetHit))),
      _countingScores(contexts.game.GetGroup(
          TargetMatcher::AllOf(TargetMatcher::Clockable, TargetMatcher::PracticeScoreTarget)
              .NoneOf(TargetMatcher::PracticeScoreOnTargetHit, TargetMatcher::PracticeScoreOnStrongStroke))),
      _strongScores(
          contexts.game.GetGroup(TargetMatcher::AllOf(TargetMatcher::Clockable, TargetMatcher::PracticeScore,
                                                      TargetMatcher::PracticeScoreOnStrongStroke))),
      _strokes(contexts.game.GetGroup(TargetMatcher::PracticeStroke)) {}

void TargetHitEventAnimationSystem::Execute() {
  for (const GameEntity& target : _hits) {
    const TargetHitEventComponent& hit = target.targetHitEvent();
    if (hit.TargetType == GroundTargetType::Score)
      for (const GameEntity& visual : _visuals)
        presentation::CreateSoundRequest(_game, match::SoundEventType::PracticeTargetHit,
                                         &visual.targetHitVisual().Visual->GetObject());
    // ShowPoints shows "Out" by itself, so the rule's ShowsOut matters just in drills without
    // target scores. Testing both independently would show the text twice.
    if (!_targetScores.IsEmpty())
      ShowPoints(hit);
    else if (_rule && _rule->ShowsOut && hit.TargetType == GroundTargetType::Out)
      for (const GameEntity& visual : _visuals) ShowOut(visual, hit);
    if (!_countingScores.IsEmpty()) Encourage(hit);
    for (const GameEntity& score : _strongScores) ShowStrongShots(hit, score.practiceScore().Score);
  }
}

// Trigger hits stay silent. The base points are passed on unmultiplied, with the multiplier beside
// them where the visual shows one.
void TargetHitEventAnimationSystem::ShowPoints(const TargetHitEventComponent& hit) const {
  if (hit.TargetType == GroundTargetType::Trigger) return;
  for (const GameEntity& entity : _visuals) {
    presentation::TargetHitVisual& visual = *entity.targetHitVisual().Visual;
    if (hit.TargetType == GroundTargetType::Out)
      ShowOut(entity, hit);
    else if (entity.isPracticeNoPointsPerInputMultiplier())
      visual.PlayHitAnimationScoreOnly(hit.HitPosition, hit.BasePoints);
    else
      visual.PlayHitAnimation(hit.HitPosition, hit.BasePoints,
                              PracticeUtil::GetPointsMultiplier(hit.StrokeStrength),
                              PracticeUtil::GetStrokeSpeedMessage(hit.StrokeStrength),
                              PracticeUtil::GetMessageColor(hit.StrokeStrength));
  }
}

void TargetHitEventAnimationSystem::Encourage(const TargetHitEventComponent& hit) const {
  // Shared by all calls and seeded with the default, so each run of the program gives the same
  // sequence. The remainder plus 1 picks a text from 1 to 3: the first draw is 48271, which leaves
  // 1 and so picks text 2.
  static std::minstd_rand random;
  for (const GameEntity& visual : _plainVisuals)
    visual.targetHitVisual().Visual->PlayHitAnimationText(
        hit.HitPosition,
        ui::Localizer::Localize("tutorial_coach_support_" + std::to_string(1 + random() % 3)), kTextSize);
}

void TargetHitEventAnimationSystem::ShowStrongShots(const TargetHitEventComponent& hit, int32_t score) const {
  if (hit.TargetType == GroundTargetType::Trigger) return;
  for (const GameEntity& visual : _plainVisuals)
    for (const GameEntity& stroke : _strokes) {
      // Weaker strokes show nothing here, not even "Out". The strength comes from the current
      // PracticeStroke, not from the one stored in the event.
      if (!PracticeUtil::IsStrongShot(
              PracticeUtil::GetStrokeStrength(stroke.practiceStroke().NormalizedSpeed)))
        continue;
      if (hit.TargetType == GroundTargetType::Out) {
        ShowOut(visual, hit);
        continue;
      }
      // A score of 1 takes the singular text and 2 or more the plural, with the number filled in.
      const char* const key = score > 1 ? "tutorial_progress_strong_shot_label_multi"
                                        : "tutorial_progress_strong_shot_label_single";
      visual.targetHitVisual().Visual->PlayStrokeSpeedTextOnly(hit.HitPosition,
                                                               ui::Localizer::Localize(key, {score}));
    }
}

TargetEventCleanupSystem::TargetEventCleanupSystem(match::Contexts& contexts)
    : _hits(contexts.game.GetGroup(TargetMatcher::TargetHitEvent)),
      _misses(contexts.game.GetGroup(TargetMatcher::TargetMissEvent)) {}

void TargetEventCleanupSystem::Execute() {
  // The target stays on the court, so it loses just the component. A miss entity exists for the
  // event alone and is destroyed whole.
  for (GameEntity& target : _hits) target.RemoveTargetHitEvent();
  for (GameEntity& miss : _misses) miss.Destroy();
}

void RegisterGroundTargetSystems(match::SystemRegistry& registry) {
  match::AddSystem<TargetEventCleanupSystem>(registry);
  match::AddSystem<GroundTargetCollisionSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<GroundTargetCollisionSystem>(build.Contexts,
                                                         build.Services.Find<TargetScoreRule>());
  });
  // Takes the same TargetScoreRule as the collision system, so that what counts and what is shown
  // agree. Both systems accept null and then apply no extra demands.
  match::AddSystem<TargetHitEventAnimationSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<TargetHitEventAnimationSystem>(build.Contexts,
                                                           build.Services.Find<TargetScoreRule>());
  });
}

}  // namespace modes
