#include "match/simulation/config/gameplay_attributes.h"

#include "engine/core/fields.h"
#include "engine/core/format.h"
#include "match/simulation/cheats/physics_stats_override_utils.h"
#include "match/simulation/config/attributes_wrapper.h"

namespace match {

namespace {

StrokeAttributes PhysicsAttributes::*StrokeOf(StrokeType type) {
  switch (type) {
    case StrokeType::Forehand: return &PhysicsAttributes::ForehandAttributes;
    case StrokeType::Backhand: return &PhysicsAttributes::BackhandAttributes;
    case StrokeType::Service: return &PhysicsAttributes::ServeAttributes;
    case StrokeType::Volley: return &PhysicsAttributes::VolleyAttributes;
    default: return nullptr;
  }
}

}  // namespace

GameplayAttributes::GameplayAttributes(const AttributesWrapper& wrapper, BallScoringCurves curves)
    : _attributes(wrapper.Physics),
      _curves(std::move(curves)),
      _deckDependentAttributes(wrapper.DeckDependent),
      _stringSkills(wrapper.StringSkills),
      _characterSkills(wrapper.CharacterSkills),
      _baseAgility(_attributes->CharacterSpeed),
      _physicsAttributesWithModifier(*_attributes) {}

void GameplayAttributes::UpdateStrokeBonus(StrokeType type, float power, float accuracy) {
  if (const auto stroke = StrokeOf(type))
    ReplaceStroke(type, (*_attributes.*stroke).Power * power, (*_attributes.*stroke).Accuracy * accuracy);
}

void GameplayAttributes::ReplaceStroke(StrokeType type, float power, float accuracy) {
  if (const auto stroke = StrokeOf(type)) _physicsAttributesWithModifier.*stroke = {power, accuracy};
}

void GameplayAttributes::ResetStrokeBonus() {
  for (const StrokeType type :
       {StrokeType::Forehand, StrokeType::Backhand, StrokeType::Service, StrokeType::Volley})
    _physicsAttributesWithModifier.*StrokeOf(type) = *_attributes.*StrokeOf(type);
}

void GameplayAttributes::OverrideAttributesSubset(const json::Value& physicsInfoJson,
                                                  const SpeedDependentConstants& constantPhysics,
                                                  GameEntity& playerEntity) {
  PhysicsStatsOverrideUtils::OverrideAttributes(*_attributes, *_deckDependentAttributes, physicsInfoJson,
                                                constantPhysics, playerEntity);
  _baseAgility = _attributes->CharacterSpeed;
  UpdateMoveSpeedBonus(1);
  ResetStrokeBonus();
}

void GameplayAttributes::OverrideBallScoringCurves(const json::Value& physicsInfoJson,
                                                   const CharacterCurveParameters& curves) {
  BallScoringAttributes& scoring = _attributes->BallScoreAttributes;
  const std::pair<const char*, int16_t*> heights[] = {
      {"scoreByBallHeightCurveIndex", &scoring.ScoreByBallRelativeHeightCurveType},
      {"scoreByBallAbsoluteHeightCurveIndex", &scoring.ScoreByBallAbsoluteHeightCurveType},
  };
  for (const auto& [key, curve] : heights)
    if (const json::Value* value = physicsInfoJson.Find(key))
      *curve = json::Read<int16_t>(*value, json::Lenient, key);
  _curves = BallScoringCurves(curves, scoring);
}

std::string GameplayAttributes::ToString() const {
  return core::FormatPositional(
      "Spd: {0} / SP: {1} / SA: {2} / VP: {3} / VA: {4} / FP: {5} / FA: {6} / BP: {7} / BA {8} / Stm: {9} / "
      "RsT: {10} / Us: {11} / RtsTh: {12} / H: {13} / R: {14} / VR: {15}",
      {CharacterSpeed(), ServeAttributes().Power, ServeAttributes().Accuracy, VolleyAttributes().Power,
       VolleyAttributes().Accuracy, ForehandAttributes().Power, ForehandAttributes().Accuracy,
       BackhandAttributes().Power, BackhandAttributes().Accuracy, Stamina(), ResponseTime(), UnableToSwing(),
       ReceiveTimeSurplusThreshold(), Height(), Reach(), VerticalReachFactor()});
}

}  // namespace match
