#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"

namespace assets {

class IAssetBundleLibrary;

// Loads several bundles, one after the other, for screens that show the progress. If a bundle isn't
// available, the rest waits for Retry or Cancel.
class Downloader : public core::Object {
 public:
  core::Event<> DownloadFailed;

  Downloader(std::span<const std::string> bundleNames, std::shared_ptr<IAssetBundleLibrary> library);

  core::Task<bool> StartDownload();                              // or retries after a failure
  core::Task<bool> Result() const { return _result.GetTask(); }  // true: all are loaded; false: cancelled
  void Retry();                                                  // also restarts a running download
  void Cancel();

  bool HasFailed() const { return _hasFailed; }  // true: waiting for Retry or Cancel
  bool WillNeedDownload() const { return _willNeedDownload; }
  uint64_t TotalSize() const { return _totalSize; }
  uint64_t DownloadedBytes() const;

 private:
  struct Bundle {
    std::string name;
    uint64_t size = 0;  // 0: not from the storage
  };
  core::Task<> Load(int attempt);
  void StopCurrent();

  const std::shared_ptr<IAssetBundleLibrary> _library;
  std::vector<Bundle> _toDownload;
  size_t _currentIndex = 0;
  uint64_t _totalSize = 0, _loadedBytes = 0;
  bool _willNeedDownload = false, _hasFailed = false;
  int _attempt = 0;  // 0: not yet begun
  core::CompletionSource<bool> _result;
};

}  // namespace assets
