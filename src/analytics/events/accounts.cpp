#include "analytics/catalog/login_screen_show.h"
#include "analytics/reporting.h"

namespace analytics {

static json::Value RouteErrorKeys(std::string_view route, std::string_view error, std::string_view code,
                                  const PlayerFacts& player) {
  return json::Object({{"Route", route}, {"Error", error}, {"Code", code}, {"PublicId", player.PublicId}});
}
static json::Value RecoveryKeys(const RecoveryAccount& account, const std::string& suffix = "") {
  return json::Object({{"RecoveryPublicId" + suffix, account.PublicId},
                       {"RecoveryName" + suffix, account.Name},
                       {"RecoveryTrophies" + suffix, account.Trophies}});
}

void RudaraAnalytics::MetagameRequestSuccessDuration(std::string_view route, float seconds) {
  Log("MetagameRequestSuccess", [&] { return json::Object({{"route", route}, {"duration", seconds}}); });
}

void RudaraAnalytics::MetagameRequestFailureDuration(std::string_view, float, const json::Value&) {}

void RudaraAnalytics::AttemptToConnectToMetagame() {
  Log("AttemptToConnectToMetagame", [&] { return json::Object({{"Locale", Locale()}}); });
}

void RudaraAnalytics::ConnectedToMetagame() {
  Log("ConnectedToMetagame", [&] { return json::Object({{"Locale", Locale()}}); });
}

void RudaraAnalytics::ReconnectedToMetagame() {
  Log("ReconnectedToMetagame", [&] { return json::Object({{"Locale", Locale()}}); });
}

void RudaraAnalytics::DisconnectedFromMetagame(const net::NetworkError*) {}

void RudaraAnalytics::FailedToConnectToMetagame(const net::NetworkError*) {}

void RudaraAnalytics::KickedFromMetagame() {
  Log("KickedFromMetagame", [&] { return json::Object({{"Locale", Locale()}}); });
}

void RudaraAnalytics::MaintenanceBreak() {
  Log("MaintenanceBreak", [&] { return json::Object({{"Locale", Locale()}}); });
}

void RudaraAnalytics::Banned() { Log("Banned"); }

void RudaraAnalytics::Unauthorized() { Log("Unauthorized"); }

void RudaraAnalytics::ServerError(std::string_view errorCode) {
  Log("ServerError", [&] { return json::Object({{"ErrorCode", errorCode}}); });
}

void RudaraAnalytics::RouteError(std::string_view route, std::string_view error, std::string_view code) {
  Log("MetagameRouteError",
      [&](const PlayerFacts& player) { return RouteErrorKeys(route, error, code, player); });
}

void RudaraAnalytics::RouteUnrecoverableError(std::string_view route, std::string_view error,
                                              std::string_view code) {
  Log("MetagameUnrecoverableRouteError",
      [&](const PlayerFacts& player) { return RouteErrorKeys(route, error, code, player); });
}

void RudaraAnalytics::PingsByRegion(const Pings&) {}

void RudaraAnalytics::FailedToPingRooms() {
  Log("FailedToPingRooms", [&] { return json::Object({{"Locale", Locale()}}); });
}

void RudaraAnalytics::FailedToPingRooms(std::string_view, int32_t, int32_t, int32_t, std::string_view) {}

void RudaraAnalytics::ConnectionDropped(std::string_view location) {
  Log("ConnectionDropped", [&] { return json::Object({{"Location", location}}); });
}

void RudaraAnalytics::ConnectionStabilized(std::string_view location, float dropDurationSeconds) {
  Log("ConnectionStabilized", [&] {
    return json::Object({{"Location", location}, {"DropDurationSeconds", dropDurationSeconds}});
  });
}

void RudaraAnalytics::LoginSucceeded(bool newAccount) {
  Log("LoginSucceeded", [&] { return json::Object({{"NewAccount", newAccount}}); });
}

void RudaraAnalytics::LoginFailed(bool newAccount) {
  Log("LoginFailed", [&] { return json::Object({{"NewAccount", newAccount}}); });
}

void RudaraAnalytics::LoginRequestDataSucceeded() { Log("LoginRequestDataSucceeded"); }

void RudaraAnalytics::LoginRequestDataFailed(const TextMap&) {}

void RudaraAnalytics::AccountProviderLoginSuccess(std::string_view provider,
                                                  std::string_view providerUserId) {
  Log("AccountProviderLoginSuccess", [&] {
    return json::Object({{"Provider", provider}, {"ProviderUserId", providerUserId}});
  });
}

void RudaraAnalytics::AccountProviderLoginFailed(std::string_view provider, std::string_view providerUserId,
                                                 bool canLogin, bool isEnabled, std::string_view error) {
  Log("AccountProviderLoginFailed", [&] {
    return json::Object({{"Provider", provider},
                         {"ProviderUserId", providerUserId},
                         {"CanLogin", canLogin},
                         {"IsEnabled", isEnabled},
                         {"Error", error}});
  });
}

void RudaraAnalytics::AccountProviderLogout(std::string_view provider, std::string_view providerUserId) {
  Log("AccountProviderLogout", [&] {
    return json::Object({{"Provider", provider}, {"ProviderUserId", providerUserId}});
  });
}

void RudaraAnalytics::AccountProviderGetPlayerSuccess(std::string_view provider,
                                                      std::string_view providerUserId,
                                                      const RecoveryAccount& account) {
  Log("AccountProviderGetPlayerSuccess", [&] {
    return Merge(
        {RecoveryKeys(account), json::Object({{"Provider", provider}, {"ProviderUserId", providerUserId}})});
  });
}

void RudaraAnalytics::AccountProviderGetPlayerConflict(std::string_view provider,
                                                       std::string_view providerUserId,
                                                       const RecoveryAccount& account) {
  Log("AccountProviderGetPlayerConflict", [&] {
    return Merge(
        {RecoveryKeys(account), json::Object({{"Provider", provider}, {"ProviderUserId", providerUserId}})});
  });
}

void RudaraAnalytics::AccountProviderGetPlayerMultipleAccounts(std::string_view, std::string_view,
                                                               const RecoveryAccount&,
                                                               const RecoveryAccount&) {}

void RudaraAnalytics::AccountProviderGetPlayerFailed(std::string_view provider,
                                                     std::string_view providerUserId,
                                                     std::string_view error) {
  Log("AccountProviderGetPlayerFailed", [&] {
    return json::Object({{"Provider", provider}, {"ProviderUserId", providerUserId}, {"Error", error}});
  });
}

void RudaraAnalytics::AccountProviderNewLink(std::string_view provider, std::string_view providerUserId) {
  Log("AccountProviderNewLink", [&] {
    return json::Object({{"Provider", provider}, {"ProviderUserId", providerUserId}});
  });
  SendAttributionEvent("AccountProviderNewLink");
}

void RudaraAnalytics::AccountProviderNewLinkBlocked(std::string_view provider,
                                                    std::string_view providerUserId) {
  Log("AccountProviderNewLinkBlocked", [&] {
    return json::Object({{"Provider", provider}, {"ProviderUserId", providerUserId}});
  });
}

void RudaraAnalytics::SyncWithFacebook(std::string_view location, bool successful, bool newLink) {
  Log("SyncWithFacebook", [&] {
    return json::Object({{"Location", location}, {"Successful", successful}, {"NewLink", newLink}});
  });
}

void RudaraAnalytics::AccountDelete(AccountDeleteEventSteps step) {
  Log(core::Name(step), [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTourId},
                         {"IsSubscriber", player.IsSubscriber},
                         {"PlayerLeague", player.League},
                         {"PlayerLifetimeSpend", ""},
                         {"PlayerTrophies", player.Trophies}});
  });
}

void RudaraAnalytics::RecoverBackupSuccess() {}

void RudaraAnalytics::RecoverBackupError(std::string_view error) {
  Log("AccountRecoveredFailed", [&] { return json::Object({{"error", error}}); });
}

void RudaraAnalytics::LoginScreenShow(bool hasShown) {
  Send([&] { return catalog::LoginScreenShow{.login_screen_show = hasShown}; });
}

void RudaraAnalytics::LoginScreenBackClicked() { Log("LoginScreenBackClicked"); }

void RudaraAnalytics::LoginScreenSignInClicked(EnumName) {}

void RudaraAnalytics::AskedToUpdateVersion(bool) {}

void RudaraAnalytics::ClosedUpdateVersionPopup() {
  Log("ClosedUpdateVersionPopup", [&](const PlayerFacts& player) {
    return json::Object({{"Locale", Locale()}, {"HighestUnlockedTour", player.HighestTour}});
  });
}

}  // namespace analytics
