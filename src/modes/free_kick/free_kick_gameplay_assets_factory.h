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

// Creates the objects of a free kick match, new ones with each call. They lie on the match's court and are
// destroyed with it. Balls can hit them even in programs that draw nothing.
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
