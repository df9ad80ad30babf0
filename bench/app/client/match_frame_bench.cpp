#include <benchmark/benchmark.h>

#include "app/client/played_match.h"
#include "engine/core/frame.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"

namespace {

// A frame of a whole match on the player's device, its server included, but for what the graphics driver does.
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

}  // namespace
