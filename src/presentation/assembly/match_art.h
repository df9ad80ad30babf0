#pragma once

#include "engine/core/task.h"
#include "presentation/effects/scene_pool.h"

namespace assets {
class IAssetBundleLibrary;
class ItemAssetsFactory;
class TourAssetsCollection;
}  // namespace assets
namespace configuration {
struct TourAssetsOverride;
}
namespace metagame {
class MetagameTourConfigs;
}

namespace presentation {

// The art that bundles bring and all matches share, and the arena that stands.
class MatchArt : public core::Object {
 public:
  // The built-in bundles must be loaded.
  MatchArt(const std::shared_ptr<assets::IAssetBundleLibrary>& library,
           std::shared_ptr<const metagame::MetagameTourConfigs> tours);
  // After each login.
  core::Task<> LoadRemote(std::vector<configuration::TourAssetsOverride> tours);

  const std::shared_ptr<assets::IAssetBundleLibrary> Bundles;
  const std::shared_ptr<assets::ItemAssetsFactory> Items;
  const std::shared_ptr<assets::TourAssetsCollection> Tours;
  ScenePool Arenas;
};

}  // namespace presentation
