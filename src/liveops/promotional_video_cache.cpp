/*
 * Picks the promotional video for the player's segment, downloads it and limits how often it is
 * shown. ApplySegmentationRules has to run first, because the other answers come from the segment
 * it selects. A change of segment cancels the running download and starts the next one. Until a
 * segment fits, an empty configuration stands in, so no video is available.
 */
#include "liveops/promotional_video_cache.h"

#include "engine/core/environment.h"
#include "engine/core/folders.h"
#include "metagame/model/player/lifetime_events.h"
#include "net/storage/s3_file_downloader.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace liveops {

const configuration::PromotionalVideoConfiguration& PromotionalVideoCache::Video() const {
  static const configuration::PromotionalVideoConfiguration none;
  return _selected ? _selected->VideoConfiguration : none;
}

void PromotionalVideoCache::ApplySegmentationRules(int32_t highestUnlockedTour, bool isShopUnlocked) {
  // Both ends of the range count: with MinTour 3 and MaxTour 5, tours 3, 4 and 5 fit. If several
  // segments fit, the first in the map's order wins.
  const auto fits = [&](const Segments::value_type& segment) {
    const configuration::PromotionalVideoSegmentation& rules = segment.second;
    return rules.MinTour <= highestUnlockedTour && highestUnlockedTour <= rules.MaxTour &&
           (isShopUnlocked || !rules.RequiresShopUnlocked);
  };
  const auto found = std::ranges::find_if(_segments, fits);
  const auto* selected = found == _segments.end() ? nullptr : &found->second;
  // The same segment as before changes nothing, so repeated calls don't restart a download.
  if (std::exchange(_selected, selected) == selected) return;
  _download.Cancel();
  // The cancelled source can't serve the next download, which needs a token of its own.
  _download = core::CancelSource();
  if (HasVideoAvailable()) Download(Video().VideoKey, VideoLocation(), _download.Token()).Forget();
}

// Static and with parameters by value, because nobody waits for this task and it may outlast the
// cache. Cancelling ends it quietly, while other errors are recorded and go no further.
core::Task<> PromotionalVideoCache::Download(std::string name, std::filesystem::path copy,
                                             core::CancelToken cancel) {
  const std::string address = core::Environment::At("objectStorage").Url() + "/videos/promotional/" + name;
  try {
    co_await net::S3FileDownloader::DownloadFile(copy, address, "promotional-video:" + copy.string(), name,
                                                 cancel);
  } catch (const core::Cancelled&) {
  } catch (const core::Error& error) {
    platform::ObservabilityToolsWrapper::RecordException(
        core::InvalidOperation(std::string("Unable to download promotional video: ") + error.what()));
  }
}

bool PromotionalVideoCache::IsVideoReadyToBePlayed() const {
  return HasVideoAvailable() && std::filesystem::exists(VideoLocation());
}

bool PromotionalVideoCache::IsPlayerEligible() const {
  // With a maximum of 3, counts of 0, 1 and 2 pass and 3 doesn't. The count is kept under the
  // video's CacheLocation, the same key that RegisterImpression increments.
  return _selected && _lifetimeEvents->GetLongData(Video().CacheLocation) < Video().MaxImpressionCount;
}

void PromotionalVideoCache::RegisterImpression() {
  _lifetimeEvents->IncrementLongData(Video().CacheLocation);
}

std::string PromotionalVideoCache::VideoLocation() const {
  return HasVideoAvailable() ? core::Folders::Data() / "videos" / Video().CacheLocation / Video().VideoKey
                             : "";
}

}  // namespace liveops
