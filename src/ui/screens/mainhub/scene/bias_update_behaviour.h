#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/curve.h"

namespace ui {

// Lets the camera on its object sway from side to side, and rest at each end.
class BiasUpdateBehaviour : public core::Behaviour {
 public:
  CLONEABLE(BiasUpdateBehaviour)
  // Speed factor by position, from one end (-0.5) to the other (0.5). Never 0, or the camera would stop.
  core::Curve curve = core::Curve::Linear({{-0.5f, 0.3f}, {0, 1}, {0.5f, 0.3f}});
  float maxBias = 6;  // degrees

 protected:
  void Update() override;

 private:
  float _speed = 0.5f;  // degrees in a second
  float _pause = 0;     // seconds left
};

}  // namespace ui
