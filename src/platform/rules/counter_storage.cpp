/*
 * Counts actions and events per key by day and by session, and keeps the counts in two compact
 * binary files. The constructor loads both files, Increment raises the newest entry of a key's day
 * and session lists, and Save writes everything back, so counts made after the last Save are lost
 * when the process ends. CountOver relies on the newest-first order that CountNow keeps.
 * WriteHolders and CounterReader have to agree byte for byte on marks, order and number format.
 */
#include "platform/rules/counter_storage.h"

#include "foundation/json/binary_records.h"
#include "foundation/time/trusted_clock.h"
#include "platform/popups/live_ops_log.h"

namespace platform {
struct SessionCounterFile {
  int32_t SessionCount = 0;
};
}  // namespace platform
FIELDS(platform::SessionCounterFile, {"SessionCount", &R::SessionCount})

namespace platform {

namespace {

using Counter = CounterStorage::Counter;
using CounterHolder = CounterStorage::CounterHolder;
using Holders = CounterStorage::Holders;

// The first byte of each part of a counter file.
enum CounterMark : uint8_t {
  kHolderMark = 0x25,
  kDayMark = 0x3E,
  kDaysEndMark = 0x4D,
  kSessionMark = 0x92,
  kSessionsEndMark = 0xC9,
  kFileEndMark = 0x8B
};

// Writes eight bytes, lowest first, so 258 becomes 02 01 and six zero bytes. CounterReader::Number
// expects this order.
void WriteCounterNumber(std::string& file, int64_t number) {
  for (int shift = 0; shift < 64; shift += 8) file += char(number >> shift);
}

void WriteCounters(std::string& file, const std::vector<Counter>& counters, CounterMark each,
                   CounterMark end) {
  for (const Counter& counter : counters) {
    file += char(each);
    WriteCounterNumber(file, counter.timeFrameValue);
    WriteCounterNumber(file, counter.countValue);
  }
  file += char(end);
}

std::string WriteHolders(const Holders& holders) {
  std::string file;
  for (const auto& [key, holder] : holders) {
    file += char(kHolderMark);
    size_t size = key.size();
    // Seven bits per byte, lowest first. The high bit means that more follow, so a size of 300 is
    // written as AC 02.
    for (; size >= 0x80; size >>= 7) file += char(size | 0x80);
    file += char(size);
    file += key;
    WriteCounters(file, holder.days, kDayMark, kDaysEndMark);
    WriteCounters(file, holder.sessions, kSessionMark, kSessionsEndMark);
  }
  if (!file.empty()) file += char(kFileEndMark);
  return file;
}

class CounterReader {
 public:
  explicit CounterReader(std::string_view file) : _rest(file) {}

  Holders Read() {
    Holders holders;
    while (!_rest.empty() && Byte() == kHolderMark) {
      const std::string key(Take(Size()));
      CounterHolder& holder = holders[key];
      holder.days = Counters(kDayMark);
      holder.sessions = Counters(kSessionMark);
    }
    return holders;
  }

 private:
  std::string_view Take(size_t size) {
    // Every read of this class passes through here, so a file that was cut short throws instead of
    // being read past its end.
    if (size > _rest.size()) throw core::Format("it ends too early");
    const std::string_view taken = _rest.substr(0, size);
    _rest.remove_prefix(size);
    return taken;
  }
  uint8_t Byte() { return uint8_t(Take(1)[0]); }
  size_t Size() {
    size_t size = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      const uint8_t byte = Byte();
      size |= size_t(byte & 0x7F) << shift;
      if (byte < 0x80) return size;
    }
    throw core::Format("a name in it is too long");
  }
  int64_t Number() {
    uint64_t number = 0;
    for (int shift = 0; const char byte : Take(8))
      number |= uint64_t(uint8_t(byte)) << std::exchange(shift, shift + 8);
    // A negative number was written as its two's complement and is huge here, so it is refused,
    // too.
    if (number > INT32_MAX) throw core::Format("a number in it can't be a count");
    return int64_t(number);
  }
  std::vector<Counter> Counters(CounterMark each) {
    std::vector<Counter> counters;
    while (Byte() == each) {
      const int64_t frame = Number();
      counters.push_back({frame, Number()});
    }
    return counters;
  }

