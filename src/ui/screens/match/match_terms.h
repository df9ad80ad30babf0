#pragma once

namespace ui {

// On what terms a match is played, as far as its data don't say.
struct MatchTerms {
  bool IsTryAgain = false;  // of a tournament's round
  // What friends agree on.
  int32_t LevelCap = 0;       // of cards, as players see them; 0: none
  bool AllowsStrings = true;  // false: all play with the simplest
};

}  // namespace ui
