#include "app/client/client_bundles.h"

#include "analytics/rudara_analytics.h"
#include "app/client/client_matches.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_library_factory.h"
#include "assets/bundles/async_loader.h"
#include "assets/bundles/bundle_manifest_loader.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/environment.h"
#include "engine/core/folders.h"
#include "engine/device/device.h"
#include "liveops/courtads/in_game_ads_initializer.h"
#include "match/assembly/local/local_match.h"
#include "presentation/assembly/match_art.h"
#include "session/remote_settings.h"

namespace app {

static std::string BundlesUrl() {
  return core::Environment::At("objectStorage").Url() + "/content/{0}/{1}/assetbundles_url.txt";
}

ClientBundles::ClientBundles(bool isOnline)
    : _library(assets::AssetBundleLibraryFactory::Create(core::Make<assets::AsyncLoader>(),
                                                         {.Content = core::Folders::Content(),
                                                          .BundlesUrl = isOnline ? BundlesUrl() : "",
                                                          .Configuration = session::Settings(),
                                                          .Network = device::Device::Local().network})) {
  constexpr auto patience = std::chrono::minutes(2);  // for slow devices with busy disks
  if (!core::RunUntilEnded(_library->LoadEssentials(), patience)) throw ContentIncomplete();
  _art = core::Make<presentation::MatchArt>(_library, MatchContent().Tours);
}

const std::shared_ptr<presentation::MatchArt>& ClientBundles::BuiltInArt() {
  static const auto bundles = core::Make<ClientBundles>(false);
  static const auto boards = [] {  // shows the arenas' advertisements, as a session does
    const auto ads = core::Make<liveops::InGameAdsInitializer>(
        bundles->_library, std::make_shared<analytics::RudaraAnalytics>());
    ads->InitializeInGameAds(*session::Settings(), std::nullopt);
    return ads;
  }();
  return bundles->Art();
}

core::Task<> ClientBundles::Download(std::shared_ptr<const metagame::MetagameTourConfigs> tours) {
  const configuration::RemoteConfiguration& remote = session::Settings()->RemoteConfiguration();
  _library->SetupBundleDeletion(remote.DeleteBundlesConfiguration);
  assets::RemoteBundleManifestLoader manifest(_library);
  _library->SetupRemoteAssetBundleCollection(co_await manifest.LoadManifestAsync());
  _library->DeleteDeprecatedBundles();
  _library->DeleteOldBundles();
  _library->SetAllowDownloads(true);
  co_await _library->LoadEssentialRemoteBundles();
  co_await _art->LoadRemote(std::move(tours), remote.TourAssetsOverrideConfiguration.TourAssetsOverride);
  _library->LoadBundlesInBackground();
}

}  // namespace app
