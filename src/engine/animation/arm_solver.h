#pragma once

#include "engine/animation/constraint.h"

namespace animation {

// Bends an arm, or a leg, so that its end reaches a target. Unless it has a goal, the elbow stays on the side
// on which the animation has it.
class ArmSolver : public Constraint {
 public:
  // Each below the one before it, though not always directly. The end may be what the hand holds.
  struct Chain {
    core::Ref<core::Transform> chest, shoulder, upperArm, forearm, end;
  };
  CLONEABLE(ArmSolver)

  Chain chain;
  core::Ref<core::Transform> target, bendGoal;
  float positionWeight = 0, rotationWeight = 0;
  float shoulderWeight = 0;  // how much the shoulder itself turns towards the target
  float bendGoalWeight = 0;  // how much the elbow points to its goal

  void Solve() override;

 protected:
  void OnCloned(const core::Copies& copies) override;

 private:
  // What an animator didn't set anew since the last time is first put back: corrections never add up.
  struct Turned {
    core::Ref<core::Transform> joint;
    core::Quaternion before, after;
  };
  void Turn(core::Transform& joint, core::Quaternion turn);
  std::vector<Turned> _turned;
};

}  // namespace animation
