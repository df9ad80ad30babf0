#pragma once

#include "engine/core/behaviour.h"
#include "modes/free_kick/free_kick_stages.h"

namespace modes {

class FreeKickGameplayAssetsFactory;

// Puts up a match's stages, one after the other.
class FreeKickObstacleSwapper final : public core::Behaviour {
 public:
  void Setup(std::shared_ptr<const FreeKickGameplayAssetsFactory> factory,
             std::vector<FreeKickStagePlacement> stages, const FreeKickGoal& goal, int32_t initialStageIndex);

  int32_t CurrentTargetScoreMultiplier() const;  // of the current stage
  void AdvanceStage();                           // the last stage stays
  void RespawnCurrentStage();                    // with a new target

 private:
  using Props = std::vector<core::Ref<core::SceneObject>>;

  bool HasStage() const { return _stageIndex < std::ssize(_stages); }
  Props SpawnStage(const FreeKickStagePlacement& stage) const;
  core::SceneObject& SpawnObstacle(const FreeKickObstaclePlacement& obstacle) const;
  void SwapToStage(const FreeKickStagePlacement& stage);

  std::shared_ptr<const FreeKickGameplayAssetsFactory> _factory;
  std::vector<FreeKickStagePlacement> _stages;
  FreeKickGoal _goal;
  Props _current;
  int32_t _stageIndex = 0;
};

}  // namespace modes
