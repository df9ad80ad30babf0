#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"

namespace assets {

class IAssetBundleLibrary;

// Has several bundles ready, one after the other, for those who show how far that is. A bundle that can't be had
// holds up the rest until somebody tries again or gives up.
class Downloader : public core::Object {
 public:
  core::Event<> DownloadFailed;

  Downloader(std::span<const std::string> bundleNames, std::shared_ptr<IAssetBundleLibrary> library);

  core::Task<bool> StartDownload();                                // or tries again after a failure
  core::Task<bool> Result() const { return _result.GetTask(); }  // true: all are there, false: cancelled
  void Retry();  // also while it runs
  void Cancel();

  bool HasFailed() const { return _hasFailed; }  // and waits
  bool WillNeedDownload() const { return _willNeedDownload; }
  uint64_t TotalSize() const { return _totalSize; }
  uint64_t DownloadedBytes() const;

 private:
  struct Bundle {
    std::string name;
    uint64_t size = 0;  // 0: it doesn't come from the storage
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
