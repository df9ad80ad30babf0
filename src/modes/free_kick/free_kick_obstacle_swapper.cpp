/*
 * Builds the obstacles and the target of one stage at a time and replaces them with a short shrink
 * and grow animation. Setup must come first, as it supplies the factory, the stages and the goal
 * that the other methods use. _stageIndex picks the stage and _current holds the props that belong
 * to it. During a swap _current already holds the new props, while the animation's callbacks keep
 * the old ones until they are destroyed.
 */
#include "modes/free_kick/free_kick_obstacle_swapper.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "modes/free_kick/free_kick_gameplay_assets_factory.h"
#include "modes/free_kick/free_kick_props.h"

namespace modes {

using core::SceneObject;
using StageProps = std::vector<core::Ref<SceneObject>>;

// The lower limit keeps a prop from being scaled to exactly zero at the end of shrinking. Empty
// references are skipped.
static void ScaleTo(const StageProps& props, float scale) {
  constexpr float least = 0.01f;
  for (const auto& prop : props)
    if (prop) prop->GetTransform().SetLocalScale(core::Vector3::One * std::max(scale, least));
}

// Stops or moves walls and pendulums. A goalie never rests.
static void SetMovementEnabled(const StageProps& props, bool enabled) {
  // Props without a FreeKickObstacleMovement are passed over.
  for (const auto& prop : props)
    if (auto* const movement = prop ? prop->Get<FreeKickObstacleMovement>() : nullptr)
      movement->SetEnabled(enabled);
}

void FreeKickObstacleSwapper::Setup(std::shared_ptr<const FreeKickGameplayAssetsFactory> factory,
                                    std::vector<FreeKickStagePlacement> stages, const FreeKickGoal& goal,
                                    int32_t initialStageIndex) {
  _factory = std::move(factory);
  _stages = std::move(stages);
  _goal = goal;
  // Without stages the index stays 0 and HasStage is false, so the multiplier is 1 and the other
  // calls do nothing.
  if (_stages.empty()) return;
  // With 5 stages, a start index of 7 becomes 4, so a match with more goals than stages resumes on
  // the last one.
  _stageIndex = std::clamp(initialStageIndex, 0, static_cast<int32_t>(_stages.size()) - 1);
  _current = SpawnStage(_stages[size_t(_stageIndex)]);
  // The first stage appears without animation, so its obstacles may move at once.
  SetMovementEnabled(_current, true);
}

int32_t FreeKickObstacleSwapper::CurrentTargetScoreMultiplier() const {
  return HasStage() ? _stages[size_t(_stageIndex)].TargetScoreMultiplier : 1;
}

// Nothing is swapped once the index has passed the last stage, so that stage's props stay up.
void FreeKickObstacleSwapper::AdvanceStage() {
  if (_stages.empty()) return;
  ++_stageIndex;
  if (HasStage()) SwapToStage(_stages[size_t(_stageIndex)]);
}

void FreeKickObstacleSwapper::RespawnCurrentStage() {
  if (HasStage()) SwapToStage(_stages[size_t(_stageIndex)]);
}

SceneObject& FreeKickObstacleSwapper::SpawnObstacle(const FreeKickObstaclePlacement& obstacle) const {
  // A goalie finds its place from the goal and its cell or pattern, so Position is not used for
  // it.
  if (obstacle.Type == FreeKickObstacleType::GoalieSquare) {
    FreeKickGoalieSquare& goalie = _factory->CreateFreeKickPropSquare();
    goalie.Setup(_goal, obstacle);
    return goalie.GetObject();
  }
  SceneObject& prop =
      obstacle.Type == FreeKickObstacleType::SmallWall ? _factory->CreateFreeKickPropSmallWall()
      : obstacle.Type == FreeKickObstacleType::BigWall ? _factory->CreateFreeKickPropBigWall()
                                                       : _factory->CreateFreeKickPropPendulum();
  prop.GetTransform().SetPosition(obstacle.Position);
  auto& movement = *prop.Get<FreeKickObstacleMovement>();
  movement.Configure(obstacle);
  // The obstacle holds still until its stage has grown to full size. Enabling it then takes the
  // position set above as the start of its movement, so the position must be set first.
  movement.SetEnabled(false);
  return prop;
}

FreeKickObstacleSwapper::Props FreeKickObstacleSwapper::SpawnStage(
    const FreeKickStagePlacement& stage) const {
  Props props;
  for (const FreeKickObstaclePlacement& obstacle : stage.Obstacles) props.push_back(&SpawnObstacle(obstacle));
  // A stage with neither a moving nor a resting target gets no target object.
  if (stage.MovingTarget || stage.HasTarget) {
    FreeKickMovingTarget& target = _factory->CreateFreeKickPropTarget();
    target.Setup(_goal, stage);
    props.push_back(&target.GetObject());
  }
  return props;
}

void FreeKickObstacleSwapper::SwapToStage(const FreeKickStagePlacement& stage) {
  constexpr float scaleSeconds = 0.3f;
  // Ends a swap that is still running, so that two swaps never work on the props at once.
  core::Tween::CompleteAll(*this);
  const Props outgoing = std::exchange(_current, SpawnStage(stage)), incoming = _current;
  // The new props exist already, but stay hidden while the old ones shrink.
  for (const auto& prop : incoming) prop->SetActive(false);
  // The old props shrink for 0.3 seconds and are destroyed, then the new ones grow for 0.3 seconds
  // and only then begin to move.
  core::Sequence::Create(*this)
      .Append(core::Tween::Run(*this, scaleSeconds, [outgoing](float way) { ScaleTo(outgoing, 1 - way); }))
      .Call([outgoing, incoming] {
        for (const auto& prop : outgoing)
          if (prop) prop->Destroy();
        // Scaled down before being shown, or the new props would flash up at full size.
        ScaleTo(incoming, 0);
        for (const auto& prop : incoming)
          if (prop) prop->SetActive(true);
      })
      .Append(core::Tween::Run(*this, scaleSeconds, [incoming](float way) { ScaleTo(incoming, way); }))
      .Call([incoming] { SetMovementEnabled(incoming, true); });
}

}  // namespace modes
