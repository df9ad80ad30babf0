#include "assets/factories/trophy_road_assets.h"

#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "metagame/model/seasons/trophy_road.h"

FIELDS(assets::TrophyRoadTourAssets, {"light", &R::Light}, {"dark", &R::Dark}, {"logo", &R::Logo})
FIELDS(assets::TrophyRoadFeatureImages, {"images", &R::Images})

namespace assets {

constexpr const char* kFallbackArena = "NewYork";

TrophyRoadAssetsFactory::TrophyRoadAssetsFactory(std::shared_ptr<IAssetBundleLibrary> library)
    : RemoteBundleAssetsFactory(library, {"trophyroadassetbundle"}), _bundles(std::move(library)) {}

std::shared_ptr<const TrophyRoadTourAssets> TrophyRoadAssetsFactory::GetTourAssetsByArena(
    std::string_view arena) const {
  const auto bundle = AssetBundle();
  if (!bundle) return nullptr;
  if (auto known = bundle->LoadAsset<TrophyRoadTourAssets>(std::string(arena))) return known;
  logging::Warning("The trophy road has no colours for {arena}", {arena});
  return bundle->LoadAsset<TrophyRoadTourAssets>(kFallbackArena);
}

std::shared_ptr<const TrophyRoadFeatureImages> TrophyRoadAssetsFactory::GetFeatureImages() const {
  const auto bundle = AssetBundle();
  return bundle ? bundle->LoadAsset<TrophyRoadFeatureImages>("features") : nullptr;
}

AssetPromise<const TrophyRoadTourAssets>::Pointer TrophyRoadAssetsFactory::GetGrandTourAssets(
    const metagame::GrandTourSeasonAssets& season) const {
  using Promise = AssetPromise<const TrophyRoadTourAssets>;
  if (!_bundles->HasBundleDefinition(season.assetBundleName))
    return std::make_shared<Promise>(GetTourAssetsByArena("GrandTour"));
  const auto promise = Promise::Download(_bundles, season.assetBundleName, season.assetName);
  promise->SetDefault([colors = GetTourAssetsByArena("GrandTour")] { return colors; });
  return promise;
}

}  // namespace assets
