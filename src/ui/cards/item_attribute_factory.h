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

// Of a whole lineup, as it plays.
ItemAttributes GetDeckAttributes(const match::PhysicsAttributes& deckPhysics,
                                 ItemAttributeData::Config config);
// As its player sees it between matches. They add up to the deck's power.
ItemAttributes GetDeckAttributes(const metagame::Deck& deck, ItemAttributeData::Config config,
                                 metagame::AttributeSelect select);

// The attributes that screens show of cards and strings. Levels are a card's own, from 0.
class ItemAttributeFactory {
 public:
  ItemAttributeFactory(std::shared_ptr<const metagame::ItemConfigCollection> itemConfigs,
                       std::shared_ptr<const metagame::MetagameAttributesConfig> attributesConfig);

  // All six, in the order of ItemAttributeHelper; lists of several cards may be added up.
  ItemAttributes GetItemAttributes(const metagame::ItemConfig& itemConfig, int32_t currentLevel,
                                   std::optional<int32_t> baseLevel = {}) const;
  ItemAttributes GetItemAttributes(const metagame::ItemLevelResult& level) const;
  // Those that the card is about; what its type is best at comes last.
  ItemAttributes GetItemRelevantAttributes(const metagame::ItemConfig& itemConfig, int32_t currentLevel,
                                           std::optional<int32_t> baseLevel = {}) const;
  ItemAttributes GetItemRelevantAttributes(const metagame::ItemLevelResult& level) const;

  // What a string adds to a lineup; and what it is good for at all, skills too, the least first.
  ItemAttributes GetConsumableAttributes(const metagame::ItemConfig& stringConfig,
                                         std::span<const match::PlayerItem> deckItems) const;
  ItemAttributes GetConsumableRelevantAttributes(const metagame::ItemConfig& stringConfig) const;

  ItemAttributeData AttrFromPhysics(match::ItemType itemType, AttributeIdentifierType identifierType,
                                    const metagame::PhysicsItemInfo& physicsInfo, bool isEquipment) const;

 private:
  // `shown` gives the value, `own` the buff and its tier.
  ItemAttributeData Parse(match::ItemType itemType, AttributeIdentifierType type,
                          match::StrokeAttributes shown, match::StrokeAttributes own, float maxValue) const;
  float ItemMaxAttributeValue(const metagame::ItemConfig& itemConfig) const;

  const std::shared_ptr<const metagame::ItemConfigCollection> _itemConfigs;
  const std::shared_ptr<const metagame::MetagameAttributesConfig> _attributesConfig;
  // The largest value of any card, for bars.
  float _maxAttributeItem = 0, _maxAttributeCharacter = 0;
};

}  // namespace ui
