#include "platform/http/platform_service_hosts.h"

namespace platform {

// True for the service's own host and those below it. For "wallet.example", "evilwallet.example" is neither.
static bool IsWithinDomain(std::string_view host, std::string_view service) {
  return host == service || (host.ends_with(service) && host[host.size() - service.size() - 1] == '.');
}

bool PlatformServiceHosts::IsPlatformHost(std::string_view host) const {
  const auto services = {&AudienceHost,    &AuthenticationHost, &ChatAuthHost,     &ChatBrokerHost,
                         &ChatHistoryHost, &ClansHost,          &CloudSaveHost,    &ConfigurationHost,
                         &DeepLinkHost,    &FriendsHost,        &LeaderboardsHost, &MailboxHost,
                         &OffersHost,      &PlayerJourneyHost,  &PlaytestHost,     &PopupsHost,
                         &PushApiHost,     &StoreHost,          &UserReportHost,   &WalletHost};
  return std::ranges::any_of(services,
                             [&](const std::string* service) { return IsWithinDomain(host, *service); });
}

bool PlatformServiceHosts::IsTelemetryHost(std::string_view host) const {
  return IsWithinDomain(host, TelemetryHost);
}

}  // namespace platform
