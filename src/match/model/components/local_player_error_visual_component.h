/*
 * Keeps the owner's id, two flags and a reference to the visual of a local player's error.
 * Visibility has separate accessors for the whole, the target position and the net, while position
 * and direction of the target are set independently.
 */
#pragma once

#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace presentation {
class RandomPolarNetVisual;
}

namespace match {

struct LocalPlayerErrorVisualComponent {
  int32_t OwnerId = 0;
  core::Ref<presentation::RandomPolarNetVisual> Visual;
  bool Animating = false;
  bool ShowScore = false;

  bool Visible() const;
  void SetVisible(bool visible);
  core::Vector3 TargetPosition() const;
  void SetTargetPosition(core::Vector3 position);
  core::Vector3 TargetDirection() const;
  void SetTargetDirection(core::Vector3 direction);
  bool TargetPositionVisible() const;
  void SetTargetPositionVisible(bool visible);
  bool NetVisible() const;
  void SetNetVisible(bool visible);
};

}  // namespace match
