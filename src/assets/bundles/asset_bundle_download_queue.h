#pragma once

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/bundle_cache.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace assets {

// Downloads bundles. Operators limit how many run at once and how often each is tried. Failed ones go to the
// end of the queue. Bundles in the cache are returned at once.
class AssetBundleDownloadQueue : public core::Object {
 public:
  AssetBundleDownloadQueue(std::shared_ptr<BundleCache> cache,
                           std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
      : _cache(std::move(cache)), _configuration(std::move(configuration)) {}

  // Fails with an AssetBundleNetworkException only.
  BundleTask DownloadBundle(std::string url, std::shared_ptr<const AssetBundleState> state,
                            core::CancelToken cancelDownloadToken, bool skipQueuePosition);
  bool SetBundleToFirstInQueue(std::string_view bundleName);  // false if the bundle isn't waiting
  void StopAllDownloads();                                    // RestartDownloads continues or repeats them
  void RestartDownloads();

  // Returns how many bytes have arrived, or nullopt if the bundle is neither being downloaded nor waiting for
  // it.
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
