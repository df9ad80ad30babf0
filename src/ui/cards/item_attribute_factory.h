#pragma once

#include "match/model/item_type.h"
#include "match/model/player_item.h"
#include "ui/cards/item_attribute_data.h"

namespace match {
struct PhysicsAttributes;
struct StrokeAttributes;
}  // namespace match
namespace metagame {
class Deck;
class ItemConfig;
class ItemConfigCollection;
struct ItemLevelResult;
struct PhysicsItemInfo;
enum class AttributeSelect : int32_t;
}  // namespace metagame

namespace ui {

// The attributes of a whole lineup as it plays in a match.
ItemAttributes GetDeckAttributes(const match::PhysicsAttributes& deckPhysics,
                                 ItemAttributeData::Config config);
// The attributes that the lineup's player sees between matches. They add up to the deck's power.
ItemAttributes GetDeckAttributes(const metagame::Deck& deck, ItemAttributeData::Config config,
                                 metagame::AttributeSelect select);

// Makes the attributes that screens show for cards and strings. Levels count from 0, unlike those that
// players see.
class ItemAttributeFactory {
 public:
  ItemAttributeFactory(std::shared_ptr<const metagame::ItemConfigCollection> itemConfigs,
                       std::shared_ptr<const metagame::MetagameAttributesConfig> attributesConfig);

  // All six attributes in the order of ItemAttributeHelper, so that those of several cards can be added up.
  ItemAttributes GetItemAttributes(const metagame::ItemConfig& itemConfig, int32_t currentLevel,
                                   std::optional<int32_t> baseLevel = {}) const;
  ItemAttributes GetItemAttributes(const metagame::ItemLevelResult& level) const;
  // Only the attributes that matter for the card, with the primary one of its type last.
  ItemAttributes GetItemRelevantAttributes(const metagame::ItemConfig& itemConfig, int32_t currentLevel,
                                           std::optional<int32_t> baseLevel = {}) const;
  ItemAttributes GetItemRelevantAttributes(const metagame::ItemLevelResult& level) const;

  // The first returns what a string adds to a lineup, the second all that it improves, skills included,
  // lowest tier first.
  ItemAttributes GetConsumableAttributes(const metagame::ItemConfig& stringConfig,
                                         std::span<const match::PlayerItem> deckItems) const;
  ItemAttributes GetConsumableRelevantAttributes(const metagame::ItemConfig& stringConfig) const;

  ItemAttributeData AttrFromPhysics(match::ItemType itemType, AttributeIdentifierType identifierType,
                                    const metagame::PhysicsItemInfo& physicsInfo, bool isEquipment) const;

 private:
  // Computes the value from `shown`, and the buff with its tier from `own`. These differ only for strings,
  // whose value depends on the lineup.
  ItemAttributeData Parse(match::ItemType itemType, AttributeIdentifierType type,
                          match::StrokeAttributes shown, match::StrokeAttributes own, float maxValue) const;
  float ItemMaxAttributeValue(const metagame::ItemConfig& itemConfig) const;

  const std::shared_ptr<const metagame::ItemConfigCollection> _itemConfigs;
  const std::shared_ptr<const metagame::MetagameAttributesConfig> _attributesConfig;
  // The largest value of any card, for bars.
  float _maxAttributeItem = 0, _maxAttributeCharacter = 0;
};

}  // namespace ui
