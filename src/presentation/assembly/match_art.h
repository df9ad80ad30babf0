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

class MatchVfxWarmupService;

// The art for matches and screens that comes in bundles, and the arena on display.
class MatchArt : public core::Object {
 public:
  // The built-in bundles must be loaded. `tours` are used until the first login.
  MatchArt(const std::shared_ptr<assets::IAssetBundleLibrary>& library,
           std::shared_ptr<const metagame::MetagameTourConfigs> tours);
  // Call after each login.
  core::Task<> LoadRemote(std::shared_ptr<const metagame::MetagameTourConfigs> tours,
                          std::vector<configuration::TourAssetsOverride> overrides);

  const std::shared_ptr<assets::IAssetBundleLibrary> Bundles;
  const std::shared_ptr<assets::ItemAssetsFactory> Items;
  const std::shared_ptr<assets::TourAssetsCollection> Tours;
  const std::shared_ptr<MatchVfxWarmupService> Warmup;
  ScenePool Arenas;
};

}  // namespace presentation
