#pragma once

#include "engine/core/behaviour.h"

namespace modes {

// The machine that throws balls to a player, as it stands on the court.
class BallMachine : public core::Behaviour {
 public:
  static BallMachine& Create();

  core::Transform& HeadTransform() const { return *_headTransform; }  // turns to where the next ball goes
  core::Transform& TopTransform() const { return *_topTransform; }    // cameras keep it in sight

 private:
  core::Ref<core::Transform> _headTransform, _topTransform;
};

}  // namespace modes
