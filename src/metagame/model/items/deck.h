#pragma once

#include "match/model/player_item.h"
#include "metagame/model/items/item_attribute_helper.h"
#include "metagame/model/items/item_level.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/items/player_item_info.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

using match::ItemType;

// One lineup of a character. Its cards are the inventory's own records, so an upgrade shows in every deck
// that has the card. Copies of a deck share them, too.
class Deck {
 public:
  // Strings come last, as PhysicsAggregator needs.
  using Cards = std::map<ItemType, std::shared_ptr<PlayerItemInfo>>;
  using Configuration = std::shared_ptr<const configuration::IRuntimeConfiguration>;

  // An empty deck: a blank card of every type, and a place for an energy drink.
  Deck(std::shared_ptr<const ItemConfigCollection> itemsConfig, Configuration configuration);
  Deck(Cards items, std::shared_ptr<const ItemConfigCollection> itemsConfig, Configuration configuration)
      : Items(std::move(items)),
        _itemsConfig(std::move(itemsConfig)),
        _configuration(std::move(configuration)) {}

  Cards Items;
  std::map<BoosterType, BoosterInfo> Boosters;
  std::string Skin;                     // empty: none
  std::string Name;                     // the player's text, or a text key whose parameter is Id + 1
  int32_t Id = 0;                       // position among all decks of the player
  bool Capped = false;                  // some cards' levels were lowered by Cap
  bool Locked = false;                  // can't be changed
  bool Selected = false;                // the one that its character plays with
  bool SimulatedItems = false;          // belongs to a screen that tries out upgrades
  bool CappedByCharacterLevel = false;  // the character's level limits that of the other cards
  bool IsPersisted = false;             // the back end knows it

  const std::shared_ptr<PlayerItemInfo>& operator[](ItemType type) const { return Items.at(type); }
  const PlayerItemInfo* TryGetItemInfo(ItemType type) const;  // null if the deck has no place for this type
  std::string_view CharacterItemId() const;                   // empty if there is none
  bool HasItemEquipped(ItemType type) const;  // false for cards that this version doesn't know

  std::vector<match::PlayerItem> EquippedItems() const;
  std::vector<std::string> ItemIds() const;
  std::vector<std::string> EquippedItemsIds() const;  // without the character

  // Levels as players see them.
  int32_t GetCharDisplayLevel() const;
  std::optional<int32_t> GetCharDisplayLevelCap() const;  // for the other cards; nullopt if there is none
  ItemLevelResult GetItemLevel(const PlayerItemInfo& info, const ItemConfig& config,
                               AttributeSelect select) const;
  bool HasItemCappedByCharacterEquipped() const;

  // The values that players see for the lineup. The character always counts at its owned level, whatever
  // `select` says.
  ItemAttributeHelper::Values GetDeckAttributesValues(
      const MetagameAttributesConfig& attributes, AttributeSelect select = AttributeSelect::Regular) const;
  int32_t GetDeckPower(const MetagameAttributesConfig& attributes,
                       AttributeSelect select = AttributeSelect::Regular) const;  // the sum of these values

  // Returns a copy without boosters in which no card exceeds the cap. If there is a cap, the copy has card
  // records of its own.
  Deck Cap(std::optional<int32_t> displayLevelCap) const;

 private:
  const ItemConfig& ConfigOf(const PlayerItemInfo& info) const;

  std::shared_ptr<const ItemConfigCollection> _itemsConfig;
  Configuration _configuration;
};

}  // namespace metagame
