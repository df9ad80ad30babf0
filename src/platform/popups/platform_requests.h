#pragma once

#include "engine/http/http_client.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"

namespace platform {

// Returns the raw answer, for callers that read it themselves.
core::Task<http::Response> AskPlatform(std::shared_ptr<IPlatformNetworking> networking,
                                       NetworkRequest request);

// Adds the parameter "request_params", with which every request tells the popups' services about the game. It
// is a JSON object, in which numeric texts become numbers.
NameValues AppendRequestParams(const std::map<std::string, std::string>& parameters, NameValues query = {});

// Sends requests to the popups' services, with the game, the player and the language.
struct PlatformRequests {
  std::shared_ptr<IPlatformNetworking> Networking;
  std::shared_ptr<const Identification> Player;
  int32_t GameId = 0;
  std::shared_ptr<const std::map<std::string, std::string>> Parameters;  // read anew for each request

  // Asks for /api/v1/games/<game>/<what>.
  core::Task<http::Response> Get(const std::string& service, const std::string& what,
                                 const std::string& language, const NameValues& query = {},
                                 NameValues headers = {}) const;
};

}  // namespace platform
