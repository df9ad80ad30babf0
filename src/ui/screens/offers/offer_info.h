#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/offers/purchase_handler.h"

namespace ui {

class IOfferViewController;
class OfferDetails;
struct OfferAssets;

// A popup that holds an offer's own screen and a close button.
class OfferInfoView : public PopupView {
 public:
  static OfferInfoView& Create(core::Vector2 offer);

  void Hold(View& offer);
  void Customize(const OfferAssets& assets);
};

// Shows an offer as a popup. Buys it when the offer's screen is clicked, explains its contents, and closes
// once nothing is left to buy.
class OfferInfoViewController : public PopupViewController<OfferInfoView> {
 public:
  // `purchase` may be null; then nothing can be bought.
  OfferInfoViewController(const Services& services, std::shared_ptr<IOfferViewController> offer,
                          core::Vector2 size, std::shared_ptr<IWalletViewController> wallet,
                          std::shared_ptr<BasicPurchaseHandler> purchase);
  void Destroy() override;

  core::Event<bool> Backed;  // raised once the popup has gone; true if the player has bought the offer

 protected:
  void Present() override;
  void Back() override;

 private:
  void OnPurchase() { _purchase->RequestPurchase(); }
  void OnRequested();
  void OnFailed();
  void OnOver() { Close(); }

  const Services _services;
  const std::shared_ptr<IOfferViewController> _offer;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::shared_ptr<BasicPurchaseHandler> _purchase;
  const std::shared_ptr<OfferDetails> _details;
  core::Connection _buying;
  bool _isBuying = false, _isBought = false, _isAttached = false;
};

// `location` is for statistics. `finished` completes after the popup and the rewards have been seen.
std::shared_ptr<OfferInfoViewController> CreateOfferInfoViewController(
    const Services& services, std::shared_ptr<const metagame::Offer> offer,
    std::shared_ptr<IWalletViewController> wallet, std::string location, core::Completion finished = {});
// For screens that show the offer already, and have a handler for it.
std::shared_ptr<OfferInfoViewController> CreateOfferInfoViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::shared_ptr<OfferPurchaseHandler> purchase);

}  // namespace ui
