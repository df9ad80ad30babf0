#include "backend/handlers/handlers.h"

namespace backend {

// Events for everybody, and the tokens that they cost.
void AddEventHandler(Routes& routes, Services&) {
  routes.Add("metagame.championBadgeHandler.getChampionBadgeInstances", [](const Request&) {
    const json::Value none = json::Object({{"eventTypes", json::Object()}, {"events", json::Array()}});
    return json::Object({{"championBadgeInstances", none}});
  });
  routes.Add("metagame.playerTokensHandler.getPlayerTokens", [](const Request&) {
    return json::Object({{"PlayerTokens", json::Array()}});
  });
}

}  // namespace backend
