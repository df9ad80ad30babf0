#pragma once

#include "metagame/shop/metagame_player_shop_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Offers that the back end makes for a certain situation.
class MetagameContextualOffersClient final {
 public:
  struct CreateContextualOfferRequestPayload {
    std::string Type;  // "static" or "dynamic"
    std::string ID, ModelName;
    json::Value Parameters = json::Array();
  };

  MetagameContextualOffersClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                                 std::shared_ptr<MetagamePlayerShopCache> shop)
      : _queue(std::move(queue)), _shop(std::move(shop)) {}

  // Adds the offer to the shop. Returns null if it can't be shown.
  core::Task<std::shared_ptr<const Offer>> CreateOffer(const CreateContextualOfferRequestPayload& payload);

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagamePlayerShopCache> _shop;
};

}  // namespace metagame
