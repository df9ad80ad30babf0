#pragma once

#include "foundation/network/secure_networking.h"
#include "platform/api/analytics.h"
#include "platform/api/result.h"

namespace device {
class IClipboard;
}

// Options of the platform's optional services.
namespace platform {

struct AnalyticsOptions {
  std::vector<std::shared_ptr<IAnalyticsLogger>> Loggers;  // added to the platform's own analytics
  std::shared_ptr<IAnalytics> CustomAnalytics;             // used instead of the platform's own analytics
  // The game's ids at the analytics service.
  std::string OmbrixAppId, LegacyIOSOmbrixAppId, LegacyAndroidOmbrixAppId;
};

struct ConfigurationOptions {
  std::function<void(const Result<>&)> Initialized;
  std::string DefaultScope;  // for requests that name no scope
  bool DisableFetchOnInit = false;
  float DefaultTimeoutInSeconds = 3;
  std::filesystem::path ShippedScopes;  // folder of <scope>.json files, used as the last resort; may be empty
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
  // The connection to a game's own metagame server. Null: the platform's MetagameConnection.
  std::shared_ptr<IPlayerJourneyMetagameAdapter> PlayerJourneyMetagameAdapter;
};

struct AudienceOptions {
  std::string ApiUrl;  // empty: the platform's own
};

class ClanError;
class ClansCenter;

struct ClansOptions {
  // Called after each authentication, with the center, or with the error if the player's clans can't be
  // loaded.
  std::function<void(ClansCenter* center, const ClanError* error)> Initialized;
};

struct FriendshipStarted;

struct FriendsOptions {
  std::function<void(const Result<FriendshipStarted>&)> OnInviteClaimed;  // after an invite link was opened
  std::shared_ptr<device::IClipboard> Clipboard;                          // for invite links; may be null
};

struct MailboxOptions {
  std::string MailboxProjectIdOverride;  // empty: the game's own
  int32_t FlushInterval = 30000;         // milliseconds, until unanswered claims are sent again
};

struct PlaytestOptions {
  bool RecordAnalytics = true;
};

struct PreInstallTrackerData {
  std::string Manufacturer, Tracker;  // of devices sold with the game installed
};
struct AdjustOptions {
  std::string Token;
  std::vector<PreInstallTrackerData> PreInstallTrackers;
};

// Options of RemoteConfig: its address, and documents that replace it during development.
struct RemoteConfigOptions {
  std::string Endpoint, User, Password;  // without an endpoint, all come from the resource RemoteConfigData
  // Downloads the document. Null: SecureNetworking::Get.
  std::function<core::Task<http::Response>(const foundation::SecureNetworking::Request&)> HttpClientGet =
      nullptr;
  std::string DefaultDebugConfig;
  std::vector<std::string> DebugConfigs;
};

// Options of the MetagameClient that a MetagameConnection creates.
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
  bool ShouldHandleError = true;  // false: if the request fails, the queue goes on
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
