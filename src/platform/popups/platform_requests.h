#pragma once

#include "engine/http/http_client.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"

namespace platform {

// The answer as it came, for whoever reads it himself.
core::Task<http::Response> AskPlatform(std::shared_ptr<IPlatformNetworking> networking,
                                       NetworkRequest request);

// What a game tells the services of its popups with every request: "request_params", a JSON object in which
// texts of numbers are numbers.
NameValues AppendRequestParams(const std::map<std::string, std::string>& parameters, NameValues query = {});

// Requests to these services, which tell apart games, players and languages.
struct PlatformRequests {
  std::shared_ptr<IPlatformNetworking> Networking;
  std::shared_ptr<const Identification> Player;
  int32_t GameId = 0;
  std::shared_ptr<const std::map<std::string, std::string>> Parameters;  // as they are just then

  // Of the address /api/v1/games/<game>/<what>.
  core::Task<http::Response> Get(const std::string& service, const std::string& what,
                                 const std::string& language, const NameValues& query = {},
                                 NameValues headers = {}) const;
};

}  // namespace platform
