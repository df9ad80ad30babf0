#include "backend/platform/liveops_files.h"
#include "backend/platform/player_route.h"
#include "backend/shop/offers.h"
#include "engine/core/log.h"
#include "foundation/security/unique_id.h"

namespace backend {

namespace {

// Returns a pack's contents in the form in which offers list them.
json::Value ContentOf(const json::Value& rewards) {
  json::Value currencies = json::Object(), items = json::Array();
  for (const json::Value& reward : rewards.Items())
    if (reward["category"] == json::Value("currency"))
      currencies.Set(reward["id"].Text(), reward["quantity"]);
    else
      items.Add(json::Object(
          {{"itemInfoId", reward["id"]}, {"type", reward["contentType"]}, {"quantity", reward["quantity"]}}));
  return json::Object({{"currencies", currencies}, {"items", items}});
}

json::Value ProductsFor(Player& player, const json::Value& popup, const json::Value& store) {
  json::Value products = json::Array();
  const json::Value offers = PopupFiles::OffersFor(player, popup, store);
  for (json::Value product : offers.Items()) {
    product.Set("content", ContentOf(product["rewards"]));
    products.Add(product);
  }
  return products;
}

json::Value DateOr(const json::Value& date, const char* otherwise) {
  return json::ToText(date).empty() ? json::Value(otherwise) : date;
}

}  // namespace

// What popups offer to the game's players, and how players get it once they have paid.
void AddOfferService(httplib::Server& server, const SharedPlatform& platform) {
  server.Get(
      "/api/v1/games/[0-9]+/offers", PlayerRoute(platform, [platform](const PlayerRequest& request) {
        Player& player = request.Asker();
        json::Value offers = json::Array();
        for (const json::Value& popup : platform->liveops->Get()->popups.All())
          if (const json::Value id = popup["offerId"]; id.IsText() && !id.Text().empty())
            offers.Add(json::Object(
                {{"id", id},
                 {"enabled", true},
                 {"startDate", DateOr(popup["startDate"], "0001-01-01T00:00:00Z")},
                 {"endDate", DateOr(popup["endDate"], "9999-12-31T23:59:59Z")},
                 {"rawMetadata", popup["metadata"]},
                 {"deliveries", json::Array()},
                 {"products", ProductsFor(player, popup, request.services.documents.Content("store"))}}));
        return json::Object({{"traceId", foundation::UniqueId::Generate().ToString()}, {"offers", offers}});
      }));
  server.Post("/api/v1/players/([^/]+)/offers/([^/]+)/products/([^/]+)/confirm_purchase",
              PlayerRoute(platform, [platform](const PlayerRequest& request) {
                Player& player = request.Asker();
                const auto& matches = request.http.matches;
                if (player.id != matches[1].str()) throw HttpRefusal(403, "that is somebody else's purchase");
                const json::Value transaction = BodyOf(request.http).At("storeTransactionId");
                // The player has paid, so it doesn't matter whether the offer has ended.
                for (const json::Value& popup : platform->liveops->Get()->popups.All())
                  if (popup["offerId"] == json::Value(matches[2].str()))
                    for (const json::Value& product : popup["offers"].Items())
                      if (product["id"] == json::Value(matches[3].str())) {
                        request.Ask("metagame.gemStoreHandler.claimOrder", player,
                                    json::Object({{"transactionId", transaction},
                                                  {"sku", product["sku"]},
                                                  {"packId", product["id"]},
                                                  {"packType", ""},
                                                  {"documents", DocumentsVersionOf(player)}}));
                        return json::Object();
                      }
                throw HttpRefusal(404, "there is no such offer");
              }));
}

}  // namespace backend
