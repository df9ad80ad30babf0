/*
 * Turns physics into the whole-number attribute values that players see, for an item, a string or
 * a deck. The sources of the physics differ, but ValuesOf takes them as a function and runs
 * GetAttributeValue for each relevant attribute. Gear is valued alone, from its level, while a
 * string is valued by its effect on the deck. GetDeckPower therefore aggregates the whole deck
 * before it adds up the cards.
 */
#include "metagame/model/items/item_attribute_helper.h"

#include "engine/core/numbers.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/item_level.h"
#include "metagame/model/items/metagame_attributes_config.h"
#include "metagame/model/items/physics_aggregator.h"

namespace metagame::ItemAttributeHelper {

namespace {

template <class PhysicsOf>
Values ValuesOf(ItemType itemType, const MetagameAttributesConfig& config, const PhysicsOf& physicsOf) {
  Values values;
  // Results keep the order of RelevantAttributes, which lets callers add the values of several
  // items entry by entry. Values needs room for all of them, as transform doesn't check.
  std::ranges::transform(RelevantAttributes, values.begin(), [&](AttributeIdentifierType type) {
    return static_cast<float>(GetAttributeValue(physicsOf(type), config.GetAttributeConfiguration(type),
                                                config.GetAttributeIncrement(itemType, type)));
  });
  return values;
}

// Returns the part of the deck's value that is due to the factor. For a deck value of 120 and a
// factor of 1.2 that is 120 - 100 = 20. A factor of 0 counts as 1, so the result is 0 and nothing
// is divided by zero.
float RelativeAttribute(float deck, float factor) { return deck - deck / (factor == 0 ? 1 : factor); }

}  // namespace

// Wraps the level together with the item's own base level, so that both overloads share one
// calculation.
Values GetItemAttributesValue(const ItemConfig& item, int32_t level, const MetagameAttributesConfig& config) {
  return GetItemAttributesValue(
      {.PhysicalLevel = level, .PhysicalBaseLevel = item.MetagameInfo.BaseLevel, .ItemConfig = &item},
      config);
}

Values GetItemAttributesValue(const ItemLevelResult& level, const MetagameAttributesConfig& config) {
  const PhysicsItemInfo& physics =
      level.ItemConfig->GetPhysicsWithBaseLevel(level.PhysicalLevel, level.PhysicalBaseLevel);
  return ValuesOf(level.ItemConfig->MetagameInfo.Type, config,
                  [&](AttributeIdentifierType type) { return physics.GetAttributePhysics(type); });
}

Values GetConsumableAttributesValue(const ItemConfig& string, const match::PhysicsAttributes& deckPhysics,
                                    const MetagameAttributesConfig& config) {
  return ValuesOf(string.MetagameInfo.Type, config, [&](AttributeIdentifierType type) {
    return RelativeAttributes(string, deckPhysics, type);
  });
}

match::StrokeAttributes RelativeAttributes(const ItemConfig& string,
                                           const match::PhysicsAttributes& deckPhysics,
                                           AttributeIdentifierType type) {
  const match::StrokeAttributes deck = deckPhysics.GetAttributePhysics(type);
  // The argument is fixed at 0, so the level of a string card isn't used here.
  const match::StrokeAttributes factor = string.GetPhysics(0).GetAttributePhysics(type);
  return {RelativeAttribute(deck.Power, factor.Power), RelativeAttribute(deck.Accuracy, factor.Accuracy)};
}

Values GetDeckAttributesValue(const match::PhysicsAttributes& deckPhysics,
                              const MetagameAttributesConfig& config) {
  // A whole deck has no item type of its own, so it gets the increments of the character.
  return ValuesOf(ItemType::CHARACTER, config,
                  [&](AttributeIdentifierType type) { return deckPhysics.GetAttributePhysics(type); });
}

// Weights power and accuracy with shares that add up to 1, adds the increment, and only then
// rounds down. If the polynomials give 40 and 20, the ratio is 0.75 and the increment 0.5, the sum
// is 30 + 5 + 0.5 = 35.5 and the result 35. Negative sums become 0.
int32_t GetAttributeValue(match::StrokeAttributes physics, const AttributeConfiguration& configuration,
                          float increment) {
  const double power = Polynomial(physics.Power, configuration.PowerConstants);
  const double accuracy = Polynomial(physics.Accuracy, configuration.AccuracyConstants);
  const float accuracyRatio = 1 - configuration.PowerRatio;
  return std::max(
      0, core::FloorToInt32(power * configuration.PowerRatio + accuracy * accuracyRatio + increment));
}

double Polynomial(double x, std::span<const double> constants) {
  // Horner's scheme, starting from the last constant, so constants[i] belongs to the i-th power of
  // x. For {1, 2, 3} and x = 2 the sum goes 3, 8, 17, which is 1 + 2 * 2 + 3 * 4. No constants
  // give 0.
  return std::accumulate(constants.rbegin(), constants.rend(), 0.0,
                         [x](double sum, double constant) { return sum * x + constant; });
}

Values GetGearValues(std::span<const match::PlayerItem> items, const ItemConfigCollection& itemConfigs,
                     const MetagameAttributesConfig& config) {
  Values sums{};
  for (const match::PlayerItem& item : items) {
    const ItemConfig& itemConfig = itemConfigs.GetItemConfig(item.Id);
    // Strings have no values without the physics of a deck, which this sum doesn't work out.
    if (itemConfig.IsString()) continue;
    const Values values = GetItemAttributesValue(itemConfig, item.Level, config);
    std::ranges::transform(sums, values, sums.begin(), std::plus());
  }
  return sums;
}

float GetDeckPower(std::span<const match::PlayerItem> items, const ItemConfigCollection& itemConfigs,
                   const MetagameAttributesConfig& config) {
  std::vector<match::PlayerItem> deck;
  std::set<ItemType> types;
  // Keeps the first item of each type. If two rackets are given, the second counts neither in the
  // physics nor in the sum. The order stays the caller's, so strings must come last in `items`, as
  // PhysicsAggregator needs.
  for (const match::PlayerItem& item : items)
    if (types.insert(itemConfigs.GetItemConfig(item.Id).MetagameInfo.Type).second) deck.push_back(item);

  const match::PhysicsAttributes physics = PhysicsAggregator(itemConfigs).AggregateItems(deck);
  float power = 0;
  for (const match::PlayerItem& item : deck) {
    const ItemConfig& itemConfig = itemConfigs.GetItemConfig(item.Id);
    const Values values = itemConfig.IsString() ? GetConsumableAttributesValue(itemConfig, physics, config)
                                                : GetItemAttributesValue(itemConfig, item.Level, config);
    power += std::accumulate(values.begin(), values.end(), 0.f);
  }
  return power;
}

}  // namespace metagame::ItemAttributeHelper
