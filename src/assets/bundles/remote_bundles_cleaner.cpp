/*
 * Deletes cached bundles by three rules, each with its own switch in the configuration: other
 * versions of a bundle, old cache names, and bundles that went unrequested for too long. For the
 * last rule, a counter per bundle is kept in Preferences: a request sets it to 0, and the daily
 * validation raises it or deletes the bundle.
 */
#include "assets/bundles/remote_bundles_cleaner.h"

#include "assets/bundles/bundle_cache.h"
#include "engine/core/date_time.h"
#include "engine/core/preferences.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace assets {

using core::Preferences;
using platform::ObservabilityToolsWrapper;

// Requests use bundle.Name and the validation uses the key of States, which is the same name, so
// both reach the same counter.
static std::string CounterOf(std::string_view bundleName) {
  return "SCHEDULER_BUNDLE" + std::string(bundleName);
}

// Essential and background bundles are kept however long nobody requests them.
static bool IsRemovableBundle(const AssetBundleInfo& bundle) {
  return !bundle.ShouldBeDownloadedInBackground && !bundle.IsEssential;
}

RemoteBundlesCleaner::RemoteBundlesCleaner(std::shared_ptr<BundleCache> cache,
                                           configuration::DeleteBundlesConfiguration cleanerData)
    : _cache(std::move(cache)), _cleanerData(std::move(cleanerData)) {
  const auto text = [](bool isEnabled) { return isEnabled ? "enabled" : "disabled"; };
  ObservabilityToolsWrapper::AddSessionProperty("DeleteBundleV1", text(_cleanerData.DeleteUnusedBundles));
  ObservabilityToolsWrapper::AddSessionProperty("DeleteBundleV2", text(_cleanerData.DeleteOldVersions));
}

void RemoteBundlesCleaner::OnAssetbundleRequested(const AssetBundleInfo& bundle) {
  // The first request in a run resets the counter; later ones needn't write it again.
  if (!_cleanerData.DeleteUnusedBundles || !IsRemovableBundle(bundle) || _requested.contains(bundle.Name))
    return;
  _requested.insert(bundle.Name);
  Preferences::SetInt(CounterOf(bundle.Name), 0);
}

void RemoteBundlesCleaner::DeleteOldVersions(const AssetBundleInfo& bundle) {
  if (_cleanerData.DeleteOldVersions) _cache->DeleteOtherVersions(bundle.Cached());
}

void RemoteBundlesCleaner::DeleteDeprecatedBundles(const States& remoteBundles) {
  // The key comes from the configuration, so a new key makes the cleanup run once more.
  const std::string& done = _cleanerData.DeletedDeprecatedBundlesCacheKey;
  if (!_cleanerData.DeleteDeprecatedBundles || Preferences::GetInt(done) == 1) return;
  for (const std::string& name : _cache->CacheNames())
    if (name.find('_') != name.npos) ClearBundleCache(name, remoteBundles);
  // Set after the loop, so a cleanup that was cut short is repeated.
  Preferences::SetInt(done, 1);
  Preferences::Save();
}

void RemoteBundlesCleaner::ValidateRemoteBundlesAndDeleteIfNecessary(const States& remoteBundles) {
  if (!_cleanerData.DeleteUnusedBundles) return;
  constexpr const char* lastValidation = "SCHEDULER_DATE";
  const std::string today = core::DateTime::LocalNow().Format("yyMMdd");
  // Compares for equality, so a day counts once however often the program starts, and days without
  // a run don't count.
  if (Preferences::GetText(lastValidation) == today) return;
  Preferences::SetText(lastValidation, today);
  for (const auto& [name, state] : remoteBundles) {
    const AssetBundleInfo& bundle = state->AssetBundleInfo;
    if (!IsRemovableBundle(bundle) || state->IsLoaded() || !_cache->Holds(bundle.Cached())) continue;
    const std::string counter = CounterOf(name);
    const int32_t days = Preferences::GetInt(counter);
    // With DaysToDelete = 3 and a counter of 0, three validations raise it to 1, 2 and 3, and the
    // fourth deletes the bundle.
    if (days < _cleanerData.DaysToDelete) {
      Preferences::SetInt(counter, days + 1);
    } else {
      // Without this, the old count would still be there after a new download.
      Preferences::Delete(counter);
      ClearBundleCache(std::string(bundle.Cached().CacheName), remoteBundles);
    }
  }
  Preferences::Save();
}

void RemoteBundlesCleaner::ClearBundleCache(const std::string& cacheName, const States& remoteBundles) {
  // Unloads first, so that the bundle isn't in use when its cache goes. A cache name without a
  // state is deleted all the same.
  if (const auto state = remoteBundles.find(cacheName); state != remoteBundles.end()) state->second->Unload();
  _cache->Delete(cacheName);
}

}  // namespace assets
