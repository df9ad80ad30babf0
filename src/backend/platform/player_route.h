#pragma once

#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "backend/routes.h"
#include "backend/services.h"

// Only for .cpp files.
namespace backend {

// What a web service's route works with that reads or changes players' data.
struct PlayerRequest {
  const httplib::Request& http;
  Services& services;
  const Routes& routes;

  // Who asks: the player whose id and token stand in the platform's headers, whatever else the request claims.
  Player& Asker() const;
  bool HasLogin() const;  // or what claims to be one

  // Whom the address or a parameter names. Anybody may name him: it doesn't say who asks.
  Player& Named(const std::string& playerId) const;

  // The payload that the game's own route answers him.
  json::Value Ask(const std::string& route, Player& player, json::Value parameters) const;

  mutable std::shared_ptr<Documents::Reading> his = {};  // once he has asked: the documents that his game has
};

// Like JsonRoute, but on the main thread, to which players belong, and in one change (Services::ChangeWithOthers): if it
// throws, everything is as before. A Refusal's code becomes the status: "DOZ-404" is 404. The controls' "answers"
// hold for the address's path. A request with an Idempotency-Key is served once: its answer stays with the asker for a
// day, for all repetitions.
httplib::Server::Handler PlayerRoute(const SharedPlatform& platform,
                                     std::function<json::Value(const PlayerRequest&)> serve);

}  // namespace backend
