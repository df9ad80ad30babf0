#pragma once

namespace ui {

struct GachaPullRules {
  // A free level pays for as many as may be pulled at once.
  static int32_t MaxAffordablePulls(int32_t playerTickets, int32_t entryFee, int32_t maxPulls);
  // Whether it takes the best one's place; the first of equal prizes stays.
  static bool IsBetterPrize(bool hasBest, bool candidateIsJackpot, int32_t candidateTier, bool bestIsJackpot,
                            int32_t bestTier);
};

// How pulls move the bar towards a promised prize, which may fill and empty more than once.
struct AcademyShardBarSteps {
  enum class Kind : uint8_t { Fill, Reward };
  struct Step {
    AcademyShardBarSteps::Kind Kind;
    int32_t From, To;
    int32_t Pulls;  // that it counts
    int32_t Max;    // draws that fill the bar; after a reward, the next one
    bool operator==(const Step&) const = default;
  };

  static std::vector<Step> Replay(int32_t from, int32_t pulls, int32_t maxDraws,
                                  const std::function<int32_t(int32_t)>& nextMaxDraws);
};

}  // namespace ui
