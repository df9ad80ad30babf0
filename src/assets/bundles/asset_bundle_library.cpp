/*
 * Keeps a state for each known bundle in two sets, built-in and remote, and answers requests by
 * name from them. A request resolves the name to a variant, finds the state and, unless that is
 * loaded or loading, starts a load: remote bundles go through the download queue, built-in ones
 * are read from the sources. Callers asking for the same bundle share its state's load task.
 * LoadEssentials fills the first set and SetupRemoteAssetBundleCollection the second, so names are
 * unknown before that. Coroutines report progress and fill the cache in the background.
 */
#include "assets/bundles/asset_bundle_library.h"

#include "assets/bundles/asset_bundle_download_queue.h"
#include "assets/bundles/asset_bundle_library_factory.h"
#include "assets/bundles/asset_bundle_url_requester.h"
#include "assets/bundles/async_loader.h"
#include "assets/bundles/bundle_sources.h"
#include "assets/bundles/remote_bundles_cleaner.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/routine.h"
#include "engine/core/time.h"
#include "foundation/device/build_info.h"
#include "foundation/tasks/add_cancellation_token.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace assets {
namespace {

using foundation::AddCancellationToken;
using platform::ObservabilityToolsWrapper;
using States = RemoteBundlesCleaner::States;
using StatePtr = std::shared_ptr<AssetBundleState>;
using WrapperPtr = std::shared_ptr<AssetBundleWrapper>;

bool HasSucceeded(const BundleTask& task) { return task.HasSucceeded(); }

// Turns a failed load into null. A cancelled one is expected and leaves no log entry, while other
// errors are logged here because the caller no longer sees them.
BundleTask OrNull(BundleTask task) {
  try {
    co_return co_await task;
  } catch (const core::Cancelled&) {
  } catch (const std::exception& error) {
    logging::Error(error, "A bundle can't be loaded");
  }
  co_return nullptr;
}

class AssetBundleLibrary final : public core::Object, public IAssetBundleLibrary {
 public:
  // Without an address for the bundles, _urlRequester stays null. LoadEssentials then treats the
  // remote bundles of the local content as built-in ones.
  AssetBundleLibrary(std::shared_ptr<AsyncLoader> asyncLoader, AssetBundleLibraryFactory::Settings settings)
      : _asyncLoader(std::move(asyncLoader)), _settings(std::move(settings)) {
    if (!_settings.BundlesUrl.empty())
      _urlRequester = std::make_shared<AssetBundleUrlRequester>(_settings.BundlesUrl, _settings.Platform,
                                                                foundation::BuildInfo::BuildNumber());
    _downloadQueue->BundleDownloaded.Add<&AssetBundleLibrary::OnDownloaded>(this);
    _downloadQueue->BundleDownloadError.Add<&AssetBundleLibrary::OnDownloadError>(this);
  }

  // Asking for bundles

  BundleTask LoadAssetBundle(std::string_view name, BundleLoadIntent bundleLoadIntent) override {
    // LoadAssetBundleAsync is no coroutine, so an unknown name throws right here and not through
    // the task. Failures of the load itself arrive in the task, where OrNull handles them.
    try {
      const BundleTask task = LoadAssetBundleAsync(name, {}, bundleLoadIntent, true);
      // A load that has already succeeded is handed out as it is, which spares another coroutine
      // and lets the caller use the result at once.
      return HasSucceeded(task) ? task : OrNull(task);
    } catch (const BundleNotFoundException& error) {
      logging::Error(error, "A bundle that nobody has was asked for");
      return BundleTask::Completed();
    }
  }

