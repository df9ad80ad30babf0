/*
 * Decides from the remote configuration and the device's memory whether to start the library for
 * court ads, and passes its events on to the ads manager and analytics. InitializeInGameAds makes
 * the choice and records it as session properties. Initialize then prepares the library in a fixed
 * order: event handlers, consent, the boards from their bundle, and last the library's own Init.
 */
#include "liveops/courtads/in_game_ads_initializer.h"

#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "foundation/modules/gdpr_helper.h"
#include "liveops/deviceads/orvane_ads_manager.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "presentation/boards/gadsme_court_ads.h"

namespace liveops {

using configuration::GadsmeConfiguration;
using foundation::GDPRConsentStatus;
using platform::ObservabilityToolsWrapper;
using presentation::GadsmeLogLevel;
using presentation::GadsmePlacement;
using presentation::GadsmeSDK;

// Serves both as the configuration value that selects this library and as its name in reports.
static constexpr std::string_view kProvider = GadsmeConfiguration::InitializableId;

void InGameAdsInitializer::InitializeInGameAds(configuration::IRuntimeConfiguration& configuration,
                                               std::optional<int32_t> memoryInMegabytes) {
  const configuration::InGameAdsConfiguration& ads =
      configuration.RemoteConfiguration().InGameAdsConfiguration;
  // The limit itself counts as too little: with a minimum of 2048, a device with 2048 is excluded
  // and one with 2049 isn't. Unknown memory excludes nothing.
  if (memoryInMegabytes && *memoryInMegabytes <= ads.MinRamMemoryAcceptable && ads.InGameAdsSDKEnabled()) {
    // Empties one field in a copy of the whole configuration, so that the other settings survive
    // the update.
    configuration::RemoteConfiguration without = configuration.RemoteConfiguration();
    without.InGameAdsConfiguration.ActiveInGameAdsSDK.clear();
    configuration.UpdateRemoteConfiguration(std::move(without));
  }
  const std::string& active = ads.ActiveInGameAdsSDK;
  if (active == kProvider) {
    // Nobody waits for this task, so the session properties below don't depend on the bundle. The
    // settings are passed by value because the task may outlast this call.
    Initialize(configuration.RemoteConfiguration().GadsmeConfiguration).Forget();
  } else if (!active.empty()) {
    ObservabilityToolsWrapper::RecordException(core::Error("In game Ads SDK not implemented: " + active));
    logging::Error("In game Ads SDK not implemented: {0}", {active});
  }
  ObservabilityToolsWrapper::AddSessionProperty("inGameAdsGroup", ads.InGameAdsABGroup);
  ObservabilityToolsWrapper::AddSessionProperty("inGameAdsSDK", active);
}

core::Task<> InGameAdsInitializer::Initialize(GadsmeConfiguration settings) {
  presentation::GadsmeInGameCourtAdsImplementation::refreshEnabled = settings.RefreshEnabled;
  presentation::GadsmePreferences preferences{
      .forceSandbox = core::EqualsIgnoringCase(settings.AndroidApiKey, "sandbox")};
  // A number without a name in the enum is recorded as an exception, but doesn't stop the start:
  // the preferences keep their default level.
  if (core::Name(GadsmeLogLevel(settings.LogLevel)).empty())
    ObservabilityToolsWrapper::RecordException(
        core::Error("Invalid Gadsme log level: " + std::to_string(settings.LogLevel)));
  else
    preferences.LogLevel = GadsmeLogLevel(settings.LogLevel);

  // Handlers are added before Init, so that they are in place for the first events.
  GadsmeSDK::AdContentLoadedEvent.Add<&InGameAdsInitializer::OnContentLoaded>(this);
  GadsmeSDK::PlacementNoAdEvent.Add<&InGameAdsInitializer::OnNoAd>(this);
  GadsmeSDK::ImpressionEvent.Add<&InGameAdsInitializer::OnImpression>(this);
  ApplyConsent(foundation::GDPRHelper::GetCurrentConsentStatus());
  // An unknown status has set nothing in the library, so a decision made later must still reach
  // it.
  if (!GadsmeSDK::GdprConsent())
    _consent = foundation::GDPRHelper::OnConsentResolvedAction.Add(&ApplyConsent);

  // Doesn't wait if the bundle is loaded, because the first court may be created in this frame.
  auto bundle = _bundles->GetLoadedAssetBundleWrapper(kBoards);
  if (!bundle) bundle = co_await _bundles->LoadAssetBundle(kBoards, assets::BundleLoadIntent::ByDemand);
  // Without the bundle there are no boards to hand over, and Init isn't called.
  if (!bundle) co_return;
  std::vector<std::shared_ptr<const presentation::CourtBoard>> boards;
  for (auto& [name, board] : bundle->LoadAssets<presentation::CourtBoard>())
    boards.push_back(std::move(board));
  GadsmeSDK::Init(preferences, std::move(boards));
}

void InGameAdsInitializer::ApplyConsent(GDPRConsentStatus status) {
  // An unknown status leaves the library's setting untouched. Where consent isn't applicable, it
  // counts as given; each remaining status except granted counts as a refusal.
  if (status != GDPRConsentStatus::ConsentUnknown)
    GadsmeSDK::SetGdprConsent(status == GDPRConsentStatus::ConsentNotApplicable ||
                              status == GDPRConsentStatus::ConsentGranted);
}

void InGameAdsInitializer::OnContentLoaded(const GadsmePlacement& placement) {
  OrvaneAdsManager::Instance().LogCustomImpression({.Source = std::string(kProvider),
                                                    .AdType = "in_game",
                                                    .ProviderPlacementId = placement.PlacementId()});
}

void InGameAdsInitializer::OnNoAd(const GadsmePlacement& placement) {
  _analytics->InGameAdEmpty(kProvider, placement.PlacementId());
}

void InGameAdsInitializer::OnImpression(const GadsmePlacement& placement) {
  _analytics->InGameAdImpression(kProvider, placement.PlacementId());
}

}  // namespace liveops
