#include "ui/screens/shop/buy_coins_popup.h"

#include "engine/core/format.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/shop/buy_button.h"

namespace ui {

BuyCoinsPopUpView& BuyCoinsPopUpView::Create() {
  auto& view = PopupView::Create<BuyCoinsPopUpView>("BuyCoinsPopUpView", "buy_coins_title");
  view.AddText("buy_coins_description");

  Image& coins = theme::CreatePanel(view.Panel(), {560, 360}, theme::CardSurface(theme::Tone::Common));
  theme::Pin(theme::CreateIcon(coins, "glow"), {0.5f, 0.6f}, {}, {420, 420});
  theme::Pin(theme::CreateIcon(coins, "coin_pile"), {0.5f, 0.6f}, {}, {250, 250});
  Text& quantity = theme::CreateText(coins, "", theme::Number(76));
  quantity.GetRect().SetAnchors({0, 0}, {1, 0});
  quantity.GetRect().SetOffsets({12, 8}, {-12, 108});
  view._coinQuantityLabel = &quantity;

  view._priceButton = &BuyButtonView::Create(view.Panel());
  view._priceButton->Clicked.Add<&BuyCoinsPopUpView::PurchaseClicked>(&view);
  return view;
}

void BuyCoinsPopUpView::Setup(int32_t coinQuantity, int32_t price) {
  _coinQuantityLabel->SetText(core::FormatNumber(coinQuantity, "N0"));
  _priceButton->SetupBuyInfo(BuyButtonView::CurrencyType::Hard, price);
}

BuyCoinsPopUpViewController::BuyCoinsPopUpViewController(int32_t coinsQuantity, int32_t price,
                                                         std::shared_ptr<IWalletViewController> wallet)
    : PopupViewController(BuyCoinsPopUpView::Create()), _wallet(std::move(wallet)) {
  TView().Setup(coinsQuantity, price);
  TView().PurchaseClicked.Add<&BuyCoinsPopUpViewController::OnPurchase>(this);
}

void BuyCoinsPopUpViewController::Present() {
  _wallet->AddOnView(TView());
  PopupViewController::Present();
}

void BuyCoinsPopUpViewController::OnPurchase() {
  if (IsLeaving()) return;
  _isAccepted = true;
  Close();
}

void BuyCoinsPopUpViewController::Destroy() {
  PopupViewController::Destroy();
  if (!std::exchange(_hasAnswered, true)) Answered.Raise(_isAccepted);
}

std::shared_ptr<BuyCoinsPopUpViewController> CreateBuyCoinsPopUpViewController(
    int32_t coinsQuantity, int32_t price, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<BuyCoinsPopUpViewController>(coinsQuantity, price, std::move(wallet));
}

}  // namespace ui