  // Starts a load if none is running, otherwise joins the running one. The intent is passed on in
  // both cases, since DownloadInBackground looks at it to see whether somebody else wants the
  // bundle by now.
  BundleTask LoadAssetBundleAsync(std::string_view name, core::CancelToken cancellationToken,
                                  BundleLoadIntent bundleLoadIntent, bool skipQueuePosition) override {
    const auto [state, isRemote] = Find(name);
    state->SetLoadIntent(bundleLoadIntent);
    if (IsLoaded(*state, isRemote)) {
      if (!skipQueuePosition) Log("[Queue] Bundle " + std::string(name) + " is loaded.");
    } else if (!state->IsLoading()) {
      // This has to set the state's task before LoadTask is read below.
      StartLoad(state, isRemote, skipQueuePosition);
    } else if (isRemote && skipQueuePosition &&
               _downloadQueue->SetBundleToFirstInQueue(state->AssetBundleInfo.Name)) {
      Log("[Queue] Bundle " + std::string(name) + " was already in the queue, will prioritize it.");
    }
    // The token wraps just this caller's view of the shared task, so giving up does not end the
    // load for others. A task that has ended needs no wrapper.
    const BundleTask& task = state->LoadTask();
    return task.IsEnded() ? task : AddCancellationToken::WithCancellationToken(task, cancellationToken);
  }

  // The names are taken by value because the coroutine still reads them after it has been
  // suspended. An unavailable bundle adds null and doesn't stop the rest, as LoadAssetBundle turns
  // its failure into null.
  core::Task<std::vector<WrapperPtr>> LoadAssetBundles(std::vector<std::string> bundleNames,
                                                       BundleLoadIntent bundleLoadIntent) override {
    std::vector<WrapperPtr> bundles;
    for (const std::string& name : bundleNames)
      bundles.push_back(co_await LoadAssetBundle(name, bundleLoadIntent));
    co_return bundles;
  }

  // Uses Lookup and not Find, so unknown names give null instead of an exception. The cleaner
  // still hears of the request, even if the bundle isn't loaded. The cache isn't consulted: a
  // bundle in memory stays usable when its file is gone.
  WrapperPtr GetLoadedAssetBundleWrapper(std::string_view name) override {
    const StatePtr state = Lookup(name).state;
    if (!state) return nullptr;
    _cleaner->OnAssetbundleRequested(state->AssetBundleInfo);
    return state->IsLoaded() ? state->AssetBundle : nullptr;
  }

  // Unlike Find, this doesn't tell the cleaner, so merely asking whether a bundle exists doesn't
  // count as a request for it.
  bool HasBundleDefinition(std::string_view bundleName) override {
    return Lookup(bundleName).state != nullptr;
  }
  // NeedsLoad is about memory, not the cache: a remote bundle that is cached but not loaded gives
  // true along with its full size.
  Need WillNeedLoad(std::string_view name) override {
    const auto [state, isRemote] = Find(name);
    return {!state->IsLoaded(), isRemote ? state->AssetBundleInfo.Size : 0};
  }
  // For a remote bundle the cached file of the current version decides, whether or not it is
  // loaded. A built-in one has no such file, so being loaded decides.
  bool WillNeedDownload(std::string_view name) override {
    const auto [state, isRemote] = Find(name);
    return isRemote ? !_cache->Holds(state->AssetBundleInfo.Cached()) : !state->IsLoaded();
  }
  // Stops at the first bundle that needs a download. An unknown name throws if it comes before
  // that one and goes unnoticed after it.
  bool WillAnyBundleNeedDownload(std::span<const std::string> names) override {
    return std::ranges::any_of(names, [this](const std::string& name) { return WillNeedDownload(name); });
  }

  // Watching and ending downloads

