#include "net/latency_monitor.h"

#include "engine/core/engine_test.h"
#include "engine/core/time.h"

namespace net {
namespace {

using LatencyMonitorTest = core::EngineTest;

TEST_F(LatencyMonitorTest, SamplesWhateverTheTimeScale) {
  LatencyMonitor monitor;
  EXPECT_EQ(monitor.CurrentLatency(), 0);
  int32_t latency = 70;
  LatencyMonitor::Samples samples;
  const auto keep = [&](const LatencyMonitor::Samples& all) { samples = all; };
  monitor.StartMonitoring([&] { return latency += 10; }, 450, keep);
  core::Time::SetScale(0);
  core::Frame::Step(0.1, 10);
  monitor.StopMonitoring();
  EXPECT_EQ(samples, (LatencyMonitor::Samples{80, 90, 100}));

  samples.clear();
  monitor.StopMonitoring();
  core::Frame::Step(0.1, 10);
  EXPECT_TRUE(samples.empty());
  EXPECT_EQ(monitor.CurrentLatency(), 100);
}

}  // namespace
}  // namespace net
