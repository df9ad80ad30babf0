#pragma once

#include "engine/core/json.h"
#include "metagame/model/minigames/minigame_progression.h"

// Matches of pop-a-barrel, by the rules that content/metagame/minigames.json has for it.
namespace backend {

json::Value PopABarrelMatch(const json::Value& rules);  // as clients read it
// Returns a golden clock match: more time after a match, for gems.
json::Value GoldenClockMatch(const json::Value& rules, const match::GoldenClockLevelAdjustments& clock);
// Returns one of a match's "goldenClockOptions". Throws a Refusal if that many rounds aren't for sale.
match::GoldenClockLevelAdjustments GoldenClockOf(const json::Value& options, int32_t extraRounds);

std::vector<metagame::MilestoneReward> PrizesInBarrels(const json::Value& rules);

// What a match has brought. Of throws a Refusal if the report can't be true.
struct PopABarrelOutcome {
  int32_t XP = 0;
  std::vector<metagame::MilestoneReward> Loot;
  metagame::PopABarrelData Data;

  // `seconds` have passed since the match began.
  static PopABarrelOutcome Of(const json::Value& match, const json::Value& result, int64_t seconds);
};

}  // namespace backend
