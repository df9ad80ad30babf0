#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class BasicPurchaseHandler;
class BuyButtonView;
class IWalletViewController;
class PurchaseLoadingModal;

// Sells the coins that matches have gathered for the player.
class CoinsPiggyBankPopUpView : public PopupView {
 public:
  static CoinsPiggyBankPopUpView& Create();

  core::Event<> BuyClicked, InfoClicked;

  void SetPriceLabel(std::string_view price);
  void SetupCoinsOnBackpack(int32_t coins);
  void SetOfferValue(int32_t times);  // the bank's coins, as a multiple of those that it began with
  void SetPurchaseLoading(bool isLoading);
  core::Vector2 Origin() const;  // where the coins start to fly

 private:
  core::Ref<RectTransform> _pouch;
  core::Ref<Text> _coins, _offerValue;
  core::Ref<BuyButtonView> _buy;
  core::Ref<PurchaseLoadingModal> _loadingModal;
};

class CoinsPiggyBankPopUpViewController : public PopupViewController<CoinsPiggyBankPopUpView> {
 public:
  CoinsPiggyBankPopUpViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

 protected:
  void Present() override;

 private:
  void OnBuy();
  void OnInfo();
  void OnFailed() { TView().SetPurchaseLoading(false); }

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  std::shared_ptr<BasicPurchaseHandler> _purchase;
  core::Connection _buying;
};

std::shared_ptr<CoinsPiggyBankPopUpViewController> CreateCoinsPiggyBankPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
