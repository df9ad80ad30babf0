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

// Icons of what becomes possible with a tour, by the markers that celebrate it.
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

  const PlacementDto* GetPlacementDto(std::string_view key) const;  // null: like all others
  static std::string_view KeyOf(int32_t rank);                      // empty below the tenth place
};

class TrophyRoadAssetsFactory : public RemoteBundleAssetsFactory {
 public:
  explicit TrophyRoadAssetsFactory(std::shared_ptr<IAssetBundleLibrary> library);

  // By the `arena` of tours.json. One that nobody knows looks like the first. Null until the bundle is there.
  std::shared_ptr<const TrophyRoadTourAssets> GetTourAssetsByArena(std::string_view arena) const;
  std::shared_ptr<const TrophyRoadFeatureImages> GetFeatureImages() const;  // null until then, too
  std::shared_ptr<const PlacementColorsCollection> GetPlacementColorCollection() const;
  // Of a season of the grand tour: at once those of any, later its own.
  AssetPromise<const TrophyRoadTourAssets>::Pointer GetGrandTourAssets(
      const metagame::GrandTourSeasonAssets& season) const;

 private:
  const std::shared_ptr<IAssetBundleLibrary> _bundles;
};

}  // namespace assets
