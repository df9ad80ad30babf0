#pragma once

#include "assets/bundles/asset_bundle_state.h"
#include "assets/bundles/download_progress.h"
#include "engine/core/ref.h"

namespace configuration {
struct DeleteBundlesConfiguration;
}

namespace core {
class RunningRoutine;
}

namespace assets {

constexpr double kDownloadPatience = 20;  // seconds without any data

// A download that has ended.
struct AssetBundleDownload {
  std::string Name, Url;
  int64_t StatusCode = 0;
  uint64_t DownloadedBytes = 0;
  float Progress = 0;   // share of the size in the manifest
  double Duration = 0;  // in seconds
  bool IsEssential = false;
  assets::BundleLoadIntent BundleLoadIntent = assets::BundleLoadIntent::Undefined;
};

struct BundleVariant {
  std::string Key;
  int32_t Priority = 0;  // the smallest is preferred
};

inline const BundleVariant kPlainVariant{"unity3d", 999};

// All bundles of the game, by name: the built-in ones, which come with the program, and the remote ones in
// the asset storage. A name without an extension means the active variant. Methods throw a
// BundleNotFoundException for unknown names, unless their comment says otherwise.
class IAssetBundleLibrary {
 public:
  virtual ~IAssetBundleLibrary() = default;

  // Asking for bundles

  // Returns the bundle once it is loaded, or null if it isn't available now.
  virtual BundleTask LoadAssetBundle(std::string_view name, BundleLoadIntent bundleLoadIntent) = 0;
  // Like LoadAssetBundle, but fails with an AssetBundleNetworkException if the bundle isn't available.
  // Cancelling the token ends the waiting, not the download. With `skipQueuePosition`, the bundle is
  // downloaded before all that are waiting, otherwise after them.
  virtual BundleTask LoadAssetBundleAsync(std::string_view name, core::CancelToken cancellationToken,
                                          BundleLoadIntent bundleLoadIntent,
                                          bool skipQueuePosition = true) = 0;
  // Loads the bundles one after the other. Returns them in the same order, with null for unavailable ones.
  virtual core::Task<std::vector<std::shared_ptr<AssetBundleWrapper>>> LoadAssetBundles(
      std::vector<std::string> bundleNames, BundleLoadIntent bundleLoadIntent) = 0;
  // Returns null if the bundle isn't loaded or doesn't exist.
  virtual std::shared_ptr<AssetBundleWrapper> GetLoadedAssetBundleWrapper(std::string_view name) = 0;
  // Returns an asset from a bundle. If that isn't loaded yet, starts to load it and returns the default
  // asset.
  template <class T>
  std::shared_ptr<const T> LoadAssetOrDefault(std::string_view bundleName, std::string_view assetName,
                                              AssetBundleWrapper& defaultWrapper,
                                              std::string_view defaultAssetName) {
    if (const auto bundle = GetLoadedAssetBundleWrapper(bundleName)) return bundle->LoadAsset<T>(assetName);
    LoadAssetBundle(bundleName, BundleLoadIntent::ByDemand).Forget();
    return defaultWrapper.LoadAsset<T>(defaultAssetName);
  }

  struct Need {
    bool NeedsLoad = false;
    uint64_t Size = 0;  // of a remote bundle
  };
  virtual bool HasBundleDefinition(std::string_view bundleName) = 0;
  virtual Need WillNeedLoad(std::string_view name) = 0;
  virtual bool WillNeedDownload(std::string_view name) = 0;
  virtual bool WillAnyBundleNeedDownload(std::span<const std::string> names) = 0;

