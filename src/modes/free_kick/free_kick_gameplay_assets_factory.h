#pragma once

#include "engine/core/object.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace core {
class SceneObject;
class Transform;
}  // namespace core
namespace presentation {
class BallVisual;
class TargetHitVisual;
}  // namespace presentation

namespace modes {

class FreeKickGoalieSquare;
class FreeKickMovingTarget;
struct FreeKickGoal;

// Makes the things of a free kick match, each anew for whoever asks. They lie on the match's court and go with it.
// Without a picture they are there to be hit all the same.
class FreeKickGameplayAssetsFactory final : public core::Object {
 public:
  explicit FreeKickGameplayAssetsFactory(core::Transform& court) : _court(&court) {}

  core::SceneObject& CreateGoal(const FreeKickGoal& goal) const;
  core::SceneObject& CreateFreeKickPropPendulum() const;
  core::SceneObject& CreateFreeKickPropBigWall() const;
  core::SceneObject& CreateFreeKickPropSmallWall() const;
  FreeKickGoalieSquare& CreateFreeKickPropSquare() const;
  FreeKickMovingTarget& CreateFreeKickPropTarget() const;

  core::SceneObject& CreateGoalVFX() const;  // these play whenever they are switched on
  core::SceneObject& CreateGoalBonusVFX() const;
  core::SceneObject& CreateTargetHitVFX() const;

  static void DressAsFootball(presentation::BallVisual& ball);
  core::SceneObject& CreateFreeKickBallVisual() const;
  core::SceneObject& CreateFreeKickBallPhysics() const;  // soft enough to stay in a net
  presentation::TargetHitVisual& CreateMessage() const;

 private:
  core::SceneObject& Create(const char* name) const;
  core::SceneObject& CreateWall(const char* name, core::Vector2 size, int players) const;

  const core::Ref<core::Transform> _court;
};

}  // namespace modes
