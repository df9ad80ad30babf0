#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/items/item_config.h"

namespace metagame {

// All cards of the game, in the order of the items document. Read once, then shared.
class ItemConfigCollection {
 public:
  using Items = std::vector<const ItemConfig*>;
  static constexpr std::string_view ROOKIE_STRING_ID = "33cdfa58-11a7-472b-a409-c3ce53375b6b";

  ItemConfigCollection() = default;
  ItemConfigCollection(ItemConfigCollection&&) = default;  // pointers to cards stay valid
  ItemConfigCollection& operator=(ItemConfigCollection&&) = default;

  // Reads {"hash", "content": {id: item}}. Throws if any item is wrong; then nothing has changed.
  void UpdateConfig(const json::Value& data);

  const std::string& Hash() const { return _hash; }
  const core::OrderedMap<std::string, ItemConfig>& GetConfigs() const { return _items; }
  bool HasItem(std::string_view id) const { return _items.contains(id); }
  const ItemConfig& GetItemConfig(std::string_view id) const;  // throws if unknown
  // Has an entry for every type.
  const std::map<ItemType, Items>& GetItemsByType() const { return _itemsByType; }
  const Items& GetAllItemsOfType(ItemType type) const { return _itemsByType.at(type); }
  const ItemConfig& GetStarterItemByType(ItemType type) const;
  const core::OrderedMap<std::string, Items>& GetItemsPerTour() const { return _itemsPerTour; }
  int32_t GetMaximumLevelAnItemMayHave() const { return _highestLevel; }

  // Some characters have a second form, which is a separate card.
  bool IsSecondary(std::string_view itemId) const;
  const ItemConfig* GetSecondaryOf(std::string_view primaryItemId) const;  // null if there is none
  std::string_view ResolvePrimary(std::string_view itemId) const;          // returns other ids unchanged

 private:
  static std::map<ItemType, Items> ByType(const core::OrderedMap<std::string, ItemConfig>& items);

  std::string _hash;
  core::OrderedMap<std::string, ItemConfig> _items;
  std::map<ItemType, Items> _itemsByType = ByType({});
  core::OrderedMap<std::string, Items> _itemsPerTour;
  core::OrderedMap<std::string, std::string> _secondaryByPrimary;
  int32_t _highestLevel = 0;
};

}  // namespace metagame
