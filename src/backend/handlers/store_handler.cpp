#include "backend/handlers/handlers.h"
#include "backend/wallet.h"

namespace backend {

using foundation::TarrowCodes;

// What is on sale, and what purchases bring beside their goods.
void AddStoreHandler(Routes& routes, Services& services) {
  routes.Add("metagame.gemStoreHandler.getPlayerStore", [&](const Request& request) {
    json::Value store = WithTimes(services.documents.Content("store"), services.clock);
    store.Set("piggyBank", request.Asker().data["piggyBank"]);
    return store;
  });
  routes.Add("metagame.rollingOfferHandler.fetchRollingOffers", [](const Request&) {
    return json::Object({{"offers", json::Array()}});
  });
  routes.Add("metagame.coinsPiggyBankHandler.get",
             [](const Request& request) { return request.Asker().data["coinsPiggyBank"]; });

  // A subscription stands in the player's file: {"startsAt", "endsAt", "type"}.
  routes.Add("metagame.premiumHandler.getPlayerPremium", [](const Request& request) {
    return json::Object({{"premium", request.Asker().data["premium"]}});
  });

  routes.Add("metagame.playerVIPStatusHandler.getVIPVisualsEnabled",
             [](const Request& request) { return request.Asker().data["vip"]; });
  routes.Add("metagame.playerVIPStatusHandler.setVIPVisualsEnabled", [](const Request& request) {
    Player& player = request.Asker();
    json::Value vip = player.data["vip"];
    if (!vip["isVIP"].Bool()) throw Refusal(TarrowCodes::Forbidden, "only for VIPs");
    vip.Set("enabled", request.parameters.At("enabled").Bool());
    player.data.Set("vip", vip);
    return json::Object();
  });

  routes.Add("metagame.redemptionCodeHandler.redeem", [&](const Request& request) {
    Wallet wallet(request.Asker());
    const std::string code = request.parameters.At("code").Text();
    const json::Value codes = services.documents.Content("redemption_codes");
    const json::Value* rewards = codes.Find(code);
    if (!rewards) throw Refusal(TarrowCodes::NotFound, "there is no such code");
    wallet.Claim("code/" + code);
    json::Value given = json::Object();
    for (const char* currency : {"softCurrency", "hardCurrency"}) {
      const json::Value& amount = (*rewards)[currency];
      given.Set(currency, amount.IsNull() ? 0 : wallet.Add(currency, amount.Int()));
    }
    return json::Object({{"rewards", given}});
  });
}

}  // namespace backend
