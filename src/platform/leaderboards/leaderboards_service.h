#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/i_platform_telemetry.h"
#include "platform/leaderboards/leaderboard.h"
#include "platform/modules/file_persistency.h"

namespace platform {

class PlatformAccountManager;

// The platform's leaderboards, by their ids.
class LeaderboardsService {
 public:
  LeaderboardsService(PlatformAccountManager& accounts, std::shared_ptr<IPlatformNetworking> networking,
                      FilePersistency cacheFile, IPlatformTelemetry& telemetry,
                      std::shared_ptr<IPlatformLogger> logger);

  // Sends no request yet. Leaderboards with the same id share what they have fetched.
  template <class T = void>
  Leaderboard<T> Fetch(std::string leaderboardId) const {
    std::string type = "Object";
    if constexpr (!std::is_void_v<T>) type = detail::TypeName(typeid(T));
    return Leaderboard<T>({std::move(leaderboardId), type.substr(type.rfind('.') + 1), _api, _cache});
  }

 private:
  const std::shared_ptr<const RostrelApi> _api;
  const std::shared_ptr<RostrelCache> _cache;
};

}  // namespace platform
