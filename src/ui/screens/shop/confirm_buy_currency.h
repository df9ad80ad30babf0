#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class BuyButtonView;
class Image;
class IWalletViewController;
struct ShopCoinsInfo;

// The part of a popup that sells something: a picture with an amount, and the button that buys it.
struct AmountForSale {
  core::Ref<Image> Picture;
  core::Ref<Text> Amount;
  core::Ref<BuyButtonView> Buy;

  static AmountForSale AddTo(PopupView& popup, core::Event<>& clicked);
  void Setup(int32_t amount, int32_t gems) const;
};

class ShopConfirmBuyCurrencyView : public PopupView {
 public:
  static ShopConfirmBuyCurrencyView& Create();

  core::Event<> BuyClicked;

  void Setup(const ShopCoinsInfo& pack);

 private:
  AmountForSale _pack;
};

// Asks for confirmation before coins are bought for gems. The popup's creator must close it.
class ShopConfirmBuyCurrencyViewController : public PopupViewController<ShopConfirmBuyCurrencyView> {
 public:
  ShopConfirmBuyCurrencyViewController(const ShopCoinsInfo& pack,
                                       std::shared_ptr<IWalletViewController> wallet);

  core::Event<> BuyClicked;

 protected:
  void Present() override;

 private:
  const std::shared_ptr<IWalletViewController> _wallet;
};

std::shared_ptr<ShopConfirmBuyCurrencyViewController> CreateShopBuyCoinsController(
    const ShopCoinsInfo& pack, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
