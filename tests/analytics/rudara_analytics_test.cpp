#include "analytics/rudara_analytics.h"

#include "analytics/reported_events.h"
#include "platform/modules/crash_log.h"
#include "platform/modules/logger.h"

namespace analytics {
namespace {

struct RudaraAnalyticsTest : ReportedEvents {};

TEST_F(RudaraAnalyticsTest, EventsOfAMatchWaitForItsEnd) {
  analytics->StartRecording();
  analytics->ClubUpdated("first");
  analytics->ClubUpdated("second");
  analytics->LoginScreenShow(true);  // typed events don't wait for the match's end
  analytics->SendRecordedEvents();
  EXPECT_EQ(module->Events.size(), 1u);

  module->Events.clear();
  clock->now = 2000;
  analytics->StopRecording();
  // A listener may report another event.
  const core::Connection listener = RudaraAnalytics::OnEventSubmit.Add([&](const EventInfo& event) {
    if (event.Name == "ClubUpdated") analytics->BagSlotsAreFull();
  });
  analytics->SendRecordedEvents();
  analytics->SendRecordedEvents();
  EXPECT_EQ(module->Events,
            (std::vector<std::string>{
                "BagSlotsFull {}", R"(ClubUpdated {"ClubId":"first","__timestamp__":"1000"})",
                "BagSlotsFull {}", R"(ClubUpdated {"ClubId":"second","__timestamp__":"1000"})"}));
}

TEST_F(RudaraAnalyticsTest, OperatorsSwitchEventsOff) {
  Deprecate("ClubUpdated");
  analytics->ClubUpdated("first");
  analytics->ClubCreated("first");
  analytics->StartRecording();
  analytics->ClubCreated("second");
  analytics->StopRecording();
  Deprecate("ClubCreated");
  analytics->SendRecordedEvents();
  EXPECT_EQ(module->Events,
            std::vector<std::string>{R"(ClubCreated {"ClubId":"first","HighestUnlockedTour":"Tour2"})"});
}

TEST_F(RudaraAnalyticsTest, CrashReportsTellEventsWhereOperatorsWantDebugLines) {
  const platform::CrashLog reports;
  platform::Logger::EnabledLogLevel = platform::LogLevel::Information;
  analytics->ClubUpdated("quiet");
  analytics->LoginScreenShow(true);
  EXPECT_FALSE(reports.Contains("Event: "));
  analytics->AllowAnalyticsObservabilityLogs = true;
  analytics->ClubUpdated("allowed");
  EXPECT_TRUE(reports.Contains("allowed"));
  analytics->AllowAnalyticsObservabilityLogs = false;
  platform::Logger::EnabledLogLevel = platform::LogLevel::Debug;
  analytics->ClubUpdated("debugged");
  analytics->LoginScreenShow(true);
  EXPECT_TRUE(reports.Contains("debugged"));
  EXPECT_TRUE(reports.Contains("Event: LoginScreenShow"));
}

// A card that the configuration doesn't know must not stop a purchase.
TEST_F(RudaraAnalyticsTest, ErrorsStayWithTheEvent) {
  const logging::Capture log;
  RudaraAnalytics broken({module, configuration, clock,
                          []() -> PlayerFacts { throw core::OutOfRange("no card named racket"); }});
  broken.ClubCreated("first");
  EXPECT_TRUE(log.Contains("no card named racket"));
  EXPECT_TRUE(log.Contains("ClubCreated"));
  EXPECT_TRUE(module->Events.empty());
}

TEST_F(RudaraAnalyticsTest, WithoutAModuleNothingIsAskedFor) {
  RudaraAnalytics silent({.Player = []() -> PlayerFacts { throw core::InvalidOperation("asked"); }});
  const logging::Capture log;
  silent.ClubCreated("first");
  silent.LoginScreenShow(true);
  silent.SetMatchMemory(1, "match", "eu", "1", "ines");
  EXPECT_TRUE(log.Lines().empty());
}

TEST_F(RudaraAnalyticsTest, ListenersGetValuesOfTheirOwnTypes) {
  std::vector<EventInfo> events;
  const core::Connection listener =
      RudaraAnalytics::OnEventSubmit.Add([&](const EventInfo& event) { events.push_back(event); });
  analytics->InitializeTest("shop", 2);
  analytics->LoginScreenShow(false);
  ASSERT_EQ(events.size(), 2u);
  EXPECT_EQ(events[0].Parameters, json::Object({{"ABTestName", "shop"}, {"Group", 2}}));
  EXPECT_EQ(events[1].Name, "catalog.games.courtfall.loginscreen.LoginScreenShow");
  // Listeners get the value, although the encoded message leaves out false.
  EXPECT_EQ(events[1].Parameters, json::Object({{"login_screen_show", false}}));
}

}  // namespace
}  // namespace analytics
