/*
 * Does the arithmetic of pulls apart from any view: what the player can afford, which prize is the
 * best, and how a bar fills. The functions keep no state and work on their arguments alone.
 */
#include "ui/screens/gacha/pull_rules.h"

namespace ui {

int32_t GachaPullRules::MaxAffordablePulls(int32_t playerTickets, int32_t entryFee, int32_t maxPulls) {
  // Testing the fee first also avoids a division by zero. With 25 tickets and a fee of 10, the
  // player can afford 2 pulls.
  return entryFee < 1 ? maxPulls : std::clamp(playerTickets / entryFee, 0, maxPulls);
}

bool GachaPullRules::IsBetterPrize(bool hasBest, bool candidateIsJackpot, int32_t candidateTier,
                                   bool bestIsJackpot, int32_t bestTier) {
  if (!hasBest) return true;
  // A jackpot beats any tier, so tiers count only between two jackpots or two ordinary prizes.
  return candidateIsJackpot != bestIsJackpot ? candidateIsJackpot : candidateTier > bestTier;
}

std::vector<AcademyShardBarSteps::Step> AcademyShardBarSteps::Replay(
    int32_t from, int32_t pulls, int32_t maxDraws, const std::function<int32_t(int32_t)>& nextMaxDraws) {
  std::vector<Step> steps;
  if (maxDraws < 1) return steps;
  int32_t position = std::clamp(from, 0, maxDraws);
  const auto reward = [&](int32_t counted) {
    maxDraws = std::max(nextMaxDraws(maxDraws), 1);
    steps.push_back({Kind::Reward, position, 0, counted, maxDraws});
    pulls -= counted;
    position = 0;
  };
  // From 8 of 10 with 5 pulls and a next bar of 12, this gives a Fill from 8 to 10, a Reward, and
  // a Fill from 0 to 3.
  while (pulls > 0) {
    if (position >= maxDraws) {  // the bar was full from the start
      // This reward takes a pull itself, as no Fill has counted one. After a Fill it takes none,
      // so the steps add up to the pulls asked for.
      reward(1);
      continue;
    }
    const int32_t count = std::min(pulls, maxDraws - position);
    steps.push_back({Kind::Fill, position, position + count, count, maxDraws});
    position += count;
    pulls -= count;
    if (position == maxDraws) reward(0);
  }
  return steps;
}

}  // namespace ui
