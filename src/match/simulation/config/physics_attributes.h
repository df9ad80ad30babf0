#pragma once

#include "match/model/attribute_identifier_type.h"

namespace json {
class Value;
}

namespace match {

struct StrokeAttributes {
  float Power = 0, Accuracy = 0;
  bool operator==(const StrokeAttributes&) const = default;
  std::string ToString() const;
};

// How a character scores the balls it meets: constants, and curves by their index in the game's content;
// negative: no curve.
struct BallScoringAttributes {
  float ReceivingAngleScoreConstant = 0, ReceivingInputScoreConstant = 0;
  int16_t ScoreByBallSpeedCurveType = 0, ScoreByBallRelativeHeightCurveType = 0,
          ScoreByBallAbsoluteHeightCurveType = 0, ScoreByBallDistanceCurveType = 0,
          NormalizedScoreByNormalizedHandicapTimeCurveType = 0;
};

// Times in seconds and scores that follow from the whole deck. Agile players divide them by their agility.
struct DeckDependentAttributes {
  float ResponseTime = 0;   // before the player runs to receive
  float UnableToSwing = 0;  // after a stroke
  float MinRecoverTime = 0, MaxRecoverTime = 0;
  float ReceiveTimeSurplusThreshold = 0;
  float MaxPenalizedHandicapTime = 0, MaxScoreHandicapScorePenalty = 0;
  int32_t MinLongCatchScoreOverride = 0, MaxLongCatchScoreOverride = 0;
  int32_t MinQuickCatchScoreOverride = 0, MaxQuickCatchScoreOverride = 0;
};

// What character, gear and strings make of a player's body.
struct PhysicsAttributes {
  float Stamina = 0;
  float MaxShotSpeed = 0;
  float CharacterSpeed = 0;  // of running; also the base agility
  float Height = 0, Reach = 0, VerticalReachFactor = 0;
  float ForwardSpeedMultiplier = 0, BackwardSpeedMultiplier = 0;
  bool LeftHanded = false;
  StrokeAttributes ForehandAttributes, BackhandAttributes, ServeAttributes, VolleyAttributes;
  BallScoringAttributes BallScoreAttributes;
  std::shared_ptr<match::DeckDependentAttributes> DeckDependentAttributes;  // may be null

  // Takes over the stats of a bot's configuration; every stat must be there.
  void OverrideBotAttributes(const json::Value& physicsInfoJson);

  float AverageSlowdownFactorPower() const;
  float SlowdownFactor() const;
  // The time scale of a local match between these players; weaker ones play faster.
  static float TimeScaleFactor(std::span<const PhysicsAttributes> players);

  // Speed and stamina stand in Power; anything but these and the strokes is zero.
  StrokeAttributes GetAttributePhysics(AttributeIdentifierType identifierType) const;
  std::string ToString() const;
};

}  // namespace match
