#pragma once

#include "app/client/played_match.h"

namespace app {

// Suits the first matches on this installation to a beginner: one with the coach, then the weakest opponent
// until the player has won once.
class FirstMatches {
 public:
  // Returns the match adjusted for a beginner, or unchanged if the player chose what it is like.
  static PlayedMatchOptions AdaptToProgress(PlayedMatchOptions match);
  static void OnPlayed(const PlayedMatchOptions& match, bool isWon);
};

}  // namespace app
