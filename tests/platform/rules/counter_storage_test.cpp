/*
 * Checks the storage that counts actions and events by day and by session, and the numbering of
 * starts. Storages are made one after another on the same folder, each with its session and day,
 * like successive starts of a program. Counts reach the next storage by way of Save and the files,
 * so writing and reading are tested together.
 */
#include "platform/rules/counter_storage.h"

#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "foundation/json/binary_records.h"

namespace platform {
namespace {

struct CounterStorageTest : core::EngineTest {
  const std::filesystem::path folder = core::Folders::Data(),
                              actions = folder / "ra_counterstorage_actions_v2.bin",
                              events = folder / "ra_counterstorage_events_v2.bin";
};

TEST_F(CounterStorageTest, CountsWithinDaysAndSessions) {
  for (const auto& [session, today, times] : {std::tuple{1, 100, 2}, {2, 100, 1}, {3, 107, 4}}) {
    CounterStorage counters(folder, session, today);
    for (int i = 0; i < times; ++i) counters.StoreAction(5);
    counters.Save();
  }
  const CounterStorage counters(folder, 3, 107);
  // The span includes its first day: 6 days before 107 is 101 and finds the 4 of session 3, while
  // 7 days before is 100 and adds the 2 + 1 of the earlier sessions.
  for (const auto& [days, count] : {std::pair{0, 4}, {6, 4}, {7, 7}})
    EXPECT_EQ(counters.CountActionsOverDays("5", days), count) << days;
  // The current session is the first one counted, so 1 gives 4 and 2 gives 4 + 1. Zero and
  // negative numbers give nothing.
  for (const auto& [sessions, count] : {std::pair{-1, 0}, {0, 0}, {1, 4}, {2, 5}, {9, 7}})
    EXPECT_EQ(counters.CountActionsOverSessions("5", sessions), count) << sessions;
  EXPECT_EQ(counters.CountActionsOverDays("6", 7), 0);
  EXPECT_EQ(counters.CountEventsOverDays("5", 7), 0);
  EXPECT_EQ(CounterStorage(folder, 4, 108).CountActionsOverDays("5", 0), 0);
}

TEST_F(CounterStorageTest, ForgetsWhatIsLongAgo) {
  for (int start = 1; start <= 31; ++start) {
    CounterStorage counters(folder, start, start);
    counters.StoreAction(5);
    counters.Save();
  }
  const CounterStorage counters(folder, 31, 31);
  // Of 31 days and sessions with one action each, 30 days and 10 sessions are kept, though the
  // questions reach back 99.
  EXPECT_EQ(counters.CountActionsOverDays("5", 99), 30);
  EXPECT_EQ(counters.CountActionsOverSessions("5", 99), 10);
}

TEST_F(CounterStorageTest, FilesKeepTheirForm) {
  CounterStorage counters(folder, 5, 0x4F2A);
  counters.StoreAction(42);
  counters.Save();
  using namespace std::literals;
  const std::string one = "\x01\0\0\0\0\0\0\0"s;
  // The text is split before "42" because the escape \x02 would otherwise take in both digits. The
  // s suffix keeps the zero bytes.
  const std::string file =
      "\x25\x02"s + "42\x3E\x2A\x4F\0\0\0\0\0\0"s + one + "\x4D\x92\x05\0\0\0\0\0\0\0"s + one + "\xC9\x8B"s;
  EXPECT_EQ(core::ReadFile(actions), file);
  EXPECT_EQ(core::ReadFile(events), "");

  // Another program may have counted events there, too. A damaged file starts anew, wherever the damage is.
  core::ReplaceFile(events, file);
  EXPECT_EQ(CounterStorage(folder, 5, 0x4F2A).CountEventsOverDays("42", 0), 1);
  logging::Capture log;
  // Sizes 1 to size - 2 make size - 2 damaged files, and the check after the loop expects one log
  // line for each.
  for (size_t size = 1; size < file.size() - 1; ++size) {
    core::ReplaceFile(actions, file.substr(0, size));
    EXPECT_TRUE(CounterStorage(folder, 5).Actions().empty()) << size;
  }
  EXPECT_EQ(log.Lines().size(), file.size() - 2);
}

TEST_F(CounterStorageTest, StartsAreNumberedAsLongAsTheFileIsThere) {
  const foundation::BinaryClass type{"Rules.Sessions", "Rules"};
  EXPECT_EQ(NextSession(folder, type), 1);
  EXPECT_EQ(NextSession(folder, type), 2);
  logging::Capture log;
  // No number can be kept in a folder that doesn't exist, yet the start still gets 1.
  EXPECT_EQ(NextSession(folder / "missing" / "folder", type), 1);
}

}  // namespace
}  // namespace platform