  // The built-in bundles.
  std::shared_ptr<AssetBundleWrapper> BundleAudioAssets() { return BuiltIn("audioassetbundle.unity3d"); }
  std::shared_ptr<AssetBundleWrapper> BundleViewObjects() { return BuiltIn("viewsassetbundle.unity3d"); }
  std::shared_ptr<AssetBundleWrapper> BundleRudaraCourtObjects() {
    return BuiltIn("rudaracourtsassetbundle.unity3d");
  }
  std::shared_ptr<AssetBundleWrapper> BundleGameplayObjects() {
    return BuiltIn("gameplayassetbundle.unity3d");
  }
  std::shared_ptr<AssetBundleWrapper> BundleGameplayParameters() {
    return BuiltIn("gameplayparametersassetbundle.unity3d");
  }
  std::shared_ptr<AssetBundleWrapper> BundleItemAssets() { return BundleViewObjects(); }
  std::shared_ptr<AssetBundleWrapper> BundleSkinAssets() { return BuiltIn("cosmeticsassetbundle.unity3d"); }
  std::shared_ptr<AssetBundleWrapper> BundleEmojiAssets() { return BuiltIn("emojiassetbundle.unity3d"); }
  std::shared_ptr<AssetBundleWrapper> BundleArenaSharedAssets() {
    return BuiltIn("arenasharedassetbundle.unity3d");
  }
  std::shared_ptr<AssetBundleWrapper> BundleStringSharedAssets() {
    return BuiltIn("stringsharedassetbundle.unity3d");
  }
  std::shared_ptr<AssetBundleWrapper> BundleLoadingScreenFallbackAssets() {
    return BuiltIn("loadingscreenassetbundle.unity3d");
  }

  // Watching and ending downloads

  virtual AssetBundleDownloadState GetDownloadStats(std::string_view bundleName) = 0;
  // Reports in each frame until the download has ended or the listener is gone.
  virtual core::Ref<core::RunningRoutine> SetBundleDownloadProgressListener(
      std::string_view bundleName, core::Ref<IDownloadProgressListener> progressListener) = 0;
  virtual core::Ref<core::RunningRoutine> SetBundleDownloadProgressListenerForMany(
      std::span<const std::string> bundleNames, core::Ref<IDownloadProgressListener> progressListener) = 0;
  virtual void CancelAssetBundleDownload(std::string_view name) = 0;
  // Cancels the download only if the device uses mobile data, which costs the player money.
  virtual void CancelAssetBundleLoadForCarrierInternetReachability(std::string_view name) = 0;
  virtual void AllowQueuedDownloads(bool enabled) = 0;  // false pauses them; for matches, use a DownloadPause

  core::Event<const AssetBundleDownload&> AssetBundleDownloaded;
  core::Event<const AssetBundleDownload&, const std::exception&> AssetBundleDownloadError;
  void ReleaseEvents() {
    AssetBundleDownloaded.Clear();
    AssetBundleDownloadError.Clear();
  }
  virtual uint64_t DownloadedBytes() const = 0;  // since the start, by the manifest's sizes
  virtual bool AllBackgroundDownloadsComplete() const = 0;

  // To be called at the program's start, in this order

  // Loads the built-in bundles.
  virtual core::Task<bool> LoadEssentials(core::CancelToken cancellationToken = {}) = 0;
  virtual bool LoadedEssentials() const = 0;
  // Takes the operators' settings. SetupRemoteAssetBundleCollection needs them.
  virtual void SetupBundleDeletion(const configuration::DeleteBundlesConfiguration& cleanerData) = 0;
  virtual void SetupRemoteAssetBundleCollection(AssetBundleCollection assetBundleCollection) = 0;
  // Deletes bundles whose cache names have the form that earlier versions of the game used.
  virtual void DeleteDeprecatedBundles() = 0;
  // Deletes bundles that the game hasn't asked for in many days.
  virtual void DeleteOldBundles() = 0;
  virtual void SetAllowDownloads(bool value) = 0;  // false also stops running ones
  // Loads the remote bundles that the game needs. Ends when all have been tried; fails if one is unavailable.
  virtual core::Task<> LoadEssentialRemoteBundles() = 0;
  virtual float EssentialRemoteBundlesProgress() const = 0;
  virtual void LoadBundlesInBackground() = 0;  // over Wi-Fi only, one at a time

  // Returns an empty text if there is no storage.
  virtual core::Task<std::string> GetBundlesStorageUrlAsync(core::CancelToken cancellationToken = {}) = 0;
  virtual const std::string& BundleNumber() const = 0;  // of the storage's current set
  // Sets the variants that this player gets, such as "hd". Bundles that lack all of them stay plain.
  virtual void SetActiveVariants(std::vector<BundleVariant> variants) = 0;

 protected:
  virtual std::shared_ptr<AssetBundleWrapper> BuiltIn(std::string_view name) = 0;  // throws if missing

 private:
  friend class DownloadPause;
  int32_t _downloadPauses = 0;
};

}  // namespace assets
