/*
 * Declares the seller that popups use for offers with a price in real money. It holds the game's
 * services and one task source that stays open.
 */
#pragma once

#include "platform/popups/offer_seller.h"
#include "ui/framework/client_services.h"

namespace liveops {

// Sells what popups offer for money, as the shop does.
class LiveopsPopupOfferExecutor final : public platform::OfferSeller {
 public:
  explicit LiveopsPopupOfferExecutor(const ui::Services& services) : _services(services) {}

  core::Task<std::vector<bool>> ValidateOffers(std::shared_ptr<const platform::PopupData> popup) override;
  std::string GetLocalizedPriceFromSku(const std::string& sku) override;
  core::Task<bool> BuyOffer(std::shared_ptr<const platform::PopupData> popup,
                            platform::OfferData offer) override;

 private:
  const ui::Services _services;
  // Nothing completes this source. ValidateOffers returns its task while popup offers are switched
  // off.
  const core::CompletionSource<std::vector<bool>> _never;
};

}  // namespace liveops