  AssetBundleDownloadState GetDownloadStats(std::string_view bundleName) override {
    return StatsOf(*FindRemote(bundleName));
  }
  // Built-in and unknown names have nothing to download: the listener is told of completion before
  // this returns, and the result is an empty reference.
  core::Ref<core::RunningRoutine> SetBundleDownloadProgressListener(
      std::string_view bundleName, core::Ref<IDownloadProgressListener> progressListener) override {
    const auto [state, isRemote] = Lookup(bundleName);
    if (isRemote) return core::Start(Report(this, state, progressListener));
    progressListener->OnDownloadCompleted();
    return {};
  }
  // Built-in and unknown names are left out, so they don't count in the total. If no remote one
  // remains, the listener is told of completion at once.
  core::Ref<core::RunningRoutine> SetBundleDownloadProgressListenerForMany(
      std::span<const std::string> bundleNames,
      core::Ref<IDownloadProgressListener> progressListener) override {
    std::vector<StatePtr> remote;
    for (const std::string& name : bundleNames)
      if (const auto [state, isRemote] = Lookup(name); isRemote) remote.push_back(state);
    if (!remote.empty()) return core::Start(ReportMany(this, std::move(remote), progressListener));
    progressListener->OnDownloadCompleted();
    return {};
  }
  void CancelAssetBundleDownload(std::string_view name) override { FindRemote(name)->CancelDownload(); }
  void CancelAssetBundleLoadForCarrierInternetReachability(std::string_view name) override {
    if (InternetReachability() == device::Network::Mobile) CancelAssetBundleDownload(name);
  }
  // Changes its own flag and leaves _allowDownloads alone, so ending a hold can't start downloads
  // that SetAllowDownloads has forbidden.
  void AllowQueuedDownloads(bool enabled) override {
    _holdsDownloads = !enabled;
    UpdateDownloads();
  }
  uint64_t DownloadedBytes() const override { return _downloadedBytes; }
  bool AllBackgroundDownloadsComplete() const override { return _allBackgroundDownloadsComplete; }

  // The start

  core::Task<bool> LoadEssentials(core::CancelToken cancellationToken) override {
    // An unreadable list is reported through the result and not as an exception. The sets are
    // cleared only after this step, so they keep their earlier content if it fails.
    try {
      _sources = std::make_shared<BundleSources>(_settings.Content);
    } catch (const core::Error& error) {
      logging::Error(error, "The list of the built-in bundles can't be read");
      ObservabilityToolsWrapper::RecordException(error);
      co_return false;
    }
    _builtInBundles.clear();
    _resolvedNames.clear();
    for (const AssetBundleInfo& bundle : _sources->BuiltIn().assetBundlesInfo) AddBuiltIn(bundle);
    // With no storage to download from, the remote bundles of the local content join the built-in
    // set and are read in the same way.
    if (!_urlRequester)
      for (const AssetBundleInfo& bundle : _sources->Remote().assetBundlesInfo) AddBuiltIn(bundle);

    // Each operation is a pair: the first function reads the records, the second stores them in
    // the state. Both hold shared pointers or copies, so they don't depend on _builtInBundles
    // staying unchanged while the loader works.
    std::vector<AsyncLoader::AsyncOperationData> operations;
    for (const auto& [name, state] : _builtInBundles) {
      auto read = [sources = _sources, bundle = state->AssetBundleInfo] { return sources->Records(bundle); };
      auto keep = [state = state](const core::Task<json::Value>& records) { KeepBuiltIn(*state, records); };
      operations.push_back({std::move(read), std::move(keep)});
    }
    co_await _asyncLoader->LoadAssetBundlesAsync("builtin_essential_asset_bundles_progress",
                                                 std::move(operations));
    // Cancelling is noticed only here, after the loader has finished. The bundles loaded so far
    // are kept, but _loadedEssentials isn't updated.
    cancellationToken.ThrowIfCancelled();
    _loadedEssentials =
        std::ranges::all_of(_builtInBundles, [](const auto& bundle) { return bundle.second->IsLoaded(); });
    co_return _loadedEssentials;
  }
  bool LoadedEssentials() const override { return _loadedEssentials; }

  void SetupBundleDeletion(const configuration::DeleteBundlesConfiguration& cleanerData) override {
    _cleaner = std::make_unique<RemoteBundlesCleaner>(_cache, cleanerData);
  }

