#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/items/item_config.h"

namespace metagame {

// All cards of the game, in the order of the items document. Read once, then shared.
class ItemConfigCollection {
 public:
  static constexpr std::string_view ROOKIE_STRING_ID = "33cdfa58-11a7-472b-a409-c3ce53375b6b";

  // From {"hash", "content": {id: item}}. Nothing changes when any item is wrong.
  void UpdateConfig(const json::Value& data);

  const std::string& Hash() const { return _hash; }
  const core::OrderedMap<std::string, ItemConfig>& Items() const { return _items; }
  bool HasItem(std::string_view id) const { return _items.contains(id); }
  const ItemConfig& GetItemConfig(std::string_view id) const;  // an unknown one is an error
  std::vector<const ItemConfig*> GetAllItemsOfType(ItemType type) const;
  const ItemConfig& GetStarterItemByType(ItemType type) const;
  core::OrderedMap<std::string, std::vector<const ItemConfig*>> GetItemsPerTour() const;
  int32_t GetMaximumLevelAnItemMayHave() const;

  // Some characters have a second form, a card of its own.
  bool IsSecondary(std::string_view itemId) const;
  const ItemConfig* GetSecondaryOf(std::string_view primaryItemId) const;  // null: none
  std::string ResolvePrimary(const std::string& itemId) const;             // any other id as it is

 private:
  std::string _hash;
  core::OrderedMap<std::string, ItemConfig> _items;
  core::OrderedMap<std::string, std::string> _secondaryByPrimary;
};

}  // namespace metagame
