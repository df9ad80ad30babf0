/*
 * Keeps leaderboard answers in a map that is loaded from a file at construction and written back
 * as a whole after each Store. Store and Find build the same hash from leaderboard, metadata type
 * and query, so an answer is found only by an equivalent query. Age is checked in the constructor
 * alone; Find returns an entry however old it has become since then.
 */
#include "platform/leaderboards/rostrel_cache.h"

#include "engine/core/text.h"
#include "foundation/values/stable_hash.h"

FIELDS(platform::RostrelCacheData, {"WriteTime", &R::WriteTime}, {"Entities", &R::Entities})

namespace platform {

// Sorting makes the order of ids irrelevant: for a Whom of value 3, ids b and a and a page size of
// 10, the hashed text is "TopNMembers_<leaderboard>_<metadata type>_10_a_b". The hashes are stored
// in the file, so a change to this text orphans the entries that players already have.
static int32_t CacheKey(const std::string& leaderboardId, const std::string& metadataType,
                        const LeaderboardQuery& query) {
  // Indexed by the number of query.Whom, so the order must match that enum.
  constexpr const char* methods[] = {"MemberScoreAndRank", "MultipleMembersScoreAndRank",
                                     "MembersAroundMember", "TopNMembers"};
  std::vector<std::string> which = query.Ids;
  if (query.PageSize > 0) which.push_back(std::to_string(query.PageSize));
  std::ranges::sort(which);
  which.insert(which.begin(), {methods[static_cast<int>(query.Whom)], leaderboardId, metadataType});
  return foundation::StableHash(core::Join(which, "_"));
}

RostrelCache::RostrelCache(FilePersistency file, IPlatformTelemetry& telemetry,
                           std::shared_ptr<IPlatformLogger> logger)
    : _file(std::move(file)), _logger(std::move(logger)) {
  constexpr auto lifetime = std::chrono::hours(12);
  const auto counter = [&](const char* name, const char* description) {
    IPlatformMetrics* const metrics = telemetry.Metrics();
    return metrics ? metrics->CreateCounter(name, description) : nullptr;
  };
  const auto valid = counter("orvane.platform.sdk.leaderboards.cache_hits_valid",
                             "Leaderboards SDK valid cache hits"),
             expired = counter("orvane.platform.sdk.leaderboards.cache_hits_expired",
                               "Leaderboards SDK expired cache hits");
  // Without a stored value the map stays empty.
  try {
    _entries = _file.Read<std::map<int32_t, RostrelCacheData>>().value_or(_entries);
  } catch (const core::Error& error) {
    _logger->LogWarning(error, "The leaderboards' cache is unreadable and begins anew");
  }
  // An entry of exactly twelve hours survives. The counters count entries at loading, not calls of
  // Find.
  std::erase_if(_entries, [&, now = core::DateTime::Now()](const auto& entry) {
    const bool hasExpired = now - entry.second.WriteTime > lifetime;
    if (const auto& count = hasExpired ? expired : valid) count->Add(1);
    return hasExpired;
  });
  Save();
}

void RostrelCache::Save() const {
  try {
    _file.Write(_entries);
  } catch (const std::exception& error) {
    _logger->LogWarning(error, "The leaderboards' cache could not be written");
  }
}

void RostrelCache::Store(const std::string& leaderboardId, const std::string& metadataType,
                         const LeaderboardQuery& query, LeaderboardMembers members) {
  // Replaces an earlier answer to the same query and restarts its lifetime.
  _entries[CacheKey(leaderboardId, metadataType, query)] = {core::DateTime::Now(), std::move(members)};
  Save();
}

const LeaderboardMembers* RostrelCache::Find(const std::string& leaderboardId,
                                             const std::string& metadataType,
                                             const LeaderboardQuery& query) const {
  // The pointer leads into the map, so a later Store for the same query changes what it shows.
  const auto entry = _entries.find(CacheKey(leaderboardId, metadataType, query));
  return entry == _entries.end() ? nullptr : &entry->second.Entities;
}

}  // namespace platform
