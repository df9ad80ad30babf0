/*
 * Turns a player's computed attributes into components on the player's entity. Apply bundles the
 * parts with the scoring curves into one GameplayAttributes and passes it through three steps:
 * basic attributes, string skills and character skills. ApplyAttributes can also be called alone,
 * to change stats in a running match, and then leaves the stamina and skill components as they
 * are. Critical and spin skills get seeds derived from the given seed and the player's id.
 */
#include "match/simulation/config/attributes_wrapper.h"

#include "match/model/components/player_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/gameplay_attributes.h"

namespace match {

namespace {
int32_t SeedOf(const GameEntity& playerEntity, int32_t seed, int32_t offset = 0) {  // wraps on overflow
  // Added as unsigned numbers, since signed overflow is undefined. Including the id gives two
  // players different seeds: seed 100, id 7 and offset 997 make 1104.
  return static_cast<int32_t>(static_cast<uint32_t>(seed) + static_cast<uint32_t>(playerEntity.player().Id) +
                              static_cast<uint32_t>(offset));
}
}  // namespace

void AttributesWrapper::Apply(GameEntity& playerEntity, const CharacterCurveParameters& curveParameters,
                              int32_t seed) const {
  // Physics must be set. An unknown curve index can throw here, before the entity has been
  // changed.
  const auto attributes = std::make_shared<GameplayAttributes>(
      *this, BallScoringCurves(curveParameters, Physics->BallScoreAttributes));
  ApplyAttributes(playerEntity, attributes);
  ApplyStringSkillsAttributes(playerEntity, *attributes, seed);
  ApplyCharacterSkillAttributes(playerEntity, *attributes, seed);
}

// Also copies the attributes back into the wrapper's own objects, so Physics and DeckDependent
// must not be null.
void AttributesWrapper::ApplyAttributes(GameEntity& playerEntity,
                                        const std::shared_ptr<GameplayAttributes>& attributes) const {
  *DeckDependent = attributes->DeckDependentAttributes();
  *Physics = attributes->PhysicsAttributes();
  playerEntity.ReplaceGameplayAttributes(attributes);
  playerEntity.ReplaceSpeed(attributes->CharacterSpeed());
  playerEntity.ReplaceStaminaSpeed(attributes->CharacterSpeed());
  playerEntity.ReplaceAgility(attributes->CharacterSpeed());
  // The default weights. PhysicsStatsOverrideUtils::SetScoreByBallHeightWeight can reverse them
  // later, and another call of this method would undo that.
  playerEntity.ReplaceScoreByBallHeightWeight(1, 0);
  playerEntity.ReplaceScoreHandicapParameters(attributes->MaxPenalizedHandicapTime(),
                                              attributes->MaxScoreHandicapScorePenalty());
}

void AttributesWrapper::ApplyStringSkillsAttributes(GameEntity& playerEntity,
                                                    const GameplayAttributes& attributes,
                                                    int32_t seed) const {
  const SkillsAttributes& skills = attributes.StringSkillsAttributes();
  // A base of 120 and a multiplier of 1.1 give 132. The same value goes into the first three
  // fields, so the player starts with full stamina.
  const float stamina = attributes.Stamina() * skills.StaminaBuff.StaminaMultiplier;
  playerEntity.ReplaceStamina(stamina, stamina, stamina, 0, 0, 0);
  playerEntity.ReplaceStaminaBuff(skills.StaminaBuff.StaminaMultiplier);
  playerEntity.ReplaceConsumableCriticalLowStamina(
      skills.CriticalBuff.PowerMultiplier, skills.CriticalBuff.CriticalChance, SeedOf(playerEntity, seed));
  // Set even if the character has no critical skill, because the string skill above is added in
  // any case.
  playerEntity.ReplaceRandomCount(0, 0);
}

void AttributesWrapper::ApplyCharacterSkillAttributes(GameEntity& playerEntity,
                                                      const GameplayAttributes& attributes,
                                                      int32_t seed) const {
  const match::CharacterSkillsAttributes& skills = attributes.CharacterSkillsAttributes();
  // Here and below, a skill that isn't Displayable adds no component, so an entity may lack any of
  // these.
  if (skills.CriticalBuff.Displayable()) {
    playerEntity.ReplaceCharacterCriticalSkill(
        skills.CriticalBuff.PowerMultiplier, skills.CriticalBuff.CriticalChance, SeedOf(playerEntity, seed));
    playerEntity.ReplaceRandomCount(0, 0);
  }
  // Spin has a count of its own and an offset in its seed. Without the offset, it would start from
  // the same seed as the critical skill.
  if (const SpinAttributes& spin = skills.Spin; spin.Displayable()) {
    playerEntity.ReplaceRandomSpinCount(0, 0);
    playerEntity.ReplaceCharacterSpinSkill(
        spin.SpinChance, spin.TopspinBounceHeightFactor, spin.TopspinBounceSpeedFactor,
        spin.TopspinCriticalMultiplier, spin.BackspinBounceHeightFactor, spin.BackspinBounceSpeedFactor,
        spin.BackspinCriticalMultiplier, SeedOf(playerEntity, seed, SPIN_SEED_OFFSET));
  }
  if (skills.StaminaBuff.Displayable())
    playerEntity.ReplaceCharacterStaminaBuff(skills.StaminaBuff.StaminaMultiplier);
  if (const StaminaConsumptionAttributes& stamina = skills.StaminaConsumption; stamina.Displayable())
    playerEntity.ReplaceCharacterStaminaConsumption(stamina.K, stamina.RelaxedK, stamina.ReceiveK, stamina.S,
                                                    stamina.M);
  // The skill's value and the state of its visual are separate components, added together.
  if (skills.StaminaFreeze.Displayable()) {
    playerEntity.ReplaceCharacterStaminaFreezeSkill(skills.StaminaFreeze.Duration);
    playerEntity.ReplaceCharacterStaminaFreezeVisual(false, 0);
  }
  if (const StartingStrokesAttributes& strokes = skills.StartingStrokes; strokes.Displayable())
    playerEntity.ReplaceCharacterStartingStrokesSkill(strokes.forehandPowerBuff, strokes.servePowerBuff,
                                                      strokes.numberOfStrokesActive, strokes.chanceActivate,
                                                      0, 0, 0, false, -1, -1);
  // The component gets its own copy, so it doesn't depend on how long the attributes live. The
  // handicap curve below is handled in the same way.
  if (skills.RandomBuff.Displayable())
    playerEntity.ReplaceCharacterRandomBuffSkill(std::make_shared<RandomBuffAttributes>(skills.RandomBuff), 0,
                                                 nullptr, -1);
  if (skills.SpeedHandicapCurve.Displayable())
    playerEntity.ReplaceCharacterSpeedHandicap(
        std::make_shared<HandicapCurveAttributes>(skills.SpeedHandicapCurve));
  // Only the visual's component gets the grace period; the probability goes to the skill's
  // component.
  if (skills.Lucky.Displayable()) {
    playerEntity.ReplaceCharacterLucky(skills.Lucky.Probability, false, 0);
    playerEntity.ReplaceCharacterLuckyVisual(false, skills.Lucky.ReconciliationGracePeriod);
  }
}

}  // namespace match
