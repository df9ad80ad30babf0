#pragma once

#include "metagame/model/shop/offer.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/offers/offer_assets.h"
#include "ui/screens/offers/offer_view.h"

namespace ui {

class IWalletViewController;

// What all screens of offers have in common, however they look. Each is a ViewController, which whoever shows it
// attaches or takes into a section. It never buys: its owner does when it is clicked, and closes it.
class IOfferViewController {
 public:
  virtual ~IOfferViewController() = default;

  core::Event<> Clicked, Closed;
  core::Event<> Expired, SoldOut;  // one of them, once: it shows nothing new from then on
  core::Event<> Shown;
  core::Event<const std::string&> OpenedDetails;  // of something that is in it

  virtual void ShowLoadingPurchase() = 0;
  virtual void HideLoadingPurchase() = 0;
  virtual void StopTransition() = 0;
};

// The screen that something is a part of: other screens lie over it.
ViewController& ScreenOf(ViewController& part);

// Any offer without a screen of its own. What it says of its goods, its price and its time follows the offer.
class OfferViewController : public ViewControllerImplementation<OfferView>, public IOfferViewController {
 public:
  OfferViewController(const Services& services, std::shared_ptr<const metagame::Offer> offer,
                      OfferView::Layout layout, std::shared_ptr<IWalletViewController> wallet);

  void ShowLoadingPurchase() override { TView().ShowLoadingPurchase(); }
  void HideLoadingPurchase() override { TView().HideLoadingPurchase(); }
  void StopTransition() override { TView().StopTransition(); }

 protected:
  void Present() override;
  void Dismiss() override;
  void Back() override { Closed(); }

 private:
  void SetupPrice();
  void SetupDetails();
  OfferAssets ColoredAs(OfferAssets assets) const;
  void HandleUpdate();
  void ShowPurchasesLeft(int32_t left);
  void OnInfoClicked(const std::string& id);
  void ShowBag(const std::string& type);

  const Services _services;
  const std::shared_ptr<const metagame::Offer> _offer;
  const std::shared_ptr<IWalletViewController> _wallet;
  const bool _isLimited;  // and looks like it
  core::Connection _customizing;
  OfferAssetsPromise _assets;
  bool _isPresented = false;
  std::optional<int32_t> _shownLeft;
};

}  // namespace ui
