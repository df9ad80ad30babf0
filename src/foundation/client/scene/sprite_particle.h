#pragma once

#include "engine/core/color.h"
#include "engine/core/curve.h"
#include "engine/core/scene_object.h"

namespace foundation {

// A single particle: the sprite beside it appears, changes and vanishes. Values from ranges are drawn anew
// for each life.
class SpriteParticle : public core::Behaviour {
 public:
  enum class BillboardMode : int32_t {
    Off,
    Billboard,    // turned like the camera
    BillboardY,   // towards the camera, upright
    BillboardXZ,  // lying flat, facing up or down
  };

  CLONEABLE(SpriteParticle)
  core::Vector2 randomDelay, randomLifetime = core::Vector2::One;  // seconds
  core::Vector2 randomScale = core::Vector2::One, randomRotate;    // degrees
  BillboardMode billboardMode = BillboardMode::Off;
  bool loop = false;        // false: its object is destroyed after one life
  bool worldSpace = false;  // stays where it appeared
  core::Vector3 offset;
  core::Color colorStart, colorMiddle{0.5f, 0.5f, 0.5f, 1}, colorEnd = core::Color::Clear;
  float midddlePoint = 0.5f;       // when in its life it has the middle colour
  core::Curve sizeOverLifetime;    // empty: keeps its size
  core::Curve rotateOverLifetime;  // degrees; empty: none

 protected:
  void OnEnable() override;
  void Update() override;

 private:
  void StartLife(double now);
  core::Quaternion Facing() const;
  core::Color ColorAt(float share) const;

  double _startTime = 0;
  float _lifetime = 1, _scale = 1, _turn = 0;
  core::Vector3 _spritePosition, _spriteScale;
  core::Quaternion _spriteRotation;
};

}  // namespace foundation
