#pragma once

#include "engine/core/environment.h"

namespace platform {

// Where the platform's web services are.
struct PlatformServiceHosts {
  std::string Domain = core::Environment::At("platform").host;
  std::string AnalyticsHost = "analytics." + Domain;
  std::string AudienceHost = "audience." + Domain;
  std::string AuthenticationHost = "authentication." + Domain;
  std::string ChatAuthHost = "chat-auth." + Domain;
  std::string ChatBrokerHost = "chat-broker." + Domain;
  std::string ChatHistoryHost = "chat-history." + Domain;
  std::string ClanRecommendationHost = "clan-recommendation." + Domain;
  std::string ClansHost = "clans." + Domain;
  std::string CloudSaveHost = "cloud-save." + Domain;
  std::string ConfigurationHost = "configuration." + Domain;
  std::string DeepLinkHost = "deep-link." + Domain;
  std::string ExperimentsHost = "experiments." + Domain;
  std::string FriendsHost = "friends." + Domain;
  std::string LeaderboardsHost = "leaderboards." + Domain;
  std::string LiveopsHost = "liveops." + Domain;
  std::string MailboxHost = "mailbox." + Domain;
  std::string OffersHost = "offers." + Domain;
  std::string PlayerJourneyHost = "player-journey." + Domain;
  std::string PlaytestHost = "playtest." + Domain;
  std::string PopupsHost = "popups." + Domain;
  std::string PushApiHost = "push-api." + Domain;
  std::string StoreHost = "store." + Domain;
  std::string TelemetryHost = core::Environment::At("telemetry").host;
  std::string UserReportHost = "user-report." + Domain;
  std::string WalletHost = "wallet." + Domain;

  // True for services that are told who plays: all but analytics, clan recommendation and telemetry.
  bool IsPlatformHost(std::string_view host) const;
  bool IsTelemetryHost(std::string_view host) const;
};

}  // namespace platform
