/*
 * Connects an attribution SDK with the platform's analytics, the player's identity and the stored
 * attribution. The constructor does the whole setup: it reads the keys, asks Facebook and Firebase
 * for their ids, registers the callbacks and then starts the SDK. Facebook's id can arrive before
 * or after that start, so two flags hold its event back until the SDK runs. Later events and
 * revenue go first to analytics and then to the SDK.
 */
#include "platform/analytics/platform_singular.h"

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "platform/identity/facebook.h"

namespace platform {

// The keys aren't part of the program: attribution-keys.json in the data folder has one pair for the
// production environment and one for all others.
//   {"Production": {"key": "...", "secret": "..."}, "Development": {"key": "...", "secret": "..."}}
static SingularSdkOptions LoadOptions(PlatformEnvironment environment) try {
  const auto file = core::Folders::Data() / "attribution-keys.json";
  const auto stored = core::ReadFile(file);
  // Without the file the keys stay empty and nothing is logged; an error is logged only for a file
  // that is there but can't be used.
  if (!stored) return {};
  const json::Value keys = json::Parse(*stored, file.string());
  const json::Value& pair =
      keys.At(environment == PlatformEnvironment::Production ? "Production" : "Development");
  // Members that aren't named here keep their defaults, such as 45 for SessionTimeoutSec.
  return {.SingularAPIKey = pair.At("key").Text(), .SingularAPISecret = pair.At("secret").Text()};
} catch (const core::Error& error) {
  logging::Error(error, "The keys of attribution can't be read");
  return {};
}

// Returns the logger it was given, so that the prefix can be set within the constructor's
// initializer list.
static std::shared_ptr<IPlatformLogger> Labelled(std::shared_ptr<IPlatformLogger> logger) {
  logger->WithPrefix("[Singular]");
  return logger;
}

PlatformSingular::PlatformSingular(std::shared_ptr<const Identification> identification,
                                   std::shared_ptr<IPlatformLogger> logger,
                                   std::shared_ptr<Facebook> facebook, std::shared_ptr<IAnalytics> analytics,
                                   std::shared_ptr<ISingularSdk> sdk)
    : _identification(std::move(identification)),
      _logger(Labelled(std::move(logger))),
      _analytics(analytics),
      _sdk(sdk ? std::move(sdk) : MakeLocalSingularSdk(analytics)),
      _attribution(_logger, _analytics),
      _options(LoadOptions(_identification->Environment)) {
  // Has to come before ConfigureIdentifiers, which hands _options, with the Facebook app id in it,
  // to the SDK.
  if (facebook) ConfigureFacebook(*facebook);
  ConfigureFirebase().Forget();
  ConfigureIdentifiers();
}

void PlatformSingular::ConfigureFacebook(Facebook& facebook) {
  const auto appId = facebook.Sdk().AppId();
  if (!appId) return;
  _options.FacebookAppId = *appId;
  facebook.Init([self = core::Ref<PlatformSingular>(this)] {
    // The exchange sets the flag on the first call even if the id then turns out empty, so later
    // calls do nothing. The reference is checked because the callback may outlive this object.
    if (!self || std::exchange(self->_hasFacebookId, true)) return;  // this callback may be called many times
    const std::string id = self->_sdk->FacebookAnonymousId();
    self->_logger->LogDebug("Loaded Facebook Anonymous ID: {0}", {id.empty() ? "null" : id});
    if (!id.empty()) self->_sdk->SetGlobalProperty("fbAnon", id, true);
    self->_analytics.SendConfigureFBAnonEvent(id);
    // If the callback runs while Init is still executing, _isInitialized is false, so the event is
    // marked as pending and ConfigureIdentifiers sends it after the start.
    if (self->_isInitialized)
      self->_sdk->Event("ConfigureFBAnon");
    else
      self->_isFacebookEventPending = true;
  });
}

core::Task<> PlatformSingular::ConfigureFirebase() {
  std::string id;
  try {
    id = co_await _sdk->FirebaseAppInstanceId();
  } catch (const std::exception& error) {
    // After a failure the id stays empty: no global property is set, but both events below are
    // still sent.
    _logger->LogError(error, "Failed to start Firebase App Instance ID retrieval.");
  }
  _logger->LogDebug("Loaded Firebase App Instance ID: {0}", {id.empty() ? "null" : id});
  if (!id.empty()) _sdk->SetGlobalProperty("firebaseAppInstanceId", id, true);
  _analytics.SendConfigureFirebaseAppInstanceIdEvent(id);
  _sdk->Event("ConfigureFirebaseAppInstanceId");
}

void PlatformSingular::ConfigureIdentifiers() {
  // Stored values come first, so that data received later is compared with them and
  // AttributionChanged is raised only for a difference.
  _attribution.LoadFromPrefs();
  _sdk->SetSingularDeviceAttributionCallbackHandler(
      [attribution = core::Ref<SingularAttribution>(&_attribution)](const json::Value& data) {
        if (attribution) attribution->OnDataReceived(data);
      });
  _sdk->SetSingularSdidAccessorHandler(
      [logger = _logger](const std::string& id) { logger->LogInfo("Singular Device ID (SDID): {0}", {id}); });
  // Both ids are set before the start, so that the SDK already has them when it begins.
  _sdk->SetGlobalProperty("iu", _identification->CurrentInstall.GameInstallId, true);
  _sdk->SetGlobalProperty("fiu", _identification->DeviceId(), true);
  _analytics.SendInitializeEvent();
  _sdk->InitializeSingularSDK(_options);
  // The subscription below covers later changes, so the current player is passed on directly.
  UpdatePlayer(_identification->Player);
  _identification->PlayerUpdated.Add<&PlatformSingular::UpdatePlayer>(this);
  _isInitialized = true;
  if (std::exchange(_isFacebookEventPending, false)) _sdk->Event("ConfigureFBAnon");
  _logger->LogInfo("Initialized.");
}

void PlatformSingular::UpdatePlayer(const PlatformPlayer& player) {
  _sdk->UnsetCustomUserId();
  _sdk->SetCustomUserId(player.AccountId);
}

void PlatformSingular::SendEvent(const std::string& name, const json::Value& attributes) {
  // With the local SDK and analytics present, one call gives two analytics events: singular:Event
  // from here and attribution:Event from the SDK.
  _analytics.SendSingularEvent(name, attributes);
  _sdk->Event(name, attributes);
}

void PlatformSingular::SendCustomRevenueEvent(const std::string& eventName, const std::string& currency,
                                              double amount, const json::Value& attributes) {
  _analytics.SendCustomRevenueEvent(eventName, currency, amount, attributes);
  _sdk->CustomRevenue(eventName, currency, amount, attributes);
}

}  // namespace platform
