#pragma once

namespace match {

struct BallParameters {
  float radius = 0;
  float mass = 1;
};

// How the net's tape gives back a ball that brushes it.
struct LetCollisionParameters {
  float restitution = 0;
  float friction = 0;
};

}  // namespace match
