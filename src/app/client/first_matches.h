#pragma once

#include "app/client/played_match.h"

namespace app {

// Adapts the first matches on this installation to a beginner: one with the coach, then matches against the
// weakest opponent until the player has won once.
class FirstMatches {
 public:
  // Returns `match` adapted to a beginner, or unchanged if its options already say what kind of match it is.
  static PlayedMatchOptions AdaptToProgress(PlayedMatchOptions match);
  static void OnPlayed(const PlayedMatchOptions& match, bool isWon);
};

}  // namespace app
