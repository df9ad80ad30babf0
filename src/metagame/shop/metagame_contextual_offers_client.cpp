/*
 * Asks the back end for an offer and passes the answer to the shop cache, which stores it and
 * decides whether the caller gets it.
 */
#include "metagame/shop/metagame_contextual_offers_client.h"

#include "net/metagame/request_options.h"

namespace metagame {

// Holds its own pointer to the shop, so the client needn't outlive the request.
static core::Task<std::shared_ptr<const Offer>> AddTo(std::shared_ptr<MetagamePlayerShopCache> shop,
                                                      core::Task<json::Value> request) {
  const json::Value offer = co_await request;
  // An empty answer means no offer, and the shop isn't touched. AddRemotePack can also return
  // null.
  co_return offer.Size() ? shop->AddRemotePack(offer) : nullptr;
}

core::Task<std::shared_ptr<const Offer>> MetagameContextualOffersClient::CreateOffer(
    const CreateContextualOfferRequestPayload& payload) {
  return AddTo(_shop, _queue->RequestAsync("metagame.contextualOffersHandler.createContextualOffer",
                                           json::Object({{"type", payload.Type},
                                                         {"id", payload.ID},
                                                         {"modelName", payload.ModelName},
                                                         {"parameters", payload.Parameters}}),
                                           net::kMayFail));
}

}  // namespace metagame
