#pragma once

#include "engine/core/vector.h"

namespace match {

// Shows developers why a player walks to a certain place after a stroke.
class IAutomaticWalkDrawer {
 public:
  virtual ~IAutomaticWalkDrawer() = default;
  // `strokePosition` is where the stroke lands, `targetPosition` where the player walks, `walkPosition` where
  // they would wait if they had the time, and `offsetPosition` the point behind the net used to compute that.
  virtual void Draw(core::Vector3 strokePosition, core::Vector3 targetPosition, core::Vector3 walkPosition,
                    core::Vector3 offsetPosition) = 0;
};

}  // namespace match
