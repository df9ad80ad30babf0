#pragma once

#include "metagame/shop/metagame_purchase_broker.h"
#include "ui/screens/shop/confirm_buy_currency.h"

namespace ui {

class BuyCoinsPopUpView : public PopupView {
 public:
  static BuyCoinsPopUpView& Create();

  core::Event<> PurchaseClicked;

  void Setup(int32_t coinQuantity, int32_t price) { _coins.Setup(coinQuantity, price); }

 private:
  AmountForSale _coins;
};

// Offers the coins that are missing, for gems. It buys nothing itself.
class BuyCoinsPopUpViewController : public PopupViewController<BuyCoinsPopUpView> {
 public:
  BuyCoinsPopUpViewController(int32_t coinsQuantity, int32_t price,
                              std::shared_ptr<IWalletViewController> wallet);
  void Destroy() override;

  core::Event<bool> Answered;  // whether he wants them, once the popup has gone

 protected:
  void Present() override;

 private:
  void OnPurchase();

  const std::shared_ptr<IWalletViewController> _wallet;
  bool _isAccepted = false, _hasAnswered = false;
};

std::shared_ptr<BuyCoinsPopUpViewController> CreateBuyCoinsPopUpViewController(
    int32_t coinsQuantity, int32_t price, std::shared_ptr<IWalletViewController> wallet);

// True: he wants to pay gems for those that he lacks.
core::Task<bool> AskToReplaceCoins(core::Ref<ViewController> over,
                                   metagame::MetagamePurchaseBroker::CurrencyValues lacking,
                                   std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
