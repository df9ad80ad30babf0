/*
 * Takes an order from payment to delivery. BuyOffer pays through the store and hands the order to
 * Deliver, which confirms it with the offers' service before finishing it in the store. DeliverAll
 * picks up undelivered orders whenever offers arrive, because Deliver can only match an order
 * against cached offers.
 */
#include "platform/offers/purchases.h"

#include "foundation/security/unique_id.h"
#include "platform/offers/algorithm.h"

namespace platform {

using foundation::StoreOrder, foundation::StoreOutcome;

static constexpr const char* kOwner = "platform";  // marks this class's orders in the store

Purchases::Purchases(std::shared_ptr<foundation::IStore> store, std::shared_ptr<OffersAPI> offers,
                     std::shared_ptr<IPopupGameHandler> game, std::shared_ptr<IPlatformLogger> logger)
    : _store(std::move(store)),
      _offers(std::move(offers)),
      _game(std::move(game)),
      _logger(std::move(logger)) {
  _offers->OnOffers.Add<&Purchases::OnOffersKnown>(this);
}

void Purchases::OnOffersKnown(const std::vector<Offer>&) {
  _offersKnown.Complete();
  DeliverAll();
}

// Connects first, then empties the buffer before calling, so that nothing is replayed twice. With
// two purchases waiting, the first listener gets both at once, and a second listener gets neither.
core::Connection Purchases::OnPurchaseSucceeded(std::function<void(const Purchase&)> listener) {
  core::Connection connection = _succeeded.Add(std::move(listener));
  for (const Purchase& purchase : std::exchange(_unreported, {})) _succeeded(purchase);
  return connection;
}

void Purchases::Tell(const Purchase& purchase) {
  if (_succeeded.HasHandlers())
    _succeeded(purchase);
  else
    _unreported.push_back(purchase);
}

// Compares the SKU, too, so that players get exactly the product that they have paid for.
const Offer::Product* Purchases::Find(const std::string& offerId, const std::string& id,
                                      const std::string& sku) const {
  const Offer* const offer = _offers->Find(offerId);
  // A product without a price can't match; the check also guards the access to its SKU.
  const auto isIt = [&](const Offer::Product& product) {
    return product.Id == id && product.Price && product.Price->SKU == sku;
  };
  return offer ? Algorithm::FindIf(isIt, offer->Products) : nullptr;
}

// Products that the service doesn't have are invalid, because nobody could deliver them.
core::Task<std::vector<bool>> Purchases::ValidateOffers(std::shared_ptr<const PopupData> popup) {
  co_await _offersKnown.GetTask();
  const Offer* const offer = _offers->Find(popup->OfferId);
  if (!offer) _logger->LogWarning("Offer {0} is missing in cache", {popup->OfferId});
  const bool isValid = offer && _game->ValidatePopup(popup.get(), *offer);
  // One result for each of the popup's products, in their order. A missing offer or a popup that
  // the game rejects makes all of them false; if only the second of three has no match, the result
  // is true, false, true.
  std::vector<bool> valid;
  for (const OfferData& product : popup->Offers)
    valid.push_back(isValid && Find(popup->OfferId, product.Id, product.Sku));
  co_return valid;
}

std::string Purchases::GetLocalizedPriceFromSku(const std::string& sku) {
  const auto product = Algorithm::FindIf(
      [&](const foundation::StoreProduct& product) { return product.Sku == sku; }, _store->Products());
  return product ? product->Price : "";
}

core::Task<bool> Purchases::BuyOffer(std::shared_ptr<const PopupData> popup, OfferData product) {
  const StoreOrder order{kOwner, foundation::UniqueId::Generate().ToString(), product.Sku, product.Id,
                         popup->OfferId};
  const auto buying = _store->Buy(order);
  const StoreOutcome outcome = co_await buying;
  if (outcome == StoreOutcome::Bought) {
    // Doesn't wait for the delivery: true means paid, not yet received.
    Deliver(order).Forget();
    co_return true;
  }
  const std::string reason(core::Name(outcome));
  _logger->LogError("Failed to buy offer for product with ID {0} because of {1}", {product.Id, reason});
  // An earlier payment for this product may still be an undelivered order, so those are tried now.
  if (outcome == StoreOutcome::AlreadyOwned) DeliverAll();
  OnPurchaseError(PopupOffersError(
      int32_t(outcome), "failed to purchase offer " + popup->OfferId + "; purchase error: " + reason));
  co_return false;
}

void Purchases::DeliverAll() {
  for (StoreOrder& order : _store->UndeliveredOrders(kOwner)) Deliver(std::move(order)).Forget();
}

// If anything fails, the order stays, and is tried again with the next offers.
core::Task<> Purchases::Deliver(StoreOrder order) {
  const std::string& offerId = order.PackType;
  const Offer::Product* const product = Find(offerId, order.PackId, order.Sku);
  if (!product) {
    _logger->LogWarning("Offer {0} not found in cache for pending purchase", {offerId});
    co_return;
  }
  // DeliverAll can meet an order that still waits for its confirmation; the set keeps it from
  // being confirmed twice at a time.
  if (!_beingDelivered.insert(order.TransactionId).second) co_return;
  // Copied before the wait, so that nothing after it needs pointers into the cached offers.
  const Purchase purchase{order.Sku, order.TransactionId, offerId, *product,
                          _offers->Find(offerId)->RawMetadata};
  const auto confirming = _offers->ConfirmPurchase(offerId, product->Id, order.TransactionId);
  const Result<> confirmed = co_await confirming;
  // Done on failure, too, or the order couldn't be tried again in this run.
  _beingDelivered.erase(order.TransactionId);
  if (!confirmed.IsSuccessful()) {
    _logger->LogError(*confirmed.Exception(), "Error handling offer purchase for SKU " + order.Sku);
    co_return;
  }
  // Only after the confirmation, because a finished order is no longer there to be retried.
  _store->Finish(order.TransactionId);
  OnDelivered();
  Tell(purchase);
}

}  // namespace platform
