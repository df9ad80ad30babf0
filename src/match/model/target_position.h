#pragma once

#include "engine/core/vector.h"

namespace match {

// A spot of the court that a signature move or a mode aims at.
struct TargetPosition {
  core::Vector2 center;
  float scale = 0;
};

class TargetPositions : public std::vector<TargetPosition> {
  using vector::vector;
};

}  // namespace match
