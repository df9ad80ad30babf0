#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "screens_bench.h"
#include "ui/screens/screen_list.h"

namespace {

// The home screen while nobody touches it. It allocates nothing itself: the few allocations are those of the
// back end in this process, and of the session's requests to it.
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

// Includes the graphics driver's work. `blur` is 0 without blur, 1 with depth of field, 2 with the tilt shift
// as well.
void DrawnHomeFrame(benchmark::State& state) {
  render::Device device({.title = "bench"});
  const ScreensBench screens;
  const core::Connection blurs =
      render::Camera::AnyBeforeCulling().Add([level = state.range(0)](render::Camera& camera) {
        camera.post.dof.enabled &= level > 0;
        camera.post.tiltShift.enabled &= level > 1;
      });
  screens.services->Wireframe->PresentViewController(
      ui::MainHubScreens.Screens.front().Make(screens.services));
  const auto step = [] {
    core::Frame::Step(1.0 / 60);
    render::Screen::Draw();
    render::Screen::Picture().Read();  // waits until it is drawn
  };
  for (int i = 0; i < 60; ++i) step();
  for (auto _ : state) step();
}
BENCHMARK(DrawnHomeFrame)->ArgName("blur")->DenseRange(0, 2)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
