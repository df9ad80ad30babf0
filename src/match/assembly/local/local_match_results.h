#pragma once

#include "match/assembly/local/local_gameplay_match_router.h"

namespace json {
class Value;
}

namespace match {

struct LocalMatchReward {
  struct Bag {
    int16_t Position = 0;
    std::string SubType;
  };
  int32_t Trophies = 0, SoftCurrency = 0;
  std::optional<Bag> Chest;
};

// Results that aren't reported to the back end: the winner gets a reward, and nobody loses anything.
// `softCurrency` is what the player has before the match.
LocalMatchReport OfflineMatchResults(int64_t softCurrency = 0);

// Results without rewards: `ended` decides what the match is worth.
LocalMatchReport UnrewardedMatchResults(
    std::function<void(const MatchData& match, const MatchResult& result)> ended);

// Finishes the tutorial step to which the match belongs, and answers with the reward for it. On failure, it
// answers with nullopt or drops the callback.
using FinishTutorialStep = std::function<void(std::function<void(std::optional<LocalMatchReward>)> answered)>;

// The result of a guided match: a player who wins it has finished the step.
LocalMatchReport OnboardMatchResults(int64_t softCurrency, FinishTutorialStep finishStep);

// The reward in the back end's answer to a finished step. There may be none.
LocalMatchReward ReadTutorialReward(const json::Value& answer);

}  // namespace match
