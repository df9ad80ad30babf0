#pragma once

#include "engine/core/ref.h"
#include "platform/api/platform_environment.h"
#include "platform/device/platform_application_events.h"

namespace platform {

class ABTest;
class Adjust;
class Audiences;
class ClansCenter;
class CloudSaveClient;
class ConfigurationManager;
class CrossPromoService;
class DeepLinkService;
class AppleIdUser;
class Facebook;
class FriendsService;
class Identification;
class IdentificationAlternateInstrumentation;
class IChatClient;
class IChatManagementClient;
class IGameCenter;
class IPlayGames;
class ITrackingTransparency;
class IUserReport;
class LeaderboardsService;
class MailboxService;
class MetagameConnection;
class NotificationCenter;
class OffersModule;
class PlatformAccountManager;
class PlatformAgeAssurance;
class PlatformDeviceInfo;
class PlatformNetworking;
class PlatformPlayerConsent;
class PlatformSingular;
class PlatformTelemetry;
class PlatformThreading;
class PlayerJourneyManager;
class PlayerProfileManager;
class PlaytestManager;
class PopupOffers;
class RemoteConfig;
class Store;
class Wallet;

// The services that are offered as experimental.
struct OrvanePlatformExperimental {
  std::shared_ptr<CloudSaveClient> CloudSave;
  std::shared_ptr<platform::PlayerProfileManager> PlayerProfileManager;
  std::shared_ptr<PlatformSingular> Singular;  // may be null
};

// The platform's services, as the game sees them. The game also runs without a platform, so code that takes
// one must accept null.
class IOrvanePlatform {
 public:
  virtual ~IOrvanePlatform() = default;
  virtual void Dispose() = 0;  // stops the services; another platform can be built then. May be called twice

  PlatformEnvironment Environment = PlatformEnvironment::Production;

  // Always there.
  std::shared_ptr<PlatformAccountManager> Account;
  std::shared_ptr<const PlatformDeviceInfo> DeviceInfo;
  std::shared_ptr<const platform::Identification> Identification;
  std::shared_ptr<IPlatformLogger> Logger;
  std::shared_ptr<PlatformNetworking> NetworkClient;
  std::shared_ptr<PlatformTelemetry> Telemetry;
  std::shared_ptr<PlatformPlayerConsent> PlayerConsent;
  std::shared_ptr<ITrackingTransparency> TrackingTransparency;
  std::shared_ptr<platform::Facebook> Facebook;
  std::shared_ptr<IPlayGames> PlayGames;
  std::shared_ptr<IGameCenter> GameCenter;
  std::shared_ptr<AppleIdUser> AppleId;
  std::shared_ptr<CloudSaveClient> CloudSave;
  std::shared_ptr<platform::PlayerProfileManager> PlayerProfileManager;

  // Null unless the builder was asked for them.
  std::shared_ptr<PlatformAgeAssurance> AgeAssurance;
  std::shared_ptr<IUserReport> UserReport;
  std::shared_ptr<IAnalytics> Analytics;
  std::shared_ptr<platform::Audiences> Audiences;
  std::shared_ptr<platform::NotificationCenter> NotificationCenter;
  std::shared_ptr<PlatformSingular> Singular;
  std::shared_ptr<DeepLinkService> DeepLink;
  std::shared_ptr<PlaytestManager> Playtest;
  std::shared_ptr<PopupOffers> Popups;
  std::shared_ptr<OffersModule> Offers;  // null if `Popups` is
  std::shared_ptr<PlayerJourneyManager> PlayerJourney;
  std::shared_ptr<CrossPromoService> CrossPromo;
  std::shared_ptr<ConfigurationManager> Configuration;
  std::shared_ptr<platform::RemoteConfig> RemoteConfig;
  std::shared_ptr<platform::ABTest> ABTest;
  std::shared_ptr<platform::Adjust> Adjust;
  std::shared_ptr<IChatClient> Chat;
  std::shared_ptr<IChatManagementClient> ChatManagement;
  std::shared_ptr<ClansCenter> Clans;
  std::shared_ptr<FriendsService> Friends;
  std::shared_ptr<LeaderboardsService> Leaderboards;
  std::shared_ptr<MailboxService> Mailbox;
  std::shared_ptr<platform::MetagameConnection> MetagameConnection;
  std::shared_ptr<platform::Store> Store;
  std::shared_ptr<platform::Wallet> Wallet;

  OrvanePlatformExperimental Experimental() const { return {CloudSave, PlayerProfileManager, Singular}; }
};

// Only one platform is registered at a time, from its construction until it is disposed of or destroyed.
class OrvanePlatform final : public IOrvanePlatform, public core::Object {
 public:
  explicit OrvanePlatform(PlatformEnvironment environment);

  static core::Ref<OrvanePlatform> Registered() { return _registered; }  // may be null
  static bool IsRegistered() { return _registered != nullptr; }
  static void ResetState();  // forgets the registered platform without stopping its services

  void Dispose() override;

  std::shared_ptr<PlatformApplicationEvents> ApplicationEvents;
  std::shared_ptr<PlatformThreading> Threading;
  std::shared_ptr<platform::IdentificationAlternateInstrumentation> IdentificationInstrumentation;
  core::Connection Authenticated, NotAuthenticated;

 private:
  static inline core::Ref<OrvanePlatform> _registered;
};

}  // namespace platform
