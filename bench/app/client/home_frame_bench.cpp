#include <benchmark/benchmark.h>

#include "../../engine/core/allocations.h"
#include "engine/core/frame.h"
#include "engine/render/screen.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/sample_services.h"
#include "ui/screens/screen_list.h"

namespace {

// The home screen while nobody touches it.
void HomeFrame(benchmark::State& state) {
  render::Screen::SetResolution(540, 1170);
  ui::art::ProvideIcons();
  ui::Localization::SetPreferredLanguageAsync("en").Forget();
  const auto services = ui::SampleServices();
  services->Wireframe->PresentViewController(ui::MainHubScreens.Screens.front().Make(services));
  const auto step = [] {
    core::Frame::Step(1.0 / 60);
    render::Screen::Draw();
  };
  for (int i = 0; i < 300; ++i) step();
  const int64_t before = Allocations();
  for (auto _ : state) step();
  state.counters["allocations"] =
      benchmark::Counter(double(Allocations() - before), benchmark::Counter::kAvgIterations);
  services->Wireframe->Destroy();
}
BENCHMARK(HomeFrame)->Unit(benchmark::kMillisecond);

}  // namespace
