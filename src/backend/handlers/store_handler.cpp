#include "backend/characters.h"
#include "backend/handlers/handlers.h"
#include "backend/shop/champion_badges.h"
#include "backend/shop/piggy_banks.h"
#include "backend/shop/store.h"
#include "engine/core/date_time.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"

namespace backend {

using foundation::TarrowCodes;

namespace {

// Returns an id that the client has made. The player's document keeps it, so it must not be too long.
const std::string& KeptId(const Request& request, const char* key) {
  constexpr size_t longest = 500;
  const std::string& id = request.parameters.Text(key);
  if (id.size() > longest) throw Refusal(TarrowCodes::BadRequest, std::string(key) + " is too long");
  return id;
}

void AddShop(Routes& routes, Services& services) {
  routes.Add("metagame.gemStoreHandler.getPlayerStore", [&](const Request& request) {
    json::Value store = StoreFor(services, request.Asker());
    store.Set("piggyBank", CurrentPiggyBank(services, request.Asker()));
    store.Set("championBadge", ChampionBadges(services, request.Asker()).Answer());
    store.Set("documents", services.documents.Version());  // orders name this version
    return store;
  });

  const auto add = [&](const char* method, auto buy) {
    routes.Add(std::string("metagame.gemStoreHandler.") + method, [&services, buy](const Request& request) {
      Purchase purchase(services, request.Asker());
      return purchase.Answer(buy(purchase, request));
    });
  };
  add("buyPack", [](Purchase& purchase, const Request& request) {
    purchase.BuyPack(request.parameters.Text("itemID"));
    return json::Object();
  });
  add("buyRemotePack", [](Purchase& purchase, const Request& request) {
    purchase.BuyOffer(request.parameters.Text("offerID"), request.parameters.Bool("forceGems"));
    return json::Object();
  });
  add("buyTemporaryPack", [](Purchase& purchase, const Request& request) {
    return json::Object({{"pack", purchase.BuyTemporaryPack(request.parameters.Text("itemID"))}});
  });
  add("claimOrder", [](Purchase& purchase, const Request& request) {
    const Order order{KeptId(request, "transactionId"), request.parameters.Text("sku"),
                      request.parameters.Text("packId"), request.parameters.Text("packType"),
                      json::ToText(request.parameters["documents"])};
    return json::Object({{"reward", purchase.ClaimOrder(order)}});
  });
  add("purchaseCardsWithGems", [](Purchase& purchase, const Request& request) {
    purchase.BuyMissingCards(request.parameters.Text("itemID"));
    return json::Object();
  });
  routes.Add("metagame.gemStoreHandler.convertGemsToPayCoins", [&](const Request& request) {
    const int32_t coins = request.parameters.Int("coins");
    if (coins < 0) throw Refusal(TarrowCodes::BadRequest, "that is no price");
    Wallet wallet(request.Asker());
    wallet.Pay({.SoftCurrency = coins}, /*useGems=*/true, services);
    wallet.Add("softCurrency", coins);
    return json::Object();
  });
}

// Offers that are made on request. Operators define them in store.json, beside the stock.
void AddOffers(Routes& routes, Services& services) {
  routes.Add("metagame.gemStoreHandler.getNewCharacterUnlockedOffer", [&](const Request& request) {
    const std::string character = request.parameters.Text("characterId");
    // Clients ask as soon as the player gets a character, so later requests get no offer. Nor do characters
    // that players own from the beginning.
    constexpr int64_t day = 86'400;
    const json::Value earnedAt = Characters(request.Asker())[character]["earnedAt"];
    if (!earnedAt.IsNumber() || earnedAt.Int() + day < services.clock.Now()) return json::Object();
    const json::Value offers = services.documents.Content("store")["characterUnlockedPacks"];
    json::Value offer = offers[offers.Contains(character) ? character : "any"];
    if (offer.IsNull()) return json::Object();
    json::Value pack = offer["packInfo"], reward = pack["reward"], items = json::Object();
    for (const auto& [id, count] : reward["items"].Members())
      items.Set(id == "<character>" ? character : id, count);
    reward.Set("items", items);
    pack.Set("reward", reward);
    // An order only names the pack, by which this character's offer must be found.
    if (pack["buyInfo"].Contains("productSku")) pack.Set("packId", pack["packId"].Text() + "/" + character);
    offer.Set("packInfo", pack);
    offer.Set("model", "characterUnlocked/" + character);
    return json::Object({{"characterUnlockedPack", AddOffer(services, request.Asker(), character, offer)}});
  });
  routes.Add("metagame.contextualOffersHandler.createContextualOffer", [&](const Request& request) {
    const json::Value offers = services.documents.Content("store")["contextualOffers"];
    const bool isStatic = request.parameters.Text("type") == "static";
    const std::string& model = request.parameters.Text(isStatic ? "id" : "modelName");
    json::Value offer = offers[model];
    if (offer.IsNull()) throw Refusal(TarrowCodes::NotFound, "there is no such offer");
    offer.Set("model", model);
    return AddOffer(services, request.Asker(), KeptId(request, "id"), offer);
  });
  routes.Add("metagame.rollingOfferHandler.fetchRollingOffers", [&](const Request& request) {
    return json::Object({{"offers", RollingOffersFor(services, request.Asker())}});
  });
  routes.Add("metagame.rollingOfferHandler.purchaseRollingOffer", [&](const Request& request) {
    const std::string milestone = request.parameters.Text("milestoneID");
    Purchase purchase(services, request.Asker());
    purchase.BuyMilestone(request.parameters.Text("RollingOfferID"), milestone);
    return purchase.Answer(json::Object({{"unlocked_milestone_id", milestone}}));
  });
}

// What players have through their purchases.
void AddBelongings(Routes& routes, Services& services) {
  routes.Add("metagame.piggyBankHandler.open",
             [&](const Request& request) { return OpenPiggyBank(services, request.Asker()); });
  routes.Add("metagame.coinsPiggyBankHandler.get",
             [](const Request& request) { return request.Asker().data["coinsPiggyBank"]; });

  // A subscription in a player's document: {"startsAt", "endsAt", "type"}.
  routes.Add("metagame.premiumHandler.getPlayerPremium", [](const Request& request) {
    return json::Object({{"premium", request.Asker().data["premium"]}});
  });

  routes.Add("metagame.playerVIPStatusHandler.getVIPVisualsEnabled",
             [](const Request& request) { return request.Asker().data["vip"]; });
  routes.Add("metagame.playerVIPStatusHandler.setVIPVisualsEnabled", [](const Request& request) {
    Player& player = request.Asker();
    json::Value vip = player.data["vip"];
    if (!vip["isVIP"].Bool()) throw Refusal(TarrowCodes::Forbidden, "only for VIPs");
    vip.Set("enabled", request.parameters.Bool("enabled"));
    player.data.Set("vip", vip);
    return json::Object();
  });
}

void AddRedemptionCodes(Routes& routes, Services& services) {
  routes.Add("metagame.redemptionCodeHandler.redeem", [&](const Request& request) {
    Wallet wallet(request.Asker());
    const std::string typed = request.parameters.Text("code");  // clients send capitals, whatever was typed
    const json::Value codes = services.documents.Content("redemption_codes");
    const auto known = std::ranges::find_if(codes.Members(), [&](const json::Member& member) {
      return core::EqualsIgnoringCase(member.key, typed);
    });
    if (known == codes.Members().end()) throw Refusal(TarrowCodes::NotFound, "there is no such code");
    const auto& [code, rewards] = *known;
    if (const json::Value& until = rewards["until"]; !until.IsNull()) {
      const auto end = core::DateTime::Parse(until.Text());
      if (!end || end->UnixSeconds() <= services.clock.Now())
        throw Refusal(TarrowCodes::Forbidden, "this code isn't valid any more");
    }
    wallet.Claim("code/" + code);
    json::Value given = json::Object();
    for (const char* currency : {"softCurrency", "hardCurrency"}) {
      const json::Value& amount = rewards[currency];
      given.Set(currency, amount.IsNull() ? 0 : wallet.Add(currency, amount.Int()));
    }
    return json::Object({{"rewards", given}});
  });
}

}  // namespace

void AddStoreHandler(Routes& routes, Services& services) {
  AddShop(routes, services);
  AddOffers(routes, services);
  AddBelongings(routes, services);
  AddRedemptionCodes(routes, services);
}

}  // namespace backend
