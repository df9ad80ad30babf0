#pragma once

#include "app/client/played_match.h"

namespace app {

// What suits who is new on this installation: a match with the coach, then the weakest opponent until he is
// beaten once.
class FirstMatches {
 public:
  // The given match, unless its player chose what it is like.
  static PlayedMatchOptions Suit(PlayedMatchOptions match);
  static void OnPlayed(const PlayedMatchOptions& match, bool isWon);
};

}  // namespace app
