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

// One lineup of a character. Its cards are the inventory's own records, so an upgrade shows in every deck that
// has the card; copies of a deck share them, too.
class Deck {
 public:
  using Cards = std::map<ItemType, std::shared_ptr<PlayerItemInfo>>;  // the string last, as matches want it
  using Configuration = std::shared_ptr<const configuration::IRuntimeConfiguration>;

  // With a blank card of every type, and a place for an energy drink.
  Deck(std::shared_ptr<const ItemConfigCollection> itemsConfig, Configuration configuration);
  Deck(Cards items, std::shared_ptr<const ItemConfigCollection> itemsConfig, Configuration configuration)
      : Items(std::move(items)),
        _itemsConfig(std::move(itemsConfig)),
        _configuration(std::move(configuration)) {}

  Cards Items;
  std::map<BoosterType, BoosterInfo> Boosters;
  std::string Skin;                     // empty: none
  std::string Name;                     // its player's words, or the key of a text with a place for Id + 1
  int32_t Id = 0;                       // its place among all decks of the player
  bool Capped = false;                  // some of its cards were better
  bool Locked = false;                  // can't be changed
  bool Selected = false;                // the one that its character plays with
  bool SimulatedItems = false;          // of a screen that tries out upgrades
  bool CappedByCharacterLevel = false;  // cards count little more than their character
  bool IsPersisted = false;             // the back end knows it

  const std::shared_ptr<PlayerItemInfo>& operator[](ItemType type) const { return Items.at(type); }
  const PlayerItemInfo* TryGetItemInfo(ItemType type) const;  // null: no such place
  std::string_view CharacterItemId() const;                   // empty: none
  bool HasItemEquipped(ItemType type) const;                  // a card that this version knows

  std::vector<match::PlayerItem> EquippedItems() const;
  std::vector<std::string> ItemIds() const;
  std::vector<std::string> EquippedItemsIds() const;  // without the character

  // Levels as players see them.
  int32_t GetCharDisplayLevel() const;
  std::optional<int32_t> GetCharDisplayLevelCap() const;  // of the other cards; none: they count in full
  ItemLevelResult GetItemLevel(const PlayerItemInfo& info, const ItemConfig& config,
                               AttributeSelect select) const;
  bool HasItemCappedByCharacterEquipped() const;

  // What players see of the lineup. The character counts as it is owned, whatever is selected.
  ItemAttributeHelper::Values GetDeckAttributesValues(
      const MetagameAttributesConfig& attributes, AttributeSelect select = AttributeSelect::Regular) const;
  int32_t GetDeckPower(const MetagameAttributesConfig& attributes,
                       AttributeSelect select = AttributeSelect::Regular) const;  // the sum of them

  // This deck where no card may exceed a level. It then has records of its own, and no boosters.
  Deck Cap(std::optional<int32_t> displayLevelCap) const;

 private:
  const ItemConfig& ConfigOf(const PlayerItemInfo& info) const;

  std::shared_ptr<const ItemConfigCollection> _itemsConfig;
  Configuration _configuration;
};

}  // namespace metagame
