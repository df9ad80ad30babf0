#pragma once

#include "engine/core/date_time.h"
#include "foundation/modules/platform_service.h"
#include "platform/accounts/platform_account_manager.h"
#include "platform/api/ab_test_options.h"
#include "platform/api/account_options.h"
#include "platform/api/economy_options.h"
#include "platform/api/notification_options.h"
#include "platform/api/platform_options.h"
#include "platform/api/service_options.h"
#include "platform/api/tracking_transparency.h"
#include "platform/device/platform_device_info.h"
#include "platform/logger/platform_logger.h"
#include "platform/orvane_platform.h"
#include "platform/telemetry/telemetry_options.h"

namespace device {
class Links;
}
namespace foundation {
class IStore;
class IUrlOpener;
}  // namespace foundation

namespace platform {

struct ChatManagementOptions;
struct ChatOptions;
class IPlatformNetworkingBinding;
class INotificationManager;
struct PopupOffersOptions;

// Builds the platform. It always has the core services; others are added on request, in any order:
//
//   auto platform = OrvanePlatformBuilder({.ProjectId = "courtfall"}, secrets).WithAgeAssurance().Build();
//
// Throws if an option is invalid, or if there is a platform already: call Dispose on that one first.
class OrvanePlatformBuilder {
 public:
  using AuthenticationResultHandler =
      std::function<void(IOrvanePlatform&, const PlatformAuthenticationResult&)>;

  OrvanePlatformBuilder(OrvanePlatformOptions platformOptions, std::shared_ptr<device::ISecretStore> secrets);

  static bool IsAlreadyBuilt() { return OrvanePlatform::IsRegistered(); }

  std::shared_ptr<IOrvanePlatform> Build();

  // Options of the core services.
  OrvanePlatformBuilder& WithAccountManagerOptions(PlatformAccountManagerOptions options);
  // Handlers get all results from then on, even if they are added after Build.
  OrvanePlatformBuilder& WithAuthenticationResultHandler(AuthenticationResultHandler handler);
  OrvanePlatformBuilder& WithCustomStoragePath(std::filesystem::path folder);
  OrvanePlatformBuilder& WithGraphics(GraphicsInfo graphics);
  // Sets the id of this installation and the date of its first start, as the game's analytics know them. By
  // default, the platform has its own.
  OrvanePlatformBuilder& WithInstallation(std::string id, core::DateTime date);
  OrvanePlatformBuilder& WithLoggerOptions(PlatformLoggerOptions options);
  // `binding` is told the headers that requests to the platform's services carry.
  OrvanePlatformBuilder& WithNetworkingBinding(std::shared_ptr<IPlatformNetworkingBinding> binding);
  OrvanePlatformBuilder& WithNetworkingOptions(PlatformNetworkingOptions options = {});
  // The player whom the game has logged in: their public id in the game, a UUID, and the token for their
  // account. Each player needs a storage folder of their own.
  OrvanePlatformBuilder& WithPlayer(std::string accountId, std::string accessToken = {});
  OrvanePlatformBuilder& WithTelemetry(TelemetryOptions options);
  OrvanePlatformBuilder& WithTrackingTransparencyOptions(TrackingTransparencyOptions options);

  // Further services.
  OrvanePlatformBuilder& WithABTest(ABTestOptions options);  // needs WithRemoteConfig
  OrvanePlatformBuilder& WithAdjust(AdjustOptions options);  // needs analytics
  OrvanePlatformBuilder& WithAgeAssurance();
  OrvanePlatformBuilder& WithAnalytics(const std::string& ombrixAppId, AnalyticsOptions options);
  OrvanePlatformBuilder& WithAudience(AudienceOptions options);  // needs WithLiveOps
  OrvanePlatformBuilder& WithChat();
  OrvanePlatformBuilder& WithChat(ChatOptions options);
  // For a game's own server, which has a service account.
  OrvanePlatformBuilder& WithChatManagement(ChatManagementOptions options);
  OrvanePlatformBuilder& WithClans(ClansOptions options);
  OrvanePlatformBuilder& WithConfiguration(ConfigurationOptions options);
  // Promotions are started by journeys, if there are any. If `urlOpener` is null, the system opens their
  // links.
  OrvanePlatformBuilder& WithCrossPromo(std::shared_ptr<foundation::IUrlOpener> urlOpener = nullptr);
  // `links` reports the links that the player opens, and may be null. Needs a domain in "DeepLinkConfig".
  OrvanePlatformBuilder& WithDeepLink(core::Ref<device::Links> links);
  OrvanePlatformBuilder& WithFriends(FriendsOptions options);  // needs deep links
  OrvanePlatformBuilder& WithLeaderboards();
  OrvanePlatformBuilder& WithLiveOps(LiveOpsOptions options);
  OrvanePlatformBuilder& WithMailbox(MailboxOptions options = {});
  // `stack` is the name of the server's stack, such as "default".
  OrvanePlatformBuilder& WithMetagameConnection(std::string host, int32_t port, std::string stack,
                                                MetagameConnectionOptions options = {});
  // Needs analytics. If `device` is null, DeviceNotifications stands in for the device's own.
  OrvanePlatformBuilder& WithNotificationCenter(NotificationCenterOptions options,
                                                std::shared_ptr<INotificationManager> device = nullptr);
  OrvanePlatformBuilder& WithPlayerJourney(PlayerJourneyOptions options);  // needs popup offers
  OrvanePlatformBuilder& WithPlaytest(PlaytestOptions options = {});       // needs analytics
  // Needs analytics and WithLiveOps. If `store` is null, popups sell nothing.
  OrvanePlatformBuilder& WithPopupOffers(const PopupOffersOptions& options,
                                         std::shared_ptr<foundation::IStore> store);
  OrvanePlatformBuilder& WithRemoteConfig(RemoteConfigOptions options);  // needs analytics
  OrvanePlatformBuilder& WithSingular();
  OrvanePlatformBuilder& WithStore(StoreOptions options = {});  // needs analytics
  OrvanePlatformBuilder& WithUserReport();
  OrvanePlatformBuilder& WithWallet(WalletOptions options = {});  // needs analytics

