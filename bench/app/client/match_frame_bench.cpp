#include <benchmark/benchmark.h>

#include "app/client/played_match.h"
#include "engine/core/frame.h"
#include "engine/input/input.h"
#include "engine/render/device.h"
#include "engine/render/screen.h"
#include "foundation/client/quality_wrapper.h"

namespace {

// A frame of a whole match on the player's device, including the match's server, but without the graphics
// driver's work.
void MatchFrame(benchmark::State& state) {
  render::Screen::SetResolution(540, 1170);
  input::Input::Start();
  input::Input::ReportScreen({540, 1170}, 221);
  std::optional<app::PlayedMatch> match;
  for (auto _ : state) {
    if (!match || match->HasEnded()) {
      state.PauseTiming();
      match.emplace(app::PlayedMatchOptions{.Seed = 6, .PlaysItself = true});
      core::Frame::Step(1.0 / 60, 10);
      state.ResumeTiming();
    }
    core::Frame::Step(1.0 / 60);
    render::Screen::Draw();
  }
}
BENCHMARK(MatchFrame)->Unit(benchmark::kMillisecond);

// The same with the drawing, at each quality level and resolution. The built-in tiers of devices are based on
// this.
void DrawnMatchFrame(benchmark::State& state) {
  render::Device device({.title = "bench"});
  foundation::QualityWrapper::Give(int32_t(state.range(0)));
  const float share = configuration::ResolutionSettings().GetMultiplier(int32_t(state.range(1)));
  render::Screen::SetResolution(int(540 * share), int(1170 * share), int(state.range(2)));
  input::Input::Start();
  input::Input::ReportScreen({540, 1170}, 221);
  app::PlayedMatch match({.Seed = 6, .PlaysItself = true});
  const auto frame = [] {
    core::Frame::Step(1.0 / 30);
    render::Screen::Draw();
    render::Screen::Picture().Read();  // waits until it is drawn
  };
  for (int i = 0; i < 150; ++i) frame();
  for (auto _ : state) frame();
}
BENCHMARK(DrawnMatchFrame)
    ->Unit(benchmark::kMillisecond)
    ->ArgNames({"quality", "resolution", "samples"})
    ->ArgsProduct({{0, 1, 2}, {0, 3}, {1, 4}})
    ->Iterations(150)
    ->UseRealTime();

}  // namespace
