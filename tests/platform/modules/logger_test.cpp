/*
 * Checks which events reach the log and what fields they carry, reading back the lines a Capture
 * holds. The level, enricher and LiveOpsLog settings are shared by the whole process, so the order
 * of the assignments in a test decides what is let through. The last test traces how fields from
 * an event, a scope, the process and a logger instance merge.
 */
#include "platform/modules/logger.h"

#include <gtest/gtest.h>

#include "platform/modules/enrichers.h"
#include "platform/popups/live_ops_log.h"

using namespace platform;

TEST(Logger, FiltersTwice) {
  logging::Capture log(LogLevel::Warning);
  Logger::EnabledLogLevel = LogLevel::Fatal;
  Logger::LogError("quiet");
  Logger::LogFatal("loud");
  const LoggerInstance logger = Logger::ForContext(std::make_shared<RemoteActionsEnricher>(3));
  logger.LogWarning("instances have one filter only");
  // Lowering both levels once the instance exists still doesn't let its Info line through, so the
  // count stays at two.
  Logger::EnabledLogLevel = LogLevel::Debug;
  logging::MinimumLevel = LogLevel::Verbose;
  logger.LogInfo("never");
  ASSERT_EQ(log.Lines().size(), 2u);
  EXPECT_TRUE(log.Contains("loud"));
  EXPECT_TRUE(log.Contains(R"("GameId":3)"));
}

TEST(LiveOpsLog, NamesTheGameUnlessOperatorsWantNoLines) {
  const logging::Capture log;
  LiveOpsLog::GameId = 7;
  LiveOpsLog::Warning("{offer} is out of stock", {"shoes"});
  LiveOpsLog::IsEnabled = false;
  LiveOpsLog::Error("quiet");
  LiveOpsLog::IsEnabled = true;
  LiveOpsLog::GameId = 0;
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_TRUE(log.Contains(R"("offer":"shoes","GameId":7)")) << log.Lines()[0];
}

TEST(Logger, EnrichersKeepOrReplaceWhatTheEventSays) {
  logging::Capture log;
  logging::SetProcessEnricher(
      std::make_shared<FieldEnricher>(std::map<std::string, std::string>{{"Host", "h1"}}));
  const MatchInfoEnricher match("m1", {"p1", "p2"}, "Client");
  {
    const logging::Scope scope(match);
    // The scope keeps the event's MatchId but replaces its App, and the process enricher's Host
    // comes last.
    logging::Error("{MatchId} {App}", {"own", "own"});
  }
  logging::SetProcessEnricher(nullptr);
  // An array becomes text, a number stays a number, and region replaces the event's own.
  const FieldEnricher fields(json::Parse(R"({"region":"eu","tags":[1],"level":2})"));
  Logger::ForContext(std::make_shared<FieldEnricher>(fields)).LogError(core::Error("E"), "{region}", {"us"});
  ASSERT_EQ(log.Lines().size(), 2u);
  EXPECT_TRUE(log.Contains(R"("MatchId":"own","App":"Client","Players":["p1","p2"],"Host":"h1"})"))
      << log.Lines()[0];
  EXPECT_TRUE(log.Contains(R"("@x":"core::Error: E","region":"eu","tags":"[1]","level":2})"))
      << log.Lines()[1];
}
