#pragma once

#include "assets/bundles/asset_bundle_state.h"
#include "configuration/download_settings.h"
#include "engine/core/ordered_map.h"

namespace assets {

class BundleCache;

// Deletes downloaded bundles that nobody needs any more, as far as operators allow it.
class RemoteBundlesCleaner {
 public:
  using States = core::OrderedMap<std::string, std::shared_ptr<AssetBundleState>>;  // by the bundle's name

  RemoteBundlesCleaner(std::shared_ptr<BundleCache> cache,
                       configuration::DeleteBundlesConfiguration cleanerData);

  bool UseNewCacheName() const { return _cleanerData.UseNewCacheName; }
  void OnAssetbundleRequested(const AssetBundleInfo& bundle);
  void DeleteOldVersions(const AssetBundleInfo& bundle);
  // Deletes bundles with cache names of the old form. Does so only once on each installation.
  void DeleteDeprecatedBundles(const States& remoteBundles);
  // Runs once a day. Deletes bundles that weren't requested on as many days as operators set.
  void ValidateRemoteBundlesAndDeleteIfNecessary(const States& remoteBundles);

 private:
  void ClearBundleCache(const std::string& cacheName, const States& remoteBundles);

  const std::shared_ptr<BundleCache> _cache;
  const configuration::DeleteBundlesConfiguration _cleanerData;
  std::set<std::string, std::less<>> _requested;  // bundles that this run has requested
};

}  // namespace assets
