/*
 * Fixes the exact JSON, key order included, that ToJson writes for a sum and a histogram, since
 * the collector has to read it.
 */
#include "platform/telemetry/metric.h"

#include <gtest/gtest.h>

namespace platform::wire {
namespace {

TEST(Metric, IsWrittenAsTheCollectorReadsIt) {
  const Sum sum{
      {{.AsDouble = 3, .Attributes = {{"mode", "tour"}}, .StartTimeUnixNano = 1, .TimeUnixNano = 2}}};
  // The braces fill description, name and unit, in that order.
  EXPECT_EQ(json::Write(ToJson({"Strokes", "strokes", "", sum})),
            R"({"description":"Strokes","name":"strokes","unit":"","sum":{"aggregationTemporality":1,)"
            R"("dataPoints":[{"asDouble":3,"attributes":[{"key":"mode","value":{"stringValue":"tour"}}],)"
            R"("startTimeUnixNano":1,"timeUnixNano":2}],"isMonotonic":true}})");

  // Without bounds there is still one bucket, which takes any value: n bounds make n + 1 counts.
  const Histogram histogram{{{.Sum = 2.5, .Count = 1, .Min = 2.5, .Max = 2.5, .BucketCounts = {1}}}};
  EXPECT_EQ(json::Write(ToJson({"", "time_ms", "ms", histogram})["histogram"]),
            R"({"aggregationTemporality":1,"dataPoints":[{"attributes":[],"startTimeUnixNano":0,)"
            R"("timeUnixNano":0,"sum":2.5,"count":1,"min":2.5,"max":2.5,"flags":1,"explicitBounds":[],)"
            R"("bucketCounts":[1]}]})");
}

}  // namespace
}  // namespace platform::wire
