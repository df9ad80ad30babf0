/*
 * Loads a list of bundles one after another and completes a single result: true after the last,
 * false on Cancel. A failure leaves the result open, so that Retry can go on from the same bundle.
 * A growing attempt number makes an earlier load give up when it resumes.
 */
#include "assets/factories/downloader.h"

#include "assets/bundles/asset_bundle_library.h"

namespace assets {

Downloader::Downloader(std::span<const std::string> bundleNames, std::shared_ptr<IAssetBundleLibrary> library)
    : _library(std::move(library)) {
  for (const std::string& name : bundleNames) {
    // An unpublished bundle fails when its turn comes.
    const bool isKnown = _library->HasBundleDefinition(name);
    const auto need = isKnown ? _library->WillNeedLoad(name) : IAssetBundleLibrary::Need{.NeedsLoad = true};
    if (!need.NeedsLoad) continue;
    _willNeedDownload |= !isKnown || _library->WillNeedDownload(name);
    _toDownload.push_back({name, need.Size});
    _totalSize += need.Size;
  }
}

core::Task<bool> Downloader::StartDownload() {
  const core::Task<bool> result = Result();
  // A call during a running attempt just shares its result.
  if (_attempt == 0 || _hasFailed) Retry();
  return result;
}

void Downloader::Retry() {
  if (Result().IsEnded()) return;
  StopCurrent();
  Load(_attempt).Forget();
}

void Downloader::Cancel() {
  if (Result().IsEnded()) return;
  StopCurrent();
  _result.Complete(false);
}

// The number goes up before the download is cancelled, so that the old Load, once resumed, finds 2
// instead of its 1 and leaves the index and bytes alone.
void Downloader::StopCurrent() {
  const bool hasBegun = _attempt++ > 0;  // tells the old attempt that it is over
  _hasFailed = false;
  if (hasBegun && _currentIndex < _toDownload.size() && _toDownload[_currentIndex].size > 0)
    _library->CancelAssetBundleDownload(_toDownload[_currentIndex].name);
}

core::Task<> Downloader::Load(int attempt) {
  while (_currentIndex < _toDownload.size()) {
    const Bundle& bundle = _toDownload[_currentIndex];
    const auto wrapper = co_await _library->LoadAssetBundle(bundle.name, BundleLoadIntent::ByDemand);
    if (attempt != _attempt) co_return;
    if (!wrapper) {
      // Set before DownloadFailed, so that a handler can call StartDownload and get a new attempt.
      _hasFailed = true;
      DownloadFailed();
      co_return;
    }
    _loadedBytes += bundle.size;
    ++_currentIndex;
  }
  _result.Complete(true);
}

// With sizes 100 and 50, the first loaded and 20 bytes of the second received, this gives 120.
uint64_t Downloader::DownloadedBytes() const {
  if (_currentIndex == _toDownload.size() || _toDownload[_currentIndex].size == 0) return _loadedBytes;
  return _loadedBytes + _library->GetDownloadStats(_toDownload[_currentIndex].name).BytesDownloaded;
}

}  // namespace assets
