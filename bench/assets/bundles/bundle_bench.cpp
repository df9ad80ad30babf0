/*
 * Times two uses of the asset bundle library: loading the essentials into a new library, and
 * asking for a bundle after that load. Both create the library in the same way, from the content
 * folder and with the release configuration.
 */
#include <benchmark/benchmark.h>

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_library_factory.h"
#include "assets/bundles/async_loader.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"

namespace {

std::shared_ptr<assets::IAssetBundleLibrary> CreateLibrary() {
  return assets::AssetBundleLibraryFactory::Create(
      core::Make<assets::AsyncLoader>(),
      {.Content = core::Folders::Content(),
       .Configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>()});
}

// Loads everything in the content, as a program without a back end does at its start.
void LoadBuiltInBundles(benchmark::State& state) {
  for (auto _ : state) {
    // A new one in each iteration, so its creation is timed along with the load.
    const auto library = CreateLibrary();
    benchmark::DoNotOptimize(core::RunUntilEnded(library->LoadEssentials()));
  }
}
BENCHMARK(LoadBuiltInBundles)->Unit(benchmark::kMillisecond);

void AskForALoadedBundle(benchmark::State& state) {
  const auto library = CreateLibrary();
  // Done before the timed loop, which then holds the lookup alone.
  core::RunUntilEnded(library->LoadEssentials());
  for (auto _ : state)
    benchmark::DoNotOptimize(library->GetLoadedAssetBundleWrapper("fontassetbundle.unity3d"));
}
BENCHMARK(AskForALoadedBundle);

}  // namespace
