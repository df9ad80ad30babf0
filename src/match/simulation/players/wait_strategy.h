#pragma once

#include "engine/core/vector.h"

// Where a player should wait for the opponent's return. The player keeps their distance from the net and
// moves sideways onto a line. It runs from where the opponent will strike to the point on the player's own
// side that lies `offset` behind the middle of the net.
namespace match::WaitStrategy {

inline core::Vector3 MiddleBehindNet(core::Vector3 expectedStroke, float offset) {
  return {0, 0, expectedStroke.z < 0 ? offset : -offset};
}
inline float EstimateWaitPosition(core::Vector3 initial, core::Vector3 expectedStroke, float offset) {
  const float middle = MiddleBehindNet(expectedStroke, offset).z;
  return expectedStroke.x * (initial.z - middle) / (expectedStroke.z - middle);
}

inline core::Vector3 CalculateWaitPosition(core::Vector3 initial, core::Vector3 expectedStroke,
                                           float offset) {
  return {EstimateWaitPosition(initial, expectedStroke, offset), initial.y, initial.z};
}

// Like CalculateWaitPosition, but no further to the side than `clamp`.
inline core::Vector3 CalculateWaitPositionClamped(core::Vector3 initial, core::Vector3 expectedStroke,
                                                  float offset, float clamp) {
  return {core::Clamp(EstimateWaitPosition(initial, expectedStroke, offset), -clamp, clamp), initial.y,
          initial.z};
}

}  // namespace match::WaitStrategy
