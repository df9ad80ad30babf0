#include "analytics/catalog/login_screen_show.h"
#include "analytics/catalog/login_screen_sign_in_clicked.h"
#include "analytics/reporting.h"
#include "net/tarrow/tarrow_types.h"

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

void RudaraAnalytics::MetagameRequestFailureDuration(std::string_view route, float seconds,
                                                     const json::Value& metadata) {
  Log("MetagameRequestFailure", [&] {
    return Merge({metadata, json::Object({{"route", route}, {"duration", seconds}})});
  });
}

void RudaraAnalytics::AttemptToConnectToMetagame() {
  Log("AttemptToConnectToMetagame", [&] { return json::Object({{"Locale", Locale()}}); });
}

void RudaraAnalytics::ConnectedToMetagame() {
  Log("ConnectedToMetagame", [&] { return json::Object({{"Locale", Locale()}}); });
}

void RudaraAnalytics::ReconnectedToMetagame() {
  Log("ReconnectedToMetagame", [&] { return json::Object({{"Locale", Locale()}}); });
}

static json::Value ConnectionErrorKeys(const net::NetworkError* error) {
  const auto text = [&](const std::string net::NetworkError::*part) {
    return error && !(error->*part).empty() ? error->*part : "NULL";
  };
  return json::Object({{"Locale", Locale()},
                       {"Error", text(&net::NetworkError::Error)},
                       {"Description", text(&net::NetworkError::Description)}});
}
void RudaraAnalytics::DisconnectedFromMetagame(const net::NetworkError* error) {
  Log("DisconnectedFromMetagame", [&] { return ConnectionErrorKeys(error); });
}

void RudaraAnalytics::FailedToConnectToMetagame(const net::NetworkError* error) {
  Log("FailedToConnectToMetagame", [&] { return ConnectionErrorKeys(error); });
}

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

void RudaraAnalytics::PingsByRegion(const Pings& pings) {
  Log("PingsByRegion", [&] {
    json::Value parameters = json::Object({{"Locale", Locale()}});
    for (const auto& [region, milliseconds] : pings) parameters.Set(region, milliseconds);
    return parameters;
  });
}

void RudaraAnalytics::FailedToPingRooms() {
  Log("FailedToPingRooms", [&] { return json::Object({{"Locale", Locale()}}); });
}

void RudaraAnalytics::FailedToPingRooms(std::string_view reason, int32_t hosts, int32_t hostsPinged,
                                        int32_t hostsTimedOut, std::string_view error) {
  Log("FailedToPingRooms", [&] {
    return json::Object({{"Locale", Locale()},
                         {"Reason", reason},
                         {"Hosts", hosts},
                         {"HostsPinged", hostsPinged},
                         {"HostsTimedOut", hostsTimedOut},
                         {"Error", NullIfEmpty(error)}});
  });
}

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

void RudaraAnalytics::LoginRequestDataFailed(const TextMap& failedTasks) {
  for (const auto& [task, error] : failedTasks)
    Log("LoginRequestDataTaskFailed", [&] { return json::Object({{"Task", task}, {"Error", error}}); });
  Log("LoginRequestDataFailed");
}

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

void RudaraAnalytics::AccountProviderGetPlayerMultipleAccounts(std::string_view provider,
                                                               std::string_view providerUserId,
                                                               const RecoveryAccount& first,
                                                               const RecoveryAccount& second) {
  Log("AccountProviderGetPlayerMultipleAccounts", [&] {
    return Merge({json::Object({{"Provider", provider}, {"ProviderUserId", providerUserId}}),
                  RecoveryKeys(first, "_1"), RecoveryKeys(second, "_2")});
  });
}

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

void RudaraAnalytics::RecoverBackupSuccess() {
  Log("AccountRecoveredSuccess", [&](const PlayerFacts& player) {
    return json::Object({{"RecoveryPublicId", player.PublicId},
                         {"Trophies", player.Trophies},
                         {"MaxTourUnlocked", player.HighestTour},
                         {"dsi", player.DaysSinceInstall},
                         {"AllCharacterTrophies", StringfyTrophies(Collection())}});
  });
}

void RudaraAnalytics::RecoverBackupError(std::string_view error) {
  Log("AccountRecoveredFailed", [&] { return json::Object({{"error", error}}); });
}

void RudaraAnalytics::LoginScreenShow(bool hasShown) {
  Send([&] { return catalog::LoginScreenShow{.login_screen_show = hasShown}; });
}

void RudaraAnalytics::LoginScreenBackClicked() { Log("LoginScreenBackClicked"); }

// Providers that aren't listed here count as guests.
static catalog::ProviderType GetProviderType(std::string_view provider) {
  using enum catalog::ProviderType;
  constexpr std::array<std::pair<std::string_view, catalog::ProviderType>, 4> types{
      {{"MetagameSyncProviderFacebook", FACEBOOK},
       {"MetagameSyncProviderGooglePlay", GOOGLE_PLAY},
       {"MetagameSyncProviderGameCenter", GAME_CENTER},
       {"MetagameSyncProviderAppleId", APPLE_ID}}};
  const auto type =
      std::ranges::find(types, provider, &std::pair<std::string_view, catalog::ProviderType>::first);
  return type == types.end() ? GUEST : type->second;
}
void RudaraAnalytics::LoginScreenSignInClicked(EnumName provider) {
  if (provider == "MetagameSyncProviderGoogleSignIn") return;
  Send([&] { return catalog::LoginScreenSignInClicked{.provider_type = GetProviderType(provider)}; });
}

void RudaraAnalytics::AskedToUpdateVersion(bool isOptional) {
  Log("AskedToUpdateVersion", [&](const PlayerFacts& player) {
    return json::Object(
        {{"Locale", Locale()},
         {"IsOptional", isOptional},
         {"HighestUnlockedTour", isOptional ? json::Value(player.HighestTour) : json::Value()}});
  });
}

void RudaraAnalytics::ClosedUpdateVersionPopup() {
  Log("ClosedUpdateVersionPopup", [&](const PlayerFacts& player) {
    return json::Object({{"Locale", Locale()}, {"HighestUnlockedTour", player.HighestTour}});
  });
}

}  // namespace analytics
