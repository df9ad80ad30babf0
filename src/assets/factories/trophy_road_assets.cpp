/*
 * Serves Trophy Road's colours, logos and pictures from one remote bundle. Its getters return null
 * while that bundle isn't available, so callers must check. Grand Tour seasons can have a bundle
 * of their own, which is delivered as a promise with the general "GrandTour" assets as its
 * default.
 */
#include "assets/factories/trophy_road_assets.h"

#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/fields.h"
#include "metagame/model/seasons/trophy_road.h"
#include "platform/modules/observability_tools_wrapper.h"

FIELDS(assets::TrophyRoadTourAssets, {"light", &R::Light}, {"dark", &R::Dark}, {"logo", &R::Logo})
FIELDS(assets::TrophyRoadFeatureImages, {"images", &R::Images})
FIELDS(assets::PlacementDto, {"key", &R::Key}, {"suffix", &R::Suffix}, {"light", &R::Light},
       {"dark", &R::Dark})
FIELDS(assets::PlacementColorsCollection, {"placements", &R::Placements})

namespace assets {

constexpr const char* kFallbackTour = "NewYork";

// The base gets a copy of the pointer before the member takes it by move; bases are initialized
// first.
TrophyRoadAssetsFactory::TrophyRoadAssetsFactory(std::shared_ptr<IAssetBundleLibrary> library)
    : RemoteBundleAssetsFactory(library, {"trophyroadassetbundle"}), _bundles(std::move(library)) {}

std::shared_ptr<const TrophyRoadTourAssets> TrophyRoadAssetsFactory::GetTourAssetsByArena(
    std::string_view arena) const {
  const auto bundle = AssetBundle();
  if (!bundle) return nullptr;
  // An arena without a record is reported and gets the record of kFallbackTour instead, from the
  // same bundle.
  if (auto known = bundle->LoadAsset<TrophyRoadTourAssets>(std::string(arena))) return known;
  platform::ObservabilityToolsWrapper::RecordException(
      core::OutOfRange("Trophy Road assets for arena '" + std::string(arena) +
                       "' not found. Falling back to default arena assets."));
  return bundle->LoadAsset<TrophyRoadTourAssets>(kFallbackTour);
}

std::shared_ptr<const TrophyRoadFeatureImages> TrophyRoadAssetsFactory::GetFeatureImages() const {
  const auto bundle = AssetBundle();
  return bundle ? bundle->LoadAsset<TrophyRoadFeatureImages>("features") : nullptr;
}

std::shared_ptr<const PlacementColorsCollection> TrophyRoadAssetsFactory::GetPlacementColorCollection()
    const {
  const auto bundle = AssetBundle();
  return bundle ? bundle->LoadAsset<PlacementColorsCollection>("PlacementColorsCollection") : nullptr;
}

// The pointer leads into Placements, so it is valid only as long as the collection is. Null for an
// unknown key.
const PlacementDto* PlacementColorsCollection::GetPlacementDto(std::string_view key) const {
  const auto placement = std::ranges::find(Placements, key, &PlacementDto::Key);
  return placement == Placements.end() ? nullptr : &*placement;
}

// Rank 2 reads podium[1], "second_placement"; rank 7 gives "top_placements"; rank 11 gives an
// empty key.
std::string_view PlacementColorsCollection::KeyOf(int32_t rank) {
  constexpr std::string_view podium[] = {"first_placement", "second_placement", "third_placement"};
  if (rank >= 1 && rank <= 3) return podium[rank - 1];
  return rank <= 10 ? "top_placements" : "";
}

AssetPromise<const TrophyRoadTourAssets>::Pointer TrophyRoadAssetsFactory::GetGrandTourAssets(
    const metagame::GrandTourSeasonAssets& season) const {
  using Promise = AssetPromise<const TrophyRoadTourAssets>;
  // A season whose bundle the library has no definition for gets the general assets, with no
  // download.
  if (!_bundles->HasBundleDefinition(season.assetBundleName))
    return std::make_shared<Promise>(GetTourAssetsByArena("GrandTour"));
  const auto promise = Promise::Download(_bundles, season.assetBundleName, season.assetName);
  // The default is looked up now and kept in the lambda, so it stays null if Trophy Road's own
  // bundle arrives only later.
  promise->SetDefault([colors = GetTourAssetsByArena("GrandTour")] { return colors; });
  return promise;
}

}  // namespace assets
