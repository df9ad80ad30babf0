#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class ICurrencyAnimator;
class IWalletViewController;
class ViewController;

// Where gems were missing, and what is said of them.
struct GemsPromotion {
  int32_t MissingGems = 0;       // what is offered has at least as many
  bool IsForWholePrice = false;  // as if he had none: BuyWithGems counts what is missing
  std::string_view Location;     // "Shop", "TournamentContinueMatch"
  std::string_view Reason = "GemsPromotionForShopPurchase";  // of the change in the player's gems
  std::shared_ptr<ICurrencyAnimator> Counter;  // of the caller's own, which takes the gems; null: the wallet
  std::function<void()> Failed;                // he wanted some, but the purchase failed; may be null
};

// Offers gems to a player who has too few for something. True once he has them.
core::Task<bool> OfferGems(core::Ref<ViewController> over, const Services& services, GemsPromotion promotion,
                           std::shared_ptr<IWalletViewController> wallet);

// What is sold for gems: who lacks some is offered them, and asks again once he has them. Otherwise the request
// goes out, and this is true once it has been answered.
core::Task<bool> BuyWithGems(core::Ref<ViewController> over, const Services& services, int32_t price,
                             GemsPromotion promotion, std::shared_ptr<IWalletViewController> wallet,
                             std::function<core::Task<>()> request);

}  // namespace ui
