#pragma once

#include "engine/core/ray.h"

namespace match {

// The court as the player sees and touches it on the screen.
class ICourtView {
 public:
  virtual ~ICourtView() = default;

  virtual core::Ray ScreenPointToRay(core::Vector2 point) const = 0;
  virtual core::Vector2 WorldToScreenPoint(core::Vector3 point) const = 0;
  virtual core::Vector3 Forward() const = 0;  // of the camera
  virtual core::Vector3 Right() const = 0;

  // Returns where the ray meets the ground that can be tapped; nullopt if it misses.
  virtual std::optional<core::Vector3> PickGround(const core::Ray& ray, float maxDistance) const = 0;
};

// The gamepad's stick, which moves the player or a cursor.
class IMoveStick {
 public:
  virtual ~IMoveStick() = default;
  virtual bool SteersPlayer() const = 0;         // otherwise it moves a cursor
  virtual core::Vector2 Deflection() const = 0;  // zero without a gamepad
};

}  // namespace match
