#include "ui/screens/common/tour_loader.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/tour_assets.h"
#include "engine/core/delay.h"
#include "metagame/model/player/lifetime_events.h"
#include "ui/framework/loading_request.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/remote_download_popup.h"

namespace ui {

constexpr std::string_view kLastSeen = "last_tour_unlock_seen";

// Ends once the outfit is loaded, or when it takes too long.
static core::Task<> LoadOutfit(assets::IAssetBundleLibrary& library, std::string_view bundle) {
  constexpr double patience = 3;  // seconds
  if (!library.HasBundleDefinition(bundle)) return core::Task<>::Completed();
  const core::CompletionSource<> ended;
  library.LoadAssetBundle(bundle, assets::BundleLoadIntent::ByDemand).Then([ended] { ended.Complete(); });
  core::RealDelay(patience).Then([ended] { ended.Complete(); });
  return ended.GetTask();
}

// Waits for the arena, then for the outfit. Returns false if there is no arena. If `wireframe` isn't null,
// the loading screen shows while only the outfit is missing.
static core::Task<bool> AwaitArenaAndOutfit(core::Task<bool> arena, core::Task<> outfit,
                                            std::shared_ptr<ISceneWireframe> wireframe) {
  if (!co_await arena) co_return false;
  std::optional<LoadingRequest> loading;
  if (wireframe && !outfit.IsEnded()) loading.emplace(std::move(wireframe), "outfit");
  co_await outfit;
  co_return true;
}

core::Task<bool> LoadTour(core::Ref<ViewController> screen, const Services& services,
                          assets::TourAssetsCollection& tours, std::string_view tourId,
                          TourDownloadReason reason, std::string_view outfit) {
  using enum TourDownloadReason;
  const std::string& name = tours.GetTourAssetsById(tourId)->LocalizationKey;
  const RemoteDownloadTexts texts{
      .Title = "download_arena_title_generic",
      .Headline = name.empty()
                      ? LocalizationArguments()
                      : LocalizationArguments{"download_arena_headline", {Localizer::Localize(name)}},
      .Description = reason == Match    ? "download_tour_selection_description"
                     : reason == Replay ? "download_replay_description"
                                        : "download_tour_preview_description"};
  std::vector<std::string> bundles = tours.GetSceneAssetBundleById(tourId);
  assets::IAssetBundleLibrary& library = *services->AssetBundleLibrary;
  // Nobody can download a bundle that operators haven't published. The game's own art stands in for it.
  std::erase_if(bundles, [&](const std::string& bundle) { return !library.HasBundleDefinition(bundle); });
  // The loading screen keeps players from leaving the menu during the outfit's download. Otherwise they would
  // be taken into the match all the same.
  const bool coversMenu = screen && library.HasBundleDefinition(outfit) && library.WillNeedDownload(outfit);
  const auto downloader = core::Make<assets::Downloader>(bundles, services->AssetBundleLibrary);
  return AwaitArenaAndOutfit(DownloadBehindPopup(std::move(screen), downloader, texts),
                             LoadOutfit(library, outfit), coversMenu ? services->Wireframe : nullptr);
}

TourUnlockMemory::TourUnlockMemory(std::shared_ptr<metagame::IMetagameLifetimeEvents> lifetimeEvents,
                                   std::string_view maxUnlockedTourId)
    : _lifetimeEvents(std::move(lifetimeEvents)) {
  if (_lifetimeEvents->GetStringData(kLastSeen).empty()) MarkLastSeen(maxUnlockedTourId);
}

bool TourUnlockMemory::LastSeenOtherThan(std::string_view tourId) const {
  const std::string seen = _lifetimeEvents->GetStringData(kLastSeen);
  return !seen.empty() && seen != tourId;
}

void TourUnlockMemory::MarkLastSeen(std::string_view tourId) {
  _lifetimeEvents->SetStringData(kLastSeen, tourId);
}

}  // namespace ui
