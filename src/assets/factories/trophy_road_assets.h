#pragma once

#include "assets/factories/asset_promise.h"
#include "assets/factories/remote_bundle_assets_factory.h"
#include "engine/core/color.h"

namespace metagame {
struct GrandTourSeasonAssets;
}

namespace assets {

// A tour's colours on the trophy road and its button, and the icon that stands for its place.
struct TrophyRoadTourAssets {
  core::Color Light, Dark;
  std::string Logo;
};

// Icons of the features that come with a tour, by the feature's name on the road, such as "clubs".
struct TrophyRoadFeatureImages {
  std::map<std::string, std::string, std::less<>> Images;
};

// How the best places of a season are written.
struct PlacementDto {
  std::string Key, Suffix;
  core::Color Light, Dark;
};
struct PlacementColorsCollection {
  std::vector<PlacementDto> Placements;

  const PlacementDto* GetPlacementDto(std::string_view key) const;  // null: the place has no style of its own
  static std::string_view KeyOf(int32_t rank);                      // empty below the tenth place
};

class TrophyRoadAssetsFactory : public RemoteBundleAssetsFactory {
 public:
  explicit TrophyRoadAssetsFactory(std::shared_ptr<IAssetBundleLibrary> library);

  // `arena` is the member "arena" of a tour in tours.json. Unknown arenas look like the first. Returns null
  // until the bundle is loaded.
  std::shared_ptr<const TrophyRoadTourAssets> GetTourAssetsByArena(std::string_view arena) const;
  std::shared_ptr<const TrophyRoadFeatureImages> GetFeatureImages() const;  // null until the bundle is loaded
  std::shared_ptr<const PlacementColorsCollection> GetPlacementColorCollection() const;
  // For a season of the grand tour. Shows the look of all seasons until the season's own is loaded.
  AssetPromise<const TrophyRoadTourAssets>::Pointer GetGrandTourAssets(
      const metagame::GrandTourSeasonAssets& season) const;

 private:
  const std::shared_ptr<IAssetBundleLibrary> _bundles;
};

}  // namespace assets
