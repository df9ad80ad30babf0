#pragma once

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_library_factory.h"
#include "assets/bundles/async_loader.h"
#include "configuration/runtime_configuration.h"

namespace assets {

// Loads the essential bundles that come with the game, without a back end.
inline std::shared_ptr<IAssetBundleLibrary> LoadShippedBundles() {
  const auto library = AssetBundleLibraryFactory::Create(
      core::Make<AsyncLoader>(),
      {.Content = "content",
       .Configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>()});
  core::RunUntilEnded(library->LoadEssentials());
  return library;
}

}  // namespace assets
