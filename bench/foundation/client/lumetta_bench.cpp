/*
 * Times Lumetta's Tick with seven loggers, the monitor for slow sessions and three markers
 * switched on, and counts its allocations. Configure comes first, then the markers start, then one
 * frame passes, and only then does the loop begin.
 */
#include <benchmark/benchmark.h>

#include "../../engine/core/allocations.h"
#include "engine/core/frame.h"
#include "foundation/client/lumetta/lumetta.h"

namespace {

// What measuring adds to each frame, with seven values for three markers at once.
void MeasuredFrame(benchmark::State& state) {
  configuration::LumettaConfiguration settings{.Enabled = true};
  auto& loggers = settings.Loggers;
  for (auto* logger : {&loggers.FrameRateLogger, &loggers.FrameTimeLogger, &loggers.NativeMemoryLogger,
                       &loggers.SegmentedUpdateTimeLogger, &loggers.SegmentedRenderTimeLogger,
                       &loggers.SegmentedOtherTimeLogger, &loggers.SegmentedIdleTimeLogger})
    *logger = {.Enabled = true, .FrameTimeTargetPercentage = 0.25f};
  settings.Subsystems.SlowSessionMonitor = {.Enabled = true, .SlowSessionInterval = 0.05f};
  foundation::Lumetta lumetta;
  lumetta.Configure(settings);
  for (const char* marker : {"Tour1", "ShopView", "Diag-ShopScroll"}) lumetta.StartMarker(marker);
  // The frame steps once, before the loop, so the loop pays for Tick alone.
  core::Frame::Step(1.0 / 60, 10);
  const int64_t before = Allocations();
  for (auto _ : state) lumetta.Tick();
  // Divided by hand, so this is a plain average: 300 allocations in 100 ticks show as 3.
  state.counters["allocations"] = double(Allocations() - before) / double(state.iterations());
}
BENCHMARK(MeasuredFrame);

}  // namespace
