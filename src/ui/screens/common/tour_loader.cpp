#include "ui/screens/common/tour_loader.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/tour_assets.h"
#include "metagame/model/player/lifetime_events.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/remote_download_popup.h"

namespace ui {

constexpr std::string_view kLastSeen = "last_tour_unlock_seen";

core::Task<bool> LoadTour(core::Ref<ViewController> screen, const Services& services,
                          assets::TourAssetsCollection& tours, std::string_view tourId,
                          TourDownloadReason reason, std::string_view besides) {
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
  bundles.emplace_back(besides);
  // Nobody can download a bundle that operators haven't published. The game's own art stands in for it.
  std::erase_if(bundles, [&](const std::string& bundle) {
    return !services->AssetBundleLibrary->HasBundleDefinition(bundle);
  });
  return DownloadBehindPopup(std::move(screen),
                             core::Make<assets::Downloader>(bundles, services->AssetBundleLibrary), texts);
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
