/*
 * Asks whether the player wants to pay gems for missing coins, and delivers the answer as a task.
 * A click on the purchase button only notes the consent and closes the popup. The answer is sent
 * from Destroy, so closing it in another way answers too, with false.
 */
#include "ui/screens/shop/buy_coins_popup.h"

#include "ui/screens/common/wallet.h"

namespace ui {

BuyCoinsPopUpView& BuyCoinsPopUpView::Create() {
  auto& view = PopupView::Create<BuyCoinsPopUpView>("BuyCoinsPopUpView", "buy_coins_title");
  view.AddText("buy_coins_description");
  view._coins = AmountForSale::AddTo(view, view.PurchaseClicked);
  return view;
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
  // Ignores further clicks while the popup is closing.
  if (IsLeaving()) return;
  _isAccepted = true;
  Close();
}

void BuyCoinsPopUpViewController::Destroy() {
  PopupViewController::Destroy();
  // The exchange returns the previous value, so the answer is raised once even if Destroy runs
  // again.
  if (!std::exchange(_hasAnswered, true)) Answered.Raise(_isAccepted);
}

std::shared_ptr<BuyCoinsPopUpViewController> CreateBuyCoinsPopUpViewController(
    int32_t coinsQuantity, int32_t price, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<BuyCoinsPopUpViewController>(coinsQuantity, price, std::move(wallet));
}

core::Task<bool> AskToReplaceCoins(core::Ref<ViewController> over,
                                   metagame::MetagamePurchaseBroker::CurrencyValues lacking,
                                   std::shared_ptr<IWalletViewController> wallet) {
  const auto popup = CreateBuyCoinsPopUpViewController(lacking.MissingCoins, lacking.GemsCost, wallet);
  core::CompletionSource<bool> source;
  // The task must be taken before the source is moved into the handler.
  const core::Task<bool> answer = source.GetTask();
  // Connected before the popup is presented, so no answer can be missed. The connection is a local
  // of the coroutine and so lasts until the answer is there.
  const core::Connection answering =
      popup->Answered.Add([source = std::move(source)](bool wantsThem) { source.Complete(wantsThem); });
  over->PresentViewController(popup);
  co_return co_await answer;
}

}  // namespace ui
