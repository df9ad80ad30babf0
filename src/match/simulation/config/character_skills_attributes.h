/*
 * Holds a character's skills as small value types behind ISkillAttribute. Through that interface a
 * caller gets one representative number, a chance, an identifier and whether there is something to
 * show, without knowing the concrete skill. A skill left at zero or without entries counts as
 * absent, which Displayable() reports. CharacterSkillsAttributes gathers the skills and extends
 * the list that it inherits from SkillsAttributes.
 */
#pragma once

#include "engine/core/curve.h"
#include "match/model/random_buff_stats.h"
#include "match/simulation/config/skills_attributes.h"

namespace match {

// Replaces the configured costs of running (K, RelaxedK), receiving and strokes (S, M) where positive.
struct StaminaConsumptionAttributes : ISkillAttribute {
  // 0 means that the configured cost stays in force, so a skill can replace one cost and leave the
  // others alone.
  float K = 0, RelaxedK = 0, S = 0, M = 0, ReceiveK = 0;

  StaminaConsumptionAttributes() = default;
  StaminaConsumptionAttributes(float k, float relaxedK, float s, float m, float receiveK)
      : K(k), RelaxedK(relaxedK), S(s), M(m), ReceiveK(receiveK) {}

  // Stands for the skill by K alone. If only S is set, this is 0 although the skill is
  // displayable, so test Displayable() to learn whether it exists.
  float Value() const override { return K; }
  // There is no draw for this skill: the chance is 1 as soon as one cost is set, otherwise 0.
  float Chance() const override { return Displayable() ? 1 : 0; }
  AttributeIdentifierType IdentifierType() const override {
    return AttributeIdentifierType::STAMINA_CONSUMPTION;
  }
  bool Displayable() const override { return K > 0 || RelaxedK > 0 || S > 0 || M > 0 || ReceiveK > 0; }
};

// A skill described by its duration alone; a duration of 0 means that the character does not have
// it.
struct StaminaFreezeAttributes : ISkillAttribute {
  float Duration = 0;  // seconds

  StaminaFreezeAttributes() = default;
  explicit StaminaFreezeAttributes(float duration) : Duration(duration) {}

  float Value() const override { return Duration; }
  // Follows from the duration, as no separate probability is stored.
  float Chance() const override { return Displayable() ? 1 : 0; }
  AttributeIdentifierType IdentifierType() const override { return AttributeIdentifierType::STAMINA_FREEZE; }
  bool Displayable() const override { return Duration > 0; }
};

// Stronger first strokes of a rally.
struct StartingStrokesAttributes : ISkillAttribute {
  float forehandPowerBuff = 0, servePowerBuff = 0;
  // Not part of Value() or Displayable(), so a count of 0 does not hide the skill.
  int32_t numberOfStrokesActive = 0;
  // Decides alone whether the skill is displayed, whatever the buffs are.
  float chanceActivate = 0;

  StartingStrokesAttributes() = default;
  // The parameters hide the members of the same names. In the initialisers below, the name outside
  // the parentheses is the member and the one inside is the parameter.
  StartingStrokesAttributes(float forehandPowerBuff, float servePowerBuff, int32_t numberOfStrokesActive,
                            float chanceActivate)
      : forehandPowerBuff(forehandPowerBuff),
        servePowerBuff(servePowerBuff),
        numberOfStrokesActive(numberOfStrokesActive),
        chanceActivate(chanceActivate) {}

  // One number for both buffs: 0.25 for the forehand and 0.5 for the serve give 0.75. It cannot
  // tell which of the two is raised.
  float Value() const override { return forehandPowerBuff + servePowerBuff; }
  float Chance() const override { return chanceActivate; }
  AttributeIdentifierType IdentifierType() const override {
    return AttributeIdentifierType::STARTING_STROKES;
  }
  bool Displayable() const override { return chanceActivate > 0; }
};

// One entry of the draw: the buffs it grants and its weight against the other entries.
struct RandomBuffOption {
  RandomBuffStats buffs;
  // Relative, not a probability: weights need not add up to 1, and RandomBuffAttributes::Value()
  // gives their sum. An option of weight 0 does not make the skill displayable.
  float weight = 0;
};

// Draws one of several buffs for each rally.
struct RandomBuffAttributes : ISkillAttribute {
  std::vector<RandomBuffOption> stats;

  RandomBuffAttributes() = default;
  // The list is taken by value and moved into the member, so passing a temporary does not copy the
  // options.
  explicit RandomBuffAttributes(std::vector<RandomBuffOption> stats) : stats(std::move(stats)) {}

