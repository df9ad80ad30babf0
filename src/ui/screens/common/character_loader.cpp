#include "ui/screens/common/character_loader.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/remote_character_loader.h"
#include "metagame/model/metagame_config_collection.h"

namespace ui {

core::Task<bool> LoadCharacters(core::Ref<ViewController> screen, Services services,
                                std::vector<std::string> characterItemIds, WhileDownloading choice) {
  const auto characters = core::Make<assets::RemoteCharacterLoader>(
      services->AssetBundleLibrary, *services->ItemAssets, *services->Configs->ItemsConfig);
  const std::vector<std::string> bundles = characters->BundleNamesForCharacters(characterItemIds);
  if (bundles.empty()) co_return true;
  const auto downloader = core::Make<assets::Downloader>(bundles, services->AssetBundleLibrary);
  const auto analytics = services->Analytics;
  const bool isDownload = downloader->WillNeedDownload();
  if (isDownload) analytics->StartRemoteCharactersDownload(bundles);
  const core::Connection failing = downloader->DownloadFailed.Add([&, download = downloader.get()] {
    if (isDownload) analytics->FailRemoteCharactersDownload(bundles);
    if (choice == WhileDownloading::Wait) download->Cancel();
  });
  const core::Task<bool> loading = DownloadBehindPopup(screen, downloader, {}, choice);
  const bool areThere = co_await loading;
  if (isDownload && areThere) analytics->FinishRemoteCharactersDownload();
  co_return areThere;
}

}  // namespace ui
