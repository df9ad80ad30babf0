#pragma once

#include "metagame/model/seasons/trophy_road.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

class ITrophyRoadClient {
 public:
  virtual ~ITrophyRoadClient() = default;
  virtual core::Task<TrophyRoadProgressionStatus> Get(const std::string& accessToken) = 0;
  virtual core::Task<RewardList> ClaimDefaultMarker(const std::string& accessToken,
                                                    const std::string& markerIdentifier) = 0;
  virtual core::Task<RewardList> ClaimGrandTourMarker(const std::string& accessToken,
                                                      const std::string& markerIdentifier,
                                                      const std::string& instanceId) = 0;
};

class MetagameTrophyRoadClient final : public ITrophyRoadClient {
 public:
  explicit MetagameTrophyRoadClient(std::shared_ptr<net::IMetagameClientQueue> queue)
      : _queue(std::move(queue)) {}

  core::Task<TrophyRoadProgressionStatus> Get(const std::string& accessToken) override;
  core::Task<RewardList> ClaimDefaultMarker(const std::string& accessToken,
                                            const std::string& markerIdentifier) override;
  core::Task<RewardList> ClaimGrandTourMarker(const std::string& accessToken,
                                              const std::string& markerIdentifier,
                                              const std::string& instanceId) override;

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
};

}  // namespace metagame
