#include <benchmark/benchmark.h>

#include "metagame/model/metagame_config_collection.h"

namespace {

// All documents, as every login reads them. Must take less than 20 ms, because players wait for it.
void BuildTheWholeCollection(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(metagame::MetagameConfigCollection::Offline());
}
BENCHMARK(BuildTheWholeCollection)->Unit(benchmark::kMillisecond);

}  // namespace
