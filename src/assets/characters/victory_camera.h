#pragma once

namespace assets {

// How a winner is watched while he celebrates: the camera swings around him, from his side to his front, and comes
// closer. Degrees, and metres.
struct VictoryCamera {
  float FromYaw = 42, ToYaw = -12;
  float Distance = 5.2f, Closeness = 0.95f;  // in the end, of the distance
  float Height = 1, FieldOfView = 38;
};

}  // namespace assets
