#include "assets/factories/asset_loader.h"

#include "engine/core/log.h"

namespace assets {

bool AssetLoader::AreAssetsLoaded(const metagame::Asset& asset) {
  if (!BundleExists(asset) || !_library->WillNeedLoad(asset.Bundle).NeedsLoad) return true;
  _library->LoadAssetBundle(asset.Bundle, BundleLoadIntent::ByDemand).Forget();
  return false;
}

BundleTask AssetLoader::Load(const metagame::Asset& asset) {
  if (asset.Empty()) return BundleTask::Completed();
  if (!BundleExists(asset)) {
    logging::Error("Attempt to load undefined Asset: " + asset.Name + " - " + asset.Bundle);
    return BundleTask::Completed();
  }
  return _library->LoadAssetBundle(asset.Bundle, BundleLoadIntent::ByDemand);
}

// Reports assets of the wrong type only. Missing ones are fine: operators may leave the look to the game.
void AssetLoader::ReportMissing(const AssetBundleWrapper& bundle, const std::string& assetName) {
  const bool isNew = _reportedMissingCustomizations.emplace(bundle.BundleName(), assetName).second;
  if (isNew && bundle.ContainsAsset(assetName))
    logging::Error("Asset found but of the wrong type: " + assetName + " - " + bundle.BundleName());
}

}  // namespace assets
