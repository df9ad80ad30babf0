#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class ICurrencyAnimator;
class IWalletViewController;
class ViewController;

// What gems were missing for, and how the offer is reported.
struct GemsPromotion {
  int32_t MissingGems = 0;       // the offer has at least as many
  bool IsForWholePrice = false;  // BuyWithGems then counts the whole price as missing
  std::string_view Location;     // "Shop", "TournamentContinueMatch"
  std::string_view Reason = "GemsPromotionForShopPurchase";  // for reports of the change in the player's gems
  std::shared_ptr<ICurrencyAnimator> Counter;  // the caller's own counter for the gems; null: the wallet
  std::function<void()> Failed;                // called if buying gems has failed; may be null
};

// Offers gems to a player who has too few for something. Returns true once the player has bought them.
core::Task<bool> OfferGems(core::Ref<ViewController> over, const Services& services, GemsPromotion promotion,
                           std::shared_ptr<IWalletViewController> wallet);

// Buys something for gems. A player who has too few is only offered gems: the result is false, and they must
// start the purchase again. Otherwise `request` is sent, and the result is true once it has been answered.
core::Task<bool> BuyWithGems(core::Ref<ViewController> over, const Services& services, int32_t price,
                             GemsPromotion promotion, std::shared_ptr<IWalletViewController> wallet,
                             std::function<core::Task<>()> request);

}  // namespace ui
