#pragma once

#include "assets/factories/downloader.h"
#include "engine/core/enumeration.h"

namespace assets {

class AssetBundleWrapper;

ENUM(RemoteBundleLoadFailure, int32_t, LoadFailed, DownloadFailed, DownloadCancelled)

// A feature whose art comes when players first need it: an event, a minigame, a kind of offers.
//
//   if (co_await _clubSlam->LoadBundleAsync()) ...               // unseen
//   if (co_await ui::DownloadBehindPopup(this, *_clubSlam)) ...  // on a screen
class RemoteBundleAssetsFactory : public core::Object {
 public:
  core::Event<> AssetsReady, DownloadFailed, DownloadCancelled;

  // The feature's own bundle comes first.
  RemoteBundleAssetsFactory(std::shared_ptr<IAssetBundleLibrary> library,
                            std::vector<std::string> bundleNames);
  ~RemoteBundleAssetsFactory() override;

  const std::string& AssetBundleName() const { return _bundleNames.front(); }
  std::shared_ptr<AssetBundleWrapper> AssetBundle() const;  // null: not loaded
  bool IsBundleDownloaded() const;                          // and loaded, with all others
  bool IsDownloadOngoing() const { return _bundleDownloader != nullptr; }

  // One of the events tells how it ends. Asked again, it joins what runs; after a failure it goes on.
  void DownloadAssetBundle();
  // The same for those who wait: false when it can't be had now.
  core::Task<bool> LoadBundleAsync(core::CancelToken cancellationToken = {});
  RemoteBundleLoadFailure Failure() const { return _failure; }  // why it was false, the last time
  // Null: there is nothing to do, or it hasn't begun.
  const std::shared_ptr<Downloader>& BundleDownloader() const { return _bundleDownloader; }
  void Unload();

 private:
  void OnFailed();
  void OnEnded(bool isReady);
  void Answer(bool isReady);

  const std::shared_ptr<IAssetBundleLibrary> _library;
  const std::vector<std::string> _bundleNames;
  std::shared_ptr<Downloader> _bundleDownloader;
  std::vector<core::CompletionSource<bool>> _waiting;
  RemoteBundleLoadFailure _failure = RemoteBundleLoadFailure::LoadFailed;
};

}  // namespace assets
