#include "metagame/model/items/physics_aggregator.h"

#include "metagame/model/items/item_config_collection.h"

namespace metagame {

using match::PhysicsAttributes;

namespace {

const ItemConfig* FindFirst(const ItemConfigCollection& itemConfigs, PhysicsAggregator::Items items,
                            ItemType type) {
  for (const match::PlayerItem& item : items) {
    const ItemConfig& config = itemConfigs.GetItemConfig(item.Id);
    if (config.MetagameInfo.Type == type) return &config;
  }
  return nullptr;
}

void AddLevel(PhysicsAttributes& to, const PhysicsItemInfo& level) {
  const auto add = [](match::StrokeAttributes& stroke, float power, float accuracy) {
    stroke.Power += power;
    stroke.Accuracy += accuracy;
  };
  add(to.ServeAttributes, level.ServePower, level.ServeAccuracy);
  add(to.ForehandAttributes, level.FronthandPower, level.FronthandAccuracy);
  add(to.BackhandAttributes, level.BackhandPower, level.BackhandAccuracy);
  add(to.VolleyAttributes, level.VolleyPower, level.VolleyAccuracy);
  to.CharacterSpeed += level.Speed;
  to.Stamina += level.Stamina;
}

void AddCharacter(PhysicsAttributes& to, const ConstantPhysicsItemInfo& body) {
  to.MaxShotSpeed += body.MaxShotSpeed;
  to.Height += body.Height;
  to.Reach += body.Reach;
  to.VerticalReachFactor += body.VerticalReachFactor;
  to.ForwardSpeedMultiplier += body.ForwardSpeedMultiplier;
  to.BackwardSpeedMultiplier += body.BackwardSpeedMultiplier;
  to.LeftHanded = body.LeftHanded;

  const auto setCurve = [](int16_t& curve, int16_t type) {
    if (type != -1) curve = type;
  };
  match::BallScoringAttributes& scoring = to.BallScoreAttributes;
  // The speed curve stands in for a missing distance curve, as bots' settings only have the former.
  setCurve(scoring.ScoreByBallDistanceCurveType, body.ScoreByBallSpeedCurveType);
  setCurve(scoring.ScoreByBallDistanceCurveType, body.ScoreByBallDistanceCurveType);
  setCurve(scoring.ScoreByBallRelativeHeightCurveType, body.ScoreByBallHeightCurveType);
  setCurve(scoring.NormalizedScoreByNormalizedHandicapTimeCurveType, body.ScoreByHandicapTimeCurveType);
  if (body.ReceivingAngleScoreConstant > 0)
    scoring.ReceivingAngleScoreConstant = body.ReceivingAngleScoreConstant;
  if (body.ReceivingInputScoreConstant > 0)
    scoring.ReceivingInputScoreConstant = body.ReceivingInputScoreConstant;
}

// The factor by which a string multiplies stamina, rounded to hundredths.
float StaminaFactor(const PhysicsItemInfo& level) {
  return level.Stamina == 0 ? 1 : static_cast<float>(std::nearbyint(level.Stamina * 100.0) / 100);
}

}  // namespace

match::AttributesWrapper PhysicsAggregator::Aggregate(Items items) const {
  return {std::make_shared<PhysicsAttributes>(AggregateItems(items)),
          std::make_shared<match::DeckDependentAttributes>(GetDeckDependentAttributes(items)),
          std::make_shared<match::SkillsAttributes>(GetStringSkillsAttributes(items)),
          std::make_shared<match::CharacterSkillsAttributes>(GetCharacterSkillsAttribute(items))};
}

PhysicsAttributes PhysicsAggregator::AggregateItems(Items items) const {
  PhysicsAttributes sum;
  for (const match::PlayerItem& item : items) {
    const ItemConfig& config = _itemConfigs.GetItemConfig(item.Id);
    const PhysicsItemInfo& level = config.GetPhysics(item.Level);
    if (config.IsString()) {
      sum.Stamina *= StaminaFactor(level);
      continue;
    }
    AddLevel(sum, level);
    if (config.IsCharacter()) AddCharacter(sum, config.GetConstantPhysics());
  }
  return sum;
}

match::DeckDependentAttributes PhysicsAggregator::GetDeckDependentAttributes(Items items) const {
  const ItemConfig* character = FindFirst(_itemConfigs, items, ItemType::CHARACTER);
  if (!character) return {};
  const ConstantPhysicsItemInfo& body = character->GetConstantPhysics();
  return {.ResponseTime = body.ResponseTimeK,
          .UnableToSwing = body.ResponseTimeK + body.UnableToSwingQuotaK,
          .MinRecoverTime = body.MinRecoverTimeK,
          .MaxRecoverTime = body.MaxRecoverTimeK,
          .ReceiveTimeSurplusThreshold = body.ReceiveTimeSurplusThresholdK,
          .MaxPenalizedHandicapTime = body.MaxPenalizedHandicapTimeK,
          .MaxScoreHandicapScorePenalty = body.MaxScoreHandicapScorePenalty,
          .MinLongCatchScoreOverride = body.MinLongCatchScoreOverride,
          .MaxLongCatchScoreOverride = body.MaxLongCatchScoreOverride,
          .MinQuickCatchScoreOverride = body.MinQuickCatchScoreOverride,
          .MaxQuickCatchScoreOverride = body.MaxQuickCatchScoreOverride};
}

match::SkillsAttributes PhysicsAggregator::GetStringSkillsAttributes(Items items) const {
  const ItemConfig* string = FindFirst(_itemConfigs, items, ItemType::STRING);
  return string ? string->Skills.SkillsAttributes::Clone() : match::SkillsAttributes();
}

match::CharacterSkillsAttributes PhysicsAggregator::GetCharacterSkillsAttribute(Items items) const {
  const ItemConfig* character = FindFirst(_itemConfigs, items, ItemType::CHARACTER);
  return character ? character->Skills.Clone() : match::CharacterSkillsAttributes();
}

}  // namespace metagame
