#include <benchmark/benchmark.h>

#include "metagame/model/metagame_config_collection.h"

using namespace metagame;

namespace {

// Players wait for it at every login. It may take 20 ms.
void BuildCollection(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(MetagameConfigCollection::Offline());
}
BENCHMARK(BuildCollection)->Unit(benchmark::kMillisecond);

}  // namespace