  // Replaces the remote set but reuses the states of names that were known before, so their loaded
  // bundles and running loads survive a new manifest. Names missing from it drop out of the set.
  void SetupRemoteAssetBundleCollection(AssetBundleCollection assetBundleCollection) override {
    States bundles;
    uint64_t size = 0;
    for (AssetBundleInfo& bundle : assetBundleCollection.assetBundlesInfo) {
      // Must come before the bundle is stored, as Cached() picks the cache name by this setting.
      bundle.SetUseNewCacheName(_cleaner->UseNewCacheName());
      size += bundle.Size;
      // Copied because the bundle is moved into its state before the name is used as the key.
      const std::string name = bundle.Name;
      const auto known = _remoteBundles.find(name);
      const StatePtr state =
          known == _remoteBundles.end() ? std::make_shared<AssetBundleState>(bundle) : known->second;
      state->AssetBundleInfo = std::move(bundle);
      bundles.Add(name, state);
    }
    _remoteBundles = std::move(bundles);
    _storageUrl = std::move(assetBundleCollection.StorageUrl);
    _resolvedNames.clear();
    // Allows one and a half times the manifest's total plus 16 MiB, which leaves room for older
    // versions beside the current ones: 100 MiB of bundles give a limit of 166 MiB.
    const uint64_t most = size + size / 2 + (16 << 20);
    _cache->SetMaximumSize(most);
    Log("Maximum asset bundle cache size " + std::to_string(most));
  }

  void DeleteDeprecatedBundles() override { _cleaner->DeleteDeprecatedBundles(_remoteBundles); }
  void DeleteOldBundles() override { _cleaner->ValidateRemoteBundlesAndDeleteIfNecessary(_remoteBundles); }

  void SetAllowDownloads(bool value) override {
    _allowDownloads = value;
    // Loops over a copy, so the iteration stays valid even if code that runs on cancelling
    // replaces the set.
    if (!value)
      for (const auto& [name, state] : States(_remoteBundles)) state->CancelDownload();
    UpdateDownloads();
  }

  // Requests all essential bundles without waiting in between and leaves it to the queue to limit
  // how many run at once. The returned task joins the results as judged by Need.
  core::Task<> LoadEssentialRemoteBundles() override {
    std::vector<core::Task<>> loads;
    for (const auto& [name, state] : States(_remoteBundles))
      if (state->AssetBundleInfo.IsEssential)
        loads.push_back(Need(LoadAssetBundleAsync(name, {}, BundleLoadIntent::Essential, true), state));
    return core::WhenAll(std::move(loads));
  }
  // Averages the shares of the essential bundles, so a small one weighs as much as a large one:
  // one loaded and one at a quarter give (1 + 0.25) / 2 = 0.625. A size of 0 counts as no
  // progress, which avoids dividing by it. With no essential bundles the result is 1.
  float EssentialRemoteBundlesProgress() const override {
    float sum = 0, count = 0;
    for (const auto& [name, state] : _remoteBundles) {
      if (!state->AssetBundleInfo.IsEssential) continue;
      const AssetBundleDownloadState stats = StatsOf(*state);
      sum += stats.SizeInBytes
                 ? static_cast<float>(stats.BytesDownloaded) / static_cast<float>(stats.SizeInBytes)
                 : 0;
      ++count;
    }
    return count ? sum / count : 1;
  }
  void LoadBundlesInBackground() override {
    if (_backgroundDownloads) return;
    // Reset before the routine starts, because the routine sets it to true when nothing is left to
    // fetch.
    _allBackgroundDownloadsComplete = false;
    _backgroundDownloads = core::Start(DownloadInBackground(this));
  }

  core::Task<std::string> GetBundlesStorageUrlAsync(core::CancelToken cancellationToken) override {
    if (!_urlRequester) return core::Task<std::string>::Completed("");
    return AddCancellationToken::WithCancellationToken(_urlRequester->GetBundlesStorageUrlAsync(),
                                                       cancellationToken);
  }
  // Returns a reference, so the empty text has to be static to outlive the call.
  const std::string& BundleNumber() const override {
    static const std::string none;
    return _urlRequester ? _urlRequester->BundleNumber() : none;
  }
  // Replaces the whole list, kPlainVariant included, so that one has to be among the new variants
  // if plain names are still to resolve. Names resolved with the old list are forgotten.
  void SetActiveVariants(std::vector<BundleVariant> variants) override {
    _activeVariants = std::move(variants);
    _resolvedNames.clear();
  }

