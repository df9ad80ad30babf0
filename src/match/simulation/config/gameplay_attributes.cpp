/*
 * Combines a player's base values with the factors of skills and of the signature move. The
 * setters only store factors; ApplyBonuses then recomputes running speed and strokes from the base
 * into a separate copy, which the getters read. A change to speed or stroke factors must therefore
 * end in ApplyBonuses, or the getters return old numbers. Agility is not in that copy: it is
 * multiplied on each call. The two override methods exchange base values or curves for those from
 * JSON.
 */
#include "match/simulation/config/gameplay_attributes.h"

#include "engine/core/fields.h"
#include "engine/core/format.h"
#include "match/simulation/cheats/physics_stats_override_utils.h"
#include "match/simulation/config/attributes_wrapper.h"

namespace match {

namespace {

// The position in this table is also the index into Bonuses::Strokes, so both must have the same
// length and order.
constexpr std::pair<StrokeType, StrokeAttributes PhysicsAttributes::*> kStrokes[] = {
    {StrokeType::Forehand, &PhysicsAttributes::ForehandAttributes},
    {StrokeType::Backhand, &PhysicsAttributes::BackhandAttributes},
    {StrokeType::Service, &PhysicsAttributes::ServeAttributes},
    {StrokeType::Volley, &PhysicsAttributes::VolleyAttributes},
};

}  // namespace

// Members are initialised in the order of their declaration, so _attributes must stay declared
// before _baseAgility and _physicsAttributesWithModifier, which read it. The latter is a real copy
// and starts without bonuses.
GameplayAttributes::GameplayAttributes(const AttributesWrapper& wrapper, BallScoringCurves curves)
    : _attributes(wrapper.Physics),
      _curves(std::move(curves)),
      _deckDependentAttributes(wrapper.DeckDependent),
      _stringSkills(wrapper.StringSkills),
      _characterSkills(wrapper.CharacterSkills),
      _baseAgility(_attributes->CharacterSpeed),
      _physicsAttributesWithModifier(*_attributes) {}

void GameplayAttributes::UpdateMoveSpeedBonus(float speedBonus) {
  _bonuses.Speed = speedBonus > 0 ? speedBonus : 1;
  ApplyBonuses();
}

void GameplayAttributes::UpdateStrokeBonus(StrokeType type, float power, float accuracy) {
  for (size_t i = 0; i < std::size(kStrokes); ++i)
    if (kStrokes[i].first == type) _bonuses.Strokes[i] = {power, accuracy};
  ApplyBonuses();
}

void GameplayAttributes::ReplaceStroke(StrokeType type, float power, float accuracy) {
  for (const auto& [kind, stroke] : kStrokes) {
    const StrokeAttributes& base = (*_attributes).*stroke;
    // Turns the wanted values into factors: power 30 on a base of 20 is stored as 1.5, and
    // ApplyBonuses makes 30 of it again. A move bonus still multiplies the result.
    if (kind == type) UpdateStrokeBonus(type, power / base.Power, accuracy / base.Accuracy);
  }
}

void GameplayAttributes::ResetStrokeBonus() {
  // Only the strokes go back to factor 1; agility, speed and the move bonuses are kept.
  _bonuses.Strokes = Bonuses().Strokes;
  ApplyBonuses();
}

void GameplayAttributes::ApplyBonuses() {
  for (size_t i = 0; i < std::size(kStrokes); ++i) {
    const auto stroke = kStrokes[i].second;
    // Starts from the base and not from the last result, so repeated calls do not add up. Base
    // power 20 with skill factor 1.5 and move factor 1.25 gives 37.5 each time.
    const StrokeAttributes &base = (*_attributes).*stroke, &skill = _bonuses.Strokes[i],
                           &move = _moveBonuses.Strokes[i];
    _physicsAttributesWithModifier.*
        stroke = {base.Power * skill.Power * move.Power, base.Accuracy * skill.Accuracy * move.Accuracy};
  }
  _physicsAttributesWithModifier.CharacterSpeed =
      _attributes->CharacterSpeed * _bonuses.Speed * _moveBonuses.Speed;
}

void GameplayAttributes::OverrideAttributesSubset(const json::Value& physicsInfoJson,
                                                  const SpeedDependentConstants& constantPhysics,
                                                  GameEntity& playerEntity) {
  // Must run first, because the lines below take the base values anew.
  PhysicsStatsOverrideUtils::OverrideAttributes(*_attributes, *_deckDependentAttributes, physicsInfoJson,
                                                constantPhysics, playerEntity);
  // The constructor derived agility from the running speed, so it has to follow a new speed.
  _baseAgility = _attributes->CharacterSpeed;
  // This and the next call also refresh the copy with bonuses. The agility bonus and the move
  // bonuses survive.
  UpdateMoveSpeedBonus(1);
  ResetStrokeBonus();
}

void GameplayAttributes::OverrideBallScoringCurves(const json::Value& physicsInfoJson,
                                                   const CharacterCurveParameters& curves) {
  // A reference into the shared attributes, so new indexes are also seen by others who hold them.
  BallScoringAttributes& scoring = _attributes->BallScoreAttributes;
  const std::pair<const char*, int16_t*> heights[] = {
      {"scoreByBallHeightCurveIndex", &scoring.ScoreByBallRelativeHeightCurveType},
      {"scoreByBallAbsoluteHeightCurveIndex", &scoring.ScoreByBallAbsoluteHeightCurveType},
  };
  // A key that is absent leaves its index unchanged.
  for (const auto& [key, curve] : heights)
    if (const json::Value* value = physicsInfoJson.Find(key))
      *curve = json::Read<int16_t>(*value, json::Lenient, key);
  // Chosen again from the indexes, so this has to follow the loop.
  _curves = BallScoringCurves(curves, scoring);
}

std::string GameplayAttributes::ToString() const {
  // The values follow the order of the placeholders, 0 to 15. Speed and strokes include bonuses
  // and the times are divided by the current agility, while stamina, height and reach are base
  // values.
  return core::FormatPositional(
      "Spd: {0} / SP: {1} / SA: {2} / VP: {3} / VA: {4} / FP: {5} / FA: {6} / BP: {7} / BA {8} / Stm: {9} / "
      "RsT: {10} / Us: {11} / RtsTh: {12} / H: {13} / R: {14} / VR: {15}",
      {CharacterSpeed(), ServeAttributes().Power, ServeAttributes().Accuracy, VolleyAttributes().Power,
       VolleyAttributes().Accuracy, ForehandAttributes().Power, ForehandAttributes().Accuracy,
       BackhandAttributes().Power, BackhandAttributes().Accuracy, Stamina(), ResponseTime(), UnableToSwing(),
       ReceiveTimeSurplusThreshold(), Height(), Reach(), VerticalReachFactor()});
}

}  // namespace match
