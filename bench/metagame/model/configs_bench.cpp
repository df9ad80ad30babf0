#include <benchmark/benchmark.h>

#include "metagame/model/metagame_config_collection.h"

namespace {

// All documents, as every login reads them. Players wait for it: under 20 ms.
void BuildTheWholeCollection(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(metagame::MetagameConfigCollection::Offline());
}
BENCHMARK(BuildTheWholeCollection)->Unit(benchmark::kMillisecond);

}  // namespace
