#pragma once

namespace ui {

// The terms of a match that aren't in its data.
struct MatchTerms {
  bool IsTryAgain = false;  // another try at a tournament's round
  // What friends agree on.
  int32_t LevelCap = 0;       // highest level of cards, as players see it; 0: no limit
  bool AllowsStrings = true;  // false: everybody plays with the simplest string
};

}  // namespace ui
