/*
 * Holds a reference to the ball's visual, whose class is only forward-declared here, and offers
 * access to a position.
 */
#pragma once

#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace presentation {
class BallVisual;
}

namespace match {

struct BallVisualComponent {
  core::Ref<presentation::BallVisual> Visual;

  core::Vector3 Position() const;
  void SetPosition(core::Vector3 position);
};

}  // namespace match
