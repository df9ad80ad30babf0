/*
 * Loads a fixed list of bundles through one shared Downloader and tells both waiting callers and
 * event listeners how it went. LoadBundleAsync() queues a waiter and calls DownloadAssetBundle();
 * OnFailed() and OnEnded() then answer the queue and raise an event. A failure keeps the
 * downloader, so the next call continues with it, while OnEnded() drops it.
 */
#include "assets/factories/remote_bundle_assets_factory.h"

#include "assets/bundles/asset_bundle_library.h"

namespace assets {

RemoteBundleAssetsFactory::RemoteBundleAssetsFactory(std::shared_ptr<IAssetBundleLibrary> library,
                                                     std::vector<std::string> bundleNames)
    : _library(std::move(library)), _bundleNames(std::move(bundleNames)) {}

RemoteBundleAssetsFactory::~RemoteBundleAssetsFactory() = default;

std::shared_ptr<AssetBundleWrapper> RemoteBundleAssetsFactory::AssetBundle() const {
  return _library->GetLoadedAssetBundleWrapper(AssetBundleName());
}

bool RemoteBundleAssetsFactory::IsBundleDownloaded() const {
  return std::ranges::all_of(_bundleNames, [this](const std::string& name) {
    return _library->GetLoadedAssetBundleWrapper(name) != nullptr;
  });
}

void RemoteBundleAssetsFactory::DownloadAssetBundle() {
  if (IsBundleDownloaded() && !_bundleDownloader) return OnEnded(true);
  const bool isNew = !_bundleDownloader;
  if (isNew) {
    _bundleDownloader = core::Make<Downloader>(_bundleNames, _library);
    _bundleDownloader->DownloadFailed.Add<&RemoteBundleAssetsFactory::OnFailed>(this);
  }
  // The copy keeps the downloader alive during the call, in case OnEnded() clears the member
  // meanwhile. Only the call that created it listens for the end, so joined calls don't report it
  // twice.
  const core::Task<bool> result = std::shared_ptr(_bundleDownloader)->StartDownload();
  if (isNew) result.Then(this, [this](const core::Task<bool>& ended) { OnEnded(ended.Get()); });
}

core::Task<bool> RemoteBundleAssetsFactory::LoadBundleAsync(core::CancelToken cancellationToken) {
  core::CompletionSource<bool> ready;
  // The token goes to this wait alone, not to the download.
  ready.CancelWith(cancellationToken);
  const core::Task<bool> task = ready.GetTask();
  // Queued before the start, because DownloadAssetBundle() answers at once if everything is
  // loaded.
  _waiting.push_back(std::move(ready));
  DownloadAssetBundle();
  return task;
}

void RemoteBundleAssetsFactory::Unload() {
  for (const std::string& name : _bundleNames)
    if (const auto bundle = _library->GetLoadedAssetBundleWrapper(name)) bundle->Unload();
}

void RemoteBundleAssetsFactory::OnFailed() {
  // Answering can run code that destroys this object, so `self` is checked before the event.
  const core::Ref<RemoteBundleAssetsFactory> self = this;
  _failure = _bundleDownloader->WillNeedDownload() ? RemoteBundleLoadFailure::DownloadFailed
                                                   : RemoteBundleLoadFailure::LoadFailed;
  Answer(false);
  if (self) DownloadFailed();
}

void RemoteBundleAssetsFactory::OnEnded(bool isReady) {
  const core::Ref<RemoteBundleAssetsFactory> self = this;
  // Cleared before the answers, so that a waiter who asks again gets a fresh start.
  _bundleDownloader = nullptr;
  if (!isReady) _failure = RemoteBundleLoadFailure::DownloadCancelled;
  Answer(isReady);
  if (self) isReady ? AssetsReady() : DownloadCancelled();
}

void RemoteBundleAssetsFactory::Answer(bool isReady) {
  // The list is emptied first, so a new LoadBundleAsync() call made by a waiter doesn't disturb
  // this loop.
  for (const auto& waiting : std::exchange(_waiting, {})) waiting.Complete(isReady);
}

}  // namespace assets
