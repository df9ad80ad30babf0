#pragma once

#include "assets/factories/asset_promise.h"
#include "metagame/model/asset.h"

namespace assets {

// Loads the look that operators choose for a tournament, an offer or a season: a record in a bundle, or the
// game's own look if that isn't available.
//
//   _look = loader.LoadAssets<TournamentAssets>(tournament.Asset, "DefaultTournamentAssets");
class AssetLoader : public core::Object {
 public:
  explicit AssetLoader(std::shared_ptr<IAssetBundleLibrary> library) : _library(std::move(library)) {}

  bool BundleExists(const metagame::Asset& asset) const {
    return _library->HasBundleDefinition(asset.Bundle);
  }
  // Returns false if the assets aren't loaded yet, and starts to load them. Unknown bundles count as loaded,
  // as the default replaces them.
  bool AreAssetsLoaded(const metagame::Asset& asset);

  // The promise always completes. The default is a record in the built-in bundle BundleViewObjects.
  template <class T>
  typename AssetPromise<const T>::Pointer LoadAssets(const metagame::Asset& asset, std::string defaultName) {
    auto promise = std::make_shared<AssetPromise<const T>>(asset.Bundle, asset.Name, _library);
    promise->SetDefault([library = _library, name = std::move(defaultName)] {
      return library->BundleViewObjects()->LoadAsset<T>(name);
    });
    Load(asset).Then([promise, self = core::Ref<AssetLoader>(this)](const BundleTask& loaded) {
      const auto bundle = loaded.Get();
      const auto found = bundle ? bundle->template LoadAsset<T>(promise->AssetName) : nullptr;
      if (bundle && !found && self) self->ReportMissing(*bundle, promise->AssetName);
      promise->Complete(found ? found : promise->Default());
    });
    return promise;
  }

  // Returns the asset from a loaded bundle, else the fallback from the same bundle, else null.
  template <class T>
  static std::shared_ptr<const T> LoadAsset(const metagame::Asset& asset, AssetBundleWrapper& bundle,
                                            std::string_view fallback = {}) {
    const bool isThere = !asset.Name.empty() && bundle.ContainsAsset(asset.Name);
    return bundle.LoadAsset<T>(isThere ? std::string_view(asset.Name) : fallback);
  }

 private:
  BundleTask Load(const metagame::Asset& asset);  // null if there is nothing to load
  void ReportMissing(const AssetBundleWrapper& bundle, const std::string& assetName);

  const std::shared_ptr<IAssetBundleLibrary> _library;
  std::set<std::pair<std::string, std::string>> _reportedMissingCustomizations;
};

}  // namespace assets
