/*
 * Times parsing, writing and finding members, all on the same generated text. The first caller
 * builds that text and the others reuse it. The benchmarks that write or search parse it before
 * their timed loop, so parsing counts in one of them alone.
 */
#include <benchmark/benchmark.h>

#include "engine/core/json.h"

namespace {

// The shape of a shop's answer: 1,000 offers, about 150 kB.
const std::string& Answer() {
  static const std::string text = [] {
    json::Value offers = json::Object();
    for (int i = 0; i < 1000; ++i)
      offers.Set(
          "offer" + std::to_string(i),
          json::Object({{"id", i},
                        {"title", "Gold bag of the week"},
                        {"price", i + 0.99},
                        {"isNew", i % 2 == 0},
                        {"prizes", json::Array({json::Object({{"kind", "gems"}, {"amount", 25 * i}})})}}));
    return json::Write(offers);
  }();
  return text;
}

void Parse(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(json::Parse(Answer()));
  state.SetBytesProcessed(state.iterations() * Answer().size());
}
BENCHMARK(Parse);

void Write(benchmark::State& state) {
  const json::Value answer = json::Parse(Answer());
  for (auto _ : state) benchmark::DoNotOptimize(json::Write(answer));
  // Takes the length of the parsed text for the length written.
  state.SetBytesProcessed(state.iterations() * Answer().size());
}
BENCHMARK(Write);

void FindAmongAThousand(benchmark::State& state) {
  const json::Value answer = json::Parse(Answer());
  for (auto _ : state) benchmark::DoNotOptimize(answer.Find("offer777"));
}
BENCHMARK(FindAmongAThousand);

void FindAmongFive(benchmark::State& state) {
  const json::Value answer = json::Parse(Answer());
  // Refers into `answer`, which must therefore live as long. This offer has five members, and the
  // one sought is the last in the list it was made from.
  const json::Value& offer = answer["offer777"];
  for (auto _ : state) benchmark::DoNotOptimize(offer.Find("prizes"));
}
BENCHMARK(FindAmongFive);

}  // namespace
