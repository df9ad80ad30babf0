#include "platform/api/histogram_timer.h"

#include <gtest/gtest.h>

#include "platform/api/recording_telemetry.h"

using namespace platform;

TEST(HistogramTimer, RecordsEachMeasurementOnceAndNothingWithoutTelemetry) {
  RecordingTelemetry telemetry;
  const HistogramTimer timer("login", &telemetry, {1, 10});
  auto handle = timer.Begin();
  handle.Stop({{"result", "ok"}});
  handle.Stop();
  ASSERT_EQ(telemetry.Entries.size(), 1u);
  const auto& [name, elapsed, tags] = telemetry.Entries.front();
  EXPECT_TRUE(elapsed >= 0 && elapsed < 10'000) << elapsed;
  EXPECT_EQ(tags.at("result"), "ok");
  EXPECT_EQ(name, "login_ms");

  telemetry.IsOn = false;
  for (IPlatformTelemetry* off :
       {static_cast<IPlatformTelemetry*>(&telemetry), static_cast<IPlatformTelemetry*>(nullptr)})
    HistogramTimer("login", off, {}).Begin().Stop();
  EXPECT_EQ(telemetry.Entries.size(), 1u);
}
