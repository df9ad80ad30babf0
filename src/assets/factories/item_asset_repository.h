#pragma once

#include "assets/factories/item_assets.h"
#include "engine/core/object.h"
#include "engine/core/ordered_map.h"

namespace assets {

class AssetBundleWrapper;

// The looks of everything that players can own, by item id: those that come with the program and, after a
// login, those that operators have added, such as all characters.
class ItemAssetRepository : public core::Object {
 public:
  explicit ItemAssetRepository(AssetBundleWrapper& builtinItems) { Add(builtinItems); }

  // Replaces the remote items of an earlier login. An item with a known id replaces the program's own.
  void SetRemoteItemCollection(AssetBundleWrapper& remoteItems);

  bool HasItemAsset(std::string_view itemId) const { return _allItems.contains(itemId); }
  // Logs unknown ids and returns null.
  std::shared_ptr<const IItemAsset> GetItemAssetById(std::string_view itemId) const;
  // Like GetItemAssetById, but also reports unknown ids as crashes. Throws if the item is of another type.
  template <class T>
  std::shared_ptr<const T> GetAssetById(std::string_view itemId) const {
    const auto item = GetItemAssetById(itemId);
    auto typed = std::dynamic_pointer_cast<const T>(item);
    if (!typed) FailLookup(itemId, item != nullptr);
    return typed;
  }
  std::shared_ptr<const BoostersAsset> GetBoosterAssetByType(match::BoosterType boosterType) const;

  template <class T>
  bool Is(std::string_view itemId) const {
    const auto item = _allItems.find(itemId);
    return item != _allItems.end() && dynamic_cast<const T*>(item->second.get());
  }
  // Returns all items of a type: first the program's, then the remote ones, of which characters and strings
  // are sorted by Order.
  template <class T>
  std::vector<std::shared_ptr<const T>> GetAll() const {
    std::vector<std::shared_ptr<const T>> items;
    for (const auto& [id, item] : _allItems)
      if (auto typed = std::dynamic_pointer_cast<const T>(item)) items.push_back(std::move(typed));
    return items;
  }

 private:
  using Items = core::OrderedMap<std::string, std::shared_ptr<const IItemAsset>>;

  void Add(AssetBundleWrapper& bundle);
  static void FailLookup(std::string_view itemId, bool exists);

  Items _allItems;
  std::optional<Items> _builtinItems;  // as they were before the remote ones came
};

}  // namespace assets
