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

// What rates how well a character can strike a ball: constants, and curves by their index in the game's
// content. A negative index means no curve.
struct BallScoringAttributes {
  float ReceivingAngleScoreConstant = 0, ReceivingInputScoreConstant = 0;
  int16_t ScoreByBallSpeedCurveType = 0, ScoreByBallRelativeHeightCurveType = 0,
          ScoreByBallAbsoluteHeightCurveType = 0, ScoreByBallDistanceCurveType = 0,
          NormalizedScoreByNormalizedHandicapTimeCurveType = 0;
};

// Times in seconds, and scores, that follow from the whole deck. Before use, times are divided by the
// player's agility.
struct DeckDependentAttributes {
  float ResponseTime = 0;   // before the player runs to receive
  float UnableToSwing = 0;  // after a stroke
  float MinRecoverTime = 0, MaxRecoverTime = 0;
  float ReceiveTimeSurplusThreshold = 0;
  float MaxPenalizedHandicapTime = 0, MaxScoreHandicapScorePenalty = 0;
  int32_t MinLongCatchScoreOverride = 0, MaxLongCatchScoreOverride = 0;
  int32_t MinQuickCatchScoreOverride = 0, MaxQuickCatchScoreOverride = 0;
};

// A player's physical attributes, computed from character, gear and strings.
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

  // Replaces the stats with those of a bot's configuration; none may be missing.
  void OverrideBotAttributes(const json::Value& physicsInfoJson);

  float AverageSlowdownFactorPower() const;
  float SlowdownFactor() const;
  // The time scale of a local match between these players; weaker ones play faster.
  static float TimeScaleFactor(std::span<const PhysicsAttributes> players);

  // For speed and stamina, Power holds the value. Everything else except strokes gives zeros.
  StrokeAttributes GetAttributePhysics(AttributeIdentifierType identifierType) const;
  std::string ToString() const;
};

}  // namespace match
