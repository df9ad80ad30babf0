#pragma once

#include "assets/bundles/asset_bundle_library.h"

namespace assets {

// The library downloads nothing while an instance is alive, so that a match has the network for itself. There
// may be several: a rematch begins before the last match is gone.
class DownloadPause {
 public:
  explicit DownloadPause(std::shared_ptr<IAssetBundleLibrary> library) : _library(std::move(library)) {
    if (_library->_downloadPauses++ == 0) _library->AllowQueuedDownloads(false);
  }
  ~DownloadPause() {
    if (--_library->_downloadPauses == 0) _library->AllowQueuedDownloads(true);
  }
  DownloadPause(const DownloadPause&) = delete;
  DownloadPause& operator=(const DownloadPause&) = delete;

 private:
  const std::shared_ptr<IAssetBundleLibrary> _library;
};

}  // namespace assets
