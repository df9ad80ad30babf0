#pragma once

namespace match {

struct BallParameters {
  float radius = 0, mass = 1;
  bool operator==(const BallParameters&) const = default;
};

// How balls bounce off the net.
struct LetCollisionParameters {
  float restitution = 0, friction = 0;
  bool operator==(const LetCollisionParameters&) const = default;
};

}  // namespace match
