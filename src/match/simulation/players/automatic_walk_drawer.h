#pragma once

#include "engine/core/vector.h"

namespace match {

// Shows developers why a player walks where he does after his stroke.
class IAutomaticWalkDrawer {
 public:
  virtual ~IAutomaticWalkDrawer() = default;
  // Where the stroke lands, where he walks, where he would wait if he had the time, and the point behind the
  // net from which all of this is seen.
  virtual void Draw(core::Vector3 strokePosition, core::Vector3 targetPosition, core::Vector3 walkPosition,
                    core::Vector3 offsetPosition) = 0;
};

}  // namespace match
