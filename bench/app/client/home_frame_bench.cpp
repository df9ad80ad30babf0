#include "screens_bench.h"
#include "ui/screens/screen_list.h"

namespace {

// The home screen while nobody touches it. It makes nothing anew: the few allocations are those of the back end in
// this process, and of the session's talk with it.
void HomeFrame(benchmark::State& state) {
  const ScreensBench screens;
  screens.services->Wireframe->PresentViewController(
      ui::MainHubScreens.Screens.front().Make(screens.services));
  const auto step = [] {
    core::Frame::Step(1.0 / 60);
    render::Screen::Draw();
  };
  for (int i = 0; i < 300; ++i) step();
  ScreensBench::Measure(state, step);
}
BENCHMARK(HomeFrame)->Unit(benchmark::kMillisecond);

}  // namespace
