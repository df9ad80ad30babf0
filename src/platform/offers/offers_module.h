#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/offers/offers_analytics.h"
#include "platform/offers/offers_api.h"
#include "platform/offers/popup_game_handler.h"
#include "platform/popups/offer_supplies.h"

namespace platform {

// What the player is offered now, for games that show offers by themselves:
//
//   const auto offers = co_await platform->Offers->GetOffers();
class OffersModule final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<OffersAPI> API;
    std::shared_ptr<IPopupGameHandler> Game;  // null: nothing is for sale
    std::function<std::string()> Language;
    std::function<std::string(const std::string& sku)> PriceOf;  // empty if it isn't for sale
    OffersDataSynchronizer Supplies;
    OffersAnalytics Analytics;
    std::shared_ptr<IPlatformLogger> Logger;
  };
  explicit OffersModule(Services services) : _services(std::move(services)) {}
  static std::shared_ptr<OffersModule> Build(Services services);  // and reports how long that took

  core::Event<const std::vector<Offer>&> OnOffersUpdated;
  core::Event<> OnOffersReadyToRender;  // GetOffers has ended, even if it failed
  core::Event<const Offer&, const std::string& /*reason*/> OnOfferNotValid;

  const std::vector<Offer>& Offers() const { return _offers; }  // as of the last GetOffers

  // Asks for the player's offers. Returns those that have supplies left and a price, and that the game
  // accepts. If the service has none, the player's former ones stay.
  core::Task<Result<std::vector<Offer>>> GetOffers();

  // For games that sell offers by themselves: the player gets what they have paid for, once for each
  // transaction.
  core::Task<Result<>> ConfirmPurchase(const std::string& offerId, const std::string& productId,
                                       const std::string& transactionId) const;

 private:
  struct ValidateOfferResponse {
    bool Valid = true;
    std::string Reason;
  };
  // Returns those that are valid, and tells listeners. Throws what the game's code throws.
  std::vector<Offer> Accept(const std::vector<Offer>& offers);
  Result<std::vector<Offer>> Fail(const ExceptionPtr& error) const;
  ValidateOfferResponse ValidateOffer(const Offer& offer) const;
  ValidateOfferResponse ValidateProduct(const Offer::Product& product) const;

  const Services _services;
  std::vector<Offer> _offers;
  std::string _accountId;  // of the player whom `_offers` are for
};

}  // namespace platform