 private:
  using Services = std::vector<foundation::PlatformService>;

  std::shared_ptr<OrvanePlatform> BuildCore() const;
  void StartAuthentication(OrvanePlatform& platform) const;
  void AddServices(OrvanePlatform& platform, Services& enabled) const;

  bool AddAnalytics(OrvanePlatform& platform) const;
  bool AddAudiences(OrvanePlatform& platform) const;
  bool AddSingular(OrvanePlatform& platform) const;
  bool AddNotificationCenter(OrvanePlatform& platform) const;
  bool AddDeepLink(OrvanePlatform& platform) const;
  bool AddPlaytest(OrvanePlatform& platform) const;
  bool AddPopupOffers(OrvanePlatform& platform) const;
  bool AddPlayerJourney(OrvanePlatform& platform) const;
  bool AddCrossPromo(OrvanePlatform& platform) const;
  bool AddUserReport(OrvanePlatform& platform) const;
  bool AddAdjust(OrvanePlatform& platform) const;
  void AddRemoteConfig(OrvanePlatform& platform) const;
  bool AddAgeAssurance(OrvanePlatform& platform) const;
  bool AddConfiguration(OrvanePlatform& platform) const;
  bool AddChat(OrvanePlatform& platform) const;
  bool AddClans(OrvanePlatform& platform) const;
  bool AddFriends(OrvanePlatform& platform) const;
  bool AddLeaderboards(OrvanePlatform& platform) const;
  bool AddMailbox(OrvanePlatform& platform) const;
  bool AddMetagameConnection(OrvanePlatform& platform) const;
  bool AddWallet(OrvanePlatform& platform) const;
  bool AddStore(OrvanePlatform& platform) const;

  const OrvanePlatformOptions _platformOptions;
  const std::shared_ptr<device::ISecretStore> _secrets;
  std::filesystem::path _storagePath;
  std::string _playerAccountId, _playerAccessToken, _installId;
  core::DateTime _installed;
  TrackingTransparencyOptions _tracking;
  GraphicsInfo _graphics;
  PlatformLoggerOptions _loggerOptions;
  PlatformNetworkingOptions _networkingOptions;
  std::shared_ptr<IPlatformNetworkingBinding> _networkingBinding;  // may be null
  TelemetryOptions _telemetryOptions;
  PlatformAccountManagerOptions _accountManagerOptions;
  const std::shared_ptr<std::vector<AuthenticationResultHandler>> _authenticationResultHandlers =
      std::make_shared<std::vector<AuthenticationResultHandler>>();

  std::optional<ABTestOptions> _abTest;
  std::optional<AdjustOptions> _adjust;
  std::optional<AnalyticsOptions> _analytics;
  std::optional<AudienceOptions> _audience;
  std::shared_ptr<const ChatOptions> _chat;
  std::shared_ptr<const ChatManagementOptions> _chatManagement;
  std::optional<ClansOptions> _clans;
  std::optional<ConfigurationOptions> _configuration;
  std::optional<FriendsOptions> _friends;
  std::optional<LiveOpsOptions> _liveOps;
  std::optional<MailboxOptions> _mailbox;
  std::optional<MetagameConnectionOptions> _metagameConnection;
  std::optional<NotificationCenterOptions> _notifications;
  std::shared_ptr<INotificationManager> _notificationManager;
  std::optional<PlayerJourneyOptions> _playerJourney;
  std::optional<PlaytestOptions> _playtest;
  std::shared_ptr<const PopupOffersOptions> _popupOffers;
  std::shared_ptr<foundation::IStore> _store;  // the device's
  std::shared_ptr<foundation::IUrlOpener> _promotionOpener;
  std::optional<RemoteConfigOptions> _remoteConfig;
  std::optional<StoreOptions> _storeOptions;
  std::optional<WalletOptions> _wallet;
  std::optional<core::Ref<device::Links>> _deepLink;
  bool _hasAgeAssurance = false, _hasLeaderboards = false, _hasSingular = false, _hasUserReport = false;
};

}  // namespace platform
