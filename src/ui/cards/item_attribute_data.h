#pragma once

#include "match/model/attribute_identifier_type.h"
#include "ui/kit/attribute_displayer.h"
#include "ui/kit/localization/localized_string.h"

namespace metagame {
struct ConstantPhysicsItemInfo;
class MetagameAttributesConfig;
}  // namespace metagame

namespace ui {

namespace theme {
struct Tone;
}
class Sprite;

using match::AttributeIdentifierType;

// The texts, icon and colour of a type of attribute. Some types have no text or icon on purpose. A type that
// players should never see is logged.
class AttributeIdentifier {
 public:
  AttributeIdentifier(AttributeIdentifierType type) : _attributeType(type) {}

  AttributeIdentifierType Type() const { return _attributeType; }
  const char* GetAttributeIconName() const;
  const theme::Tone& GetAttributeTone() const;  // for the icon's disc and the bar
  LocalizedString GetAttributeLabel() const;
  std::optional<LocalizedString> GetSubAttributeLabel() const;
  LocalizedString GetAttributeDescription() const;
  LocalizedString GetAttributeDescriptionWithValues(float value, float chance) const;

 private:
  AttributeIdentifierType _attributeType;
};

// An attribute before and after an upgrade. Players see whole numbers, which may be multiplied; bars show the
// exact share of the highest value.
struct UpgradeAttributeData {
  float Start = 0, End = 0, Max = 0, PowerValueMultiplier = 1;
  AttributeDisplayer Displayer = IntegerDisplayFormatter;

  float StartValue() const { return std::floor(Start * PowerValueMultiplier); }
  float EndValue() const { return std::floor(End * PowerValueMultiplier); }
  float MaxValue() const { return std::floor(Max * PowerValueMultiplier); }
  float GetIncrement() const { return std::floor((End - Start) * PowerValueMultiplier); }
  float GetStartValueNormalized() const { return ShareOfMax(Start); }
  float GetEndValueNormalized() const { return ShareOfMax(End); }
  std::string GetStartDisplayValue() const { return Displayer.GetDisplayFormatted(StartValue()); }
  std::string GetEndDisplayValue() const { return Displayer.GetDisplayFormatted(EndValue()); }
  std::string GetDifferenceDisplayValue() const {
    return Displayer.GetDisplayFormatted(EndValue() - StartValue());
  }

  // The difference, rounded instead of truncated.
  float UpgradeValue() const { return std::nearbyint((End - Start) * PowerValueMultiplier); }
  float GetUpgradeValueNormalized() const { return ShareOfMax(End - Start); }
  std::string GetUpgradeDisplayValue() const { return Displayer.GetDisplayFormatted(UpgradeValue()); }

 private:
  float ShareOfMax(float value) const { return Max > 0 ? value / Max : 0; }
};

// An attribute of a champion that no upgrade changes.
struct CharacterFixedAttributeData {
  LocalizedString Name;
  float Value = 0, MaxValue = 1;
  bool IsLowerBetter = false;
  AttributeDisplayer Displayer = DistanceDisplayFormatter;

  static std::array<CharacterFixedAttributeData, 2> Parse(  // returns height and reach
      const metagame::ConstantPhysicsItemInfo& body);

  bool GreaterThan(const CharacterFixedAttributeData& other) const {
    return IsLowerBetter ? other.Value > Value : Value > other.Value;
  }
  bool GreaterOrEqualThan(const CharacterFixedAttributeData& other) const {
    return IsLowerBetter ? other.Value >= Value : Value >= other.Value;
  }
  float NormalizedValue() const { return IsLowerBetter ? 1 - Value / MaxValue : Value / MaxValue; }
  std::string GetDisplayValue() const { return Displayer.GetDisplayFormatted(Value); }
};

// One attribute of a card or a lineup. Players see whole numbers; bars use the exact value.
class ItemAttributeData {
 public:
  using Config = std::shared_ptr<const metagame::MetagameAttributesConfig>;

  ItemAttributeData(Config config, AttributeIdentifierType identifierType, float startValue, float maxValue,
                    bool relevant);

  AttributeIdentifier Identifier;
  LocalizedString Name, Description;
  int16_t AttributeTier = 0;  // from 1; 0: none
  float AttributeBuff = 0;
  float AttributeChance = 0;  // the chance that a skill works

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
  UpgradeAttributeData UpgradeTo(const ItemAttributeData& upgraded) const {
    return {_startValue, upgraded._startValue, _maxValue};
  }
  // Both return the filled share of a bar: the first for a card, the second for a whole lineup.
  float GetStartValueNormalized() const { return _maxValue > 0 ? _startValue / _maxValue : 0; }
  float GetStartValueNormalizedBySlowdownFactor(float slowdownFactor) const;

 private:
  Config _config;
  float _startValue, _maxValue;
  bool _relevantToDisplay;
};

using ItemAttributes = std::vector<ItemAttributeData>;

}  // namespace ui
