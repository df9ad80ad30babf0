#include "metagame/model/items/item_config_collection.h"

#include "engine/core/json.h"
#include "engine/core/log.h"

namespace metagame {

void ItemConfigCollection::UpdateConfig(const json::Value& data) {
  core::OrderedMap<std::string, ItemConfig> items;
  core::OrderedMap<std::string, std::string> secondaryByPrimary;
  for (const json::Member& member : data.At("content").Members()) {
    ItemConfig item = ItemConfig::Read(member.key, member.value);
    const std::string& primary = item.MetagameInfo.LinkedToItemId;
    if (!primary.empty()) secondaryByPrimary[primary] = item.Id;
    items.insert_or_assign(member.key, std::move(item));
  }
  _hash = json::ToText(data["hash"]);
  _items = std::move(items);
  _secondaryByPrimary = std::move(secondaryByPrimary);
}

const ItemConfig& ItemConfigCollection::GetItemConfig(std::string_view id) const {
  const auto found = _items.find(id);
  if (found != _items.end()) return found->second;
  logging::Error("Error while getting info on card id = {cardId}", {std::string(id)});
  throw core::OutOfRange("there is no item " + std::string(id));
}

std::vector<const ItemConfig*> ItemConfigCollection::GetAllItemsOfType(ItemType type) const {
  std::vector<const ItemConfig*> items;
  for (const auto& [id, item] : _items)
    if (item.MetagameInfo.Type == type) items.push_back(&item);
  return items;
}

const ItemConfig& ItemConfigCollection::GetStarterItemByType(ItemType type) const {
  for (const auto& [id, item] : _items)
    if (item.MetagameInfo.Type == type && item.IsStarterItem()) return item;
  throw core::OutOfRange("there is no starter item of type " + std::string(core::Name(type)));
}

core::OrderedMap<std::string, std::vector<const ItemConfig*>> ItemConfigCollection::GetItemsPerTour() const {
  core::OrderedMap<std::string, std::vector<const ItemConfig*>> tours;
  for (const auto& [id, item] : _items) tours[item.MetagameInfo.UnlockTourId].push_back(&item);
  return tours;
}

int32_t ItemConfigCollection::GetMaximumLevelAnItemMayHave() const {
  int32_t highest = 0;
  for (const auto& [id, item] : _items) highest = std::max(highest, item.GetMaxLevel());
  return highest;
}

bool ItemConfigCollection::IsSecondary(std::string_view itemId) const {
  const auto found = _items.find(itemId);
  return found != _items.end() && !found->second.MetagameInfo.LinkedToItemId.empty();
}

const ItemConfig* ItemConfigCollection::GetSecondaryOf(std::string_view primaryItemId) const {
  const auto found = _secondaryByPrimary.find(primaryItemId);
  return found == _secondaryByPrimary.end() ? nullptr : &_items.at(found->second);
}

std::string ItemConfigCollection::ResolvePrimary(const std::string& itemId) const {
  return IsSecondary(itemId) ? _items.at(itemId).MetagameInfo.LinkedToItemId : itemId;
}

}  // namespace metagame
