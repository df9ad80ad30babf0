#include "platform/api/histogram_timer.h"

#include <gtest/gtest.h>

using namespace platform;

namespace {

struct Histogram : IHistogram {
  std::string name, unit;
  std::vector<std::pair<double, Tags>> seen;
  const std::string& Name() const override { return name; }
  const std::string& Description() const override { return name; }
  const std::string& Unit() const override { return unit; }
  int64_t StartTime() const override { return 0; }
  void Observe(double value, const Tags& tags) override { seen.emplace_back(value, tags); }
};

struct Telemetry : IPlatformTelemetry, IPlatformMetrics {
  std::shared_ptr<Histogram> histogram = std::make_shared<Histogram>();
  bool isOn = true;
  IPlatformMetrics* Metrics() override { return isOn ? this : nullptr; }
  void UpdateSamplingRate(double) override {}
  std::shared_ptr<ICounter> CreateCounter(const std::string&, const std::string&, const std::string&,
                                          const Tags&) override {
    return nullptr;
  }
  std::shared_ptr<IGauge> CreateGauge(const std::string&, const std::string&, const std::string&,
                                      const Tags&) override {
    return nullptr;
  }
  std::shared_ptr<IHistogram> CreateHistogram(const std::string& name, const std::string&,
                                              const std::string& unit, const Tags&,
                                              const std::vector<double>&) override {
    histogram->name = name;
    histogram->unit = unit;
    return histogram;
  }
  std::vector<std::shared_ptr<ICounter>> GetCounterList() const override { return {}; }
};

}  // namespace

TEST(HistogramTimer, RecordsEachMeasurementOnceAndNothingWithoutTelemetry) {
  Telemetry telemetry;
  const HistogramTimer timer("login", &telemetry, {1, 10});
  auto handle = timer.Begin();
  handle.Stop({{"result", "ok"}});
  handle.Stop();
  ASSERT_EQ(telemetry.histogram->seen.size(), 1u);
  const auto& [elapsed, tags] = telemetry.histogram->seen.front();
  EXPECT_TRUE(elapsed >= 0 && elapsed < 10'000) << elapsed;
  EXPECT_EQ(tags.at("result"), "ok");
  EXPECT_EQ(telemetry.histogram->name + telemetry.histogram->unit, "loginms");

  telemetry.isOn = false;
  for (IPlatformTelemetry* off :
       {static_cast<IPlatformTelemetry*>(&telemetry), static_cast<IPlatformTelemetry*>(nullptr)})
    HistogramTimer("login", off, {}).Begin().Stop();
  EXPECT_EQ(telemetry.histogram->seen.size(), 1u);
}
