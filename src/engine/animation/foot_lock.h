#pragma once

#include "engine/animation/arm_solver.h"

namespace animation {

// Keeps feet from sliding over the ground. Where an animation would drag a foot, as when a run begins or
// ends, the foot stays for a moment and then takes a quick step to where it should be.
class FootLock : public Constraint {
 public:
  struct Leg {
    core::Ref<core::Transform> thigh, shin, foot, toe;
  };
  void Add(const Leg& leg);
  void Solve() override;

 private:
  struct Foot {
    core::Ref<core::Transform> toe;
    core::Ref<ArmSolver> leg;
    core::Vector3 shown;   // where the toe was shown in the last frame
    core::Vector3 offset;  // along the ground, from the toe's place in the animation
    float stepping = 0;    // seconds left of a step
  };
  void Place(Foot& foot, bool isOtherStepping) const;
  std::vector<Foot> _feet;
};

}  // namespace animation
