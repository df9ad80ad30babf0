/*
 * Loads the numbers behind the attributes that players see and looks them up. UpdateConfig takes
 * the formulas, increments, tiers and slowdown terms from one document. Names in it become enum
 * values by their position in a list, and an unknown attribute or card type is logged and filed
 * under NONE or -1 instead of stopping the load. Tiers are found by comparing a value with a list
 * of thresholds, where 0 means no tier.
 */
#include "metagame/model/items/metagame_attributes_config.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/numbers.h"

namespace metagame {

using enum AttributeIdentifierType;

namespace {

AttributeIdentifierType AttributeNamed(std::string_view name) {
  // The position is cast to the enum, so the order has to match the enum's values from 0.
  // Inserting a name shifts all that follow.
  constexpr std::string_view names[] = {"power",    "accuracy", "serve",   "volley",  "backhand",
                                        "forehand", "speed",    "recover", "stamina", "response"};
  const auto found = std::ranges::find(names, name);
  if (found != std::end(names)) return static_cast<AttributeIdentifierType>(found - std::begin(names));
  logging::Error("Unable to get AttributeIdentifierType: {name}", {std::string(name)});
  return NONE;
}

ItemType ItemTypeNamed(std::string_view name) {
  // The order is bound to the enum here too. Some names differ from those used elsewhere: "coach"
  // is the type whose name key is "type_wristband_string".
  constexpr std::string_view names[] = {"character", "racquet", "shoe",     "grip",
                                        "coach",     "trainer", "exercise", "string"};
  const auto found = std::ranges::find(names, name);
  if (found != std::end(names)) return static_cast<ItemType>(found - std::begin(names));
  logging::Error("Unable to get ItemType: {name}", {std::string(name)});
  return static_cast<ItemType>(-1);
}

// Each constant is a number or [numerator, denominator].
std::vector<double> Constants(const json::Value& list) {
  std::vector<double> constants;
  for (const json::Value& item : list.Items()) {
    // [1, 4] gives 0.25, and [3] gives 3, because a missing denominator counts as 1.
    if (!item.IsArray())
      constants.push_back(item.Real());
    else
      constants.push_back(item[0].Real() / (item.Size() > 1 ? item[1].Real() : 1));
  }
  return constants;
}

}  // namespace

void MetagameAttributesConfig::UpdateConfig(const json::Value& data) {
  // Both maps are emptied before the check for content, so a document without it leaves no
  // attributes and no increments, while the tiers and slowdown lists keep their former values.
  _attributes.clear();
  _increments.clear();
  const json::Value* found = data.Find("content");
  if (!found) return;
  const json::Value& content = *found;

  for (const auto& [name, attribute] : content.At("attributes").Members()) {
    AttributeConfiguration& configuration = _attributes[AttributeNamed(name)];
    configuration = {};
    if (attribute.Contains("powerRatio"))
      configuration.PowerRatio = static_cast<float>(attribute["powerRatio"].Real());
    if (attribute.Contains("powerConstants"))
      configuration.PowerConstants = Constants(attribute["powerConstants"]);
    if (attribute.Contains("accuracyConstants"))
      configuration.AccuracyConstants = Constants(attribute["accuracyConstants"]);
  }
  _attributeTiers = json::Read<Numbers>(content.At("attributeTiers"));
  ReadSkillTiers(content.At("skillAttributeTiers"));

  for (const auto& [itemType, increments] : content.At("attributeIncrement").Members()) {
    Increment& increment = _increments[ItemTypeNamed(itemType)];
    increment = {};
    // The conditional evaluates only one of its two targets, so "default" neither becomes an entry
    // in Attributes nor reaches AttributeNamed, which would log it as unknown.
    for (const auto& [attribute, value] : increments.Members())
      (attribute == "default" ? increment.Default : increment.Attributes[AttributeNamed(attribute)]) =
          static_cast<float>(value.Real());
  }

  const json::Value& slowdown = content.At("slowdownFactor");
  _slowdownConstants = json::Read<Numbers>(slowdown.At("constant"));
  _slowdownValuePowers = json::Read<Numbers>(slowdown.At("valuesPowers"));
  _slowdownPowers = json::Read<Numbers>(slowdown.At("slowdownFactorPowers"));
  const size_t terms = _slowdownConstants.size();
  // Different lengths are logged but not refused; GetAttributeValueNormalizedBySlowdownFactor uses
  // only as many terms as the shortest list has.
  if (_slowdownValuePowers.size() != terms || _slowdownPowers.size() != terms)
    logging::Error("SlowdownFactor config has different list sizes: const({0}) values({1}) slow({2})",
                   {terms, _slowdownValuePowers.size(), _slowdownPowers.size()});
}

void MetagameAttributesConfig::ReadSkillTiers(const json::Value& tiers) {
  _skillTiers = {{QUICK_CATCH, json::Read<Numbers>(tiers.At("quickCatch"))},
                 {LONG_CATCH, json::Read<Numbers>(tiers.At("longCatch"))},
                 {CRITICAL_BUFF, json::Read<Numbers>(tiers.At("criticalBuff"))},
                 {STAMINA_BUFF, json::Read<Numbers>(tiers.At("staminaBuff"))}};

  // The document has one list of tiers for all strokes, or one for each.
  const json::Value &common = tiers["counterStroke"], &byType = tiers["counterStrokeByType"];
  if (!tiers.Contains("counterStroke") && !tiers.Contains("counterStrokeByType"))
    logging::Error(
        "skillAttributeTiers is missing both counterStrokeByType and counterStroke — counter-stroke tier UI "
        "will be empty.");
  // The common entry may itself be an object, in which case its forehand list serves as the
  // fallback for all four strokes. A stroke with its own list in counterStrokeByType ignores it.
  const auto forAll = json::Read<Numbers>(common.IsObject() ? common["forehand"] : common);
  const std::pair<AttributeIdentifierType, std::string_view> strokes[] = {{SCORE_BUFF_FOREHAND, "forehand"},
                                                                          {SCORE_BUFF_BACKHAND, "backhand"},
                                                                          {SCORE_BUFF_VOLLEY, "volley"},
                                                                          {SCORE_BUFF_SERVE, "serve"}};
  for (const auto& [type, name] : strokes)
    _skillTiers[type] = byType.Contains(name) ? json::Read<Numbers>(byType[name]) : forAll;
}

const AttributeConfiguration& MetagameAttributesConfig::GetAttributeConfiguration(
    AttributeIdentifierType type) const {
  const auto found = _attributes.find(type);
  if (found == _attributes.end())
    throw core::OutOfRange("attribute " + std::string(core::Name(type)) + " is not configured");
  return found->second;
}

// With {"default": 2, "speed": 3} for a type, SPEED gives 3 and other attributes give 2. A type
// without an entry gives 0 for all.
float MetagameAttributesConfig::GetAttributeIncrement(ItemType itemType, AttributeIdentifierType type) const {
  const auto increment = _increments.find(itemType);
  if (increment == _increments.end()) return 0;
  const auto own = increment->second.Attributes.find(type);
  return own == increment->second.Attributes.end() ? increment->second.Default : own->second;
}

AttributeIdentifierType MetagameAttributesConfig::GetItemPrimaryAttribute(ItemType itemType) {
  switch (itemType) {
    case ItemType::RACKET: return FOREHAND;
    case ItemType::SHOES: return SPEED;
    case ItemType::GRIP: return BACKHAND;
    case ItemType::WRISTBAND: return VOLLEY;
    case ItemType::TRAINER: return STAMINA;
    case ItemType::WORKOUT: return SERVE;
    default: return NONE;
  }
}

// Takes the first threshold within 0.01 of the value, so the value has to match one, not just
// exceed it. With thresholds 1.1, 1.2 and 1.3, a value of 1.2 gives tier 2 and 1.25 gives 0.
int16_t MetagameAttributesConfig::GetTier(const Numbers& thresholds, float value) {
  const auto tier = std::ranges::find_if(thresholds, [&](double t) { return std::abs(value - t) < 0.01; });
  return tier == thresholds.end() ? 0 : static_cast<int16_t>(tier - thresholds.begin() + 1);
}

int16_t MetagameAttributesConfig::GetSkillAttributeTier(AttributeIdentifierType type, float value,
                                                        float chance) const {
  const auto tiers = _skillTiers.find(type);
  // The tiers of CRITICAL_BUFF are compared with the chance, those of other skills with the value.
  return tiers == _skillTiers.end() ? 0 : GetTier(tiers->second, type == CRITICAL_BUFF ? chance : value);
}

float MetagameAttributesConfig::GetAttributeValueNormalizedBySlowdownFactor(float attributeValue,
                                                                            float slowdownFactor) const {
  // Each term is a constant times a power of the value times a power of the factor. One term with
  // constant 0.5, powers 1 and 2, value 0.8 and factor 0.5 gives 0.5 * 0.8 * 0.25 = 0.1. Without
  // terms the result is 0.
  const size_t terms =
      std::min({_slowdownConstants.size(), _slowdownValuePowers.size(), _slowdownPowers.size()});
  double sum = 0;
  for (size_t i = 0; i < terms; ++i)
    sum += _slowdownConstants[i] * std::pow(attributeValue, _slowdownValuePowers[i]) *
           std::pow(slowdownFactor, _slowdownPowers[i]);
  return core::Clamp01(static_cast<float>(sum));
}

}  // namespace metagame
