#include "foundation/client/performance_events.h"

#include "engine/core/format.h"
#include "engine/core/time.h"
#include "foundation/client/quality_wrapper.h"

namespace foundation {

static std::string Quality() { return std::string(QualityWrapper::QualityName(QualityWrapper::Level())); }
static std::string FixedStep() { return core::FormatNumber(core::Time::FixedDelta(), "F3"); }

void PerformanceEvents::GameplayFramerate(const std::vector<float>& samples) {
  if (samples.empty()) return;
  std::string all;
  for (const float sample : samples) all += (all.empty() ? "" : ";") + core::FormatNumber(sample);
  const float sum = std::accumulate(samples.begin(), samples.end(), 0.f);
  _send("GameplayFramerate", json::Object({{"MatchId", MatchId},
                                           {"FixedDeltaTime", FixedStep()},
                                           {"FPSAvg", sum / static_cast<float>(samples.size())},
                                           {"FPSMin", std::ranges::min(samples)},
                                           {"FPSSamples", all},
                                           {"Tour", Tour},
                                           {"Quality", Quality()}}));
}

void PerformanceEvents::FramerateHistogram(const std::string& source, int32_t min, int32_t max,
                                           int32_t bucketSize, const std::string& histogram) {
  _send("FramerateHistogram", json::Object({{"Source", source},
                                            {"FixedDeltaTime", FixedStep()},
                                            {"FrameTimeMin", min},
                                            {"FrameTimeMax", max},
                                            {"BucketSize", bucketSize},
                                            {"Histogram", histogram},
                                            {"Quality", Quality()},
                                            {"Tour", source == "gamePlay" ? Tour : 0}}));
}

void PerformanceEvents::OpenViewDuration(const std::string& source, float milliseconds) {
  _send("OpenViewDuration",
        json::Object({{"Source", source}, {"Duration", milliseconds}, {"Quality", Quality()}}));
}

}  // namespace foundation
