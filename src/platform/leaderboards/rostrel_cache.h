#pragma once

#include "engine/core/date_time.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_telemetry.h"
#include "platform/leaderboards/leaderboard_records.h"
#include "platform/modules/file_persistency.h"

namespace platform {

struct RostrelCacheData {
  core::DateTime WriteTime;
  LeaderboardMembers Entities;
};

// What the leaderboards' service has answered, to be shown at once, also after the next start: what is older than
// twelve hours by then is forgotten.
class RostrelCache {
 public:
  RostrelCache(FilePersistency file, IPlatformTelemetry& telemetry, std::shared_ptr<IPlatformLogger> logger);

  // What the metadata is read as ("Object": as nothing) has entries of its own.
  void Store(const std::string& leaderboardId, const std::string& metadataType, const LeaderboardQuery& query,
             LeaderboardMembers members);
  const LeaderboardMembers* Find(const std::string& leaderboardId, const std::string& metadataType,
                                 const LeaderboardQuery& query) const;  // null: it doesn't know

 private:
  void Save() const;

  const FilePersistency _file;
  const std::shared_ptr<IPlatformLogger> _logger;
  std::map<int32_t, RostrelCacheData> _entries;  // by the query's hash
};

}  // namespace platform
