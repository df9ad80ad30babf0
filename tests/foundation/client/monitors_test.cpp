/*
 * Checks what the performance monitors send when a measurement is completed. The fixture itself
 * receives the analytics: it keeps the latest samples and turns every report into a line in sent,
 * so a test can compare reports and their order. Frames are stepped between Start and Complete,
 * and a Complete without a running measurement sends nothing.
 */
#include "engine/core/engine_test.h"
#include "engine/core/time.h"
#include "foundation/client/monitor_factory.h"

using namespace foundation;

namespace {

struct Monitors : core::EngineTest, IPerformanceAnalytics {
  std::vector<std::string> sent;
  std::vector<float> samples;
  // The empty deleter keeps the handle from destroying the fixture, which it doesn't own.
  MonitorFactory::Analytics analytics{this, [](auto*) {}};

  void GameplayFramerate(const std::vector<float>& from) override {
    samples = from;
    sent.push_back("rate");
  }
  void FramerateHistogram(const std::string& source, int32_t min, int32_t max, int32_t bucketSize,
                          const std::string& histogram) override {
    sent.push_back(source + ' ' + std::to_string(min) + '-' + std::to_string(max) + '/' +
                   std::to_string(bucketSize) + ' ' + histogram);
  }
  void OpenViewDuration(const std::string& source, float milliseconds) override {
    sent.push_back(source + ' ' + std::to_string(int(milliseconds)));
  }
};

}  // namespace

TEST_F(Monitors, AMatchReportsRealFramesAlsoInSlowMotion) {
  const auto monitor = MonitorFactory::CreatePerformanceMonitor(analytics);
  monitor->Complete();  // never started
  core::Frame::Step(0.0165);
  core::Time::SetScale(0.5f);
  monitor->Start("gamePlay");
  core::Frame::Step(0.0165, 30);
  core::Frame::Step(0.0175, 2);  // halves round to even
  core::Frame::Step(0, 1);       // no time passed: not a frame to divide by
  EXPECT_EQ(monitor->LastMeasure(), 0);
  monitor->Complete();
  monitor->Complete();

  ASSERT_EQ(sent.size(), 2u);
  EXPECT_EQ(sent[0], "rate");
  ASSERT_GE(samples.size(), 2u);
  // 1 / 0.0165 s is 60.6; with the halved time scale counted in, it would be about 121.
  for (const float sample : samples) EXPECT_NEAR(sample, 60.6f, 1);
  // 17.5 ms rounds to 18, the upper end of the range. Bucket size and counts are left open.
  EXPECT_EQ(sent[1].substr(0, 14), "gamePlay 0-18/");
}

TEST_F(Monitors, ReportsHalfAMinuteAtMostAndNothingTooShort) {
  const auto rate = MonitorFactory::CreateFramerateMonitor(analytics);
  const auto times = MonitorFactory::CreateHistogramMonitor(analytics);
  core::Frame::Step(0.02);
  rate->Start("Shop");
  times->Start("Shop");
  core::Frame::Step(0.02, 5);
  rate->Complete();
  times->Complete();
  // Five frames make 0.1 s, which is too short for a report.
  EXPECT_EQ(sent, std::vector<std::string>{});

  rate->Start("Home");
  times->Start("Home");
  core::Frame::Step(0.02, 1600);
  core::Frame::Step(0.1, 10);  // these frames come after the half minute that is reported
  EXPECT_NEAR(rate->LastMeasure(), 10, 0.1);
  rate->Complete();
  times->Complete();
  EXPECT_EQ(sent, std::vector<std::string>{"rate"});
  EXPECT_NEAR(float(samples.size()), 150, 15);  // every 0.2 s, at the frame after it
  // 50 is 1 / 0.02 s; a slow frame among the samples would pull the minimum towards 10.
  EXPECT_NEAR(*std::ranges::min_element(samples), 50, 0.1);
}

TEST_F(Monitors, OpeningsAreTimedOnce) {
  const auto monitor = MonitorFactory::CreateOpenViewDurationMonitor(analytics);
  monitor->Start("Lineup");
  core::Frame::Step(0.25, 3);
  monitor->Complete();
  monitor->Complete();
  EXPECT_EQ(sent, std::vector<std::string>{"Lineup 750"});
}
