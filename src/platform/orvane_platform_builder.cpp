/*
 * Collects options through chained With... calls and turns them into a running platform in Build.
 * The setters only store values; an optional service is wanted if its option is set. BuildCore
 * then makes the services that are always there, AddServices goes through the optional ones in a
 * fixed order, and StartAuthentication comes last, so that its handlers see a complete platform.
 * The Add... methods share one contract: they fill a field of the platform and return true, or
 * leave it null and return false if the service wasn't asked for or lacks something that it
 * depends on.
 */
#include "platform/orvane_platform_builder.h"

#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/links.h"
#include "foundation/security/uuid_validator.h"
#include "platform/accounts/platform_age_assurance.h"
#include "platform/accounts/player_profile_manager.h"
#include "platform/analytics/adjust.h"
#include "platform/analytics/audiences.h"
#include "platform/analytics/platform_analytics.h"
#include "platform/analytics/platform_singular.h"
#include "platform/api/histogram_timer.h"
#include "platform/api/player_headers.h"
#include "platform/chat/chat_client.h"
#include "platform/chat/chat_management_client.h"
#include "platform/clans/clans_center.h"
#include "platform/configuration/ab_test.h"
#include "platform/configuration/configuration_manager.h"
#include "platform/device/platform_player_consent.h"
#include "platform/device/tracking_transparency_service.h"
#include "platform/friends/friends_service.h"
#include "platform/http/platform_networking.h"
#include "platform/identity/apple_id_user.h"
#include "platform/identity/device_accounts.h"
#include "platform/identity/facebook.h"
#include "platform/identity/identification_alternate_instrumentation.h"
#include "platform/identity/platform_identification.h"
#include "platform/journeys/cross_promo_adapters.h"
#include "platform/journeys/player_journey_manager.h"
#include "platform/leaderboards/leaderboards_service.h"
#include "platform/links/deep_link_service.h"
#include "platform/login/facebook_provider.h"
#include "platform/login/google_play_games_provider.h"
#include "platform/login/google_sign_in_provider.h"
#include "platform/login/simple_login_providers.h"
#include "platform/mailbox/mailbox_service.h"
#include "platform/metagame/metagame_connection.h"
#include "platform/notifications/device_notifications.h"
#include "platform/notifications/notification_center.h"
#include "platform/offers/popup_offers.h"
#include "platform/playtest/playtest_manager.h"
#include "platform/reports/user_report.h"
#include "platform/service_url.h"
#include "platform/store/store.h"
#include "platform/telemetry/platform_telemetry.h"
#include "platform/wallet/wallet.h"

