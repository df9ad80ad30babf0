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

// One kind of decision that a bot takes: a weight for each choice, and what the choices need. It counts what
// it chose, so each bot of each match has its own.
template <class Decision>
class BotConfig {
 public:
  void SetDecisionWeight(Decision decision, double weight) {
    _weights[static_cast<size_t>(decision)] = weight;
  }

  double GetWeight(Decision decision) const { return _weights[static_cast<size_t>(decision)]; }

  // The choice for a draw from 0 to 1: choices in rising order of weight, each as wide as its weight. Beyond
  // their sum it is the first, and doesn't count.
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

// How it walks during a rally.
class BotMovementConfig : public BotConfig<BotMovementDecisionType> {
 public:
  BotMovementConfig() = default;
  explicit BotMovementConfig(const ContentReader& in);
  json::Value ToJson() const;
  double FastWalkDistanceThreshold = 0, FastWalkToBaselineChance = 0, AdvanceOnPowerDumpChance = 0;
};

// Where it aims and how well it hits.
class BotStrokeConfig : public BotConfig<BotStrokeDecisionType> {
 public:
  using Range = foundation::Range<double>;

  BotStrokeConfig() = default;
  explicit BotStrokeConfig(const ContentReader& in);
  json::Value ToJson() const;

  // Grants a miss while fewer than MissStrokeChance of its strokes were misses, else decides by weight.
  BotStrokeDecisionType GetDecisionWithOverride(BotStrokeDecisionType decision, double draw);

  // Bots see only people: balls meant for the place of another bot fall short. So it plays few of them.
  void PlayAgainstBot();

  Range NormalizedSwipeSpeed;
  // It also strikes balls that would have gone out: always within Minimum metres of the line, never beyond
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

  int16_t Id;  // the player's within the match
  std::shared_ptr<BotReceiveServeConfig> ReceiveServeConfig;
  std::shared_ptr<BotMovementConfig> MovementConfig;
  std::shared_ptr<BotStrokeConfig> StrokeConfig;
};

}  // namespace match
