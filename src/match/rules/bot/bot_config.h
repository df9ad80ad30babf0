#pragma once

#include "foundation/values/range.h"
#include "match/model/bot_movement_decision_type.h"
#include "match/model/bot_receive_serve_decision_type.h"

namespace json {
class Value;
}

namespace match {

class ContentReader;

ENUM(BotStrokeDecisionType, int32_t, ReturnBall, RandomTarget, NobleTarget, MissStroke, ScoreBasedTarget)

// One kind of decision that a bot takes, with a weight for each choice. It counts what was chosen, so each
// bot of each match needs its own.
template <class Decision>
class BotConfig {
 public:
  void SetDecisionWeight(Decision decision, double weight) {
    _weights[static_cast<size_t>(decision)] = weight;
  }

  double GetWeight(Decision decision) const { return _weights[static_cast<size_t>(decision)]; }

  // Returns the choice for a random `draw` from 0 to 1. Each choice is as likely as its weight. A draw beyond
  // the sum of the weights gives the enumeration's first choice, which isn't counted.
  Decision GetDecision(double draw) {
    std::array<Decision, kCount> order;
    for (size_t i = 0; i < kCount; ++i) order[i] = static_cast<Decision>(i);
    std::ranges::stable_sort(order, {}, [&](Decision d) { return _weights[static_cast<size_t>(d)]; });
    double end = 0;
    for (const Decision decision : order)
      if (draw < (end += _weights[static_cast<size_t>(decision)])) return Count(decision);
    return Decision{};
  }

 protected:
  static constexpr size_t kCount = 5;

  Decision Count(Decision decision) {
    ++_chosen[static_cast<size_t>(decision)];
    ++_decisions;
    return decision;
  }

  std::array<double, kCount> _weights{};
  std::array<int32_t, kCount> _chosen{};
  int32_t _decisions = 0;
};

// How the bot moves while it waits for a serve.
class BotReceiveServeConfig : public BotConfig<BotReceiveServeDecisionType> {
 public:
  BotReceiveServeConfig() = default;
  explicit BotReceiveServeConfig(const ContentReader& in);
  json::Value ToJson() const;
  double WalkMagnitude = 0;  // metres
};

// How the bot walks during a rally.
class BotMovementConfig : public BotConfig<BotMovementDecisionType> {
 public:
  BotMovementConfig() = default;
  explicit BotMovementConfig(const ContentReader& in);
  json::Value ToJson() const;
  double FastWalkDistanceThreshold = 0, FastWalkToBaselineChance = 0, AdvanceOnPowerDumpChance = 0;
};

// Where the bot aims and how well it hits.
class BotStrokeConfig : public BotConfig<BotStrokeDecisionType> {
 public:
  using Range = foundation::Range<double>;

  BotStrokeConfig() = default;
  explicit BotStrokeConfig(const ContentReader& in);
  json::Value ToJson() const;

  // Returns MissStroke if `decision` is MissStroke and the share of misses so far is below MissStrokeChance.
  // Otherwise decides by weight.
  BotStrokeDecisionType GetDecisionWithOverride(BotStrokeDecisionType decision, double draw);

  // Adjusts the weights for a match between bots. ReturnBall aims near a human opponent and falls short if
  // there is none, so the bot then chooses it rarely.
  void PlayAgainstBot();

  Range NormalizedSwipeSpeed;
  // The bot also strikes balls that would land out: always within Minimum metres of the line, never beyond
  // Maximum.
  Range DumbStrokeRange;
  double DumbStrokeFarChance = 0, MissStrokeChance = 0, MissStrokeOutboundRange = 0;
  int32_t ComebackScoreReference = 0, ComebackRallyLengthReference = 0;
  float AggressiveTargetChance = 0;
  int32_t HoldbackScoreReference = 0, HoldbackRallyLengthReference = 0;
  float SandbagTargetChance = 0;
  bool EnableScoreBasedBehavior = false;
  int32_t MaxScoreForScoreBasedBehavior = 5;
};

// Everything that makes one bot play differently from another.
struct BotProfile {
  BotProfile(int16_t id, const ContentReader& specification);

  int16_t Id;  // the bot's player id within the match
  std::shared_ptr<BotReceiveServeConfig> ReceiveServeConfig;
  std::shared_ptr<BotMovementConfig> MovementConfig;
  std::shared_ptr<BotStrokeConfig> StrokeConfig;
};

}  // namespace match