namespace platform {

using foundation::PlatformService;

// Throws on options that no later call could repair, so that mistakes show up here and not in
// Build. The storage folder and the logger's options get defaults that depend on the environment;
// the setters can replace both.
OrvanePlatformBuilder::OrvanePlatformBuilder(OrvanePlatformOptions platformOptions,
                                             std::shared_ptr<device::ISecretStore> secrets)
    : _platformOptions(std::move(platformOptions)), _secrets(std::move(secrets)) {
  if (_platformOptions.ProjectId.empty())
    throw core::Argument(
        "Orvane Platform cannot be built if one or more of 'OrvanePlatformOptions' fields are null. The "
        "Orvane Platform API will explicitly state when a field or parameter is nullable. Aborting Orvane "
        "Platform's initialization.");
  if (!_secrets) throw core::Argument("Orvane Platform needs a store for the player's credentials.");
  const std::string environment(core::Name(_platformOptions.Environment));
  // An empty name means that the value is none of the known environments, for example a number
  // that was cast to the enumeration.
  if (environment.empty())
    throw core::Argument("Invalid 'PlatformEnvironment'. Aborting Orvane Platform's initialization.");
  // The environment's name is part of the folder's, so that the stored player and the caches of
  // one environment don't mix with those of another.
  _storagePath = core::Folders::Data() / (environment + "-Data");
  _loggerOptions = PlatformLoggerOptions::DefaultOptions(_platformOptions.Environment);
}

OrvanePlatformBuilder& OrvanePlatformBuilder::WithAccountManagerOptions(
    PlatformAccountManagerOptions options) {
  _accountManagerOptions = std::move(options);
  return *this;
}
// Adds to the handlers instead of replacing them. The list is shared with the listeners that
// StartAuthentication connects, so a handler that is added after Build still gets later results.
OrvanePlatformBuilder& OrvanePlatformBuilder::WithAuthenticationResultHandler(
    AuthenticationResultHandler handler) {
  _authenticationResultHandlers->push_back(std::move(handler));
  return *this;
}
// Replaces the whole default folder. Nothing is added for the environment, so a game that uses
// several environments must pass a different folder for each.
OrvanePlatformBuilder& OrvanePlatformBuilder::WithCustomStoragePath(std::filesystem::path folder) {
  _storagePath = std::move(folder);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithGraphics(GraphicsInfo graphics) {
  _graphics = std::move(graphics);
  return *this;
}
// BuildCore uses the ID both as the legacy install ID and as that of the first installation, and
// passes the date on in Unix seconds.
OrvanePlatformBuilder& OrvanePlatformBuilder::WithInstallation(std::string id, core::DateTime date) {
  _installId = std::move(id);
  _installed = date;
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithLoggerOptions(PlatformLoggerOptions options) {
  _loggerOptions = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithNetworkingBinding(
    std::shared_ptr<IPlatformNetworkingBinding> binding) {
  _networkingBinding = std::move(binding);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithNetworkingOptions(PlatformNetworkingOptions options) {
  _networkingOptions = options;
  return *this;
}
// An empty ID or token counts as not given. The ID is checked only in Build, which throws if it
// isn't a UUID. The token is used for whichever player Build loads.
OrvanePlatformBuilder& OrvanePlatformBuilder::WithPlayer(std::string accountId, std::string accessToken) {
  _playerAccountId = std::move(accountId);
  _playerAccessToken = std::move(accessToken);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithTelemetry(TelemetryOptions options) {
  _telemetryOptions = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithTrackingTransparencyOptions(
    TrackingTransparencyOptions options) {
  _tracking = std::move(options);
  return *this;
}
// Takes effect only together with WithRemoteConfig and analytics, because the tests are built on
// the remote configuration.
OrvanePlatformBuilder& OrvanePlatformBuilder::WithABTest(ABTestOptions options) {
  _abTest = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithAdjust(AdjustOptions options) {
  _adjust = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithRemoteConfig(RemoteConfigOptions options) {
  _remoteConfig = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithAgeAssurance() {
  _hasAgeAssurance = true;
  return *this;
}
// The separate ID wins over one that is already in the options, so it has to be written after they
// are stored.
OrvanePlatformBuilder& OrvanePlatformBuilder::WithAnalytics(const std::string& ombrixAppId,
                                                            AnalyticsOptions options) {
  _analytics = std::move(options);
  _analytics->OmbrixAppId = ombrixAppId;
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithAudience(AudienceOptions options) {
  _audience = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithChat() { return WithChat({}); }
OrvanePlatformBuilder& OrvanePlatformBuilder::WithChat(ChatOptions options) {
  _chat = std::make_shared<ChatOptions>(std::move(options));
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithChatManagement(ChatManagementOptions options) {
  _chatManagement = std::make_shared<ChatManagementOptions>(std::move(options));
  return *this;
}
// The opener doubles as the switch for the service: AddCrossPromo takes null as "not asked for".
// So a null argument has to be replaced here, by an opener that uses the engine.
OrvanePlatformBuilder& OrvanePlatformBuilder::WithCrossPromo(
    std::shared_ptr<foundation::IUrlOpener> urlOpener) {
  _promotionOpener = urlOpener ? std::move(urlOpener)
                               : std::make_shared<foundation::EngineUrlOpener>(device::MakeAddressOpener());
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithDeepLink(core::Ref<device::Links> links) {
  _deepLink = links;
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithClans(ClansOptions options) {
  _clans = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithFriends(FriendsOptions options) {
  _friends = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithMailbox(MailboxOptions options) {
  _mailbox = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithLeaderboards() {
  _hasLeaderboards = true;
  return *this;
}
// Creates no service itself. Audiences, popup offers and, through these, the player journey need
// the options, and AddAudiences and AddPopupOffers log an error without them.
OrvanePlatformBuilder& OrvanePlatformBuilder::WithLiveOps(LiveOpsOptions options) {
  _liveOps = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithConfiguration(ConfigurationOptions options) {
  _configuration = std::move(options);
  return *this;
}
// Host, port and stack overwrite what the options hold for them; other handshake parameters are
// kept.
OrvanePlatformBuilder& OrvanePlatformBuilder::WithMetagameConnection(std::string host, int32_t port,
                                                                     std::string stack,
                                                                     MetagameConnectionOptions options) {
  options.Host = std::move(host);
  options.Port = port;
  options.HandshakeParameters["stack"] = std::move(stack);
  _metagameConnection = std::move(options);
  return *this;
}
// The device's notifications may be null; AddNotificationCenter then makes its own.
OrvanePlatformBuilder& OrvanePlatformBuilder::WithNotificationCenter(
    NotificationCenterOptions options, std::shared_ptr<INotificationManager> device) {
  _notifications = std::move(options);
  _notificationManager = std::move(device);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithPlayerJourney(PlayerJourneyOptions options) {
  _playerJourney = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithPlaytest(PlaytestOptions options) {
  _playtest = options;
  return *this;
}
// Copies the options, so later changes to the caller's object have no effect. The store is handed
// on to the popups as it is.
OrvanePlatformBuilder& OrvanePlatformBuilder::WithPopupOffers(const PopupOffersOptions& options,
                                                              std::shared_ptr<foundation::IStore> store) {
  _popupOffers = std::make_shared<const PopupOffersOptions>(options);
  _store = std::move(store);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithSingular() {
  _hasSingular = true;
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithStore(StoreOptions options) {
  _storeOptions = std::move(options);
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithUserReport() {
  _hasUserReport = true;
  return *this;
}
OrvanePlatformBuilder& OrvanePlatformBuilder::WithWallet(WalletOptions options) {
  _wallet = std::move(options);
  return *this;
}

// Works in three steps whose order matters: the core services, the optional ones that build on
// them, and then authentication. It throws if a platform exists already or if the player's ID is
// invalid.
std::shared_ptr<IOrvanePlatform> OrvanePlatformBuilder::Build() {
  // Has to come before BuildCore, because constructing an OrvanePlatform replaces the registered
  // one at once.
  if (IsAlreadyBuilt())
    throw core::InvalidOperation(
        "The Orvane Platform SDK can only be initialized once. Aborting Orvane Platform's initialization.");
  // Taken before anything is built, although it can be reported only later, when telemetry exists.
  const auto start = HistogramTimer::Clock::now();
  const auto platform = BuildCore();
  // Starts with the core services, which need no option; AddServices appends the optional ones
  // that it could really create.
  Services enabled = foundation::PlatformServices::GetCoreServices();
  AddServices(*platform, enabled);
  StartAuthentication(*platform);
  // Measured after StartAuthentication, so the time covers setting up all services and starting to
  // authenticate, but not the wait for the result.
  platform->Telemetry->Metrics()
      ->CreateHistogram("orvane.platform.sdk.build_time",
                        "the build time of the Platform SDK in milliseconds", "ms")
      ->Observe(HistogramTimer::ElapsedMs(start));
  platform->Logger->LogInfo("Finished building Platform instance");

  // The names keep the order of creation and are joined with semicolons, so services named a and b
  // would be sent as "a;b".
  std::vector<std::string> names;
  for (const PlatformService service : enabled)
    names.emplace_back(foundation::PlatformServices::ToCanonicalString(service));
  // Analytics is optional, so without it the list of services is not sent, and only a warning
  // remains.
  if (platform->Analytics)
    platform->Analytics->SendEvent("PlatformSDKInitialized",
                                   {{"enabled_services", core::Join(names, ";")},
                                    {"sdk_version", platform->Identification->PlatformVersion}});
  else
    platform->Logger->LogWarning("Analytics is null. Cannot send analytics event tracking enabled services");
  return platform;
}

// Puts the rejected ID into the message, because it can come from the game or from the storage,
// and the caller has to tell which.
static void RequireUUID(const std::string& accountId) {
  if (!foundation::UUIDValidator::IsValidUUID(accountId))
    throw core::Argument("Orvane Platform cannot be built with invalid account ID '" + accountId +
                         "'. Player account ID should have UUID format.");
}

// Makes the services that don't depend on options, in the order in which they need each other. It
// changes nothing in the builder. The platform's fields are mostly filled at the end, so code in
// between must use the local variables.
std::shared_ptr<OrvanePlatform> OrvanePlatformBuilder::BuildCore() const {
  if (!_playerAccountId.empty()) {
    logging::Information("Using custom player identifier: {id}", {_playerAccountId});
    RequireUUID(_playerAccountId);  // before the id is stored, or later builds would fail, too
  }
  // Loads the stored player, or the given one if there is an ID. What comes back is checked as
  // well, because a stored ID hasn't passed the check above.
  const PlatformPlayer player = PlayerStorage(_storagePath).Load(_playerAccountId);
  RequireUUID(player.AccountId);

  // Comes first because tracking and networking are built on it. It has no logger yet; that
  // follows below.
  const auto threading = std::make_shared<PlatformThreading>();
  const std::optional<AdvertisingId> advertising = ReadAdvertisingId();
  // If the advertising ID is known already, a small function returns a copy of it; otherwise the
  // service gets the function that looks it up. The copy is needed because the local variable is
  // gone when the function is called later.
  const auto tracking = core::Make<TrackingTransparencyService>(
      *threading, advertising ? [id = *advertising] { return id; } : TrackingTransparencyService::LookUp(),
      _tracking);
  // Needs the player and the tracking service, so both are made before it. The logger, telemetry,
  // networking and the accounts in turn refer to this object.
  const auto identification = core::Make<PlatformIdentification>(
      _platformOptions, _storagePath, player, tracking,
      DeviceIdentity{.deviceId = AndroidId(),
                     .legacyInstallId = _installId,
                     .legacyFirstInstallId = _installId,
                     .legacyFirstInstallTimestamp = _installed.UnixSeconds()});
  const auto events = core::Make<PlatformApplicationEvents>();
  const auto device = core::Make<PlatformDeviceInfo>(*events, _graphics);
  const auto networking = core::Make<PlatformNetworking>(threading, _networkingOptions);

  // The logger needs the identification, which needs tracking, which needs threading. That is why
  // threading, networking and the events are made without a logger and are given one here.
  const auto logger = std::make_shared<PlatformLogger>(*identification, _loggerOptions);
  threading->SetLogger(logger->Extend());
  networking->SetLogger(logger->Extend());
  events->SetLogger(logger->Extend());

  // This registers the platform while most of its fields are still null. Code that runs from here
  // on and asks for the registered platform may find services missing.
  const auto platform = core::Make<OrvanePlatform>(_platformOptions.Environment);
  platform->PlayerConsent = core::Make<PlatformPlayerConsent>(
      logger->Extend(), device, std::make_shared<foundation::PreferencesProvider>(), ReadLegacyConsent());
  // Refers to the identification and the events and shares networking and threading, so all four
  // must exist by now. The services below take it by reference, and the platform keeps it alive
  // for them.
  const auto telemetry =
      core::Make<PlatformTelemetry>(_telemetryOptions, *identification, *events, networking, threading,
                                    logger->Extend(), device->System.Platform);
  platform->IdentificationInstrumentation =
      std::make_shared<IdentificationAlternateInstrumentation>(*telemetry, identification);
  // Identification is initialized before networking, which is handed it for its own
  // initialization. The binding is set before that, too, and may be null if the game gave none.
  identification->Initialize();
  networking->SetBinding(_networkingBinding);
  networking->Initialize(*identification, *device);
  // Set while the core is still being assembled, so that the services created below find
  // networking with the header in place.
  if (!_playerAccessToken.empty()) networking->SetPlatformHeader(PlayerTokenHeader, _playerAccessToken);
  networking->SetTelemetry(*telemetry);

  platform->Facebook = core::Make<Facebook>(logger->Extend());
  platform->PlayGames = MakePlayGames();
  platform->GameCenter = MakeGameCenter();
  platform->AppleId = core::Make<AppleIdUser>(MakeSignInWithApple(), _secrets);
  // Shared by the providers and the account manager, so that both work on the same stored
  // credentials.
  const auto accounts =
      std::make_shared<AccountStorage>(_secrets, identification->TenantId(), logger->Extend());
  // Old files are imported first and the game's token is applied afterwards, so that an imported
  // credential can't replace the one that was given for this run.
  accounts->ImportLegacyFiles(_storagePath, *telemetry);
  if (!_playerAccessToken.empty()) accounts->UseToken(player.AccountId, _playerAccessToken);
  FacebookOptions facebookOptions = _accountManagerOptions.FacebookOptions.value_or(FacebookOptions());
  // A handler inside the Facebook options wins; the one directly in the account manager's options
  // only fills a gap. Without any Facebook options, the defaults are used with that second
  // handler.
  if (!facebookOptions.InitializationHandler)
    facebookOptions.InitializationHandler = _accountManagerOptions.FacebookInitializationHandler;
  // The two unavailable providers fill the places of their types, so that the map below has an
  // entry for these as well. Replacing one by a working provider needs no other change here, as
  // long as its type stays the same.
  const std::shared_ptr<ILoginProvider> providers[] = {
      core::Make<DummyProvider>(accounts->GetProviderStorage(player.AccountId, ProviderType::Dummy),
                                _accountManagerOptions.AskForEmail),
      core::Make<FacebookProvider>(logger->Extend(), tracking, platform->Facebook,
                                   std::move(facebookOptions)),
      core::Make<GoogleSignInProvider>(logger->Extend(), MakeGoogleSignIn()),
      core::Make<GooglePlayGamesProvider>(
          logger->Extend(), platform->PlayGames,
          core::Make<GooglePlayGamesTokenExchanger>(networking, identification)),
      core::Make<UnavailableProvider>(ProviderType::GameCenter, logger->Extend()),
      core::Make<UnavailableProvider>(ProviderType::SignInWithApple, logger->Extend())};
  PlatformAccountManager::Services accountServices{networking, identification, device, logger->Extend(),
                                                   accounts};
  // Keyed by type, so two providers of the same type would leave only the later one.
  for (const auto& provider : providers) accountServices.Providers[provider->Type] = provider;
  const auto account =
      core::Make<PlatformAccountManager>(std::move(accountServices), *telemetry, _accountManagerOptions);
  // When the account changes, networking and identification have to follow, or requests would go
  // on in the name of the previous player. The event gets raw pointers; the platform shares
  // ownership of both objects and so keeps them alive.
  account->OnCurrentPlayerAccountUpdated.Add<&PlatformNetworking::UpdatePlayer>(networking.get());
  account->OnCurrentPlayerAccountUpdated.Add<&PlatformIdentification::UpdatePlayer>(identification.get());
  // Comes after the account manager, which it needs; the profile manager in turn is built on the
  // cloud save.
  platform->CloudSave = core::Make<CloudSaveClient>(networking, identification, account, logger->Extend());
  platform->PlayerProfileManager =
      core::Make<PlayerProfileManager>(_storagePath, platform->CloudSave, identification, logger->Extend());

  // From here on the Add... methods can rely on these fields without checking them for null.
  platform->Account = account;
  platform->ApplicationEvents = events;
  platform->DeviceInfo = device;
  platform->Identification = identification;
  platform->Logger = logger;
  platform->NetworkClient = networking;
  platform->Telemetry = telemetry;
  platform->Threading = threading;
  platform->TrackingTransparency = tracking;
  return platform;
}

// Connects the game's handlers to the account's two events, and then starts. If the options turn
// automatic authentication off, the handlers aren't connected here either, so the game has to
// follow the account's own events.
void OrvanePlatformBuilder::StartAuthentication(OrvanePlatform& platform) const {
  if (_platformOptions.ShouldSkipAuthentication || _accountManagerOptions.DisableAutomaticAuthentication)
    return;
  // Holds the list of handlers by shared pointer, because the builder may be gone when a result
  // arrives. The platform is held by reference, so the connections must not outlast it.
  const auto tell = [&platform,
                     handlers = _authenticationResultHandlers](const PlatformAuthenticationResult& result) {
    // Goes through a copy, because a handler may add another one, which could move the list's
    // elements during the loop. Such a new handler hears only the next result.
    for (const auto& handler : std::vector(*handlers)) handler(platform, result);
  };
  // Kept in the platform, whose lifetime the listeners depend on. A success carries the player as
  // it is at that moment and an empty error.
  platform.Authenticated = platform.Account->OnAuthenticated.Add([&platform, tell] {
    tell({platform.Identification->Player, {}});
  });
  platform.NotAuthenticated =
      platform.Account->OnFailedToAuthenticate.Add([tell](const PlatformAccountError& error) {
        // The reverse of a success: no player, but the error.
        tell({{}, error});
      });
  // Must stay last, so that no result can come before the listeners are connected.
  platform.Account->KeepAuthenticating();
}

// Runs a table of service IDs and methods, so that creating a service and reporting it can't drift
// apart. A new service needs one entry here, placed after everything that it reads from the
// platform.
void OrvanePlatformBuilder::AddServices(OrvanePlatform& platform, Services& enabled) const {
  // Services are created and reported in this order. Each may use those before it.
  struct Service {
    PlatformService id;
    bool (OrvanePlatformBuilder::*add)(OrvanePlatform&) const;
  };
  using Builder = OrvanePlatformBuilder;
  // Analytics leads because many of the others refuse to start without it. Singular comes before
  // DeepLink, DeepLink before Friends and Configuration, Wallet before Store, and
  // MetagameConnection and PopupOffers before PlayerJourney. CrossPromo uses DeepLink, PopupOffers
  // and PlayerJourney. An entry that is moved ahead of its dependency would find null there and be
  // left out or work with less.
  constexpr Service services[] = {{PlatformService::Analytics, &Builder::AddAnalytics},
                                  {PlatformService::Singular, &Builder::AddSingular},
                                  {PlatformService::Leaderboards, &Builder::AddLeaderboards},
                                  {PlatformService::Notifications, &Builder::AddNotificationCenter},
                                  {PlatformService::Adjust, &Builder::AddAdjust},
                                  {PlatformService::DeepLink, &Builder::AddDeepLink},
                                  {PlatformService::Mailbox, &Builder::AddMailbox},
                                  {PlatformService::Playtest, &Builder::AddPlaytest},
                                  {PlatformService::Friends, &Builder::AddFriends},
                                  {PlatformService::UserReport, &Builder::AddUserReport},
                                  {PlatformService::AgeAssurance, &Builder::AddAgeAssurance},
                                  {PlatformService::Chat, &Builder::AddChat},
                                  {PlatformService::Configuration, &Builder::AddConfiguration},
                                  {PlatformService::MetagameConnection, &Builder::AddMetagameConnection},
                                  {PlatformService::Wallet, &Builder::AddWallet},
                                  {PlatformService::Store, &Builder::AddStore},
                                  {PlatformService::PopupOffers, &Builder::AddPopupOffers},
                                  {PlatformService::Clans, &Builder::AddClans},
                                  {PlatformService::Audience, &Builder::AddAudiences},
                                  {PlatformService::PlayerJourney, &Builder::AddPlayerJourney},
                                  {PlatformService::CrossPromo, &Builder::AddCrossPromo}};
  // Only what was really created is reported; a service that was asked for but lacks a dependency
  // doesn't appear.
  for (const auto& [id, add] : services)
    if ((this->*add)(platform)) enabled.push_back(id);
  // Stands apart from the table because it isn't reported as an enabled service, and so returns
  // nothing.
  AddRemoteConfig(platform);
}

bool OrvanePlatformBuilder::AddAdjust(OrvanePlatform& platform) const {
  // Without analytics the service is left out without a message, unlike the wallet or the store,
  // which log a warning.
  if (!_adjust || !platform.Analytics) return false;
  platform.Adjust = std::make_shared<Adjust>(platform.Logger->Extend());
  return true;
}

void OrvanePlatformBuilder::AddRemoteConfig(OrvanePlatform& platform) const {
  if (!_remoteConfig || !platform.Analytics) return;
  platform.RemoteConfig = core::Make<RemoteConfig>(*_remoteConfig, platform.Identification,
                                                   platform.DeviceInfo, *platform.ApplicationEvents);
  // Made before the download starts, so that the tests are in place when values arrive. Without
  // the remote configuration this line isn't reached, and test options alone create nothing.
  if (_abTest) platform.ABTest = core::Make<ABTest>(*_abTest, platform.RemoteConfig);
  platform.RemoteConfig->Download();
}

bool OrvanePlatformBuilder::AddAnalytics(OrvanePlatform& platform) const {
  if (!_analytics) return false;
  // A reference to the platform's field, so that the assignment below fills the platform as well.
  // Analytics that the game brings itself take precedence, and then neither the histogram nor the
  // event folder is set up here.
  auto& analytics = platform.Analytics = _analytics->CustomAnalytics;
  if (!analytics) {
    const auto sessions =
        platform.Telemetry->Metrics()->CreateHistogram("orvane.platform.sdk.analytics.session_duration");
    const PlatformAnalytics::Services services{platform.Identification, platform.TrackingTransparency,
                                               platform.Logger->Extend(), sessions};
    analytics = core::Make<PlatformAnalytics>(*_analytics, services, _storagePath / "analytics");
  }
  // These four were built in BuildCore, before analytics existed, and so have to be told about it
  // now. This applies to the game's own analytics, too.
  platform.Account->EnableAnalytics(analytics);
  platform.DeviceInfo->EnableAnalytics(*analytics);
  platform.PlayerConsent->EnableAnalytics(analytics);
  platform.ApplicationEvents->EnableAnalytics(analytics);
  return true;
}

bool OrvanePlatformBuilder::AddSingular(OrvanePlatform& platform) const {
  if (!_hasSingular) return false;
  // Analytics may be null here: unlike many other services, this one is created without it.
  platform.Singular = core::Make<PlatformSingular>(platform.Identification, platform.Logger->Extend(),
                                                   platform.Facebook, platform.Analytics);
  return true;
}

bool OrvanePlatformBuilder::AddAudiences(OrvanePlatform& platform) const {
  if (!_audience) return false;
  // The service takes its API token from the LiveOps options, so its own options are not enough.
  if (!_liveOps) {
    platform.Logger->LogError(
        "Audience service was not initialized due to missing LiveOps config. Please provide it via the "
        "OrvanePlatformBuilder.WithLiveOps() method.");
    return false;
  }
  // An address in the options replaces the default host, for example to use a test server; an
  // empty one means the default.
  const std::string url =
      _audience->ApiUrl.empty() ? ServiceUrl(PlatformServiceHosts().AudienceHost) : _audience->ApiUrl;
  platform.Audiences = core::Make<Audiences>(platform.Identification, url, _liveOps->ApiToken,
                                             platform.NetworkClient, platform.Logger->Extend());
  return true;
}

bool OrvanePlatformBuilder::AddLeaderboards(OrvanePlatform& platform) const {
  if (!_hasLeaderboards) return false;
  // Depends on core services only, so it works without analytics. Its cache is a single file in
  // the storage folder.
  platform.Leaderboards =
      std::make_shared<LeaderboardsService>(*platform.Account, platform.NetworkClient,
                                            FilePersistency(_storagePath / "platform_leaderboard_cache.json"),
                                            *platform.Telemetry, platform.Logger->Extend());
  return true;
}

bool OrvanePlatformBuilder::AddNotificationCenter(OrvanePlatform& platform) const {
  if (!_notifications || !platform.Analytics) return false;
  // Without a notification manager from the game, one for the device is made. It gets the general
  // data folder and not the builder's storage path, so WithCustomStoragePath doesn't move its
  // files.
  platform.NotificationCenter = core::Make<NotificationCenter>(
      NotificationCenter::Services{
          .Device = _notificationManager ? _notificationManager
                                         : std::make_shared<DeviceNotifications>(core::Folders::Data()),
          .Analytics = platform.Analytics,
          .NetworkClient = platform.NetworkClient,
          .Accounts = platform.Account,
          .Identification = platform.Identification,
          .DeviceInfo = platform.DeviceInfo,
          .TrackingTransparency = platform.TrackingTransparency,
          .Logger = platform.Logger->Extend()},
      *_notifications);
  // Called once the platform's field is set, so that the service can already be reached through
  // the platform while it starts.
  platform.NotificationCenter->Initialize();
  return true;
}

bool OrvanePlatformBuilder::AddDeepLink(OrvanePlatform& platform) const {
  if (!_deepLink) return false;
  DeepLinkConfig config = DeepLinkConfig::Load();
  // Without a domain the service isn't created. That has effects further down the table: Friends
  // is then left out, while Configuration and CrossPromo are given null.
  if (!config.IsConfigValid()) {
    platform.Logger->LogError(
        "[DeepLink] Deeplink Universal Domain is empty, please provide it in the DeepLinkConfig asset.");
    return false;
  }
  // Singular was handled earlier in the table and is null if the game didn't ask for it.
  platform.DeepLink = core::Make<DeepLinkService>(
      std::move(config),
      DeepLinkService::Services{.Logger = platform.Logger->Extend(),
                                .NetworkClient = platform.NetworkClient,
                                .Identification = platform.Identification,
                                .DeviceInfo = platform.DeviceInfo,
                                .TrackingTransparency = platform.TrackingTransparency,
                                .Preferences = std::make_shared<foundation::PreferencesProvider>(),
                                .Singular = platform.Singular,
                                .Links = *_deepLink});
  return true;
}

bool OrvanePlatformBuilder::AddPopupOffers(OrvanePlatform& platform) const {
  if (!_popupOffers) return false;
  // Both dependencies are checked together, but the message names one, with LiveOps first. If both
  // are missing, it asks for WithLiveOps; once that is called, the next run asks for
  // WithAnalytics.
  if (!_liveOps || !platform.Analytics) {
    platform.Logger->LogError(
        "PopupOffers will not be initialized due to missing {0}. Please provide it via the "
        "OrvanePlatformBuilder.{1}() method",
        {_liveOps ? "analytics" : "LiveOps config", _liveOps ? "WithAnalytics" : "WithLiveOps"});
    return false;
  }
  const PopupOffers::Services services{platform.Analytics,        platform.NetworkClient,
                                       platform.Identification,   platform.DeviceInfo,
                                       platform.Logger->Extend(), _store};
  platform.Popups = core::Make<PopupOffers>(*_liveOps, *_popupOffers, services, _storagePath);
  // Taken from the popups instead of being built separately, so the two fields are either both set
  // or both null.
  platform.Offers = platform.Popups->Offers();
  return true;
}

bool OrvanePlatformBuilder::AddPlayerJourney(OrvanePlatform& platform) const {
  if (!_playerJourney) return false;
  // This check also covers LiveOps and analytics, because AddPopupOffers creates no popups without
  // them. That is why the LiveOps options can be dereferenced below without a check of their own;
  // it would be needed if popups ever did without them.
  if (!platform.Popups) {
    platform.Logger->LogError(
        "PlayerJourney will not be initialized due to missing popups. Please provide them via the "
        "OrvanePlatformBuilder.WithPopupOffers() method");
    return false;
  }
  // The game's own adapter wins. Otherwise the metagame connection is adapted if there is one, and
  // if not, the journey gets null.
  auto metagame = _playerJourney->PlayerJourneyMetagameAdapter;
  if (!metagame && platform.MetagameConnection)
    metagame = AdaptMetagameConnection(platform.MetagameConnection);
  // Gets the application events as a plain pointer, without a share in their ownership. It must
  // therefore be disposed of before them, which OrvanePlatform::Dispose takes care of.
  platform.PlayerJourney = core::Make<PlayerJourneyManager>(
      *_liveOps, *_playerJourney,
      PlayerJourneyManager::Services{.Analytics = platform.Analytics,
                                     .NetworkClient = platform.NetworkClient,
                                     .Identification = platform.Identification,
                                     .DeviceInfo = platform.DeviceInfo,
                                     .TrackingTransparency = platform.TrackingTransparency,
                                     .Application = platform.ApplicationEvents.get(),
                                     .Logger = platform.Logger->Extend(),
                                     .Popups = platform.Popups->Tool().Get(),
                                     .Metagame = std::move(metagame)},
      _storagePath);
  return true;
}

bool OrvanePlatformBuilder::AddPlaytest(OrvanePlatform& platform) const {
  if (!_playtest || !platform.Analytics) return false;
  // Like the player journey, it holds the application events only by plain pointer. The recordings
  // get a folder of their own below the storage path.
  platform.Playtest = core::Make<PlaytestManager>(
      PlaytestManager::Services{.Analytics = platform.Analytics,
                                .DeviceInfo = platform.DeviceInfo,
                                .Identification = platform.Identification,
                                .TrackingTransparency = platform.TrackingTransparency,
                                .Logger = platform.Logger->Extend(),
                                .NetworkClient = platform.NetworkClient,
                                .Application = platform.ApplicationEvents.get()},
      *platform.Telemetry, *_playtest, _storagePath / "playtest-recordings");
  return true;
}

bool OrvanePlatformBuilder::AddCrossPromo(OrvanePlatform& platform) const {
  if (!_promotionOpener) return false;
  // Both may be null, as neither is required here; the two adapters below receive them as they
  // are. This has to run after AddPlayerJourney, or the journeys would be missing even if the game
  // asked for them.
  const auto& journeys = platform.PlayerJourney;
  const auto& popups = platform.Popups;
  // The deep link and analytics may be null as well. Only the opener is certain to be set, since
  // it was checked above.
  platform.CrossPromo = core::Make<CrossPromoService>(
      CrossPromoService::Services{.Logger = platform.Logger->Extend(),
                                  .NetworkClient = platform.NetworkClient,
                                  .DeviceInfo = platform.DeviceInfo,
                                  .TrackingTransparency = platform.TrackingTransparency,
                                  .Application = platform.ApplicationEvents.get(),
                                  .DeepLink = platform.DeepLink,
                                  .Analytics = platform.Analytics,
                                  .UrlOpener = _promotionOpener},
      _storagePath / "CrossPromoCache",
      MakeCrossPromoEventAdapter(journeys, popups, platform.Logger->Extend()),
      MakeCrossPromoActionDelegate(journeys, popups, platform.Logger->Extend()));
  return true;
}

bool OrvanePlatformBuilder::AddUserReport(OrvanePlatform& platform) const {
  if (!_hasUserReport) return false;
  platform.UserReport = core::Make<UserReport>(platform.Logger->Extend(), platform.NetworkClient,
                                               platform.Identification, platform.DeviceInfo);
  return true;
}

bool OrvanePlatformBuilder::AddAgeAssurance(OrvanePlatform& platform) const {
  if (!_hasAgeAssurance) return false;
  // Needs nothing but core services, so its place in the table is free.
  platform.AgeAssurance =
      core::Make<PlatformAgeAssurance>(platform.Logger->Extend(), platform.Identification);
  return true;
}

bool OrvanePlatformBuilder::AddConfiguration(OrvanePlatform& platform) const {
  if (!_configuration) return false;
  // Singular and the deep link may be null, and are passed only if their entries came earlier in
  // the table. The secrets are the same store that holds the player's credentials.
  const ConfigurationManager::Services services{platform.NetworkClient,
                                                platform.Identification,
                                                platform.DeviceInfo,
                                                platform.Singular,
                                                platform.DeepLink,
                                                platform.Threading,
                                                _secrets};
  platform.Configuration = core::Make<ConfigurationManager>(*_configuration, services, *platform.Telemetry,
                                                            platform.Logger->Extend());
  // Follows the assignment, so that the configuration can be reached through the platform while it
  // starts.
  platform.Configuration->Initialize();
  return true;
}

bool OrvanePlatformBuilder::AddMailbox(OrvanePlatform& platform) const {
  if (!_mailbox) return false;
  // Shares ownership of the application events, unlike the player journey, which gets a plain
  // pointer to them.
  platform.Mailbox = core::Make<MailboxService>(
      MailboxService::Services{platform.NetworkClient, platform.Identification, platform.DeviceInfo,
                               platform.ApplicationEvents, platform.Logger->Extend()},
      *_mailbox, _storagePath);
  return true;
}

bool OrvanePlatformBuilder::AddFriends(OrvanePlatform& platform) const {
  // Needs the deep link service, so a missing WithDeepLink or an invalid deep link configuration
  // also removes the friends. Analytics, in contrast, may be null.
  if (!_friends || !platform.DeepLink) return false;
  platform.Friends = core::Make<FriendsService>(
      FriendsService::Services{platform.Account, platform.Identification, platform.NetworkClient,
                               platform.DeepLink, platform.Analytics, platform.Logger->Extend()},
      *_friends);
  return true;
}

// Covers two clients that can be asked for independently of each other but are reported as one
// service.
bool OrvanePlatformBuilder::AddChat(OrvanePlatform& platform) const {
  if (_chat) {
    platform.Chat = core::Make<ChatClient>(
        *_chat,
        ChatClient::Services{platform.NetworkClient, platform.Identification, platform.Logger->Extend()},
        *platform.Telemetry);
    // Runs during Build. Services later in the table, such as the wallet, the store and the
    // popups, are still null on the platform, so a callback should keep to the client that it is
    // given.
    if (_chat->Initialized) _chat->Initialized(*platform.Chat);
  }
  if (_chatManagement) {
    platform.ChatManagement = core::Make<ChatManagementClient>(
        *_chatManagement, platform.NetworkClient, *platform.Identification, platform.Logger->Extend());
    if (_chatManagement->Initialized) _chatManagement->Initialized(*platform.ChatManagement);
  }
  // One of the two is enough: with only WithChatManagement, chat counts as enabled although the
  // platform's Chat stays null.
  return _chat || _chatManagement;
}

bool OrvanePlatformBuilder::AddClans(OrvanePlatform& platform) const {
  if (!_clans) return false;
  // Analytics is passed on without a check and may be null.
  platform.Clans = core::Make<ClansCenter>(
      ClansCenter::Services{platform.Account, platform.Identification, platform.NetworkClient,
                            platform.Analytics, platform.Logger->Extend()},
      *_clans);
  return true;
}

bool OrvanePlatformBuilder::AddMetagameConnection(OrvanePlatform& platform) const {
  if (!_metagameConnection) return false;
  // Has to exist before AddPlayerJourney, which uses the connection if the game gives no adapter
  // of its own.
  platform.MetagameConnection = core::Make<MetagameConnection>(
      *_metagameConnection,
      MetagameConnection::Services{platform.Account, platform.Identification, platform.DeviceInfo,
                                   platform.Logger->Extend()},
      *platform.Telemetry);
  return true;
}

bool OrvanePlatformBuilder::AddWallet(OrvanePlatform& platform) const {
  if (!_wallet) return false;
  // Asking for a wallet without analytics is reported, but doesn't stop the build. The store is
  // then built without the wallet's charger and converter.
  if (!platform.Analytics) {
    logging::Warning("WalletOptions was set but not all dependencies are initialized.");
    return false;
  }
  platform.Wallet =
      core::Make<Wallet>(Wallet::Services{platform.Account, platform.Identification, platform.NetworkClient,
                                          platform.Analytics, platform.Logger->Extend()},
                         *_wallet);
  return true;
}

bool OrvanePlatformBuilder::AddStore(OrvanePlatform& platform) const {
  if (!_storeOptions) return false;
  if (!platform.Analytics) {
    logging::Warning("StoreOptions was set but not all dependencies are initialized.");
    return false;
  }
  // A copy, because the gaps are filled in below and the builder's own options must stay as the
  // game set them.
  StoreOptions options = *_storeOptions;
  // Fills in what the game left out, separately for the two parts. If the game gave a charger but
  // no converter, its charger stays, with a warning, and the converter comes from the wallet.
  // Without a wallet the options are used as they are.
  if (platform.Wallet) {
    // Every {0} is replaced by the name of the part, so that one text serves both warnings.
    constexpr const char* warning =
        "Wallet has been enabled, but your game provided a {0} through StoreOptions. The {0} provided "
        "through "
        "store options will be used instead of the {0} from Wallet.";
    if (options.Charger)
      platform.Logger->LogWarning(warning, {"charger"});
    else
      options.Charger = platform.Wallet->CurrencyCharger();
    if (options.CurrencyConverter)
      platform.Logger->LogWarning(warning, {"currency converter"});
    else
      options.CurrencyConverter = platform.Wallet->CurrencyConverter();
  }
  platform.Store =
      core::Make<Store>(Store::Services{platform.Account, platform.Identification, platform.NetworkClient,
                                        platform.Analytics, platform.Logger->Extend()},
                        options);
  return true;
}

}  // namespace platform
