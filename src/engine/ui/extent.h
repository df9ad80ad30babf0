#pragma once

#include "engine/core/vector.h"

namespace ui {

// What something would take up along one axis: at least, at best, and its share of what is left over.
struct Extent {
  float least = 0, preferred = 0, flexible = 0;
};

// Said to layouts instead of what the contents ask for; negative values say nothing.
struct SizeHints {
  core::Vector2 least{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
  core::Vector2 most{-1, -1};  // however much the contents ask for
  bool givesWay = false;       // shrinks to its least before the others lose anything
  bool ignored = false;        // layouts leave it alone: it stands where its anchors say
};

}  // namespace ui