  float Value() const override;  // the sum of the weights
  float Chance() const override { return Displayable() ? 1 : 0; }
  AttributeIdentifierType IdentifierType() const override { return AttributeIdentifierType::RANDOM_BUFF; }
  bool Displayable() const override;
};

// How much low stamina slows this character down.
struct HandicapCurveAttributes : ISkillAttribute {
  // The position on the curve's x axis at which Value() reads it.
  float ActiveSince = 0;
  core::Curve Curve;

  HandicapCurveAttributes() = default;
  HandicapCurveAttributes(float activeSince, core::Curve curve)
      : ActiveSince(activeSince), Curve(std::move(curve)) {}

  float Value() const override { return Curve.Evaluate(ActiveSince); }
  // Constant, even while the curve is empty; Displayable() is what tells whether there is a curve.
  float Chance() const override { return 1; }
  AttributeIdentifierType IdentifierType() const override { return AttributeIdentifierType::SPEED_HANDICAP; }
  bool Displayable() const override { return !Curve.IsEmpty(); }
};

// A skill whose probability serves as its value and its chance alike. The grace period has a
// default of its own and does not count towards whether the skill has an effect.
struct LuckyAttributes : ISkillAttribute {
  static constexpr float DefaultReconciliationGracePeriod = 0.2f;

  float Probability = 0;
  // Stays at the default unless the constructor gets a second argument, also for a skill without
  // effect.
  float ReconciliationGracePeriod = DefaultReconciliationGracePeriod;  // seconds

  LuckyAttributes() = default;
  explicit LuckyAttributes(float probability,
                           float reconciliationGracePeriod = DefaultReconciliationGracePeriod)
      : Probability(probability), ReconciliationGracePeriod(reconciliationGracePeriod) {}

  bool HasEffect() const { return Probability > 0; }

  float Value() const override { return Probability; }
  float Chance() const override { return Probability; }
  AttributeIdentifierType IdentifierType() const override { return AttributeIdentifierType::LUCKY; }
  bool Displayable() const override { return HasEffect(); }
};

// Topspin and backspin share one chance, but each has its own factors for bounce height, bounce
// speed and criticals.
struct SpinAttributes : ISkillAttribute {
  float SpinChance = 0;
  // Factors, so 1 changes nothing; that is why the defaults are 1 and not 0.
  float TopspinBounceHeightFactor = 1, TopspinBounceSpeedFactor = 1, TopspinCriticalMultiplier = 1;
  float BackspinBounceHeightFactor = 1, BackspinBounceSpeedFactor = 1, BackspinCriticalMultiplier = 1;

  // Tells whether at least one topspin factor departs from the neutral 1. The comparison is exact,
  // so 1.01 already counts. SpinChance plays no part here.
  bool TopspinConfigured() const {
    return TopspinBounceHeightFactor != 1 || TopspinBounceSpeedFactor != 1 || TopspinCriticalMultiplier != 1;
  }
  bool BackspinConfigured() const {
    return BackspinBounceHeightFactor != 1 || BackspinBounceSpeedFactor != 1 ||
           BackspinCriticalMultiplier != 1;
  }

  // Only one of the six factors, and 1 for a skill that is not configured, so a value above 0 does
  // not mean that there is spin.
  float Value() const override { return TopspinBounceSpeedFactor; }
  float Chance() const override { return SpinChance; }
  AttributeIdentifierType IdentifierType() const override { return AttributeIdentifierType::SPIN; }
  // Depends on the chance alone: neutral factors with a positive chance are still displayed.
  bool Displayable() const override { return SpinChance > 0; }
};

// Which catch skills of the player's strings the HUD shows among the character's skills.
struct CatchAttributes {
  // Plain flags, not an ISkillAttribute, so they have no value or chance of their own.
  bool LongCatch = false, QuickCatch = false;
};

// The skills of a character.
struct CharacterSkillsAttributes : SkillsAttributes {
  StaminaConsumptionAttributes StaminaConsumption;
  StaminaFreezeAttributes StaminaFreeze;
  StartingStrokesAttributes StartingStrokes;
  RandomBuffAttributes RandomBuff;
  HandicapCurveAttributes SpeedHandicapCurve;
  LuckyAttributes Lucky;
  SpinAttributes Spin;
  CatchAttributes Catch;

  std::vector<const ISkillAttribute*> Attributes() const override;  // without speed handicap and catches
  CharacterSkillsAttributes Clone() const;
};

}  // namespace match
