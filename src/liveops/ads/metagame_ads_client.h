#pragma once

#include "liveops/api/rudara_ads.h"

namespace metagame {
class MetagamePlayerCache;
}
namespace net {
class IMetagameClientQueue;
}

namespace liveops {

// Tells the back end about watched videos, and gets their rewards. An impression is one such video.
class MetagameAdsClient {
 public:
  MetagameAdsClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                    std::shared_ptr<metagame::MetagamePlayerCache> playerCache)
      : _queue(std::move(queue)), _playerCache(std::move(playerCache)) {}

  core::Task<IRudaraAds::Coins> GiveCoinsRewards(std::string placement, std::string impressionId) const;
  core::Task<IRudaraAds::Strings> GiveStringsRewards(std::string placement, std::string impressionId) const;
  core::Task<IRudaraAds::Rewards> GiveVideoAdsRewards(std::string placement, std::string impressionId) const;
  core::Task<IRudaraAds::SpeedUp> GiveBagSpeedUpRewards(std::string placement, std::string impressionId,
                                                        int32_t chestIndex) const;
  // For videos whose reward comes with another request. Returns how many videos this placement has left.
  core::Task<int32_t> ReportWatchedAd(std::string placement, std::string impressionId) const;
  core::Task<json::Value> GetAdsPrizeConfig(std::string placement) const;  // null: there is none

 private:
  json::Value RequestParameters(const std::string& placement, const std::string& impressionId) const;
  template <class Read>
  auto Watched(const std::string& placement, const std::string& impressionId, Read read) const;

  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<metagame::MetagamePlayerCache> _playerCache;
};

}  // namespace liveops
