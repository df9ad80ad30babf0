#include "server/host/match_environment.h"

#include "engine/core/log.h"
#include "server/host/i_gameplay_match_remote.h"

namespace server {

void MatchEnvironment::ReportCancelled(const std::string& matchId,
                                       const std::vector<std::string>& missing) const {
  Remote->MatchCancelled(matchId, missing, nullptr, [matchId](const std::exception& error) {
    logging::Error(error, "Failed to notify match {matchId} should have been cancelled to game server.",
                   {matchId});
  });
}

}  // namespace server