  std::string_view _rest;
};

Holders LoadHolders(const std::filesystem::path& path) {
  try {
    // The reader only holds a view of the file's text, which lives until the end of this
    // statement, so Read has to be called within it.
    return CounterReader(core::ReadFile(path).value_or("")).Read();
  } catch (const std::exception& error) {
    LiveOpsLog::Error("Error to load counter file: {reason}", {error.what()});
    // One damaged part discards all counters of the file, and the next Save overwrites it.
    return {};
  }
}

void SaveHolders(const std::filesystem::path& path, const Holders& holders) {
  try {
    core::ReplaceFile(path, WriteHolders(holders));
  } catch (const std::exception& error) {
    LiveOpsLog::Error("Error to save counter file: {reason}", {error.what()});
  }
}

void CountNow(std::vector<Counter>& counters, int64_t now, size_t most) {
  // A new day or session gets its own entry at the front. Days without a count take up no entry,
  // so 30 entries can reach back further than 30 days.
  if (counters.empty() || counters.front().timeFrameValue != now) counters.insert(counters.begin(), {now, 0});
  ++counters.front().countValue;
  if (counters.size() > most) counters.pop_back();
}

int64_t CountOver(const Holders& holders, std::string_view key, std::vector<Counter> CounterHolder::*frames,
                  int64_t now, int64_t before) {
  const auto holder = holders.find(key);
  if (holder == holders.end()) return 0;
  int64_t sum = 0;
  for (const Counter& counter : holder->second.*frames) {
    // Older entries follow, so the sum can stop here. With `before` 1 on day 20000, day 19999
    // still counts and day 19998 ends the loop.
    if (now - counter.timeFrameValue > before) break;
    sum += counter.countValue;
  }
  return sum;
}

}  // namespace

int64_t CounterStorage::DaysSinceEpoch() { return foundation::AppDateTime::UtcNow().UnixSeconds() / 86'400; }

// Members are initialized in the order of their declaration. The paths are declared before the
// holders, so LoadHolders gets finished paths.
CounterStorage::CounterStorage(const std::filesystem::path& folder, int64_t session, int64_t today)
    : _actionsFile(folder / "ra_counterstorage_actions_v2.bin"),
      _eventsFile(folder / "ra_counterstorage_events_v2.bin"),
      _session(session),
      _today(today),
      _actions(LoadHolders(_actionsFile)),
      _events(LoadHolders(_eventsFile)) {}

void CounterStorage::Increment(Holders& holders, const std::string& key) const {
  CounterHolder& holder = holders[key];
  CountNow(holder.days, _today, 30);
  CountNow(holder.sessions, _session, 10);
}

int64_t CounterStorage::CountActionsOverDays(std::string_view actionId, int64_t days) const {
  return CountOver(_actions, actionId, &CounterHolder::days, _today, days);
}
// CountOver takes a distance: 3 sessions reach back 2. For 0 or less it gets -1, which even the
// current session exceeds, so the sum is 0.
int64_t CounterStorage::CountActionsOverSessions(std::string_view actionId, int64_t sessions) const {
  return CountOver(_actions, actionId, &CounterHolder::sessions, _session,
                   std::max<int64_t>(sessions, 0) - 1);
}
int64_t CounterStorage::CountEventsOverDays(std::string_view name, int64_t days) const {
  return CountOver(_events, name, &CounterHolder::days, _today, days);
}
int64_t CounterStorage::CountEventsOverSessions(std::string_view name, int64_t sessions) const {
  return CountOver(_events, name, &CounterHolder::sessions, _session, std::max<int64_t>(sessions, 0) - 1);
}

void CounterStorage::Save() const {
  SaveHolders(_actionsFile, _actions);
  SaveHolders(_eventsFile, _events);
}

int32_t NextSession(const std::filesystem::path& folder, const foundation::BinaryClass& type) {
  const foundation::FileManager<SessionCounterFile> file(folder / "ra_session_counter_file.bin", type);
  SessionCounterFile sessions = file.LoadFile().value_or(SessionCounterFile());
  // Gives 42 after 41, but 1 after INT32_MAX or a negative number, so the sum can't overflow.
  sessions.SessionCount = std::max(sessions.SessionCount, 0) % INT32_MAX + 1;
  try {
    // If this fails, the current start still gets its number, but the next one may get the same.
    file.SaveFile(sessions);
  } catch (const std::exception& error) {
    LiveOpsLog::Error("The rules' sessions can't be counted: {reason}", {error.what()});
  }
  return sessions.SessionCount;
}

}  // namespace platform
