#include <benchmark/benchmark.h>

#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "platform/analytics/analytics_module.h"

namespace platform {
namespace {

// What an event costs the main thread, including its way to the disk.
void EventWithTenParameters(benchmark::State& state) {
  const auto folder = std::filesystem::temp_directory_path() / "rudara_analytics_bench";
  core::Folders::SetData(folder);
  {
    const auto analytics = core::Make<AnalyticsModule>();
    json::Value parameters = json::Object();
    for (int i = 0; i < 10; ++i) parameters.Set("Parameter" + std::to_string(i), 1234.5 * i);
    for (auto _ : state) analytics->LogEvent("WonPoint", parameters);
  }
  std::filesystem::remove_all(folder);
}
BENCHMARK(EventWithTenParameters);

}  // namespace
}  // namespace platform