 protected:
  // Expects the full name with its extension, as no variant is resolved here. A bundle that is
  // listed but was never loaded throws just like an unknown one.
  WrapperPtr BuiltIn(std::string_view name) override {
    const auto found = _builtInBundles.find(name);
    if (found == _builtInBundles.end() || !found->second->AssetBundle) throw BundleNotFoundException(name);
    return found->second->AssetBundle;
  }

 private:
  struct Found {
    StatePtr state;  // null: there is no such bundle
    bool isRemote = false;
  };

  // Names

  // "arenadocks" stands for the variant that this player gets; a name with an extension stays as it is.
  std::string_view Resolve(std::string_view name) {
    // The result points either to the caller's text or into _resolvedNames, so it must not be kept
    // beyond the next clearing of that map.
    if (std::ranges::count(name, '.') == 1) return name;
    if (const auto known = _resolvedNames.find(name); known != _resolvedNames.end()) return known->second;
    const auto [builtIn, builtInPriority] = RemapVariantName(name, _builtInBundles);
    const auto [remote, remotePriority] = RemapVariantName(name, _remoteBundles);
    // The set with the smaller priority supplies the name. If "arenadocks.hd" with priority 1 is
    // remote and "arenadocks.unity3d" with 999 is built in, the remote name wins. On a tie the
    // built-in name is taken, also when neither set has the bundle.
    return _resolvedNames.emplace(name, remotePriority < builtInPriority ? remote : builtIn).first->second;
  }
  // Within one set the order of _activeVariants decides; the priority returned serves to compare
  // the two sets. A set without a fitting variant gives the name unchanged, with 0 if it has
  // exactly that name and INT32_MAX if it doesn't.
  std::pair<std::string, int32_t> RemapVariantName(std::string_view name, const States& bundles) const {
    const std::string invariant(name.substr(0, name.find('.')));
    for (const BundleVariant& variant : _activeVariants)
      if (std::string candidate = invariant + "." + variant.Key; bundles.contains(candidate))
        return {std::move(candidate), variant.Priority};
    return {std::string(name), bundles.contains(name) ? 0 : INT32_MAX};
  }
  Found Lookup(std::string_view name) {
    const std::string_view resolved = Resolve(name);
    // Remote bundles are searched first, so one of them hides a built-in bundle of the same name.
    if (const auto found = _remoteBundles.find(resolved); found != _remoteBundles.end())
      return {found->second, true};
    const auto found = _builtInBundles.find(resolved);
    return {found == _builtInBundles.end() ? nullptr : found->second, false};
  }
  // Throws for unknown names and tells the cleaner that the bundle was asked for, which Lookup
  // does not. Methods that go through here therefore affect what is seen as old.
  Found Find(std::string_view name) {
    Found found = Lookup(name);
    if (!found.state) throw BundleNotFoundException(name);
    _cleaner->OnAssetbundleRequested(found.state->AssetBundleInfo);
    return found;
  }
  StatePtr FindRemote(std::string_view name) {
    const Found found = Find(name);
    if (!found.isRemote) throw BundleNotFoundException(name);
    return found.state;
  }

  // Loading

  bool IsLoaded(const AssetBundleState& state, bool isRemote) const {
    // Cached() includes the hash from the manifest. When a new manifest brings another hash, the
    // old version in memory no longer counts as loaded here, and the next request downloads the
    // new one.
    return state.IsLoaded() && (!isRemote || _cache->Holds(state.AssetBundleInfo.Cached()));
  }

