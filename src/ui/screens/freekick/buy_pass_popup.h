#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/season/pass_popup.h"

namespace ui {

class BasicPurchaseHandler;
class BuyButtonView;
class PurchaseLoadingModal;

// What the paid track of a free kick event holds, and its price.
class BuyFreeKickPassPopupView : public BattlePassPopupView {
 public:
  static BuyFreeKickPassPopupView& Create();

  core::Event<> BuyClicked;

  void SetBuyPrice(std::string_view price);
  void SetRewardsSummary(const metagame::RewardsSummary& rewards);
  void SetBuyButtonInteractable(bool interactable);
  void SetLoading(bool isLoading);

 private:
  core::Ref<BattlePassRewardsSummaryView> _rewardsSummary;
  core::Ref<BuyButtonView> _buyButton;
  core::Ref<PurchaseLoadingModal> _loadingModal;
};

// Sells the pass, then closes.
class BuyFreeKickPassPopupViewController final : public PopupViewController<BuyFreeKickPassPopupView> {
 public:
  explicit BuyFreeKickPassPopupViewController(const Services& services);

  core::Event<> Bought;

  void Destroy() override;

 protected:
  void Present() override;

 private:
  void OnBuy();
  void OnBought();
  void ShowLoading() { TView().SetLoading(true); }
  void HideLoading() { TView().SetLoading(false); }
  void ShowTime();

  const Services _services;
  const std::string _instanceId, _sku;
  std::string _impressionId;
  std::shared_ptr<BasicPurchaseHandler> _purchase;
  core::Connection _buying, _looking;
};

}  // namespace ui
