#pragma once

#include "engine/core/format.h"

namespace match {

// A position in one half of the court. Each coordinate goes from −1 to 1.
struct PositionPercentage {
  float X = 0, Y = 0;

  std::string ToString() const { return core::FormatNumber(X, "0.##") + "|" + core::FormatNumber(Y, "0.##"); }
};

}  // namespace match
