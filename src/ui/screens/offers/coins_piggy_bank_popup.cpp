/*
 * Shows the coins held in the piggy bank cache and sells them through a purchase handler. The view
 * only draws and passes on clicks; the controller fills it from the cache once, in its
 * constructor, and answers those clicks. A tap on buy turns the loading state on, and the
 * handler's success or failure turns it off again. Failure leaves the popup open for another try,
 * while success hands the wallet a completion that closes it.
 */
#include "ui/screens/offers/coins_piggy_bank_popup.h"

#include "analytics/purchase_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/shop/offer.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/screens/shop/buy_button.h"

namespace ui {

CoinsPiggyBankPopUpView& CoinsPiggyBankPopUpView::Create() {
  auto& view =
      PopupView::Create<CoinsPiggyBankPopUpView>("CoinsPiggyBankPopUpView", "coins_piggy_bank_title");
  Image& pouch = theme::CreatePanel(view.Panel(), {873, 560}, theme::CardSurface(theme::Tone::Gold));
  pouch.GetRect().SetHints({.least = {873, 560}});
  view._pouch = &pouch.GetRect();
  theme::Pin(theme::CreateIcon(pouch, "glow"), {0.5f, 0.6f}, {}, {440, 440});
  theme::Pin(theme::CreateIcon(pouch, "coin_chest"), {0.5f, 0.6f}, {}, {340, 340});
  view._coins = &theme::Pin(theme::CreateText(pouch, "", theme::Number(110)), {0.5f, 0}, {0, 84}, {700, 130});
  Image& burst = theme::Pin(theme::CreateIcon(pouch, "burst"), {1, 1}, {-100, -90}, {220, 220});
  view._offerValue =
      &theme::Place(theme::CreateText(burst, "", theme::Caption(theme::Tone::Red, 70)), {}, {170, 90});
  auto& info =
      theme::Pin(theme::CreateIconButton<AnimatedButton>(pouch, "info"), {0, 1}, {70, -70}, {92, 92});
  info.GetObject().name = "Info";
  // The button's click is forwarded to the view's own event, so the controller can listen without
  // knowing the widgets. The buy button below is wired the same way.
  info.Clicked.Add<&CoinsPiggyBankPopUpView::InfoClicked>(&view);
  view._buy = &BuyButtonView::Create(view.Panel());
  view._buy->Clicked.Add<&CoinsPiggyBankPopUpView::BuyClicked>(&view);
  // Created after the pouch's other children, so that it is drawn over them. It lies within the
  // pouch and does not cover the buy button, which SetPurchaseLoading therefore has to switch
  // separately.
  view._loadingModal = &PurchaseLoadingModal::Create(pouch);
  view.CloseOnBackgroundTouch();
  return view;
}

void CoinsPiggyBankPopUpView::SetPriceLabel(std::string_view price) {
  // The SKU here is a fixed word that accompanies the price text. What gets bought is decided by
  // the pack that OnBuy looks up.
  _buy->SetupBuyInfo({.Sku = "coins"}, price);
}
void CoinsPiggyBankPopUpView::SetupCoinsOnBackpack(int32_t coins) { _coins->SetText(std::to_string(coins)); }
void CoinsPiggyBankPopUpView::SetOfferValue(int32_t times) {
  Localizer::ApplyLocalization(_offerValue.Get(), "arena_pack_value_number", {times});
}
void CoinsPiggyBankPopUpView::SetPurchaseLoading(bool isLoading) {
  _loadingModal->SetActive(isLoading);
  _buy->ToggleBuyButton(!isLoading);
}
core::Vector2 CoinsPiggyBankPopUpView::Origin() const {
  const core::Vector3 at = _pouch->Position();
  return {at.x, at.y};
}

CoinsPiggyBankPopUpViewController::CoinsPiggyBankPopUpViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet)
    : PopupViewController(CoinsPiggyBankPopUpView::Create()),
      _services(services),
      _wallet(std::move(wallet)) {
  const metagame::CoinsPiggyBankCache& bank = *_services->Caches->CoinsPiggyBankCache;
  TView().SetPriceLabel(PriceOf(_services, {.Sku = bank.ProductSKU()}));
  TView().SetOfferValue(bank.GetMultiplier());
  // The bank may hold no value yet; the popup then shows 0 coins.
  TView().SetupCoinsOnBackpack(bank.Value() ? bank.Value()->SoftCurrency : 0);
  TView().BuyClicked.Add<&CoinsPiggyBankPopUpViewController::OnBuy>(this);
  TView().InfoClicked.Add<&CoinsPiggyBankPopUpViewController::OnInfo>(this);
}

void CoinsPiggyBankPopUpViewController::Present() {
  _wallet->AddOnView(TView());
  PopupViewController::Present();
}

void CoinsPiggyBankPopUpViewController::OnInfo() {
  PresentViewController(CreateBasicInfoPopupViewController("CoinsPiggyBankInfoPopup"));
}

void CoinsPiggyBankPopUpViewController::OnBuy() {
  const auto bank = _services->Caches->CoinsPiggyBankCache;
  const auto pack = _services->Caches->PlayerShopCache->GetPackWithId(bank->PurchasePackID());
  // Without a matching pack the tap does nothing: the popup stays open and no loading state
  // begins.
  if (!pack) return;
  // The handler is made on the first tap and reused when the player tries again after a failure. A
  // new one for each tap would repeat the subscriptions below. The pack and the analytics figures
  // thus stay as they were at the first tap.
  if (!_purchase) {
    _purchase =
        CreateBasicPurchaseHandler(_services, *pack,
                                   analytics::PurchaseAnalyticsDTO::FromCoinsPiggyBank(
                                       pack->BuyInfo.Sku, PriceOf(_services, pack->BuyInfo),
                                       {.SoftCurrency = bank->Value() ? bank->Value()->SoftCurrency : 0,
                                        .Multiplier = bank->GetMultiplier(),
                                        .TimesBought = bank->Value() ? bank->Value()->TimesBought : 0,
                                        .MaxedOut = bank->IsMaxedOut(),
                                        .PackId = bank->PurchasePackID()},
                                       "CoinsPiggyBankPopUp"));
    _purchase->Failed.Add<&CoinsPiggyBankPopUpViewController::OnFailed>(this);
    _buying = _purchase->Succeeded.Add([this](const BasicPurchaseHandler::Purchase& bought) {
      // The popup may be gone by the time the wallet calls this, so the reference is tested before
      // closing.
      const core::Completion leaving([self = core::Ref<CoinsPiggyBankPopUpViewController>(this)] {
        if (self) self->Close();
      });
      // The amount comes from the reward actually bought, not from the number on the pouch. The
      // start point is read now, while the view still exists.
      _wallet->ShowGains(bought.Reward.PackReward.SoftCurrency, 0, TView().Origin(), leaving);
      TView().SetPurchaseLoading(false);
    });
  }
  // Loading goes on before the request, so that a failure reported during the call can still turn
  // it off. In the opposite order the popup would remain stuck in its loading state.
  TView().SetPurchaseLoading(true);
  _purchase->RequestPurchase();
}

std::shared_ptr<CoinsPiggyBankPopUpViewController> CreateCoinsPiggyBankPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<CoinsPiggyBankPopUpViewController>(services, std::move(wallet));
}

}  // namespace ui
