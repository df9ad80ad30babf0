/*
 * Checks the entries that loggers write: their content, the filter by level, inherited prefixes
 * and fields, and the thread on which they are written. The fixture listens to the engine's log
 * and collects each text in lines, from which Messages picks the message. Loggers from Make share
 * the fixture's identification, so a player who is set later still shows up in their entries.
 */
#include "platform/logger/platform_logger.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_log.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"

namespace platform {
namespace {

using Lines = std::vector<std::string>;

struct PlatformLoggerTest : core::EngineTest {
  logging::Capture quiet;
  Identification identification;
  Lines lines;  // lines as listeners of the engine's log get them
  // Declared after lines, which it fills, so it is created later and destroyed earlier.
  core::Connection listener = core::EngineLog::Listen(
      [this](std::string_view text, std::string_view, auto) { lines.emplace_back(text); });

  std::shared_ptr<PlatformLogger> Make(PlatformLogLevel level, bool readable = false) {
    return std::make_shared<PlatformLogger>(identification, PlatformLoggerOptions{level, readable});
  }
  // Parses each line as one JSON document, so it doesn't suit loggers with readable output, whose
  // lines start with the plain message.
  Lines Messages() const {
    Lines messages;
    for (const std::string& line : lines) messages.push_back(json::Parse(line)["Message"].Text());
    return messages;
  }
};

TEST_F(PlatformLoggerTest, AnEntryTellsWhoPlaysAndWhatFailed) {
  identification.ProjectId = "courtfall";
  const auto logger = Make(PlatformLogLevel::Info);
  identification.Player.AccountId = "maya";
  identification.PlayerUpdated(identification.Player);
  // The arguments fill the places by number, which gives "Lost 2 of ten". The message after it
  // comes without arguments and keeps its braces. The metadata is given as b, a and written in
  // sorted order.
  logger->LogError(core::Error("no network"), "Lost {0} of {1}", {2, "ten"}, {{"b", 1}, {"a", "x"}});
  logger->LogInfo("Braces {0} stay");

  const json::Value record = json::Parse(lines.at(0));
  EXPECT_EQ(record["ProjectID"].Text() + " " + record["PlayerID"].Text(), "courtfall maya");
  EXPECT_EQ(record["Level"].Text() + " " + record["Message"].Text(), "ERROR Lost 2 of ten");
  EXPECT_EQ(record["ErrorMessage"].Text(), "no network");
  EXPECT_EQ(json::Write(record["Metadata"]), R"({"a":"x","b":1})");
  EXPECT_TRUE(record["Filename"].Text().ends_with("platform_logger_test.cpp"));
  EXPECT_EQ(json::Parse(lines.at(1))["Message"].Text(), "Braces {0} stay");

  Make(PlatformLogLevel::Info, true)->LogInfo("Hello");
  EXPECT_TRUE(lines.at(2).starts_with("Hello\n{\n  \"ProjectID\": \"courtfall\",\n")) << lines[2];
}

TEST_F(PlatformLoggerTest, AGameMayWriteItsEntriesItself) {
  std::string written;
  const auto logger = std::make_shared<PlatformLogger>(
      identification, PlatformLoggerOptions{.EnableHumanReadableOutput = false,
                                            .SessionId = "s-1",
                                            .Writer = [&](PlatformLogLevel level, const std::string& text) {
                                              written = ToUpperString(level) + text;
                                            }});
  // The logger made by Extend has to use the writer as well. Its entry must not reach the engine's
  // log, so lines stays empty.
  logger->Extend()->LogWarning("late");
  EXPECT_TRUE(written.starts_with("WARN{")) << written;
  // The writer put "WARN" in front of the entry, and the JSON starts after these four characters.
  EXPECT_EQ(json::Parse(written.substr(4))["SessionID"].Text(), "s-1");
  EXPECT_TRUE(lines.empty());
}

TEST_F(PlatformLoggerTest, LevelsHoldForAllLoggers) {
  // The level is given to the parent, but it is the extended logger that has to obey it.
  const auto logger = Make(PlatformLogLevel::Warn)->Extend();
  logger->LogInfo("info");
  logger->LogWarning("warning");
  logger->LogFatal("fatal");
  // Suppress holds back even fatal entries, which pass the other levels.
  Make(PlatformLogLevel::Suppress)->LogFatal("suppressed");
  EXPECT_EQ(Messages(), (Lines{"warning", "fatal"}));
}

TEST_F(PlatformLoggerTest, PrefixesAndFieldsAddUp) {
  const auto root = Make(PlatformLogLevel::Info);
  root->WithField("all", "root");
  const auto outer = root->Extend();
  outer->WithPrefix("[Outer]").WithFields({{"one", "outer"}, {"two", "outer"}, {"three", "outer"}});
  const auto inner = outer->Extend();
  inner->WithPrefix("[Inner]").WithFields({{"two", "inner"}, {"three", "inner"}});
  inner->LogInfo("Hello", {}, {{"three", "call"}, {"all", "call"}});
  EXPECT_EQ(Messages(), (Lines{"[Outer] [Inner] Hello"}));
  // "one" comes from outer, "two" from inner, and "three" from the call, which replaces both
  // loggers' values. "all" was given to the root and stays "root", although the call names it too.
  EXPECT_EQ(json::Write(json::Parse(lines[0])["Metadata"]),
            R"({"all":"root","one":"outer","three":"call","two":"inner"})");
}

TEST_F(PlatformLoggerTest, OtherThreadsWaitForTheMainOneUnlessItIsFatal) {
  const auto logger = Make(PlatformLogLevel::Info);
  // The error waits in the queue for the main thread, while the fatal entry is written at once and
  // so overtakes it. Joining first means that lines is read only after the other thread has
  // finished.
  std::thread([&] {
    logger->LogError("error");
    logger->LogFatal("fatal");
  }).join();
  EXPECT_EQ(Messages(), (Lines{"fatal"}));
  core::DispatchQueue::Run();
  EXPECT_EQ(Messages(), (Lines{"fatal", "error"}));
}

TEST_F(PlatformLoggerTest, AnErrorThatEndsTheProgramIsWrittenOnItsThread) {
  // This style runs the test's body in a newly started process, which suits a body that starts
  // threads of its own.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto fail = [&] {
    // A death test compares what the dying process writes to its error output, so the entries are
    // copied there.
    const auto shown = core::EngineLog::Listen([](std::string_view text, std::string_view, auto) {
      const json::Value record = json::Parse(text);
      std::fprintf(stderr, "%s %s.", record["Level"].Text().c_str(), record["ErrorMessage"].Text().c_str());
    });
    Make(PlatformLogLevel::Info).reset();  // a destroyed logger writes nothing
    const auto logger = Make(PlatformLogLevel::Info);
    // An exception that leaves a thread's function calls std::terminate, which is what ends the
    // program here.
    std::thread([] { throw core::Error("boom"); }).join();
  };
  // Expects the fatal entry first, then the error, and then the runtime's own words about the end.
  // The ^ allows nothing before them.
  EXPECT_DEATH(fail(), "^FATAL boom.ERROR boom.terminate");
}

}  // namespace
}  // namespace platform
