#pragma once

namespace ui {

struct GachaPullRules {
  // Returns `maxPulls` if pulls are free.
  static int32_t MaxAffordablePulls(int32_t playerTickets, int32_t entryFee, int32_t maxPulls);
  // True if the candidate replaces the best prize so far. Of equal prizes, the first one stays.
  static bool IsBetterPrize(bool hasBest, bool candidateIsJackpot, int32_t candidateTier, bool bestIsJackpot,
                            int32_t bestTier);
};

// The steps in which pulls fill the bar of a promised prize. The bar may become full, and start anew, several
// times.
struct AcademyShardBarSteps {
  enum class Kind : uint8_t { Fill, Reward };
  struct Step {
    AcademyShardBarSteps::Kind Kind;
    int32_t From, To;
    int32_t Pulls;  // how many of the pulls this step stands for
    int32_t Max;    // pulls that fill the bar; in a Reward step, the next bar
    bool operator==(const Step&) const = default;
  };

  static std::vector<Step> Replay(int32_t from, int32_t pulls, int32_t maxDraws,
                                  const std::function<int32_t(int32_t)>& nextMaxDraws);
};

}  // namespace ui
