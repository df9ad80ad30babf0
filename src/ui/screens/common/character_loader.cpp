/*
 * Makes sure that champions' bundles are on the device before a screen uses them. LoadCharacters
 * turns item ids into bundle names and passes them to LoadCharacterBundles, which shows the popup
 * and returns its result. Beside it runs Follow, which reports to analytics and announces the
 * loaded characters. Both share the downloader and a flag that tells whether the popup is still
 * there to offer a retry.
 */
#include "ui/screens/common/character_loader.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/remote_character_loader.h"
#include "metagame/model/metagame_config_collection.h"

namespace ui {

core::Task<bool> LoadCharacters(core::Ref<ViewController> screen, Services services,
                                std::vector<std::string> characterItemIds, WhileDownloading choice) {
  const auto characters = core::Make<assets::RemoteCharacterLoader>(
      services->AssetBundleLibrary, *services->ItemAssets, *services->Configs->ItemsConfig);
  return LoadCharacterBundles(screen, services, characters->BundleNamesForCharacters(characterItemIds),
                              choice);
}

// Follows a download to its end, even if the player has hidden the popup. In that case a failure cancels the
// download, because nobody could retry it.
static core::Task<> Follow(std::shared_ptr<assets::Downloader> downloader,
                           std::shared_ptr<analytics::RudaraAnalytics> analytics,
                           std::vector<std::string> bundles, std::shared_ptr<const bool> isWatched) {
  // Asked once at the start, so that the later reports of a failure or a finish match the report
  // of the start.
  const bool isDownload = downloader->WillNeedDownload();
  if (isDownload) analytics->StartRemoteCharactersDownload(bundles);
  const core::Connection failing = downloader->DownloadFailed.Add([&] {
    if (isDownload) analytics->FailRemoteCharactersDownload(bundles);
    if (*isWatched) return;
    const auto current = downloader;  // needed because cancelling ends this coroutine
    current->Cancel();
  });
  const core::Task<bool> result = downloader->Result();
  if (!co_await result) co_return;
  if (isDownload) analytics->FinishRemoteCharactersDownload();
  assets::RemoteCharacterLoader::NotifyLoaded();
}

core::Task<bool> LoadCharacterBundles(core::Ref<ViewController> screen, Services services,
                                      std::vector<std::string> bundles, WhileDownloading choice) {
  if (bundles.empty()) co_return true;
  const auto downloader = core::Make<assets::Downloader>(bundles, services->AssetBundleLibrary);
  // With Wait the flag is false from the beginning, so a failure cancels at once. Otherwise it
  // stays true until the popup's task has ended.
  const auto isWatched = std::make_shared<bool>(choice != WhileDownloading::Wait);
  Follow(downloader, services->Analytics, bundles, isWatched).Forget();
  const core::Task<bool> loading = DownloadBehindPopup(screen, downloader, {}, choice);
  const bool areThere = co_await loading;
  *isWatched = false;
  co_return areThere;
}

}  // namespace ui
