/*
 * Fills a player's physical attributes from a bot's configuration, and derives from them the time
 * scale of a match and the values that callers look up by identifier. The time scale builds up in
 * steps: stroke powers are averaged per player, softened into a slowdown factor, then averaged
 * over the players and inverted.
 */
#include "match/simulation/config/physics_attributes.h"

#include "engine/core/fields.h"
#include "engine/core/format.h"

namespace match {

std::string StrokeAttributes::ToString() const {
  return core::FormatPositional("Pwr:{0:F3} Acc:{1:F3}", {Power, Accuracy});
}

void PhysicsAttributes::OverrideBotAttributes(const json::Value& physicsInfoJson) {
  // The pointers lead into this object, so the loop below writes the stats in place. The
  // "fronthand" keys fill the forehand.
  const std::pair<const char*, float*> stats[] = {
      {"stamina", &Stamina},
      {"speed", &CharacterSpeed},
      {"forwardSpeedMultiplier", &ForwardSpeedMultiplier},
      {"backwardSpeedMultiplier", &BackwardSpeedMultiplier},
      {"height", &Height},
      {"reach", &Reach},
      {"verticalReachFactor", &VerticalReachFactor},
      {"maxShotSpeed", &MaxShotSpeed},
      {"servePower", &ServeAttributes.Power},
      {"backhandPower", &BackhandAttributes.Power},
      {"fronthandPower", &ForehandAttributes.Power},
      {"volleyPower", &VolleyAttributes.Power},
      {"serveAccuracy", &ServeAttributes.Accuracy},
      {"backhandAccuracy", &BackhandAttributes.Accuracy},
      {"fronthandAccuracy", &ForehandAttributes.Accuracy},
      {"volleyAccuracy", &VolleyAttributes.Accuracy},
  };
  for (const auto& [key, stat] : stats)
    *stat = json::Read<float>(physicsInfoJson.At(key), json::Lenient, key);

  BallScoringAttributes& scoring = BallScoreAttributes;
  const std::pair<const char*, float*> constants[] = {
      {"receivingAngleScoreK", &scoring.ReceivingAngleScoreConstant},
      {"receivingInputScoreK", &scoring.ReceivingInputScoreConstant},
  };
  // Unlike the stats, these may be null, and then keep their current value. So does a zero or
  // negative number, which makes a partial configuration a set of changes on top of what was
  // there.
  for (const auto& [key, constant] : constants)
    if (const json::Value& value = physicsInfoJson[key]; !value.IsNull())
      if (const float k = json::Read<float>(value, json::Lenient, key); k > 0) *constant = k;

  const std::pair<const char*, int16_t*> curves[] = {
      {"scoreByBallSpeedCurveType", &scoring.ScoreByBallSpeedCurveType},
      {"scoreByBallHeightCurveType", &scoring.ScoreByBallRelativeHeightCurveType},
      {"scoreByBallDistanceCurveType", &scoring.ScoreByBallDistanceCurveType},
      {"scoreByHandicapTimeCurveType", &scoring.NormalizedScoreByNormalizedHandicapTimeCurveType},
  };
  // Zero is a valid curve index, so it replaces the old one here, while a negative index is
  // ignored and cannot switch a curve off.
  for (const auto& [key, curve] : curves)
    if (const json::Value& value = physicsInfoJson[key]; !value.IsNull())
      if (const auto type = json::Read<int16_t>(value, json::Lenient, key); type >= 0) *curve = type;
}

// Volley power has no influence on the time scale.
float PhysicsAttributes::AverageSlowdownFactorPower() const {
  return (BackhandAttributes.Power + ForehandAttributes.Power + ServeAttributes.Power) / 3;
}

// Pulls the power towards 1 with a weight of 3 in 7, so that weak players do not slow down in full
// proportion: power 1 gives 1, and power 0.3 gives 4.2 / 7 = 0.6.
float PhysicsAttributes::SlowdownFactor() const { return (AverageSlowdownFactorPower() * 4 + 3) / 7; }

// The inverse of the mean factor: players with factors 1 and 0.6 average 0.8, which gives 1.25.
// The span must not be empty, or 0 / 0 makes the result NaN.
float PhysicsAttributes::TimeScaleFactor(std::span<const PhysicsAttributes> players) {
  float sum = 0;
  for (const PhysicsAttributes& player : players) sum += player.SlowdownFactor();
  return 1 / (sum / static_cast<float>(players.size()));
}

// Returns a copy, so changing the result leaves the player as it was.
StrokeAttributes PhysicsAttributes::GetAttributePhysics(AttributeIdentifierType identifierType) const {
  switch (identifierType) {
    case AttributeIdentifierType::SERVE: return ServeAttributes;
    case AttributeIdentifierType::VOLLEY: return VolleyAttributes;
    case AttributeIdentifierType::BACKHAND: return BackhandAttributes;
    case AttributeIdentifierType::FOREHAND: return ForehandAttributes;
    case AttributeIdentifierType::SPEED: return {CharacterSpeed, 0};
    case AttributeIdentifierType::STAMINA: return {Stamina, 0};
    default: return {};
  }
}

std::string PhysicsAttributes::ToString() const {
  // Values are matched to the numbers in the text by position, so a new one needs its place in
  // both lists.
  return core::FormatPositional(
      "Height: {0} / Reach: {1} / Speed: {2} / FP: {3} / FA: {4} / BP: {5} / BA: {6} / SP: {7} / SA: {8} / "
      "VP: {9} / VA: {10} / MaxShotSpeed: {11} / VerticalReach: {12}",
      {Height, Reach, CharacterSpeed, ForehandAttributes.Power, ForehandAttributes.Accuracy,
       BackhandAttributes.Power, BackhandAttributes.Accuracy, ServeAttributes.Power, ServeAttributes.Accuracy,
       VolleyAttributes.Power, VolleyAttributes.Accuracy, MaxShotSpeed, VerticalReachFactor});
}

}  // namespace match
