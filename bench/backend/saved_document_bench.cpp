/*
 * Times saving a document, the next change after it and the check that the services hold the new
 * content. It works on a copy of the content in a temporary folder, so the real documents stay
 * untouched.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include "backend/services.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"

namespace backend {
namespace {

// Operators save a document while people play. Everybody waits until the back end has checked it.
void SavedDocument(benchmark::State& state) {
  const auto folder = std::filesystem::temp_directory_path() / ("saved_document." + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  std::filesystem::copy(core::Folders::Content() / "metagame", folder / "metagame");
  {
    Services services(folder, folder / "metagame", "bench");
    const auto file = folder / "metagame" / "packs.json";
    json::Value packs = json::ParseFile(file);
    int32_t price = 100;
    for (auto _ : state) {
      // The price rises with each iteration, 101, 102 and so on, so that every save really differs
      // from the last.
      packs.Set("nameChange", json::Object({{"freeQuantity", 1}, {"hardCurrency", ++price}}));
      core::ReplaceFile(file, json::Write(packs));
      services.Change([] { return true; });
      if (services.documents.Content("packs") != packs) state.SkipWithError("the document wasn't taken over");
    }
  }
  std::filesystem::remove_all(folder);
}
BENCHMARK(SavedDocument)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace backend
