#pragma once

#include "foundation/device/store.h"
#include "platform/api/i_platform_logger.h"
#include "platform/offers/offers_api.h"
#include "platform/offers/popup_game_handler.h"
#include "platform/popups/offer_seller.h"

namespace platform {

// Something that a player has bought and received.
struct Purchase {
  std::string Sku, OrderId, OfferId;
  Offer::Product Product;   // with its content
  std::string RawMetadata;  // the offer's
};

// Why something went wrong with popups or offers.
class PopupOffersError final : public core::Error {
 public:
  PopupOffersError(int32_t errorCode, const std::string& errorMessage)
      : Error(errorMessage), ErrorCode(errorCode) {}
  const int32_t ErrorCode;  // of HTTP, or a foundation::StoreOutcome
  std::string ToString() const { return std::to_string(ErrorCode) + ": " + what(); }
};

// Sells for money what the platform's popups offer. A payment stays an order of the device's store until the
// offers' service has given the player what they bought, even after a crash.
class Purchases final : public OfferSeller, public core::Object {
 public:
  Purchases(std::shared_ptr<foundation::IStore> store, std::shared_ptr<OffersAPI> offers,
            std::shared_ptr<IPopupGameHandler> game, std::shared_ptr<IPlatformLogger> logger);

  core::Event<const PopupOffersError&> OnPurchaseError;
  core::Event<> OnDelivered;  // the offers' supplies at the service may have changed

  // Calls `listener` once for each purchase. The first listener also gets those that came before.
  [[nodiscard]] core::Connection OnPurchaseSucceeded(std::function<void(const Purchase&)> listener);

  core::Task<std::vector<bool>> ValidateOffers(std::shared_ptr<const PopupData> popup) override;
  std::string GetLocalizedPriceFromSku(const std::string& sku) override;
  core::Task<bool> BuyOffer(std::shared_ptr<const PopupData> popup, OfferData product) override;

 private:
  void OnOffersKnown(const std::vector<Offer>& offers);
  const Offer::Product* Find(const std::string& offerId, const std::string& id, const std::string& sku) const;
  void DeliverAll();
  core::Task<> Deliver(foundation::StoreOrder order);
  void Tell(const Purchase& purchase);

  const std::shared_ptr<foundation::IStore> _store;
  const std::shared_ptr<OffersAPI> _offers;
  const std::shared_ptr<IPopupGameHandler> _game;
  const std::shared_ptr<IPlatformLogger> _logger;
  const core::CompletionSource<> _offersKnown;
  std::set<std::string> _beingDelivered;  // transactions
  core::Event<const Purchase&> _succeeded;
  std::vector<Purchase> _unreported;
};

}  // namespace platform
