/*
 * Builds the asset factories for a match around one shared bundle library, then fills in remote
 * items and tour settings through LoadRemote.
 */
#include "presentation/assembly/match_art.h"

#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_assets.h"
#include "presentation/warmup/match_warmup.h"

namespace presentation {

MatchArt::MatchArt(const std::shared_ptr<assets::IAssetBundleLibrary>& library,
                   std::shared_ptr<const metagame::MetagameTourConfigs> tours)
    : Bundles(library),
      Items(core::Make<assets::ItemAssetsFactory>(library)),
      Tours(core::Make<assets::TourAssetsCollection>(library, std::move(tours))),
      Warmup(core::Make<MatchVfxWarmupService>()) {}

// The parameters are taken by value because they are used after the wait, when the caller's own
// may be gone. If loading the items throws, Setup isn't reached.
core::Task<> MatchArt::LoadRemote(std::shared_ptr<const metagame::MetagameTourConfigs> tours,
                                  std::vector<configuration::TourAssetsOverride> overrides) {
  co_await Items->LoadRemoteItems();
  Tours->Setup(std::move(tours), std::move(overrides));
}

}  // namespace presentation
