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

// What the leaderboards' service has answered, so that it can be shown at once, also after the next start.
// Answers older than twelve hours are dropped at the start.
class RostrelCache {
 public:
  RostrelCache(FilePersistency file, IPlatformTelemetry& telemetry, std::shared_ptr<IPlatformLogger> logger);

  // Each type of metadata has its own entries. "Object" stands for members without metadata.
  void Store(const std::string& leaderboardId, const std::string& metadataType, const LeaderboardQuery& query,
             LeaderboardMembers members);
  const LeaderboardMembers* Find(const std::string& leaderboardId, const std::string& metadataType,
                                 const LeaderboardQuery& query) const;  // null if not cached

 private:
  void Save() const;

  const FilePersistency _file;
  const std::shared_ptr<IPlatformLogger> _logger;
  std::map<int32_t, RostrelCacheData> _entries;  // by the query's hash
};

}  // namespace platform
