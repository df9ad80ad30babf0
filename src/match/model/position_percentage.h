#pragma once

#include "engine/core/format.h"

namespace match {

// A place in a half court, each way from −1 to 1.
struct PositionPercentage {
  float X = 0, Y = 0;

  std::string ToString() const { return core::FormatNumber(X, "0.##") + "|" + core::FormatNumber(Y, "0.##"); }
};

}  // namespace match
