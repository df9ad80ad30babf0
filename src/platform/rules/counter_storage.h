#pragma once

#include "engine/core/ordered_map.h"

namespace foundation {
struct BinaryClass;
}

namespace platform {

// Counts how often actions and events happened in the last days and sessions. Rules engines store their own
// actions. Events are counted only if the game calls StoreEvent.
class CounterStorage {
 public:
  struct Counter {
    int64_t timeFrameValue = 0;  // the number of the day since 1970, or of the session
    int64_t countValue = 0;
  };
  struct CounterHolder {
    std::vector<Counter> sessions, days;  // newest first
  };
  using Holders = core::OrderedMap<std::string, CounterHolder>;

  // Reads the counters in `folder`. The day and the session stay the same until the next start, even beyond
  // midnight.
  CounterStorage(const std::filesystem::path& folder, int64_t session, int64_t today = DaysSinceEpoch());
  static int64_t DaysSinceEpoch();

  void StoreAction(int32_t actionId) { Increment(_actions, std::to_string(actionId)); }
  void StoreEvent(const std::string& name) { Increment(_events, name); }
  // 0 days: only today. 1 session: only this one.
  int64_t CountActionsOverDays(std::string_view actionId, int64_t days) const;
  int64_t CountActionsOverSessions(std::string_view actionId, int64_t sessions) const;
  int64_t CountEventsOverDays(std::string_view name, int64_t days) const;
  int64_t CountEventsOverSessions(std::string_view name, int64_t sessions) const;

  void Save() const;
  const Holders& Actions() const { return _actions; }
  const Holders& Events() const { return _events; }

 private:
  void Increment(Holders& holders, const std::string& key) const;

  const std::filesystem::path _actionsFile, _eventsFile;
  const int64_t _session, _today;
  Holders _actions, _events;
};

// Returns the number of this start of a rules engine. It is kept in `folder`, in a file of this type.
int32_t NextSession(const std::filesystem::path& folder, const foundation::BinaryClass& type);

}  // namespace platform
