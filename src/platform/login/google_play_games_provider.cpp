#include "platform/login/google_play_games_provider.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "platform/http/answer_failure.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

FIELDS(platform::ExchangedTokenPayload, {"token", &R::Token}, {"accessToken", &R::AccessToken},
       {"metadata", &R::Metadata})

namespace platform {

core::Task<AccountResult<ExchangedTokenPayload>> GooglePlayGamesTokenExchanger::ExchangeToken(
    std::string authCode) const {
  NetworkRequest request{.Method = HTTPMethod::Post,
                         .Url = ServiceUrl(PlatformServiceHosts().AuthenticationHost) + "/exchange"};
  request.Body = json::Write(
      json::Object({{"tenant_id", _identification->TenantId()},
                    {"code", authCode},
                    {"provider", ProviderTypes::ToCanonicalString(ProviderType::GooglePlayGames)}}));
  const auto response = co_await _networkClient->SendRequestAsync<ExchangedTokenPayload>(std::move(request));
  if (const auto failure = FailureOf(response)) co_return *failure;
  co_return response.Data;
}

GooglePlayGamesProvider::GooglePlayGamesProvider(
    std::shared_ptr<IPlatformLogger> logger, std::shared_ptr<IPlayGames> playGames,
    std::shared_ptr<const GooglePlayGamesTokenExchanger> tokenExchanger)
    : ILoginProvider(ProviderType::GooglePlayGames),
      _logger(std::move(logger)),
      _playGames(std::move(playGames)),
      _tokenExchanger(std::move(tokenExchanger)) {
  _logger->WithPrefix("[GooglePlayGames]");
  _playGames->Authenticate().Then(this, [this](const core::Task<PlayGamesSignInStatus>& status) {
    const bool hasAnswer = status.HasSucceeded();
    if (!hasAnswer || status.Get() != PlayGamesSignInStatus::Success)
      _logger->LogDebug("Initial authentication failed with status {0}",
                        {hasAnswer ? core::Name(status.Get()) : "InternalError"});
  });
}

static std::string EntriesOf(const json::Value& metadata) {
  if (!metadata.IsObject()) return "null";
  std::vector<std::string> entries;
  for (const auto& [key, value] : metadata.Members()) entries.push_back(key + ":" + json::ToText(value));
  return core::Join(entries, ", ");
}

core::Task<ILoginProvider::LoginResult> GooglePlayGamesProvider::LoginWithScopes(
    std::vector<PlayGamesAuthScope> additionalScopes) {
  if (!IsLogged()) {
    const PlayGamesSignInStatus status = co_await _playGames->ManuallyAuthenticate();
    if (status != PlayGamesSignInStatus::Success) {
      const std::string name(core::Name(status));
      _logger->LogError("Failed to login because of an error: {0}", {name});
      co_return name;
    }
  }
  const std::string code = co_await _playGames->RequestServerSideAccess(additionalScopes);
  std::string error = "Missing token exchanger";
  if (code.empty()) {
    error = "Play Games gave no auth code";
  } else if (_tokenExchanger) {
    const auto exchanged = co_await _tokenExchanger->ExchangeToken(code);
    if (exchanged.Value) {
      _logger->LogDebug("Auth code successfully exchanged", {},
                        {{"metadata", EntriesOf(exchanged.Value->Metadata)}});
      _player = {_playGames->UserId(), exchanged.Value->Token, exchanged.Value->AccessToken};
      co_return _player;
    }
    error = exchanged.Error->Message;
  }
  _logger->LogError("Failed to retrieve player credentials: {0}", {error});
  co_return error;
}

}  // namespace platform
