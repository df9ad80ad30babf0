#pragma once

#include "engine/core/json.h"
#include "metagame/model/minigames/minigame_progression.h"

// Matches of pop-a-barrel, by the rules that content/metagame/minigames.json has for it.
namespace backend {

json::Value PopABarrelMatch(const json::Value& rules);  // as clients read it
// More time after a match, for gems.
json::Value GoldenClockMatch(const json::Value& rules, const match::GoldenClockLevelAdjustments& clock);
// One of a match's "goldenClockOptions". Refusal for a number that nobody sells.
match::GoldenClockLevelAdjustments GoldenClockOf(const json::Value& options, int32_t extraRounds);

// What a match has brought. Whoever reports more than can be is refused.
struct PopABarrelOutcome {
  int32_t XP = 0;
  std::vector<metagame::MilestoneReward> Loot;
  metagame::PopABarrelData Data;

  // `seconds` have passed since the match began.
  static PopABarrelOutcome Of(const json::Value& match, const json::Value& result, int64_t seconds);
};

}  // namespace backend
