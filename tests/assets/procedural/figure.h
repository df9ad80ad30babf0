#pragma once

#include "engine/render/solids.h"

namespace assets {

// A player who stands still, for pictures: where the joints are, in his own frame (x to his right, z where he
// looks).
struct Pose {
  core::Vector3 hips, chest;
  float hipsTurn = 0, chestTurn = 0;
  std::array<core::Vector3, 2> feet, hands;  // left, right
  std::array<float, 2> feetTurn{-10, 10}, heels{};
  core::Vector3 racket, racketFace;
  static const Pose Hit, Reach;
};

struct Clothes {
  render::Paint skin, hair, shirt, stripe, shorts, shoes, frame;
  bool ponytail = true;
  static const Clothes Coral, Gold;
};

render::Mesh MakeFigure(const Pose& pose, const Clothes& clothes);

}  // namespace assets
