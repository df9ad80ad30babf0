#pragma once

#include "engine/core/date_time.h"
#include "metagame/caches/metagame_cache.h"
#include "net/metagame/request_lanes.h"

namespace configuration {
struct FeaturedStringsConfiguration;
}
namespace foundation {
class IClock;
}

namespace metagame {

class IMetagameLifetimeEvents;

// A string that operators promote for a while, with a popup of its own.
struct FeaturedString {
  int32_t Priority = 0;
  std::string Id;
  core::DateTime Start, End;
  std::string StringId, CustomizationAssetName, CustomizationBundleName, TitleLocalizationKey;

  bool AlreadyViewed(const IMetagameLifetimeEvents& lifetimeEvents) const;
  bool IsInTimeWindow(const foundation::IClock& clock) const;
  bool ShouldShow(const IMetagameLifetimeEvents& lifetimeEvents, bool isShopUnlocked,
                  const configuration::FeaturedStringsConfiguration& configuration,
                  const foundation::IClock& clock) const;
};

class MetagameFeaturedStringsCache final : public MetagameCache<MetagameFeaturedStringsCache> {
 public:
  std::vector<FeaturedString> FeaturedStrings;

  void UpdateCache(const json::Value& data);  // no-op for null; after an error nothing has changed
};

class MetagameFeaturedStringsClient final {
 public:
  explicit MetagameFeaturedStringsClient(std::shared_ptr<net::IMetagameClientQueue> queue)
      : _queue(std::move(queue)) {}

  core::Task<json::Value> GetFeaturedStrings() {  // returns data for the cache
    return _queue->RequestOffQueueAsync("metagame.featuredStringsHandler.getFeaturedStrings");
  }

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
};

// How often each racket string was played with on this device.
class LocalMostUsedStrings {
 public:
  LocalMostUsedStrings(std::span<const std::string> stringIds,
                       std::shared_ptr<const foundation::IClock> clock);

  void UpdateString(const std::string& stringId);                    // throws if the string isn't counted
  std::vector<std::pair<std::string, int32_t>> GetMostUsed() const;  // used in the last week, most used first

 private:
  struct Use {
    int32_t count = 0;
    int64_t ticks = 0;  // DateTime::ticks of the last use; 0: never used
  };
  const std::shared_ptr<const foundation::IClock> _clock;
  std::map<std::string, Use> _uses;
};

}  // namespace metagame
