/*
 * Moves the orbit's bias to and fro, slower towards the ends.
 */
#include "ui/screens/mainhub/scene/bias_update_behaviour.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/rig/camera_bodies.h"

namespace ui {

constexpr float kPauseTime = 0.8f;

void BiasUpdateBehaviour::Update() {
  const float delta = core::Time::Delta();
  if (_pause > 0) {
    _pause -= delta;
    return;
  }
  float& bias = GetObject().Get<render::OrbitalTransposer>()->bias;
  // Turns only while moving outwards. Otherwise a bias still beyond the limit after the pause
  // would turn the camera again and again.
  if (bias * _speed > 0 && std::abs(bias) > maxBias) {
    _speed = -_speed;
    _pause = kPauseTime;
  }
  bias += _speed * delta * curve.Evaluate(bias / (2 * maxBias));
}

}  // namespace ui
