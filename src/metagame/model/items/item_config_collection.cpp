/*
 * Loads the cards and keeps them findable by id, by type, by tour and by the link between a
 * character's two forms. UpdateConfig parses everything into local maps first, then replaces the
 * members and rebuilds the lists, which point at cards stored in _items. GetItemConfig throws for
 * an unknown id, while the functions for linked cards accept one.
 */
#include "metagame/model/items/item_config_collection.h"

#include "engine/core/json.h"
#include "engine/core/log.h"

namespace metagame {

std::map<ItemType, ItemConfigCollection::Items> ItemConfigCollection::ByType(
    const core::OrderedMap<std::string, ItemConfig>& items) {
  std::map<ItemType, Items> types;
  // Gives each type an entry even without cards, because GetAllItemsOfType uses at(), which throws
  // for a missing key.
  for (const core::EnumMember& type : core::Members<ItemType>()) types[static_cast<ItemType>(type.value)];
  for (const auto& [id, item] : items) types[item.MetagameInfo.Type].push_back(&item);
  return types;
}

void ItemConfigCollection::UpdateConfig(const json::Value& data) {
  core::OrderedMap<std::string, ItemConfig> items;
  core::OrderedMap<std::string, std::string> secondaryByPrimary;
  for (const json::Member& member : data.At("content").Members()) {
    ItemConfig item = ItemConfig::Read(member.key, member.value);
    // A reference into `item`, so it has to be used before the card is moved into the map below.
    // If two cards name the same primary, the later one wins.
    const std::string& primary = item.MetagameInfo.LinkedToItemId;
    if (!primary.empty()) secondaryByPrimary[primary] = item.Id;
    items.insert_or_assign(member.key, std::move(item));
  }
  _hash = json::ToText(data["hash"]);
  _secondaryByPrimary = std::move(secondaryByPrimary);
  _items = std::move(items);
  _itemsByType = ByType(_items);
  _itemsPerTour.clear();
  _highestLevel = 0;
  for (const auto& [id, item] : _items) {
    const std::string& tour = item.MetagameInfo.UnlockTourId;
    if (!tour.empty()) _itemsPerTour[tour].push_back(&item);
    _highestLevel = std::max(_highestLevel, item.GetMaxLevel());
  }
}

const ItemConfig& ItemConfigCollection::GetItemConfig(std::string_view id) const {
  const auto found = _items.find(id);
  if (found != _items.end()) return found->second;
  logging::Error("Error while getting info on card id = {cardId}", {id});
  throw core::OutOfRange("there is no item " + std::string(id));
}

const ItemConfig& ItemConfigCollection::GetStarterItemByType(ItemType type) const {
  const Items& items = GetAllItemsOfType(type);
  // IsStarterItem rejects strings, so asking for STRING ends in the exception.
  const auto starter = std::ranges::find_if(items, &ItemConfig::IsStarterItem);
  if (starter != items.end()) return **starter;
  throw core::OutOfRange("there is no starter item of type " + std::string(core::Name(type)));
}

bool ItemConfigCollection::IsSecondary(std::string_view itemId) const {
  const auto found = _items.find(itemId);
  return found != _items.end() && !found->second.MetagameInfo.LinkedToItemId.empty();
}

const ItemConfig* ItemConfigCollection::GetSecondaryOf(std::string_view primaryItemId) const {
  const auto found = _secondaryByPrimary.find(primaryItemId);
  return found == _secondaryByPrimary.end() ? nullptr : &_items.at(found->second);
}

std::string_view ItemConfigCollection::ResolvePrimary(std::string_view itemId) const {
  // The result is a view of either the stored id or the caller's own text, so it must not outlive
  // whichever it came from.
  return IsSecondary(itemId) ? _items.at(itemId).MetagameInfo.LinkedToItemId : itemId;
}

}  // namespace metagame
