#pragma once

#include "metagame/model/trophy_road.h"
#include "net/metagame/metagame_async_client.h"

namespace metagame {

class ITrophyRoadClient {
 public:
  using Rewards = std::vector<RewardBase>;

  virtual ~ITrophyRoadClient() = default;
  // All fail with a net::AsyncRequestFailedException. Cancelling ends the wait only.
  virtual core::Task<TrophyRoadProgressionStatus> Get(const std::string& accessToken,
                                                      const core::CancelToken& cancellationToken) = 0;
  virtual core::Task<Rewards> ClaimDefaultMarker(const std::string& accessToken,
                                                 const std::string& markerIdentifier,
                                                 const core::CancelToken& cancellationToken) = 0;
  virtual core::Task<Rewards> ClaimGrandTourMarker(const std::string& accessToken,
                                                   const std::string& markerIdentifier,
                                                   const std::string& instanceId,
                                                   const core::CancelToken& cancellationToken) = 0;
};

class MetagameTrophyRoadClient final : public ITrophyRoadClient {
 public:
  explicit MetagameTrophyRoadClient(std::shared_ptr<net::IMetagameClientQueue> queue)
      : _queue(std::move(queue)) {}

  core::Task<TrophyRoadProgressionStatus> Get(const std::string& accessToken,
                                              const core::CancelToken& cancellationToken) override;
  core::Task<Rewards> ClaimDefaultMarker(const std::string& accessToken, const std::string& markerIdentifier,
                                         const core::CancelToken& cancellationToken) override;
  core::Task<Rewards> ClaimGrandTourMarker(const std::string& accessToken,
                                           const std::string& markerIdentifier, const std::string& instanceId,
                                           const core::CancelToken& cancellationToken) override;

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
};

}  // namespace metagame
