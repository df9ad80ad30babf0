#pragma once

#include "foundation/network/secure_networking.h"
#include "platform/api/analytics.h"
#include "platform/api/result.h"

namespace device {
class IClipboard;
}

// What the platform's optional services are switched on with.
namespace platform {

struct AnalyticsOptions {
  std::vector<std::shared_ptr<IAnalyticsLogger>> Loggers;  // of the platform's own
  std::shared_ptr<IAnalytics> CustomAnalytics;             // published instead of the platform's own
  std::string OmbrixAppId, LegacyIOSOmbrixAppId, LegacyAndroidOmbrixAppId;  // of the events' service
};

struct ConfigurationOptions {
  std::function<void(const Result<>&)> Initialized;
  std::string DefaultScope;  // of requests that name none
  bool DisableFetchOnInit = false;
  float DefaultTimeoutInSeconds = 3;
  std::filesystem::path ShippedScopes;  // a folder with <scope>.json, for when nothing else has one; or none
};

// The game's account with the live operations' back end.
struct LiveOpsOptions {
  int32_t GameId = 0;
  std::string ApiToken;
};

class IPlayerJourneyMetagameAdapter;

struct PlayerJourneyOptions {
  int32_t PopupRetryTimeoutInSeconds = 15;
  int32_t ActionsCachingWindowInDays = 7;
  // To a game's own metagame server; null: it has the platform's connection.
  std::shared_ptr<IPlayerJourneyMetagameAdapter> PlayerJourneyMetagameAdapter;
};

struct AudienceOptions {
  std::string ApiUrl;  // empty: by the environment
};

class ClanError;
class ClansCenter;

struct ClansOptions {
  // The center, or why it knows nothing of the player: whenever somebody is authenticated.
  std::function<void(ClansCenter* center, const ClanError* error)> Initialized;
};

struct FriendshipStarted;

struct FriendsOptions {
  std::function<void(const Result<FriendshipStarted>&)> OnInviteClaimed;  // a link has brought it
  std::shared_ptr<device::IClipboard> Clipboard;                          // for links; null: there is none
};

struct MailboxOptions {
  std::string MailboxProjectIdOverride;  // empty: the game's own
  int32_t FlushInterval = 30000;         // milliseconds, until unanswered claims are sent again
};

struct PlaytestOptions {
  bool RecordAnalytics = true;
};

struct PreInstallTrackerData {
  std::string Manufacturer, Tracker;  // of devices that come with the game
};
struct AdjustOptions {
  std::string Token;
  std::vector<PreInstallTrackerData> PreInstallTrackers;
};

// Of the older remote configuration: where it is, and documents that stand in for it while developing.
struct RemoteConfigOptions {
  std::string Endpoint, User, Password;  // without an endpoint: what RemoteConfigData has for the environment
  // Asks for the document; null: SecureNetworking::Get.
  std::function<core::Task<http::Response>(const foundation::SecureNetworking::Request&)> HttpClientGet =
      nullptr;
  std::string DefaultDebugConfig;
  std::vector<std::string> DebugConfigs;
};

// What the connection below a metagame connection needs to know.
struct MetagameClientOptions {
  std::string Host;
  int32_t Port = 0;
  std::map<std::string, std::string> HandshakeParameters;
  int32_t ConnectionRetries = 0;
  bool EnableReconnect = false;
  std::string CertificateName;
  int32_t ConnectionTimeout = 0;  // seconds
};

class MetagameServerError;
struct QueuedRequestMetadata;

struct QueuedRequestOptions {
  bool ShouldHandleError = true;  // false: after a failure the queue goes on
};

struct MetagameConnectionOptions {
  using ErrorHandler = std::function<void(const QueuedRequestMetadata&, const MetagameServerError&)>;

  std::string Host;
  int32_t Port = 0;
  std::map<std::string, std::string> HandshakeParameters;
  std::string CertificateName;
  int32_t ConnectionRetries = 0;
  int32_t ConnectionTimeoutInSeconds = 4;
  bool IsAutomaticReconnectionEnabled = true;
  bool RemoveCanceledQueuedRequests = false;
  ErrorHandler CustomQueueServerErrorHandler;

  MetagameClientOptions ToMetagameClientOptions() const {
    return {.Host = Host,
            .Port = Port,
            .HandshakeParameters = HandshakeParameters,
            .ConnectionRetries = ConnectionRetries,
            .EnableReconnect = IsAutomaticReconnectionEnabled,
            .CertificateName = CertificateName,
            .ConnectionTimeout = ConnectionTimeoutInSeconds};
  }
};

}  // namespace platform
