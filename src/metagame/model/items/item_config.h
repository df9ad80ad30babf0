#pragma once

#include "match/simulation/config/character_skills_attributes.h"
#include "match/simulation/config/physics_attributes.h"
#include "metagame/model/items/metagame_item_info.h"

namespace metagame {

using match::AttributeIdentifierType;

// What a card at one level adds to its player. A string's Stamina is a factor instead.
struct PhysicsItemInfo {
  float ServePower = 0, BackhandPower = 0, FronthandPower = 0, VolleyPower = 0;
  float ServeAccuracy = 0, BackhandAccuracy = 0, FronthandAccuracy = 0, VolleyAccuracy = 0;
  float Speed = 0, Stamina = 0;

  // Returns the power and accuracy of a kind of stroke. Speed and stamina are returned as Power. All other
  // attributes give zeros.
  match::StrokeAttributes GetAttributePhysics(AttributeIdentifierType identifierType) const;
};

// What a character has at every level. Curve types are indices of the match's curves, -1 when not set.
struct ConstantPhysicsItemInfo {
  float Height = 0, Reach = 0, VerticalReachFactor = 0;
  bool LeftHanded = false;
  float MaxShotSpeed = 0;
  float ReceivingAngleScoreConstant = 0, ReceivingInputScoreConstant = 0;
  int16_t ScoreByBallSpeedCurveType = -1, ScoreByBallDistanceCurveType = -1, ScoreByBallHeightCurveType = -1,
          ScoreByHandicapTimeCurveType = -1;
  float ResponseTimeK = 0, UnableToSwingK = 0, MaxRecoverTimeK = 0, MinRecoverTimeK = 0;
  float ReceiveTimeSurplusThresholdK = 0, UnableToSwingQuotaK = 0;
  float MaxPenalizedHandicapTimeK = 0, MaxScoreHandicapScorePenalty = 0;
  int32_t MinLongCatchScoreOverride = 0, MaxLongCatchScoreOverride = 0;
  int32_t MinQuickCatchScoreOverride = 0, MaxQuickCatchScoreOverride = 0;
  float ForwardSpeedMultiplier = 0, BackwardSpeedMultiplier = 0;
};

// The definition of a card: a character, a piece of gear or a string.
class ItemConfig {
 public:
  // Reads a card's entry in the items document. Throws if a value is missing or wrong.
  static ItemConfig Read(const std::string& id, const json::Value& item);

  std::string Id;
  MetagameItemInfo MetagameInfo;
  match::CharacterSkillsAttributes Skills;  // cards other than characters only use the SkillsAttributes part

  bool IsCharacter() const { return MetagameInfo.Type == ItemType::CHARACTER; }
  bool IsString() const { return MetagameInfo.Type == ItemType::STRING; }
  bool IsEquipment() const { return !IsCharacter() && !IsString(); }
  bool IsConsumable() const { return MetagameInfo.Is(ItemCategory::CONSUMABLEITEM); }
  bool IsStarterItem() const { return !MetagameInfo.HasUpgrades() && !IsString(); }

  int32_t GetMaxLevel() const { return MetagameInfo.GetMaxLevel(); }
  int32_t GetDisplayLevel(int32_t level) const { return level + MetagameInfo.BaseLevel; }
  int32_t GetDisplayMaxLevel() const { return GetDisplayLevel(GetMaxLevel()); }
  int32_t GetNextLevel(int32_t level) const { return std::min(level + 1, GetMaxLevel()); }
  int32_t GetCappedLevel(int32_t level, int32_t displayLevelCap) const;  // the cap is a display level

  const PhysicsItemInfo& GetPhysics(int32_t level) const {
    return GetPhysicsWithBaseLevel(level, MetagameInfo.BaseLevel);
  }
  const PhysicsItemInfo& GetPhysicsWithBaseLevel(int32_t level, int32_t baseLevel) const;
  const ConstantPhysicsItemInfo& GetConstantPhysics() const;  // throws unless the card is a character

  // The attributes shown with the card.
  std::span<const AttributeIdentifierType> RelevantAttributes() const { return _relevantAttributes; }
  bool IsRelevantAttribute(AttributeIdentifierType type) const;

  // Turns this copy of a card into a placeholder for a card of a later tour, with a new id.
  void Fake(int32_t tourNumber);

 private:
  std::vector<PhysicsItemInfo> _physics;  // by display level, from 1
  ConstantPhysicsItemInfo _constantPhysics;
  std::vector<AttributeIdentifierType> _relevantAttributes;
};

}  // namespace metagame
