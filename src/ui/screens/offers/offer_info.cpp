/*
 * Shows an offer's own screen inside a popup and lets the player buy it there. The popup
 * controller listens to the offer screen: a click becomes a purchase request, a touched part goes
 * to OfferDetails, and an offer that is over closes the popup. The purchase handler's events then
 * switch the loading state or close the popup after success. Destroy reports the result through
 * Backed.
 */
#include "ui/screens/offers/offer_info.h"

#include "configuration/volatile_preferences.h"
#include "ui/kit/animated_button.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/offers/offer_assets.h"
#include "ui/screens/offers/offer_details.h"
#include "ui/screens/offers/offer_screen.h"

namespace ui {

constexpr float kAbove = 100;  // room for the close button

OfferInfoView& OfferInfoView::Create(core::Vector2 offer) {
  // The popup is higher than the offer by kAbove: an offer 600 high gets 700. Hold rests the offer
  // on the lower edge, so the upper 100 stay free.
  auto& view = PopupView::Create<OfferInfoView>("OfferInfoView", "", offer.y + kAbove);
  view.Panel().SetSize({offer.x, offer.y + kAbove});
  auto& panel = *view.Panel().GetObject().Get<Image>();
  panel.SetEnabled(false);
  return view;
}

void OfferInfoView::Hold(View& offer) {
  auto& rect = theme::RectOf(offer);
  const core::Vector2 size = rect.Size();
  rect.SetParent(&Panel(), false);
  rect.SetAsFirst();
  theme::Pin(offer, {0.5f, 0}, {0, size.y / 2}, size);
}

void OfferInfoView::Customize(const OfferAssets& assets) {
  theme::IconOf(CloseButton()).sprite = Sprites::Find(assets.OfferCustomization.CloseImage);
}

OfferInfoViewController::OfferInfoViewController(const Services& services,
                                                 std::shared_ptr<IOfferViewController> offer,
                                                 core::Vector2 size,
                                                 std::shared_ptr<IWalletViewController> wallet,
                                                 std::shared_ptr<BasicPurchaseHandler> purchase)
    : PopupViewController(OfferInfoView::Create(size)),
      _services(services),
      _offer(std::move(offer)),
      _wallet(std::move(wallet)),
      _purchase(std::move(purchase)),
      _details(core::Make<OfferDetails>(_services, *_offer, *this)) {
  _offer->Expired.Add<&OfferInfoViewController::OnOver>(this);
  _offer->SoldOut.Add<&OfferInfoViewController::OnOver>(this);
  _offer->Closed.Add<&OfferInfoViewController::Back>(this);
  // Without a handler nothing listens to Clicked here, so OnPurchase, which uses _purchase
  // unchecked, is not reached.
  if (!_purchase) return;
  _purchase->Bind(*this, _wallet, {});
  _offer->Clicked.Add<&OfferInfoViewController::OnPurchase>(this);
  _purchase->Requested.Add<&OfferInfoViewController::OnRequested>(this);
  _purchase->Failed.Add<&OfferInfoViewController::OnFailed>(this);
  // _isBought has to be set before Close, because Destroy passes it on to Backed.
  _buying = _purchase->Succeeded.Add([this](const BasicPurchaseHandler::Purchase&) {
    _isBought = true;
    Close();
  });
}

void OfferInfoViewController::Present() {
  _wallet->AddOnView(TView());
  PopupViewController::Present();
  // The offer's view is moved into the popup once, even if Present runs again.
  if (!std::exchange(_isAttached, true)) {
    const auto offer = std::dynamic_pointer_cast<ViewController>(_offer);
    AttachViewController(offer, RelativeViewPlacement::Above);
    if (offer->View()) TView().Hold(*offer->View());
  }
  if (_purchase) _purchase->ReportShown();
}

// The price is taken when the back end answers. Until then the popup stays, so that nobody spends the same
// gems twice. Payments of money may take long, and continue without the popup.
void OfferInfoViewController::Back() {
  if (IsLeaving()) return;
  // OnFailed clears _isBuying, so the popup can be left again after a failed purchase. Success and
  // the end of the offer call Close directly and skip this check.
  if (_isBuying && !configuration::VolatilePreferences::Current().WaitingForIapResponse()) return;
  if (_purchase) _purchase->ReportClosed();
  Close();
}

void OfferInfoViewController::Destroy() {
  PopupViewController::Destroy();
  // A popup that was never presented raises nothing, and clearing the flag keeps a second Destroy
  // from raising Backed again.
  if (std::exchange(_isAttached, false)) Backed.Raise(_isBought);
}

void OfferInfoViewController::OnRequested() {
  _isBuying = true;
  _offer->ShowLoadingPurchase();
}
void OfferInfoViewController::OnFailed() {
  _isBuying = false;
  _offer->HideLoadingPurchase();
}

std::shared_ptr<OfferInfoViewController> CreateOfferInfoViewController(
    const Services& services, std::shared_ptr<const metagame::Offer> offer,
    std::shared_ptr<IWalletViewController> wallet, std::string location, core::Completion finished) {
  const auto purchase = std::make_shared<OfferPurchaseHandler>(
      services, std::move(offer), std::move(location), catalog::ImpressionKind::POPUP);
  purchase->CompleteWhenDone(std::move(finished));
  return CreateOfferInfoViewController(services, std::move(wallet), purchase);
}

std::shared_ptr<OfferInfoViewController> CreateOfferInfoViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::shared_ptr<OfferPurchaseHandler> purchase) {
  // The screen gets a copy of the wallet pointer first; the popup may then take the original.
  const auto screen =
      core::Make<OfferViewController>(services, purchase->Offer(), OfferView::Layout::Popup, wallet);
  const auto popup = core::Make<OfferInfoViewController>(services, screen, OfferView::PopupSize,
                                                         std::move(wallet), purchase);
  auto& view = static_cast<OfferInfoView&>(*popup->View());
  // Loading may end after the popup's view has gone, so the callback holds a Ref and tests it. If
  // there are no assets, the default ones are used.
  view.Own(LoadOfferAssets(services, purchase->Offer()->Metadata.Customization.Asset)
               ->ApplyToCallback([popup = core::Ref<OfferInfoView>(&view)](const auto& assets) {
                 if (popup) popup->Customize(assets ? *assets : OfferAssets());
               }));
  return popup;
}

}  // namespace ui
