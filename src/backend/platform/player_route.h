#pragma once

#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "backend/routes.h"
#include "backend/services.h"

// Only for .cpp files.
namespace backend {

// A web service's request that reads or changes players' data, with what its route needs.
struct PlayerRequest {
  const httplib::Request& http;
  Services& services;
  const Routes& routes;

  // The player who asks, by the id and token in the platform's headers, whatever else the request claims.
  // Throws a 401 if they are wrong.
  Player& Asker() const;
  bool HasLogin() const;  // whether a token was sent, valid or not

  // A player whom the address or a parameter names. Anybody may name them, so this doesn't say who asks.
  Player& Named(const std::string& playerId) const;

  // Asks the game's own route in the player's name, and returns the answer's payload.
  json::Value Ask(const std::string& route, Player& player, json::Value parameters) const;

  // Set by Asker: makes `services` read the documents that the player's game uses.
  mutable std::shared_ptr<Documents::Reading> reading = {};
};

// Like JsonRoute, but on the main thread, to which players belong, and in one change
// (Services::ChangeInBatch): if it throws, everything is as before. A Refusal's code becomes the status:
// "DOZ-404" is 404. The controls' "answers" apply to the address's path. A request with an Idempotency-Key is
// served once: repetitions within a day get the stored answer.
httplib::Server::Handler PlayerRoute(const SharedPlatform& platform,
                                     std::function<json::Value(const PlayerRequest&)> serve);

}  // namespace backend
