#pragma once

namespace assets {

// How the camera films a celebrating winner: it swings around them from the side to the front, and comes
// closer. In degrees and metres.
struct VictoryCamera {
  float FromYaw = 42, ToYaw = -12;
  float Distance = 5.2f, Closeness = 0.95f;  // the share of Distance at the end
  float Height = 1, FieldOfView = 38;
};

}  // namespace assets
