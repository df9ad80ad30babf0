#pragma once

#include "engine/core/curve.h"

namespace match {

// One of several curves for the same purpose, among which developers choose.
struct NamedCurve {
  std::string Name;
  core::Curve Curve;
};

}  // namespace match
