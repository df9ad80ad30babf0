#pragma once

#include <benchmark/benchmark.h>

#include "../../engine/core/allocations.h"
#include "engine/core/frame.h"
#include "engine/render/screen.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/sample_services.h"

// A seasoned player's screens. Once they are open, they should allocate nothing: the few allocations are
// those of the session's other threads.
struct ScreensBench {
  ScreensBench() {
    render::Screen::SetResolution(540, 1170);
    ui::art::ProvideIcons();
    ui::Localization::SetPreferredLanguageAsync("en").Forget();
    services = ui::SampleServices();
  }
  ~ScreensBench() { services->Wireframe->Destroy(); }

  static void Measure(benchmark::State& state, const auto& work) {
    const int64_t before = Allocations();
    for (auto _ : state) work();
    state.counters["allocations"] =
        benchmark::Counter(double(Allocations() - before), benchmark::Counter::kAvgIterations);
  }

  std::shared_ptr<ui::ClientServices> services;
};
