/*
 * Loads a bot's settings from content and turns them back into JSON. BotProfile hands one section
 * to each of three configurations, and each section splits into "mode", the weights of the
 * possible decisions, and "parameters", the numbers that shape them. The stroke configuration also
 * uses counts of earlier decisions to hold the share of missed strokes near its target.
 */
#include "match/rules/bot/bot_config.h"

#include "match/simulation/config/content_reader.h"

namespace match {

namespace {

// Reads an optional member of a bot's configuration.
template <class T>
void Read(const ContentReader& in, std::string_view key, T& value) {
  // A null member leaves the value untouched, so whatever default the field had stays in force.
  const json::Value& given = in.Raw()[key];
  if (given.IsNull()) return;
  // The type is chosen at compile time. Numbers pass through double, so an integer field drops the
  // fraction: 2.7 becomes 2.
  if constexpr (std::is_same_v<T, bool>)
    value = given.Bool();
  else
    value = static_cast<T>(in.GetDouble(key));
}

// Gives the same two-part shape that the constructors read, so the keys in each ToJson must stay
// in step with its constructor.
json::Value Specification(const json::Value& mode, const json::Value& parameters) {
  return json::Object({{"mode", mode}, {"parameters", parameters}});
}

}  // namespace

BotReceiveServeConfig::BotReceiveServeConfig(const ContentReader& in) {
  using enum BotReceiveServeDecisionType;
  const ContentReader mode = in.At("mode");
  SetDecisionWeight(StandStill, mode.GetDouble("standStill"));
  SetDecisionWeight(Advance, mode.GetDouble("advance"));
  SetDecisionWeight(Random, mode.GetDouble("random"));
  SetDecisionWeight(StepBack, mode.GetDouble("stepBack"));
  WalkMagnitude = in.At("parameters").GetDouble("walkMagnitude");
}

json::Value BotReceiveServeConfig::ToJson() const {
  using enum BotReceiveServeDecisionType;
  return Specification(json::Object({{"standStill", GetWeight(StandStill)},
                                     {"advance", GetWeight(Advance)},
                                     {"random", GetWeight(Random)},
                                     {"stepBack", GetWeight(StepBack)}}),
                       json::Object({{"walkMagnitude", WalkMagnitude}}));
}

BotMovementConfig::BotMovementConfig(const ContentReader& in) {
  using enum BotMovementDecisionType;
  const ContentReader mode = in.At("mode"), parameters = in.At("parameters");
  SetDecisionWeight(AutoWalk, mode.GetDouble("autoWalk"));
  SetDecisionWeight(FastWalk, mode.GetDouble("fastWalk"));
  SetDecisionWeight(RandomWalk, mode.GetDouble("randomWalk"));
  FastWalkDistanceThreshold = parameters.GetDouble("fastWalkDistanceThreshold");
  FastWalkToBaselineChance = parameters.GetDouble("fastWalkToBaselineChance");
  AdvanceOnPowerDumpChance = parameters.GetDouble("advanceOnPowerDumpChance");
}

json::Value BotMovementConfig::ToJson() const {
  using enum BotMovementDecisionType;
  return Specification(json::Object({{"autoWalk", GetWeight(AutoWalk)},
                                     {"fastWalk", GetWeight(FastWalk)},
                                     {"randomWalk", GetWeight(RandomWalk)}}),
                       json::Object({{"fastWalkDistanceThreshold", FastWalkDistanceThreshold},
                                     {"fastWalkToBaselineChance", FastWalkToBaselineChance},
                                     {"advanceOnPowerDumpChance", AdvanceOnPowerDumpChance}}));
}

BotStrokeConfig::BotStrokeConfig(const ContentReader& in) {
  using enum BotStrokeDecisionType;
  const ContentReader mode = in.At("mode"), parameters = in.At("parameters");
  // MissStroke gets no weight here. How often it happens is governed by MissStrokeChance, which
  // GetDecisionWithOverride compares with the misses so far.
  SetDecisionWeight(ReturnBall, mode.GetDouble("returnBall"));
  SetDecisionWeight(RandomTarget, mode.GetDouble("randomTarget"));
  SetDecisionWeight(NobleTarget, mode.GetDouble("nobleTarget"));
  NormalizedSwipeSpeed = {parameters.GetDouble("minNormalizedSwipeSpeed"),
                          parameters.GetDouble("maxNormalizedSwipeSpeed")};
  // The minimum is the hundred percent range and the maximum the far range; ToJson relies on this
  // order to put them back under their own keys.
  DumbStrokeRange = {parameters.GetDouble("dumbStrokeHundredPercentRange"),
                     parameters.GetDouble("dumbStrokeFarRange")};
  DumbStrokeFarChance = parameters.GetDouble("dumbStrokeFarChance");
  MissStrokeChance = parameters.GetDouble("missStrokeChance");
  MissStrokeOutboundRange = parameters.GetDouble("missStrokeOutboundRange");
  // From here on the members are optional, so content without them still loads.
  Read(parameters, "comebackScoreReference", ComebackScoreReference);
  Read(parameters, "comebackRallyLengthReference", ComebackRallyLengthReference);
  Read(parameters, "aggressiveTargetChance", AggressiveTargetChance);
  Read(parameters, "holdbackScoreReference", HoldbackScoreReference);
  Read(parameters, "holdbackRallyLengthReference", HoldbackRallyLengthReference);
  Read(parameters, "sandbagTargetChance", SandbagTargetChance);
  Read(parameters, "enableScoreBasedBehavior", EnableScoreBasedBehavior);
  Read(parameters, "maxScoreForScoreBasedBehavior", MaxScoreForScoreBasedBehavior);
}

// Leaves out the optional members.
json::Value BotStrokeConfig::ToJson() const {
  using enum BotStrokeDecisionType;
  return Specification(json::Object({{"returnBall", GetWeight(ReturnBall)},
                                     {"randomTarget", GetWeight(RandomTarget)},
                                     {"nobleTarget", GetWeight(NobleTarget)}}),
                       json::Object({{"minNormalizedSwipeSpeed", NormalizedSwipeSpeed.Minimum},
                                     {"maxNormalizedSwipeSpeed", NormalizedSwipeSpeed.Maximum},
                                     {"dumbStrokeHundredPercentRange", DumbStrokeRange.Minimum},
                                     {"dumbStrokeFarRange", DumbStrokeRange.Maximum},
                                     {"dumbStrokeFarChance", DumbStrokeFarChance},
                                     {"missStrokeChance", MissStrokeChance},
                                     {"missStrokeOutboundRange", MissStrokeOutboundRange}}));
}

BotStrokeDecisionType BotStrokeConfig::GetDecisionWithOverride(BotStrokeDecisionType decision, double draw) {
  const double missed = _chosen[static_cast<size_t>(BotStrokeDecisionType::MissStroke)];
  const bool isDue = _decisions > 0 && MissStrokeChance > missed / _decisions;
  return decision == BotStrokeDecisionType::MissStroke && isDue ? Count(decision) : GetDecision(draw);
}

// Shifts nearly all of ReturnBall's weight to RandomTarget and keeps NobleTarget's. If that is
// 0.3, ReturnBall gets 0.1 and RandomTarget 0.6, so the three still add up to 1. NobleTarget must
// not exceed 0.9, or RandomTarget's weight would turn negative.
void BotStrokeConfig::PlayAgainstBot() {
  using enum BotStrokeDecisionType;
  constexpr double few = 0.1;
  SetDecisionWeight(ReturnBall, few);
  SetDecisionWeight(RandomTarget, 1 - few - _weights[static_cast<size_t>(NobleTarget)]);
}

// Copies of a profile share these configurations, so PlayAgainstBot on one copy's stroke
// configuration, or a decision counted there, shows in the others too.
BotProfile::BotProfile(int16_t id, const ContentReader& specification)
    : Id(id),
      ReceiveServeConfig(std::make_shared<BotReceiveServeConfig>(specification.At("receiveServeDecision"))),
      MovementConfig(std::make_shared<BotMovementConfig>(specification.At("movementDecision"))),
      StrokeConfig(std::make_shared<BotStrokeConfig>(specification.At("strokeDecision"))) {}

}  // namespace match
