/*
 * Checks that AnalyticsPlatformAdapter counts registrations: a listener added twice gets an event
 * twice until one removal takes away one of the two.
 */
#include "platform/analytics/analytics_platform_adapter.h"

#include <gtest/gtest.h>

#include "engine/core/error.h"

namespace platform {
namespace {

struct Listener final : IAnalyticsLogger {
  std::vector<std::string> events;
  void LogEvent(const std::string& eventId, const AnalyticsParameters&, bool) override {
    events.push_back(eventId);
  }
};

TEST(AnalyticsPlatformAdapterTest, LoggersGetEventsAsOftenAsTheyWereAdded) {
  AnalyticsPlatformAdapter analytics;
  const auto listener = std::make_shared<Listener>();
  analytics.AddLogger(listener);
  analytics.AddLogger(listener);
  analytics.SendEvent("first");
  analytics.RemoveLogger(listener);
  analytics.SendEvent("second");
  EXPECT_EQ(listener->events, (std::vector<std::string>{"first", "first", "second"}));
  analytics.RemoveLogger(listener);
  // No registration is left after two removals, so a third throws, whereas AnalyticsModule puts up
  // with removing an absent listener.
  EXPECT_THROW(analytics.RemoveLogger(listener), core::Argument);
}

}  // namespace
}  // namespace platform
