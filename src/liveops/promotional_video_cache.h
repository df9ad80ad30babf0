/*
 * Declares the cache for the one promotional video that suits the player. The segments are fixed
 * at construction, and a pointer to the selected one drives the other answers. The download
 * belongs to the selection and is cancelled with it or with the cache.
 */
#pragma once

#include "configuration/ads_settings.h"
#include "engine/core/cancel.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "liveops/api/promotional_video_cache.h"

namespace metagame {
class IMetagameLifetimeEvents;
}

namespace liveops {

// Downloads the video for the player's segment, and counts how often the player has seen it.
class PromotionalVideoCache final : public IPromotionalVideoCache {
 public:
  using Segments = core::OrderedMap<std::string, configuration::PromotionalVideoSegmentation>;

  PromotionalVideoCache(Segments segments, std::shared_ptr<metagame::IMetagameLifetimeEvents> lifetimeEvents)
      : _segments(std::move(segments)), _lifetimeEvents(std::move(lifetimeEvents)) {}
  ~PromotionalVideoCache() override { _download.Cancel(); }

  // Tells only that the segment names a video. Whether the file is on the device is the question
  // of IsVideoReadyToBePlayed.
  bool HasVideoAvailable() const override { return !Video().VideoKey.empty(); }
  bool IsVideoReadyToBePlayed() const override;
  bool IsPlayerEligible() const override;
  void ApplySegmentationRules(int32_t highestUnlockedTour, bool isShopUnlocked) override;
  void RegisterImpression() override;
  std::string VideoLocation() const override;
  bool IsPortrait() const override { return Video().IsPortrait; }

 private:
  const configuration::PromotionalVideoConfiguration& Video() const;
  static core::Task<> Download(std::string name, std::filesystem::path copy, core::CancelToken cancel);

  // Has to stay unchanged, because _selected points into it.
  const Segments _segments;
  const std::shared_ptr<metagame::IMetagameLifetimeEvents> _lifetimeEvents;
  const configuration::PromotionalVideoSegmentation* _selected = nullptr;  // null: no segment fits the player
  core::CancelSource _download;
};

}  // namespace liveops
