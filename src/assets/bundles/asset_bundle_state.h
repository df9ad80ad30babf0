#pragma once

#include "assets/bundles/asset_bundle_info.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/task.h"

namespace assets {

// Why a bundle is loaded. A larger value replaces a smaller one.
ENUM(BundleLoadIntent, uint8_t, Undefined, Background, ByDemand, Essential, CacheLoad)

using BundleTask = core::Task<std::shared_ptr<AssetBundleWrapper>>;

// What the library knows about one bundle. New manifests that list the bundle keep this object.
class AssetBundleState : public core::Object {
 public:
  explicit AssetBundleState(assets::AssetBundleInfo info) : AssetBundleInfo(std::move(info)) {}

  assets::AssetBundleInfo AssetBundleInfo;
  std::shared_ptr<AssetBundleWrapper> AssetBundle;  // null: not yet loaded

  bool IsLoaded() const { return AssetBundle && AssetBundle->IsLoaded(); }
  bool IsLoading() const { return _loadTask && !_loadTask.IsEnded(); }
  const BundleTask& LoadTask() const { return _loadTask; }  // the latest load, shared by all callers
  assets::BundleLoadIntent BundleLoadIntent() const { return _intent; }

  void SetLoadIntent(assets::BundleLoadIntent loadIntent) { _intent = std::max(_intent, loadIntent); }
  void SetAssetBundleWrapper(std::shared_ptr<AssetBundleWrapper> assetBundle);
  void SetLoadTask(BundleTask task, core::CancelSource cancel);
  void CancelDownload();
  void Unload();

 private:
  BundleTask _loadTask;
  std::optional<core::CancelSource> _cancelLoad;
  assets::BundleLoadIntent _intent = assets::BundleLoadIntent::Undefined;
};

}  // namespace assets
