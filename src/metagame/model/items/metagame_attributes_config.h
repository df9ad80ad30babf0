#pragma once

#include "match/model/attribute_identifier_type.h"
#include "match/model/item_type.h"

namespace json {
class Value;
}

namespace metagame {

using match::AttributeIdentifierType;
using match::ItemType;

// Polynomials that turn physics into the value that players see.
struct AttributeConfiguration {
  float PowerRatio = 1;  // the weight of power; accuracy has the rest
  std::vector<double> PowerConstants, AccuracyConstants;
};

// How cards' numbers are shown: as values, tiers and the filled part of a bar.
class MetagameAttributesConfig {
 public:
  void UpdateConfig(const json::Value& data);

  const AttributeConfiguration& GetAttributeConfiguration(AttributeIdentifierType type) const;
  float GetAttributeIncrement(ItemType itemType, AttributeIdentifierType type) const;
  static AttributeIdentifierType GetItemPrimaryAttribute(ItemType itemType);  // NONE for characters, strings

  // Tiers count from 1. Returns 0 if the value isn't that of a tier.
  int16_t GetAttributeTier(float value) const { return GetTier(_attributeTiers, value); }
  int16_t GetSkillAttributeTier(AttributeIdentifierType type, float value, float chance) const;

  float GetAttributeValueNormalizedBySlowdownFactor(float attributeValue, float slowdownFactor) const;

 private:
  using Numbers = std::vector<double>;
  struct Increment {
    float Default = 0;
    std::map<AttributeIdentifierType, float> Attributes;
  };
  static int16_t GetTier(const Numbers& thresholds, float value);
  void ReadSkillTiers(const json::Value& tiers);

  std::map<AttributeIdentifierType, AttributeConfiguration> _attributes;
  std::map<ItemType, Increment> _increments;
  Numbers _attributeTiers;
  std::map<AttributeIdentifierType, Numbers> _skillTiers;
  Numbers _slowdownConstants, _slowdownValuePowers, _slowdownPowers;
};

}  // namespace metagame
