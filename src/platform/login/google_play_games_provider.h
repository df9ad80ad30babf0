#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"
#include "platform/identity/google_sdks.h"
#include "platform/login/login_provider.h"

namespace platform {

struct ExchangedTokenPayload {
  std::string Token, AccessToken;
  json::Value Metadata;  // an object, or null when the service gave none
};

// Has the authentication service turn a code of Play Games into tokens.
class GooglePlayGamesTokenExchanger final : public core::Object {
 public:
  GooglePlayGamesTokenExchanger(std::shared_ptr<IPlatformNetworking> networkClient,
                                std::shared_ptr<const Identification> identification)
      : _networkClient(std::move(networkClient)), _identification(std::move(identification)) {}

  core::Task<AccountResult<ExchangedTokenPayload>> ExchangeToken(std::string authCode) const;

 private:
  const std::shared_ptr<IPlatformNetworking> _networkClient;
  const std::shared_ptr<const Identification> _identification;
};

// The player of Play Games, who stays signed in there. Every login asks for new tokens.
class GooglePlayGamesProvider final : public ILoginProvider {
 public:
  GooglePlayGamesProvider(std::shared_ptr<IPlatformLogger> logger, std::shared_ptr<IPlayGames> playGames,
                          std::shared_ptr<const GooglePlayGamesTokenExchanger> tokenExchanger);

  core::Task<LoginResult> Login() override { return LoginWithScopes({}); }
  core::Task<LoginResult> LoginWithScopes(std::vector<PlayGamesAuthScope> additionalScopes);
  bool Logout() override { return true; }
  bool IsLogged() const override { return _playGames->IsAuthenticated(); }
  bool IsEnabled() const override { return _playGames->IsAvailable(); }

 private:
  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<IPlayGames> _playGames;
  const std::shared_ptr<const GooglePlayGamesTokenExchanger> _tokenExchanger;
};

}  // namespace platform
