/*
 * Keeps one map of item records by id, filled from the built-in bundle and later from the remote
 * one. Typed lookups go through GetItemAssetById, and FailLookup then tells an unknown id from a
 * wrong type.
 */
#include "assets/factories/item_asset_repository.h"

#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/log.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace assets {

void ItemAssetRepository::Add(AssetBundleWrapper& bundle) {
  const auto add = [&]<class... T>(std::type_identity<T>...) {
    const auto addAll = [&]<class One>(std::type_identity<One>) {
      auto items = bundle.LoadAssets<One>();
      // Chosen at compile time: only types with an Order member are sorted. The sort is stable, so
      // equal orders stay as the bundle gave them.
      if constexpr (requires(One item) { item.Order; })
        std::ranges::stable_sort(items, {}, [](const auto& named) { return named.second->Order; });
      for (auto& [name, item] : items) _allItems[item->ItemId] = item;
    };
    (addAll(std::type_identity<T>()), ...);
  };
  add(std::type_identity<CharacterItemAsset>(), std::type_identity<MetagameItemAsset>(),
      std::type_identity<GripItemAsset>(), std::type_identity<RacquetItemAsset>(),
      std::type_identity<ShoesItemAsset>(), std::type_identity<WristbandItemAsset>(),
      std::type_identity<StringsItemAsset>(), std::type_identity<SkinAsset>(),
      std::type_identity<BoostersAsset>(), std::type_identity<TicketsAsset>());
}

void ItemAssetRepository::SetRemoteItemCollection(AssetBundleWrapper& remoteItems) {
  // The first call saves the built-in items, and later calls go back to them, so that nothing from
  // an earlier login remains.
  if (_builtinItems)
    _allItems = *_builtinItems;
  else
    _builtinItems = _allItems;
  Add(remoteItems);
}

std::shared_ptr<const IItemAsset> ItemAssetRepository::GetItemAssetById(std::string_view itemId) const {
  const auto item = _allItems.find(itemId);
  if (item != _allItems.end()) return item->second;
  logging::Error("Item asset id {id} could not be found!", {itemId});
  return nullptr;
}

void ItemAssetRepository::FailLookup(std::string_view itemId, bool exists) {
  const std::string item = "Item asset with ID: " + std::string(itemId);
  // Only a wrong type throws. An unknown id is recorded, and GetAssetById then returns null.
  if (exists) throw core::InvalidCast(item + " is of another type");
  platform::ObservabilityToolsWrapper::RecordException(core::OutOfRange(item + " not found!"));
}

std::shared_ptr<const BoostersAsset> ItemAssetRepository::GetBoosterAssetByType(
    match::BoosterType boosterType) const {
  using metagame::MetagameBoostersConfig;
  // Every type other than ENERGY_DRINK, even UNKNOWN, gives the double SP booster.
  return GetAssetById<BoostersAsset>(boosterType == match::BoosterType::ENERGY_DRINK
                                         ? MetagameBoostersConfig::kEnergyDrinkBoosterId
                                         : MetagameBoostersConfig::kDoubleSPBoosterId);
}

}  // namespace assets
