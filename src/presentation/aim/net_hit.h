#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace render {
class LineRenderer;
}

namespace presentation {

// Rays that shoot up from where the ball hits the net.
class NetHit : public core::Behaviour {
 public:
  void SetHit(core::Vector3 localPosition);  // ignored while another hit shows
  void ResetHit() { _hitSet = false; }

 protected:
  void Awake() override;
  void Update() override;

 private:
  struct Ray {
    core::Vector3 Direction;
    core::Ref<render::LineRenderer> Line;
  };
  std::vector<Ray> _rays;
  bool _hitSet = false;
  float _time = 0;
};

}  // namespace presentation
