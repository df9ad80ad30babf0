#pragma once

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/bundle_cache.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace assets {

// Fetches bundles, as many at once and as often as operators allow. Those that failed wait behind the others for
// their next try. What the cache holds comes from there at once.
class AssetBundleDownloadQueue : public core::Object {
 public:
  AssetBundleDownloadQueue(std::shared_ptr<BundleCache> cache,
                           std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
      : _cache(std::move(cache)), _configuration(std::move(configuration)) {}

  // Fails with an AssetBundleNetworkException only.
  BundleTask DownloadBundle(std::string url, std::shared_ptr<const AssetBundleState> state,
                            core::CancelToken cancelDownloadToken, bool skipQueuePosition);
  bool SetBundleToFirstInQueue(std::string_view bundleName);  // false: it doesn't wait there
  void StopAllDownloads();  // they go on, or begin anew, with RestartDownloads
  void RestartDownloads();

  // How many bytes have come; none unless the bundle is being downloaded or waits for it.
  std::optional<uint64_t> Progress(std::string_view bundleName) const;

  core::Event<const AssetBundleDownload&> BundleDownloaded;
  core::Event<const AssetBundleDownload&, const std::exception&> BundleDownloadError;

 private:
  struct Download;

  void StartDownloads();
  core::Task<> Run(std::shared_ptr<Download> download);
  BundleTask Fetch(std::shared_ptr<Download> download, core::CancelToken stop);
  std::shared_ptr<AssetBundleWrapper> Open(const AssetBundleInfo& info, const std::string& content) const;
  std::shared_ptr<AssetBundleWrapper> OpenCached(const AssetBundleInfo& info);

  const std::shared_ptr<BundleCache> _cache;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  std::deque<std::shared_ptr<Download>> _bundlesWaitingToDownload;
  std::vector<std::shared_ptr<Download>> _bundlesDownloading;
  bool _paused = false;
};

}  // namespace assets
