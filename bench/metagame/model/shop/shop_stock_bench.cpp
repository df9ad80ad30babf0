/*
 * Times how ShopStock takes in a large store document. The document and the configurations are
 * built once, ahead of the loop, so the time covers making a stock, updating it from the parsed
 * JSON and destroying it.
 */
#include <benchmark/benchmark.h>

#include "foundation/time/clock.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/shop_stock.h"

namespace {

// A store of 300 packs, as it arrives after each match. Must take less than 5 ms, because people are playing
// meanwhile.
void ReadALargeStore(benchmark::State& state) {
  json::Value packs = json::Array();
  // The ids are all different, but the priorities repeat from 0 to 6: packs 0 and 7 both have
  // priority 0.
  for (int i = 0; i < 300; ++i)
    packs.Add(json::Object(
        {{"validUntil", "2030-01-01T00:00:00Z"},
         {"id", i},
         {"packInfo",
          json::Object({{"packId", std::to_string(i)},
                        {"buyInfo", json::Object({{"hardCurrency", 10 + i}})},
                        {"reward", json::Object({{"softCurrency", 1000}, {"hardCurrency", 5}})},
                        {"metadata", json::Object({{"nameKey", "name"}, {"priority", i % 7}})}})}}));
  const json::Value store =
      json::Object({{"segmentedPacks", packs}, {"itemPacksValidUntil", "2030-01-01T00:00:00Z"}});
  const auto configs = metagame::MetagameConfigCollection::Offline();
  for (auto _ : state) {
    // A new stock for each iteration, so that Update can't profit from offers it already holds.
    metagame::ShopStock stock({.tours = configs.TourConfig,
                               .products = configs.ShopConfig,
                               .clock = std::make_shared<foundation::SystemClock>(),
                               .isOwnedSkin = [](const std::string&) { return false; }});
    stock.Update(store);
    // Dropped packs would make the update look fast, so any other number of offers is reported as
    // an error.
    if (stock.RemoteOffers.size() != 300) state.SkipWithError("offers are missing");
  }
}
BENCHMARK(ReadALargeStore)->Unit(benchmark::kMillisecond);

}  // namespace
