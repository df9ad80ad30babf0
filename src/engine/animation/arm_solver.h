#pragma once

#include "engine/animation/constraint.h"

namespace animation {

// Bends an arm or a leg so that its end reaches a target. Without a `bendGoal`, the elbow stays on the side
// where the animation puts it.
class ArmSolver : public Constraint {
 public:
  // Each joint hangs below the previous one, not always directly. `end` may be an object held in the hand.
  struct Chain {
    core::Ref<core::Transform> chest, shoulder, upperArm, forearm, end;
  };
  CLONEABLE(ArmSolver)

  Chain chain;
  core::Ref<core::Transform> target, bendGoal;
  float positionWeight = 0, rotationWeight = 0;
  float shoulderWeight = 0;  // how much the shoulder itself turns towards the target
  float bendGoalWeight = 0;  // how much the elbow points to `bendGoal`

  void Solve() override;

 protected:
  void OnCloned(const core::Copies& copies) override;
  void OnDisable() override;

 private:
  // A joint as it was before and after a correction. Unless an animator has moved it since, the next Solve
  // first undoes the correction, so that corrections never add up.
  struct Turned {
    core::Ref<core::Transform> joint;
    core::Quaternion before, after;
  };
  void Turn(core::Transform& joint, core::Quaternion turn);
  void Undo();
  std::vector<Turned> _turned;
};

}  // namespace animation
