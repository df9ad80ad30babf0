/*
 * Wires up the one API and the one cache that the leaderboards of this service share.
 */
#include "platform/leaderboards/leaderboards_service.h"

#include "platform/leaderboards/rostrel_api.h"
#include "platform/leaderboards/rostrel_cache.h"

namespace platform {

static std::shared_ptr<IPlatformLogger> WithLeaderboardsPrefix(std::shared_ptr<IPlatformLogger> logger) {
  logger->WithPrefix("[Leaderboards]");
  return logger;
}

// _api is declared before _cache and so is initialized first. It copies the logger, which leaves
// the pointer intact for the cache to move from. Both log through the same object, prefixed once.
LeaderboardsService::LeaderboardsService(PlatformAccountManager& accounts,
                                         std::shared_ptr<IPlatformNetworking> networking,
                                         FilePersistency cacheFile, IPlatformTelemetry& telemetry,
                                         std::shared_ptr<IPlatformLogger> logger)
    : _api(core::Make<RostrelApi>(std::move(networking), core::Make<AuthenticationGate>(accounts),
                                  WithLeaderboardsPrefix(logger))),
      _cache(std::make_shared<RostrelCache>(std::move(cacheFile), telemetry, std::move(logger))) {}

}  // namespace platform
