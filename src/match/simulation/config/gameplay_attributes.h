#pragma once

#include "match/model/stroke_type.h"
#include "match/simulation/config/ball_scoring_curves.h"
#include "match/simulation/config/character_skills_attributes.h"
#include "match/simulation/config/physics_attributes.h"

namespace match {

class GameEntity;
struct AttributesWrapper;
struct SpeedDependentConstants;

// A player's numbers during a match. Skills and buffs change agility, running speed and strokes here, always
// starting from the base values, which stay as they are: bonuses never compound.
class GameplayAttributes {
 public:
  // Shares the wrapper's parts with it, instead of copying them.
  GameplayAttributes(const AttributesWrapper& wrapper, BallScoringCurves curves);

  // These include the current bonuses.
  float CharacterSpeed() const { return _physicsAttributesWithModifier.CharacterSpeed; }
  const StrokeAttributes& ForehandAttributes() const {
    return _physicsAttributesWithModifier.ForehandAttributes;
  }
  const StrokeAttributes& BackhandAttributes() const {
    return _physicsAttributesWithModifier.BackhandAttributes;
  }
  const StrokeAttributes& ServeAttributes() const { return _physicsAttributesWithModifier.ServeAttributes; }
  const StrokeAttributes& VolleyAttributes() const { return _physicsAttributesWithModifier.VolleyAttributes; }

  float Stamina() const { return _attributes->Stamina; }
  float MaxShotSpeed() const { return _attributes->MaxShotSpeed; }
  float Height() const { return _attributes->Height; }
  float Reach() const { return _attributes->Reach; }
  float VerticalReachFactor() const { return _attributes->VerticalReachFactor; }
  bool LeftHanded() const { return _attributes->LeftHanded; }
  float ForwardSpeedMultiplier() const { return _attributes->ForwardSpeedMultiplier; }
  float BackwardSpeedMultiplier() const { return _attributes->BackwardSpeedMultiplier; }
  const BallScoringAttributes& BallScoreAttributes() const { return _attributes->BallScoreAttributes; }
  const BallScoringCurves& BallScoreCurves() const { return _curves; }

  // Shorter for agile players.
  float ResponseTime() const { return _deckDependentAttributes->ResponseTime / CurrentAgility(); }
  float UnableToSwing() const { return _deckDependentAttributes->UnableToSwing / CurrentAgility(); }
  float MinRecoverTime() const { return _deckDependentAttributes->MinRecoverTime / CurrentAgility(); }
  float MaxRecoverTime() const { return _deckDependentAttributes->MaxRecoverTime / CurrentAgility(); }
  float ReceiveTimeSurplusThreshold() const {
    return _deckDependentAttributes->ReceiveTimeSurplusThreshold / CurrentAgility();
  }
  float MaxPenalizedHandicapTime() const {
    return _deckDependentAttributes->MaxPenalizedHandicapTime / CurrentAgility();
  }
  float MaxScoreHandicapScorePenalty() const {
    return _deckDependentAttributes->MaxScoreHandicapScorePenalty / CurrentAgility();
  }

  int32_t MinLongCatchScoreOverride() const { return _deckDependentAttributes->MinLongCatchScoreOverride; }
  int32_t MaxLongCatchScoreOverride() const { return _deckDependentAttributes->MaxLongCatchScoreOverride; }
  int32_t MinQuickCatchScoreOverride() const { return _deckDependentAttributes->MinQuickCatchScoreOverride; }
  int32_t MaxQuickCatchScoreOverride() const { return _deckDependentAttributes->MaxQuickCatchScoreOverride; }

  SkillsAttributes& StringSkillsAttributes() const { return *_stringSkills; }
  match::CharacterSkillsAttributes& CharacterSkillsAttributes() const { return *_characterSkills; }
  match::PhysicsAttributes& PhysicsAttributes() const { return *_attributes; }
  match::DeckDependentAttributes& DeckDependentAttributes() const { return *_deckDependentAttributes; }

  float BaseAgility() const { return _baseAgility; }
  float CurrentAgility() const { return _baseAgility * _bonuses.Agility * _moveBonuses.Agility; }

  // Bonuses are factors on the base values; 0 or less ends a bonus.
  void UpdateBaseAgility(float agility) { _baseAgility = agility; }
  void UpdateAgilityBonus(float agility) { _bonuses.Agility = agility > 0 ? agility : 1; }
  void UpdateMoveSpeedBonus(float speedBonus);

  // `type` is exactly Forehand, Backhand, Service or Volley; others change nothing.
  void UpdateStrokeBonus(StrokeType type, float power, float accuracy);  // factors on the base values
  void ReplaceStroke(StrokeType type, float power, float accuracy);
  void ResetStrokeBonus();

  // Bonuses that `raise` sets with the functions above belong to the signature move. They are applied on top
  // of the skills' bonuses, which stay as they are.
  template <class Raise>
  void UpdateMoveBonuses(const Raise& raise) {
    std::swap(_bonuses, _moveBonuses);
    raise();
    std::swap(_bonuses, _moveBonuses);
    ApplyBonuses();
  }
  void ResetMoveBonuses() {
    _moveBonuses = {};
    ApplyBonuses();
  }

  // Applies the stats that a developer has set, and ends the bonuses on speed and strokes. Other stats stay.
  void OverrideAttributesSubset(const json::Value& physicsInfoJson,
                                const SpeedDependentConstants& constantPhysics, GameEntity& playerEntity);
  // Applies the height curves that a developer has chosen.
  void OverrideBallScoringCurves(const json::Value& physicsInfoJson, const CharacterCurveParameters& curves);

  std::string ToString() const;

 private:
  // Factors.
  struct Bonuses {
    std::array<StrokeAttributes, 4> Strokes{{{1, 1}, {1, 1}, {1, 1}, {1, 1}}};
    float Agility = 1, Speed = 1;
  };
  void ApplyBonuses();

  std::shared_ptr<match::PhysicsAttributes> _attributes;
  BallScoringCurves _curves;
  std::shared_ptr<match::DeckDependentAttributes> _deckDependentAttributes;
  std::shared_ptr<SkillsAttributes> _stringSkills;
  std::shared_ptr<match::CharacterSkillsAttributes> _characterSkills;
  float _baseAgility;
  Bonuses _bonuses, _moveBonuses;
  match::PhysicsAttributes _physicsAttributesWithModifier;
};

}  // namespace match
