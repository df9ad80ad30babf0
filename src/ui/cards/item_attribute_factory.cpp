#include "ui/cards/item_attribute_factory.h"

#include "metagame/model/items/deck.h"
#include "metagame/model/items/item_attribute_helper.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/item_level.h"
#include "metagame/model/items/metagame_attributes_config.h"
#include "metagame/model/items/physics_aggregator.h"

namespace ui {

using match::ItemType;
using match::StrokeAttributes;
using metagame::ItemConfig;
using metagame::ItemAttributeHelper::RelevantAttributes;

static constexpr float kMaxAttributeConsumable = 400;

static ItemAttributes OfLineup(const metagame::ItemAttributeHelper::Values& values,
                               const ItemAttributeData::Config& config) {
  ItemAttributes attributes;
  for (size_t i = 0; i < values.size(); ++i)
    attributes.emplace_back(config, RelevantAttributes[i], values[i], 0.f, true);
  return attributes;
}

ItemAttributes GetDeckAttributes(const match::PhysicsAttributes& deckPhysics,
                                 ItemAttributeData::Config config) {
  return OfLineup(metagame::ItemAttributeHelper::GetDeckAttributesValue(deckPhysics, *config), config);
}
ItemAttributes GetDeckAttributes(const metagame::Deck& deck, ItemAttributeData::Config config,
                                 metagame::AttributeSelect select) {
  return OfLineup(deck.GetDeckAttributesValues(*config, select), config);
}

ItemAttributeFactory::ItemAttributeFactory(
    std::shared_ptr<const metagame::ItemConfigCollection> itemConfigs,
    std::shared_ptr<const metagame::MetagameAttributesConfig> attributesConfig)
    : _itemConfigs(std::move(itemConfigs)), _attributesConfig(std::move(attributesConfig)) {
  for (const auto& [id, item] : _itemConfigs->GetConfigs()) {
    if (item.IsString()) continue;
    float& highest = item.IsCharacter() ? _maxAttributeCharacter : _maxAttributeItem;
    highest = std::max(highest, ItemMaxAttributeValue(item));
  }
}

float ItemAttributeFactory::ItemMaxAttributeValue(const ItemConfig& itemConfig) const {
  const auto values = metagame::ItemAttributeHelper::GetItemAttributesValue(
      itemConfig, itemConfig.GetMaxLevel(), *_attributesConfig);
  float highest = 0;
  for (size_t i = 0; i < values.size(); ++i)
    if (itemConfig.IsRelevantAttribute(RelevantAttributes[i])) highest = std::max(highest, values[i]);
  return highest;
}

ItemAttributeData ItemAttributeFactory::Parse(ItemType itemType, AttributeIdentifierType type,
                                              StrokeAttributes shown, StrokeAttributes own,
                                              float maxValue) const {
  const int32_t value = metagame::ItemAttributeHelper::GetAttributeValue(
      shown, _attributesConfig->GetAttributeConfiguration(type),
      _attributesConfig->GetAttributeIncrement(itemType, type));
  ItemAttributeData attribute(_attributesConfig, type, static_cast<float>(value), maxValue,
                              own.Power != 0 || own.Accuracy != 0);
  attribute.AttributeBuff = own.Accuracy > 0 ? (own.Power + own.Accuracy) / 2 : own.Power;
  attribute.AttributeTier =
      _attributesConfig->GetAttributeTier(std::nearbyint(attribute.AttributeBuff * 10) / 10);
  return attribute;
}

ItemAttributeData ItemAttributeFactory::AttrFromPhysics(ItemType itemType,
                                                        AttributeIdentifierType identifierType,
                                                        const metagame::PhysicsItemInfo& physicsInfo,
                                                        bool isEquipment) const {
  const StrokeAttributes physics = physicsInfo.GetAttributePhysics(identifierType);
  return Parse(itemType, identifierType, physics, physics,
               isEquipment ? _maxAttributeItem : _maxAttributeCharacter);
}

ItemAttributes ItemAttributeFactory::GetItemAttributes(const ItemConfig& itemConfig, int32_t currentLevel,
                                                       std::optional<int32_t> baseLevel) const {
  const metagame::PhysicsItemInfo& physics =
      itemConfig.GetPhysicsWithBaseLevel(currentLevel, baseLevel.value_or(itemConfig.MetagameInfo.BaseLevel));
  ItemAttributes attributes;
  for (const AttributeIdentifierType type : RelevantAttributes)
    attributes.push_back(
        AttrFromPhysics(itemConfig.MetagameInfo.Type, type, physics, itemConfig.IsEquipment()));
  return attributes;
}

ItemAttributes ItemAttributeFactory::GetItemAttributes(const metagame::ItemLevelResult& level) const {
  return GetItemAttributes(*level.ItemConfig, level.PhysicalLevel, level.PhysicalBaseLevel);
}

ItemAttributes ItemAttributeFactory::GetItemRelevantAttributes(const ItemConfig& itemConfig,
                                                               int32_t currentLevel,
                                                               std::optional<int32_t> baseLevel) const {
  ItemAttributes attributes = GetItemAttributes(itemConfig, currentLevel, baseLevel);
  std::erase_if(attributes, [&](const auto& a) { return !itemConfig.IsRelevantAttribute(a.Type()); });
  const auto primary =
      metagame::MetagameAttributesConfig::GetItemPrimaryAttribute(itemConfig.MetagameInfo.Type);
  std::ranges::stable_partition(attributes, [&](const auto& a) { return a.Type() != primary; });
  return attributes;
}

ItemAttributes ItemAttributeFactory::GetItemRelevantAttributes(const metagame::ItemLevelResult& level) const {
  return GetItemRelevantAttributes(*level.ItemConfig, level.PhysicalLevel, level.PhysicalBaseLevel);
}

ItemAttributes ItemAttributeFactory::GetConsumableAttributes(
    const ItemConfig& stringConfig, std::span<const match::PlayerItem> deckItems) const {
  const match::PhysicsAttributes deck = metagame::PhysicsAggregator(*_itemConfigs).AggregateItems(deckItems);
  ItemAttributes attributes;
  for (const AttributeIdentifierType type : RelevantAttributes)
    attributes.push_back(Parse(
        ItemType::STRING, type, metagame::ItemAttributeHelper::RelativeAttributes(stringConfig, deck, type),
        stringConfig.GetPhysics(0).GetAttributePhysics(type), kMaxAttributeConsumable));
  return attributes;
}

ItemAttributes ItemAttributeFactory::GetConsumableRelevantAttributes(const ItemConfig& stringConfig) const {
  ItemAttributes attributes = GetConsumableAttributes(stringConfig, {});
  std::erase_if(attributes, [](const auto& a) { return !a.IsRelevantToDisplay(); });
  for (const match::ISkillAttribute* skill : stringConfig.Skills.SkillsAttributes::Attributes()) {
    if (!skill->Displayable()) continue;
    ItemAttributeData& attribute = attributes.emplace_back(_attributesConfig, skill->IdentifierType(),
                                                           skill->Value(), skill->Value(), true);
    attribute.AttributeTier =
        _attributesConfig->GetSkillAttributeTier(skill->IdentifierType(), skill->Value(), skill->Chance());
    attribute.AttributeChance = skill->Chance();
  }
  std::ranges::stable_sort(attributes, {}, &ItemAttributeData::AttributeTier);
  return attributes;
}

}  // namespace ui
