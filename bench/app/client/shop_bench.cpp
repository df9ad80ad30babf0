/*
 * Measures scrolling the shop's list from its start to its end and back, with the allocations that
 * takes. The shop opens as a tab of the hub and gets 300 frames to build itself. Two unmeasured
 * scrolls follow, so that work needed only on the first pass stays out of the result.
 */
#include "engine/core/scene_object.h"
#include "engine/ui/recycling_list.h"
#include "screens_bench.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/shop/shop.h"

namespace {

// Scrolls down and up the whole shop, once its sections exist.
void ShopScroll(benchmark::State& state) {
  const ScreensBench screens;
  const ui::Services services = screens.services;
  const auto hub =
      std::static_pointer_cast<ui::MainHubViewController>(ui::MainHubScreens.Screens.front().Make(services));
  services->Wireframe->PresentViewController(hub);
  hub->Show(ui::MainHubTab::Shop);
  core::Frame::Step(1.0 / 60, 300);
  ui::RecyclingList& list = *hub->GetViewControllerByType<ui::ShopViewController>()
                                 ->TView()
                                 .GetObject()
                                 .GetInChildren<ui::RecyclingList>();
  const auto scroll = [&] {
    constexpr int steps = 120;
    for (int step = 0; step <= 2 * steps; ++step) {
      // Rises from 0 to 1 and falls back: step 0 gives 0, step 60 gives 0.5, step 120 gives 1 and
      // step 240 gives 0 again.
      const float share = 1 - std::abs(float(step) / steps - 1);
      list.SetPositionAlong(list.End().y * share);
      core::Frame::Step(0);  // no time passes, so the session does no work of its own
    }
  };
  scroll();
  scroll();
  ScreensBench::Measure(state, scroll);
}
BENCHMARK(ShopScroll)->Unit(benchmark::kMillisecond);

}  // namespace