  // The state receives the cancel source together with the task, so that CancelDownload can end
  // it. A built-in load takes no token.
  void StartLoad(const StatePtr& state, bool isRemote, bool skipQueuePosition) {
    core::CancelSource cancel;
    const BundleTask task =
        isRemote ? Download(state, cancel.Token(), skipQueuePosition) : LoadBuiltIn(state);
    state->SetLoadTask(task, std::move(cancel));
  }

  BundleTask Download(StatePtr state, core::CancelToken cancel, bool skipQueuePosition) {
    // A copy, because a new manifest may replace the state's info during the download. The steps
    // after the wait must use the name and size that were requested.
    const AssetBundleInfo bundle = state->AssetBundleInfo;
    _cleaner->DeleteOldVersions(bundle);
    const BundleTask download =
        _downloadQueue->DownloadBundle(_storageUrl + "/" + bundle.Name, state, cancel, skipQueuePosition);
    const WrapperPtr wrapper = co_await download;
    Log("Downloaded bundle: " + bundle.Name);
    _downloadedBytes += bundle.Size;
    // Other variants are unloaded only once the download has succeeded, so they stay usable until
    // then, and before the new bundle is set, so their assets don't overlap.
    UnloadVariants(bundle);
    state->SetAssetBundleWrapper(wrapper);
    co_return wrapper;
  }

  // Fails if the bundle can't be loaded, unless an older version is there.
  static core::Task<> Need(BundleTask load, StatePtr state) {
    // Ended() waits without throwing. Get() then raises the error of a failed load, unless the
    // state still has a bundle from before, in which case a failed update is tolerated.
    co_await load.Ended();
    if (!state->IsLoaded()) load.Get();
  }

  // Needed for a built-in bundle that isn't loaded at the time, for instance because another
  // variant replaced it. It reads the records without waiting in between; an error ends up in the
  // task.
  BundleTask LoadBuiltIn(StatePtr state) {
    UnloadVariants(state->AssetBundleInfo);
    state->SetAssetBundleWrapper(std::make_shared<AssetBundleWrapper>(
        state->AssetBundleInfo.Name, _sources->Records(state->AssetBundleInfo)));
    co_return state->AssetBundle;
  }
  // Get() throws if reading failed. The error is recorded and goes no further, so other bundles
  // still load, but this one stays unloaded and LoadEssentials returns false.
  static void KeepBuiltIn(AssetBundleState& state, const core::Task<json::Value>& records) try {
    state.SetAssetBundleWrapper(
        std::make_shared<AssetBundleWrapper>(state.AssetBundleInfo.Name, records.Get()));
  } catch (const std::exception& error) {
    logging::Error(error, "Failed to load included asset bundle {bundle}", {state.AssetBundleInfo.Name});
    ObservabilityToolsWrapper::RecordException(error);
  }
  void AddBuiltIn(const AssetBundleInfo& bundle) {
    _builtInBundles.Add(bundle.Name, std::make_shared<AssetBundleState>(bundle));
  }

  // Two variants of a bundle have assets of the same names: only one is loaded.
  void UnloadVariants(const AssetBundleInfo& bundle) const {
    // Searches both sets, as a remote variant may replace a built-in one: loading "arenadocks.hd"
    // unloads "arenadocks.unity3d". Stops at the first match, relying on the rule that one variant
    // is loaded at a time.
    for (const States* states : {&_builtInBundles, &_remoteBundles})
      for (const auto& [name, state] : *states)
        if (state->IsLoaded() && name != bundle.Name &&
            state->AssetBundleInfo.InvariantName() == bundle.InvariantName())
          return state->AssetBundle->Unload();
  }

  // Downloads

  // A login may allow downloads while a match holds them back. They must not restart then.
  void UpdateDownloads() {
    if (_allowDownloads && !_holdsDownloads)
      _downloadQueue->RestartDownloads();
    else
      _downloadQueue->StopAllDownloads();
  }

  void OnDownloaded(const AssetBundleDownload& download) { AssetBundleDownloaded(download); }
  void OnDownloadError(const AssetBundleDownload& download, const std::exception& error) {
    AssetBundleDownloadError(download, error);
  }

