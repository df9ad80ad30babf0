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

// Results that no back end hears of: the winner gets the reward and nothing is lost. The player has so many
// coins before the match.
LocalMatchReport OfflineMatchResults(int64_t softCurrency = 0);

// The score alone: whoever hears of the result decides what it is worth.
LocalMatchReport UnpaidMatchResults(
    std::function<void(const MatchData& match, const MatchResult& result)> ended);

// Finishes the step of a tutorial that the match belongs to, and answers with the reward for it. When that
// failed it answers with none or drops the callback.
using FinishTutorialStep = std::function<void(std::function<void(std::optional<LocalMatchReward>)> answered)>;

// The result of a guided match: a player who wins it has finished the step.
LocalMatchReport OnboardMatchResults(int64_t softCurrency, FinishTutorialStep finishStep);

// The reward in the back end's answer to a finished step. There may be none.
LocalMatchReward ReadTutorialReward(const json::Value& answer);

}  // namespace match
