#pragma once

#include "assets/factories/downloader.h"
#include "engine/core/enumeration.h"

namespace assets {

class AssetBundleWrapper;

ENUM(RemoteBundleLoadFailure, int32_t, LoadFailed, DownloadFailed, DownloadCancelled)

// Loads the art of a feature when players first need it: for an event, a minigame, a kind of offer.
//
//   if (co_await _clubSlam->LoadBundleAsync()) ...               // without showing the download
//   if (co_await ui::DownloadBehindPopup(this, *_clubSlam)) ...  // with a popup that shows the download
class RemoteBundleAssetsFactory : public core::Object {
 public:
  core::Event<> AssetsReady, DownloadFailed, DownloadCancelled;

  // `bundleNames` starts with the feature's own bundle.
  RemoteBundleAssetsFactory(std::shared_ptr<IAssetBundleLibrary> library,
                            std::vector<std::string> bundleNames);
  ~RemoteBundleAssetsFactory() override;

  const std::string& AssetBundleName() const { return _bundleNames.front(); }
  std::shared_ptr<AssetBundleWrapper> AssetBundle() const;  // null: not loaded
  bool IsBundleDownloaded() const;                          // true if all bundles are loaded
  bool IsDownloadOngoing() const { return _bundleDownloader != nullptr; }

  // One of the events tells how it ends. Another call joins a running download, or continues after a failure.
  void DownloadAssetBundle();
  // The same for callers that wait. Returns false if the art isn't available now.
  core::Task<bool> LoadBundleAsync(core::CancelToken cancellationToken = {});
  RemoteBundleLoadFailure Failure() const { return _failure; }  // of the last LoadBundleAsync that failed
  // Null if there is nothing to load, or loading hasn't begun.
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
