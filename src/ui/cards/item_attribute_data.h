#pragma once

#include "match/model/attribute_identifier_type.h"
#include "ui/kit/localization/localized_string.h"

namespace metagame {
class MetagameAttributesConfig;
}

namespace ui {

namespace theme {
struct Tone;
}
class Sprite;

using match::AttributeIdentifierType;

// What players read and see of a kind of attribute. What has no text or icon gets none; a type that players
// shouldn't meet at all is logged.
class AttributeIdentifier {
 public:
  AttributeIdentifier(AttributeIdentifierType type) : _attributeType(type) {}

  AttributeIdentifierType Type() const { return _attributeType; }
  const char* GetAttributeIconName() const;
  const theme::Tone& GetAttributeTone() const;  // of its icon's disc and its bar
  LocalizedString GetAttributeLabel() const;
  std::optional<LocalizedString> GetSubAttributeLabel() const;
  LocalizedString GetAttributeDescription() const;
  LocalizedString GetAttributeDescriptionWithValues(float value, float chance) const;

 private:
  AttributeIdentifierType _attributeType;
};

// One attribute of a card or a lineup. Players see whole numbers, bars use the exact one.
class ItemAttributeData {
 public:
  using Config = std::shared_ptr<const metagame::MetagameAttributesConfig>;

  ItemAttributeData(Config config, AttributeIdentifierType identifierType, float startValue, float maxValue,
                    bool relevant);

  AttributeIdentifier Identifier;
  LocalizedString Name, Description;
  int16_t AttributeTier = 0;  // from 1; 0: none
  float AttributeBuff = 0;
  float AttributeChance = 0;  // that a skill works

  AttributeIdentifierType Type() const { return Identifier.Type(); }
  std::shared_ptr<Sprite> GetAttributeSprite() const;
  bool IsRelevantToDisplay() const { return _relevantToDisplay; }
  LocalizedString DescriptionWithValues() const {
    return Identifier.GetAttributeDescriptionWithValues(_startValue, AttributeChance);
  }

  float StartValue() const { return std::floor(_startValue); }
  std::string GetDisplayValue() const { return std::to_string(static_cast<int32_t>(StartValue())); }
  int32_t GetDeltaValue(const ItemAttributeData& other) const {
    return static_cast<int32_t>(other.StartValue() - StartValue());
  }
  // The share of a bar: on cards, and of lineups as slowly as they play.
  float GetStartValueNormalized() const { return _maxValue > 0 ? _startValue / _maxValue : 0; }
  float GetStartValueNormalizedBySlowdownFactor(float slowdownFactor) const;

 private:
  Config _config;
  float _startValue, _maxValue;
  bool _relevantToDisplay;
};

using ItemAttributes = std::vector<ItemAttributeData>;

}  // namespace ui
