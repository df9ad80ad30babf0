#pragma once

#include "engine/render/rig/camera_corrections.h"
#include "presentation/camera/camera_target_groups.h"

namespace presentation {

class GameplayCameraWinnerBallFollow;

// One of the views between which the match camera changes.
class GameplayVirtualCamera : public core::Behaviour {
 public:
  // Follows one transform and looks at what its target group holds.
  static GameplayVirtualCamera& Create(std::string name, core::Transform& parent, core::Transform& follow);

  int Priority() const;
  void SetPriority(int priority);
  render::VirtualCamera& Rig() const;
  const core::Ref<WholeCourtInterestTargetGroup>& WholeGroup() const { return _targetGroup.WholeGroup(); }

  void StartTracking(core::Transform& target);
  void StartRelaxing();
  void SetRelaxingNormalizedTime(float time);

  void SetConfiner(render::CameraVolume& volume);
  void SetupTargetGroup(core::Transform& parent);
  void AddPlayerToTargetGroup(core::Transform& player);
  void AddOpponentToTargetGroup(core::Transform& opponent) { _targetGroup.AddOpponent(opponent); }
  void AddCourtInterestPointsToTargetGroup(const CourtInterestPointsHolder& holder) {
    _targetGroup.AddCourtInterestPoints(holder);
  }

 private:
  VirtualCameraTargetGroup _targetGroup;
};

}  // namespace presentation
