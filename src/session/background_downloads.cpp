#include "session/background_downloads.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/required_bundles.h"
#include "assets/factories/tour_assets.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/featured_strings.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/offer.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"

namespace session {

using Names = assets::BackgroundDownloadQueue::Names;

static Names GetNextTourArenaBundles(const ui::ClientServices& services) {
  const auto tours = services.Configs->TourConfig->GetTours(false);
  const std::string& highest = services.Caches->PlayerCache->HighestUnlockedTour().TourId;
  const auto current = std::ranges::find(tours, highest, &metagame::TourConfig::TourId);
  const auto next = current == tours.end() ? tours.begin() : current + 1;
  return next == tours.end() ? Names() : services.TourAssets->GetSceneAssetBundleById(next->TourId);
}

static Names GetShopRequiredBundles(const ui::ClientServices& services) {
  Names names;
  const auto add = [&](const auto& content) {
    for (const std::string& name :
         assets::GetRequiredBundles(content, *services.ItemAssets, *services.BagAssets))
      names.push_back(name);
  };
  const metagame::MetagamePlayerShopCache& shop = *services.Caches->PlayerShopCache;
  const metagame::ShopStock& stock = shop.Stock();
  for (const auto& offers :
       {shop.SpecialOffers(), shop.ArenaOffers(), shop.RemoteOffers(), shop.DynamicRewardOffers()})
    for (const auto& offer : offers) add(*offer);
  for (const metagame::PlayerStoreDeal& deal : stock.Items)
    if (deal.Reward) add(*deal.Reward);
  for (const metagame::ShopPacks* packs : {&shop.ShopBags(), &stock.SelectedSkins, &stock.Consumables})
    for (const auto& [id, pack] : *packs) add(pack->Reward);
  names.push_back("gemupsellassetbundle.unity3d");
  return names;
}

assets::BackgroundDownloadQueue::Tags GetBackgroundDownloadTags(const ui::Services& services) {
  const auto ask = [services](Names (*tag)(const ui::ClientServices&)) {
    return [=] { return services ? tag(*services) : Names(); };
  };
  return {{"#NextTourArena", ask(GetNextTourArenaBundles)}, {"#ShopContentTag", ask(GetShopRequiredBundles)}};
}

core::Connection DownloadFeaturedStrings(const ui::Services& services) {
  return services->Caches->FeaturedStringsCache->AddCacheObserverCallback(
      [services](const metagame::MetagameFeaturedStringsCache& featured) {
        if (!services) return;
        assets::IAssetBundleLibrary& library = *services->AssetBundleLibrary;
        for (const metagame::FeaturedString& string : featured.FeaturedStrings)
          for (const std::string& bundle :
               {string.CustomizationBundleName, services->ItemAssets->GetItemBundleName(string.StringId)})
            if (library.HasBundleDefinition(bundle))
              library.LoadAssetBundle(bundle, assets::BundleLoadIntent::ByDemand).Forget();
      });
}

}  // namespace session
