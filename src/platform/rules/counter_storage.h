#pragma once

#include "engine/core/ordered_map.h"

namespace foundation {
struct BinaryClass;
}

namespace platform {

// How often each action happened in the last days and sessions, and each event that somebody counts: the rules by
// themselves count none.
class CounterStorage {
 public:
  struct Counter {
    int64_t timeFrameValue = 0;  // the day since 1970, or the session
    int64_t countValue = 0;
  };
  struct CounterHolder {
    std::vector<Counter> sessions, days;  // newest first
  };
  using Holders = core::OrderedMap<std::string, CounterHolder>;

  // Reads what stands in the folder. Day and session hold until the next start, also beyond midnight.
  CounterStorage(const std::filesystem::path& folder, int64_t session, int64_t today = DaysSinceEpoch());
  static int64_t DaysSinceEpoch();

  void StoreAction(int32_t actionId) { CountIn(_actions, std::to_string(actionId)); }
  void StoreEvent(const std::string& name) { CountIn(_events, name); }
  // 0 days: only today. 1 session: only this one.
  int64_t CountActionsOverDays(std::string_view actionId, int64_t days) const;
  int64_t CountActionsOverSessions(std::string_view actionId, int64_t sessions) const;
  int64_t CountEventsOverDays(std::string_view name, int64_t days) const;
  int64_t CountEventsOverSessions(std::string_view name, int64_t sessions) const;

  void Save() const;
  const Holders& Actions() const { return _actions; }
  const Holders& Events() const { return _events; }

 private:
  void CountIn(Holders& holders, const std::string& key) const;

  const std::filesystem::path _actionsFile, _eventsFile;
  const int64_t _session, _today;
  Holders _actions, _events;
};

// Counts the starts of a rules engine, in a file of that class in its folder.
int32_t NextSession(const std::filesystem::path& folder, const foundation::BinaryClass& type);

}  // namespace platform
