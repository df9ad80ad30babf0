/*
 * Collects the names of the asset bundles behind a reward or a shop offer. The offer's overload
 * starts from the set for its reward and adds the bundle of its own customization. Names gather in
 * a std::set, so items that share a bundle yield it once.
 */
#include "assets/factories/required_bundles.h"

#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/item_assets_factory.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/shop/offer.h"

namespace assets {

std::set<std::string> GetRequiredBundles(const metagame::PackReward& reward, const ItemAssetsFactory& items,
                                         const BagAssetsRepository& bags) {
  std::set<std::string> bundles;
  const auto add = [&](const std::string& itemId) {
    if (metagame::MetagameItemRarityExtensions::GetRarity(itemId) != metagame::ItemRarity::UNKNOWN)
      return;  // a random card of this rarity, not drawn yet
    // Items that aren't remote add nothing. Skins and ticket kinds take this same path.
    if (items.IsRemote(itemId)) bundles.insert(items.GetItemBundleName(itemId));
  };
  for (const auto& [id, amount] : reward.Items) add(id);
  for (const std::string& id : reward.Skins) add(id);
  for (const auto& [kind, amount] : reward.Tickets) add(kind);
  // One chest type can add several bundles, while an item adds one at most. Amounts don't matter.
  for (const auto& [type, amount] : reward.Chests)
    if (bags.IsRemoteBag(type))
      for (std::string& name : bags.GetBagAssetsByType(type)->GetBagAssetBundleNames())
        bundles.insert(std::move(name));
  if (!reward.Titles.empty()) bundles.insert("titleassetbundle.unity3d");
  return bundles;
}

std::set<std::string> GetRequiredBundles(const metagame::Offer& offer, const ItemAssetsFactory& items,
                                         const BagAssetsRepository& bags) {
  std::set<std::string> bundles = GetRequiredBundles(offer.Reward(), items, bags);
  bundles.insert(offer.Metadata.Customization.Asset.Bundle);
  return bundles;
}

}  // namespace assets
