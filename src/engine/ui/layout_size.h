#pragma once

#include "engine/core/vector.h"

namespace ui {

// The size that something wants along one axis: at least, preferably, and its share of what is left over.
struct LayoutSize {
  float least = 0, preferred = 0, flexible = 0;
};

// Tells layouts what to use instead of the sizes that the contents ask for. Negative values have no effect.
struct SizeHints {
  core::Vector2 least{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
  core::Vector2 most{-1, -1};  // however much the contents ask for
  bool shrinksFirst = false;   // shrinks to its least before the others lose anything
  bool ignored = false;        // layouts leave it alone: its anchors decide its place
};

}  // namespace ui
