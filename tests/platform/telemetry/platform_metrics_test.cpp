/*
 * Records values through counters, gauges and histograms and checks what PlatformMetrics hands
 * over for export. Values are gathered in one data point for each set of tags; GetDirtyMetrics
 * takes the points out, and a counter begins again from nothing. Export builds on that, so exactly
 * one instrument may have changed before each call. TelemetryBinding reaches the instruments by
 * name and logs mistakes.
 */
#include "platform/telemetry/platform_metrics.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "platform/api/recording_logger.h"
#include "platform/telemetry/telemetry_binding.h"

namespace platform {
namespace {

struct PlatformMetricsTest : ::testing::Test {
  std::shared_ptr<RecordingLogger> logger = std::make_shared<RecordingLogger>();
  std::shared_ptr<PlatformMetrics> metrics =
      std::make_shared<PlatformMetrics>(Tags{{"platform", "Linux"}}, logger);

  // Returns the data of the only metric that has changed since the last call.
  template <class Data>
  Data Export() {
    const auto changed = metrics->GetDirtyMetrics();
    EXPECT_EQ(changed.size(), 1u);
    // std::get throws if the metric is of another kind than Data.
    return changed.empty() ? Data() : std::get<Data>(changed[0].MetricType);
  }
};

TEST_F(PlatformMetricsTest, ACounterAddsUpByTagsUntilItIsExported) {
  const auto counter = metrics->CreateCounter("Lost Points", "", "pt", {{"Mode", "Tour 1"}});
  // Letters become lower case, spaces underscores, and the unit is appended.
  EXPECT_EQ(counter->Name(), "lost_points_pt");
  counter->Add(5, {{"a", "b:c"}});
  counter->Add(-2, {{"a", "b:c"}});
  // Joined with colons, both tag sets would read a:b:c, yet they must stay two points: 5 - 2 = 3,
  // and 7.
  counter->Add(7, {{"a:b", "c"}});

  const auto points = Export<wire::Sum>().DataPoints;
  ASSERT_EQ(points.size(), 2u);
  EXPECT_EQ(points[0].AsDouble, 3);
  EXPECT_EQ(points[1].AsDouble, 7);
  std::string tags;
  for (const auto& [key, value] : points[0].Attributes) tags += key + "=" + value + " ";
  EXPECT_EQ(tags, "mode=tour_1 platform=linux a=b_c ");

  EXPECT_TRUE(metrics->GetDirtyMetrics().empty());
  counter->Add(1);
  const auto later = Export<wire::Sum>().DataPoints;
  ASSERT_EQ(later.size(), 1u);
  // 1 and not 4, as the export took the earlier points.
  EXPECT_EQ(later[0].AsDouble, 1);
  EXPECT_EQ(later[0].StartTimeUnixNano, counter->StartTime());
}

TEST_F(PlatformMetricsTest, AGaugeKeepsTheLastValue) {
  const auto gauge = metrics->CreateGauge("players");
  gauge->Set(5);
  gauge->Set(2);
  EXPECT_EQ(Export<wire::Gauge>().DataPoints.at(0).AsDouble, 2);
}

TEST_F(PlatformMetricsTest, AHistogramSortsValuesIntoBuckets) {
  const auto histogram = metrics->CreateHistogram("time", "", "ms", {}, {10, 5});
  for (const double value : {7.0, 5.0, 11.0, 10.0, std::nan("")}) histogram->Observe(value);
  const auto points = Export<wire::Histogram>().DataPoints;
  ASSERT_EQ(points.size(), 1u);
  // Bounds get sorted, and a value equal to a bound belongs to the bucket below it: 5, then 7 and
  // 10, then 11. The NaN is left out, so the count is 4 and the sum 33.
  EXPECT_EQ(points[0].ExplicitBounds, (std::vector<double>{5, 10}));
  EXPECT_EQ(points[0].BucketCounts, (std::vector<int32_t>{1, 2, 1}));
  EXPECT_EQ(points[0].Count, 4);
  EXPECT_EQ(points[0].Sum, 33);
  EXPECT_EQ(points[0].Min, 5);
  EXPECT_EQ(points[0].Max, 11);
}

TEST_F(PlatformMetricsTest, TagsThatContradictOrRunTooLong) {
  const auto counter = metrics->CreateCounter("strokes");
  EXPECT_THROW(counter->Add(1, {{"platform", "Mac"}}), core::Argument);
  // Repeating a common tag with the same value is allowed here and adds no second attribute.
  counter->Add(1, {{"platform", "Linux"}});
  const auto points = Export<wire::Sum>().DataPoints;
  ASSERT_EQ(points.size(), 1u);  // the refused one left nothing behind
  EXPECT_EQ(points[0].Attributes.size(), 1u);

  logging::Capture log;
  // 150 + 60 characters exceed 200. The tag is dropped, but the 4 still counts.
  counter->Add(4, {{std::string(150, 'k'), std::string(60, 'v')}});
  EXPECT_TRUE(log.Contains("errors found: should have at most 200 characters."));
  const auto kept = Export<wire::Sum>().DataPoints;
  EXPECT_EQ(kept.at(0).AsDouble, 4);
  EXPECT_EQ(kept.at(0).Attributes.size(), 1u);

  // An instrument's own tags may not repeat a common one, even with the same value.
  EXPECT_THROW(metrics->CreateCounter("serves", "", "", {{"platform", "Linux"}}), core::Argument);
}

TEST_F(PlatformMetricsTest, ANameStandsForOneInstrument) {
  const auto counter = metrics->CreateCounter("disconnections", "first");
  // The same name and kind give the first instrument, whatever the description; another kind is an
  // error.
  EXPECT_EQ(metrics->CreateCounter("disconnections", "second"), counter);
  EXPECT_THROW(metrics->CreateGauge("disconnections"), core::Argument);
  metrics->CreateGauge("players");
  EXPECT_EQ(metrics->GetCounterList(), (std::vector<std::shared_ptr<ICounter>>{counter}));
}

TEST_F(PlatformMetricsTest, NothingIsLostWhileExporting) {
  const auto counter = metrics->CreateCounter("strokes");
  constexpr int Threads = 4, Each = 5000;
  std::atomic<int> running = Threads;
  // Two threads share each tag set, so they also meet at the same data point.
  std::vector<std::jthread> threads;
  for (int thread = 0; thread < Threads; ++thread)
    threads.emplace_back([&, tags = Tags{{"thread", std::to_string(thread % 2)}}] {
      for (int i = 0; i < Each; ++i) counter->Add(1, tags);
      // Lowered only after the thread's last Add, so the collect after the loop finds whatever the
      // loop missed and the sum reaches 20000.
      --running;
    });
  int sum = 0;
  const auto collect = [&] {
    for (const auto& metric : metrics->GetDirtyMetrics())
      for (const auto& point : std::get<wire::Sum>(metric.MetricType).DataPoints) sum += point.AsDouble;
  };
  while (running > 0) collect();
  collect();
  EXPECT_EQ(sum, Threads * Each);
}

TEST_F(PlatformMetricsTest, NativeLibrariesRecordByTheNameTheyWereGiven) {
  TelemetryBinding binding(metrics, logger);
  const std::string frame = binding.CreateHistogram("native.frame", "", "ms", "", "[5,1,10]");
  EXPECT_EQ(frame, "native.frame_ms");
  binding.ObserveHistogram(frame, 3, R"({"scene":"court"})");
  const auto points = Export<wire::Histogram>().DataPoints;
  ASSERT_EQ(points.size(), 1u);
  // The bounds sort to 1, 5, 10, so 3 falls into the second of four buckets.
  EXPECT_EQ(points[0].BucketCounts, (std::vector<int32_t>{0, 1, 0, 0}));
  EXPECT_EQ(points[0].Attributes.at(1).Value, "court");

  const std::string loads = binding.CreateCounter("loads", "", "", "no json");
  logger->Lines->clear();
  binding.SetGauge(" ", 1, "");
  EXPECT_TRUE(logger->Lines->empty());
  // `loads` is a counter, which gives both a warning and an error. `native.frame` lacks the `_ms`
  // of the name that creation returned, so it is not found.
  binding.SetGauge(loads, 1, "");
  binding.AddCounter("native.frame", 1, "");
  EXPECT_EQ(*logger->Lines, (std::vector<std::string>{
                                "WARN Could not cast instrument to IGauge", "ERROR Could not find instrument",
                                "ERROR Could not find instrument to update native counter"}));
  // The counter was created despite its unreadable tags, and it is handed over without points
  // though nothing was added.
  EXPECT_TRUE(Export<wire::Sum>().DataPoints.empty());
}

}  // namespace
}  // namespace platform