  // A loaded bundle counts as complete even while a newer version is being downloaded, because
  // that check comes first. Bundles waiting in the queue count as downloading. If neither applies,
  // only the name is filled in.
  AssetBundleDownloadState StatsOf(const AssetBundleState& state) const {
    const AssetBundleInfo& bundle = state.AssetBundleInfo;
    if (state.IsLoaded()) return {bundle.Name, false, bundle.Size, bundle.Size};
    const auto received = _downloadQueue->Progress(bundle.Name);
    if (received) return {bundle.Name, true, *received, bundle.Size};
    return {bundle.Name};
  }

  // Holds references to the library and the listener and tests them again after each frame, since
  // either may be gone by then.
  static core::Routine Report(core::Ref<AssetBundleLibrary> self, StatePtr state,
                              core::Ref<IDownloadProgressListener> listener) {
    bool wasDownloading = false;
    while (self && listener) {
      const AssetBundleDownloadState stats = self->StatsOf(*state);
      if (!stats.IsDownloading) {
        // A bundle that was never seen downloading counts as completed, as there is nothing to
        // wait for. One that left the queue without being loaded has failed or was cancelled.
        if (state->IsLoaded() || !wasDownloading)
          listener->OnDownloadCompleted();
        else
          listener->OnDownloadNotFound();
        co_return;
      }
      wasDownloading = true;
      listener->OnDownloadProgressChanged({stats.BytesDownloaded, stats.SizeInBytes});
      co_await core::NextFrame();
    }
  }

  // Reports thousandths of each bundle instead of bytes, because some sizes are unknown.
  static core::Routine ReportMany(core::Ref<AssetBundleLibrary> self, std::vector<StatePtr> states,
                                  core::Ref<IDownloadProgressListener> listener) {
    constexpr uint64_t whole = 1000;
    bool wasDownloading = false;
    while (self && listener) {
      uint64_t sum = 0;
      bool isDownloading = false;
      for (const StatePtr& state : states) {
        const AssetBundleDownloadState stats = self->StatsOf(*state);
        // One loaded bundle and one at half give 1000 + 500 of 2000. The cap keeps a bundle that
        // delivers more bytes than its manifest size from counting more than once, and a size of 0
        // adds nothing.
        if (stats.SizeInBytes) sum += std::min(stats.BytesDownloaded * whole / stats.SizeInBytes, whole);
        isDownloading |= !state->IsLoaded();
      }
      if (!isDownloading) {
        if (wasDownloading)
          listener->OnDownloadCompleted();
        else
          listener->OnDownloadNotFound();
        co_return;
      }
      wasDownloading = true;
      listener->OnDownloadProgressChanged({sum, whole * states.size()});
      co_await core::NextFrame();
    }
  }

  device::Network InternetReachability() {
    // Asks the device again only when the last answer is more than five seconds old, since callers
    // may ask in each frame. A change of network can go unnoticed for that long.
    constexpr double pollSeconds = 5;
    const double now = core::Time::Real();
    if (now - _lastInternetReachabilityCheckTime > pollSeconds) {
      _internetReachability = _settings.Network();
      _lastInternetReachabilityCheckTime = now;
    }
    return _internetReachability;
  }
  bool CanBackgroundDownload() { return _allowDownloads && InternetReachability() == device::Network::WiFi; }

  // Picks the highest priority; among equals the first in the set's order stays, because the
  // comparison is strict. The cache decides what is still to do, so a bundle that failed is picked
  // again next time.
  StatePtr NextInBackground() const {
    StatePtr next;
    for (const auto& [name, state] : _remoteBundles) {
      const AssetBundleInfo& bundle = state->AssetBundleInfo;
      if (bundle.ShouldBeDownloadedInBackground && !bundle.IsEssential && !_cache->Holds(bundle.Cached()) &&
          (!next || bundle.BackgroundDownloadPriority > next->AssetBundleInfo.BackgroundDownloadPriority))
        next = state;
    }
    return next;
  }

