#include "ui/screens/mainhub/popups/grand_tour_popups.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/trophy_road_assets.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bags_client.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/trophyroad/grand_tour_season_end.h"
#include "ui/screens/trophyroad/grand_tour_unlocked.h"

namespace ui {

constexpr const char* kUnlocked = "grandTourUnlockedPopup";

static const metagame::TrophyRoadCache& Road(const HubContext& hub) {
  return *hub.Services->Caches->TrophyRoadCache;
}

bool IsGrandTourNew(const HubContext& hub) {
  return !Road(hub).RegularToursIncludeGrandTour() && Road(hub).IsGrandTourUnlocked() &&
         !hub.LifetimeEvents->HasSeen(kUnlocked) && Road(hub).CurrentGrandTourSeason();
}
core::Task<> ShowGrandTourUnlocked(const HubContext& hub) {
  MarkGrandTourSeen(hub);
  return PresentUntilClosed(hub.Hub, CreateGrandTourUnlockedPopupViewController(hub.Services));
}
void MarkGrandTourSeen(const HubContext& hub) { hub.LifetimeEvents->MarkSeen(kUnlocked); }

// False while the art must still be downloaded, because nobody should have to wait for it.
bool IsGrandTourSeasonOver(const HubContext& hub) {
  return Road(hub).ShouldShowGrandTourSeasonEnd() && Road(hub).IsGrandTourUnlocked() &&
         !hub.Services->AssetBundleLibrary->WillNeedDownload("trophyroadassetbundle");
}
core::Task<> ShowGrandTourSeasonEnd(const HubContext& hub) {
  const Services services = hub.Services;
  const core::Ref<ViewController> home = hub.Hub;
  const auto art = core::Make<assets::TrophyRoadAssetsFactory>(services->AssetBundleLibrary);
  const core::Task<bool> loading = art->LoadBundleAsync(hub.Token);
  co_await loading.Ended();
  if (loading.IsCancelled()) co_return;
  co_await PresentUntilClosed(home, CreateGrandTourSeasonEndViewController(services));
  // The end of the season has brought bags, too.
  const core::Task<> refreshing = CreateBagsClient(services)->TryRefreshBags();
  co_await refreshing.Ended();
}
void MarkGrandTourSeasonSeen(const HubContext& hub) {
  if (Road(hub).ShouldShowGrandTourSeasonEnd())
    Road(hub).PreviousGrandTourSeason()->SetSeenGrandTourSeasonEnd(true);
}

}  // namespace ui
