#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/offers/purchase_handler.h"

namespace ui {

class IOfferViewController;
class OfferDetails;
struct OfferAssets;

// Room for an offer's own screen, and a button to leave it.
class OfferInfoView : public PopupView {
 public:
  static OfferInfoView& Create(core::Vector2 offer);

  void Hold(View& offer);
  void Customize(const OfferAssets& assets);
};

// An offer over another screen. It buys what the offer's screen is clicked for, opens what that screen wants
// explained, and goes when there is nothing to buy any more.
class OfferInfoViewController : public PopupViewController<OfferInfoView> {
 public:
  // Without a handler there is nothing to buy.
  OfferInfoViewController(const Services& services, std::shared_ptr<IOfferViewController> offer,
                          core::Vector2 size, std::shared_ptr<IWalletViewController> wallet,
                          std::shared_ptr<BasicPurchaseHandler> purchase);
  void Destroy() override;

  core::Event<bool> Backed;  // it has gone: whether he has bought the offer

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
  bool _isBought = false, _isAttached = false;
};

// `location` is where it was opened. `finished` waits for the popup, and for the rewards after it.
std::shared_ptr<OfferInfoViewController> CreateOfferInfoViewController(
    const Services& services, std::shared_ptr<const metagame::Offer> offer,
    std::shared_ptr<IWalletViewController> wallet, std::string location, core::Completion finished = {});
// Of a screen that shows the offer already, and has its handler.
std::shared_ptr<OfferInfoViewController> CreateOfferInfoViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::shared_ptr<OfferPurchaseHandler> purchase);

}  // namespace ui
