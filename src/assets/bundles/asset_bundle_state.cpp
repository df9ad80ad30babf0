#include "assets/bundles/asset_bundle_state.h"

namespace assets {

void AssetBundleState::SetLoadTask(BundleTask task, core::CancelSource cancel) {
  _loadTask = std::move(task);
  _cancelLoad = std::move(cancel);
}

void AssetBundleState::SetAssetBundleWrapper(std::shared_ptr<AssetBundleWrapper> assetBundle) {
  AssetBundle = std::move(assetBundle);
  _loadTask = BundleTask::Completed(AssetBundle);
}

void AssetBundleState::CancelDownload() {
  if (auto cancel = std::exchange(_cancelLoad, std::nullopt)) cancel->Cancel();
}

void AssetBundleState::Unload() {
  CancelDownload();
  _loadTask = {};
  if (const auto bundle = std::exchange(AssetBundle, nullptr)) bundle->Unload();
}

}  // namespace assets
