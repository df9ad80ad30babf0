#pragma once

namespace match {

// A position on the play area, from 0 to 1.
struct PositionPercentage {
  float X = 0, Y = 0;
};

}  // namespace match
