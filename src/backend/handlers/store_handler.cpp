#include "backend/handlers/handlers.h"

namespace backend {

// What is on sale, and what purchases bring beside their goods.
void AddStoreHandler(Routes& routes, Services& services) {
  routes.Add("metagame.gemStoreHandler.getPlayerStore", [&](const Request&) {
    return json::Object({{"itemPacksValidUntil", services.clock.TextIn(86400)}});
  });
  routes.Add("metagame.rollingOfferHandler.fetchRollingOffers", [](const Request&) {
    return json::Object({{"offers", json::Array()}});
  });
  routes.Add("metagame.coinsPiggyBankHandler.get", [](const Request&) {
    return json::Object({{"softCurrency", 0}, {"timesBought", 0}});
  });
  routes.Add("metagame.playerVIPStatusHandler.getVIPVisualsEnabled", [](const Request&) {
    return json::Object({{"enabled", false}, {"isVIP", false}});
  });
}

}  // namespace backend
