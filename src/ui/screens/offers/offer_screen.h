#pragma once

#include "metagame/model/shop/offer.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/offers/offer_assets.h"
#include "ui/screens/offers/offer_view.h"

namespace ui {

class IWalletViewController;

// The common interface of all offer screens. Each is also a ViewController, which its owner attaches or adds
// to a section. The screen never buys: on `Clicked`, the owner buys the offer, and later closes the screen.
class IOfferViewController {
 public:
  virtual ~IOfferViewController() = default;

  core::Event<> Clicked, Closed;
  core::Event<> Expired, SoldOut;  // only one of them is raised, once; then the screen is no longer updated
  core::Event<> Shown;
  core::Event<const std::string&> OpenedDetails;  // the id of a part of the offer

  virtual void ShowLoadingPurchase() = 0;
  virtual void HideLoadingPurchase() = 0;
  virtual void StopTransition() = 0;
};

// Returns the screen to which `part` belongs. Present other screens on top of that one.
ViewController& ScreenOf(ViewController& part);

// The usual offer screen, for all offers that have no special one. Price, time and contents follow the offer.
class OfferViewController : public ViewControllerImplementation<OfferView>, public IOfferViewController {
 public:
  OfferViewController(const Services& services, std::shared_ptr<const metagame::Offer> offer,
                      OfferView::Layout layout, std::shared_ptr<IWalletViewController> wallet);

  void ShowLoadingPurchase() override { TView().ShowLoadingPurchase(); }
  void HideLoadingPurchase() override {  // no-op if the player has closed the screen meanwhile
    if (View()) TView().HideLoadingPurchase();
  }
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
  const bool _isLimited;  // shown as a limited offer
  core::Connection _customizing;
  OfferAssetsPromise _assets;
  bool _isPresented = false;
  std::optional<int32_t> _shownLeft;
};

}  // namespace ui
