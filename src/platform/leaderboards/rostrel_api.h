#pragma once

#include "platform/accounts/authentication_gate.h"
#include "platform/leaderboards/leaderboard_records.h"

namespace platform {

// The leaderboards' web service. Requests wait until the player is authenticated.
class RostrelApi final : public core::Object {
 public:
  RostrelApi(std::shared_ptr<IPlatformNetworking> networking, std::shared_ptr<const AuthenticationGate> gate,
             std::shared_ptr<IPlatformLogger> logger);

  core::Task<Result<LeaderboardMembers>> GetMembers(std::string leaderboardId, LeaderboardQuery query) const;

  struct EntityUpdate {
    std::string id;
    int32_t rank = 0, expireAt = 0, previousRank = 0;
  };
  // `scoreTtlInSeconds` -1 lets the service decide when the score expires.
  core::Task<Result<EntityUpdate>> UpsertScore(std::string leaderboardId, std::string entityId, int64_t score,
                                               int32_t scoreTtlInSeconds) const;

 private:
  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<const AuthenticationGate> _gate;
  const std::shared_ptr<IPlatformLogger> _logger;
};

}  // namespace platform
