#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/curve.h"

namespace ui {

// Lets the camera on its object sway from side to side, and rest at each end.
class BiasUpdateBehaviour : public core::Behaviour {
 public:
  CLONEABLE(BiasUpdateBehaviour)
  core::Curve curve =
      core::Curve::Linear({{-0.5f, 0.3f}, {0, 1}, {0.5f, 0.3f}});  // never 0, or it would stay there
  float maxBias = 6;                                               // degrees

 protected:
  void Update() override;

 private:
  float _speed = 0.5f;  // degrees in a second
  float _pause = 0;     // seconds left
};

}  // namespace ui
