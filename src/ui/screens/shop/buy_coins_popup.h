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

// Offers missing coins for gems. Only asks: the popup's creator buys them.
class BuyCoinsPopUpViewController : public PopupViewController<BuyCoinsPopUpView> {
 public:
  BuyCoinsPopUpViewController(int32_t coinsQuantity, int32_t price,
                              std::shared_ptr<IWalletViewController> wallet);
  void Destroy() override;

  core::Event<bool> Answered;  // raised once the popup has gone; true if the player wants the coins

 protected:
  void Present() override;

 private:
  void OnPurchase();

  const std::shared_ptr<IWalletViewController> _wallet;
  bool _isAccepted = false, _hasAnswered = false;
};

std::shared_ptr<BuyCoinsPopUpViewController> CreateBuyCoinsPopUpViewController(
    int32_t coinsQuantity, int32_t price, std::shared_ptr<IWalletViewController> wallet);

// Returns true if the player wants to pay gems for the missing coins.
core::Task<bool> AskToReplaceCoins(core::Ref<ViewController> over,
                                   metagame::MetagamePurchaseBroker::CurrencyValues lacking,
                                   std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