  // Fetches one bundle after the other until NextInBackground finds none, then ends. While
  // downloads are forbidden or there is no Wi-Fi, it looks again after a second.
  static core::Routine DownloadInBackground(core::Ref<AssetBundleLibrary> self) {
    constexpr double pause = 1, pauseAfterFailure = 30;
    while (self) {
      if (!self->CanBackgroundDownload()) {
        co_await core::RealSeconds(pause);
        continue;
      }
      const StatePtr state = self->NextInBackground();
      if (!state) {
        self->_allBackgroundDownloadsComplete = true;
        co_return;
      }
      self->Log("Caching bundle: " + state->AssetBundleInfo.Name);
      const BundleTask load =
          self->LoadAssetBundle(state->AssetBundleInfo.Name, BundleLoadIntent::Background);
      while (!load.IsEnded()) {
        co_await core::NextFrame();
        // A bundle that was requested in the meantime may use any network.
        if (self && !self->CanBackgroundDownload() &&
            state->BundleLoadIntent() == BundleLoadIntent::Background)
          state->CancelDownload();
      }
      // LoadAssetBundle ends with null and not with an error when a bundle is unavailable, so the
      // value has to be tested too. The longer pause keeps the same failing bundle from being
      // requested again at once.
      co_await core::RealSeconds(HasSucceeded(load) && load.Get() ? pause : pauseAfterFailure);
    }
  }

  // Looks up the operators' switch for each message instead of remembering it.
  void Log(std::string message) const {
    if (_settings.Configuration->RemoteConfiguration().BundleDownloadQueueConfiguration.EnableDownloadLogs)
      ObservabilityToolsWrapper::Log(std::move(message));
  }

  const std::shared_ptr<AsyncLoader> _asyncLoader;
  const AssetBundleLibraryFactory::Settings _settings;
  std::shared_ptr<AssetBundleUrlRequester> _urlRequester;  // null: there is no asset storage
  const std::shared_ptr<BundleCache> _cache =
      core::Make<BundleCache>(core::Folders::Data() / "cache/bundles");
  // Uses _cache and _settings, so it has to be declared after both: members are initialized in the
  // order of their declaration.
  const std::shared_ptr<AssetBundleDownloadQueue> _downloadQueue =
      core::Make<AssetBundleDownloadQueue>(_cache, _settings.Configuration);
  // Starts with default settings so that Find can use it before SetupBundleDeletion puts one with
  // the operators' settings in its place.
  std::unique_ptr<RemoteBundlesCleaner> _cleaner =
      std::make_unique<RemoteBundlesCleaner>(_cache, configuration::DeleteBundlesConfiguration());

  std::shared_ptr<const BundleSources> _sources;
  States _builtInBundles, _remoteBundles;
  std::string _storageUrl;  // where _remoteBundles are; a newer set may be elsewhere
  // Begins with the plain variant, so "arenadocks" means "arenadocks.unity3d" until
  // SetActiveVariants is called.
  std::vector<BundleVariant> _activeVariants{kPlainVariant};
  // Remembers what Resolve found. It depends on both sets and on the variants, so it must be
  // cleared whenever one of them changes.
  std::map<std::string, std::string, std::less<>> _resolvedNames;

  bool _loadedEssentials = false, _allowDownloads = false, _holdsDownloads = false,
       _allBackgroundDownloadsComplete = false;
  uint64_t _downloadedBytes = 0;
  core::Ref<core::RunningRoutine> _backgroundDownloads;
  // Far enough in the past for the first call to ask the device.
  double _lastInternetReachabilityCheckTime = -9999;
  device::Network _internetReachability = device::Network::None;
};

}  // namespace

std::shared_ptr<IAssetBundleLibrary> AssetBundleLibraryFactory::Create(
    std::shared_ptr<AsyncLoader> asyncLoader, Settings settings) {
  return core::Make<AssetBundleLibrary>(std::move(asyncLoader), std::move(settings));
}

}  // namespace assets
