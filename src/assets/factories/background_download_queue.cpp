/*
 * Turns the configured bundles and tags into a list of known names without repeats, resolving tags
 * anew at each start, and loads these one after another with background intent.
 */
#include "assets/factories/background_download_queue.h"

#include "assets/bundles/asset_bundle_library.h"
#include "configuration/runtime_configuration.h"

namespace assets {

BackgroundDownloadQueue::BackgroundDownloadQueue(
    std::shared_ptr<IAssetBundleLibrary> library,
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration, Tags tags)
    : _library(std::move(library)), _configuration(std::move(configuration)), _tags(std::move(tags)) {}

void BackgroundDownloadQueue::StartDownloadingBundles() {
  if (_configuration->RemoteConfiguration().BackgroundDownloadQueue.Enabled)
    DownloadBundles(GenerateOrderedBundlesList()).Forget();
}

BackgroundDownloadQueue::Names BackgroundDownloadQueue::GenerateOrderedBundlesList() const {
  Names names;
  const auto add = [&](const std::string& name) {
    // A repeated name keeps its first place: A, B, A gives A, B.
    if (_library->HasBundleDefinition(name) && std::ranges::find(names, name) == names.end())
      names.push_back(name);
  };
  for (const std::string& entry :
       _configuration->RemoteConfiguration().BackgroundDownloadQueue.BundlesAndTagsToDownload)
    if (const auto tag = _tags.find(entry); tag != _tags.end())
      std::ranges::for_each(tag->second(), add);
    else
      add(entry);
  return names;
}

// Takes the names by value, since the coroutine still reads them after its caller has returned.
core::Task<> BackgroundDownloadQueue::DownloadBundles(Names names) {
  for (const std::string& name : names) {
    // Asked again just before each load, because a screen may have fetched the bundle while
    // earlier ones were downloading.
    if (!_library->HasBundleDefinition(name) || !_library->WillNeedDownload(name)) continue;
    const BundleTask load = _library->LoadAssetBundleAsync(name, {}, BundleLoadIntent::Background, false);
    co_await load.Ended();  // if it fails, the others still follow
  }
}

}  // namespace assets
