#pragma once

#include "analytics/purchase_analytics.h"
#include "metagame/model/shop/offer.h"
#include "ui/framework/client_services.h"
#include "ui/screens/common/guide_popup.h"
#include "ui/screens/offers/piggy_bank_widgets.h"

namespace ui {

class BuyButtonView;
class DateCountdown;
class IWalletViewController;
class PurchaseLoadingModal;

// Standard sells the bank for gems, Offer sells it once for money.
ENUM(PiggyBankPopupMode, int32_t, Standard, Offer)

class PiggyBankPopupView : public PopupView {
 public:
  static PiggyBankPopupView& Create(PiggyBankPopupMode mode);

  core::Event<> BuyClicked, InfoClicked, MaxRewardsClicked;
  core::Event<> Updated;  // each frame

  PiggyBankMiniatureView& MiniatureView() const { return *_miniature; }
  PiggyBankRewardsSummaryView& RewardsSummary() const { return *_rewardsSummary; }
  BuyButtonView& BuyButton() const { return *_buyButton; }
  void FitRewards();  // call after RewardsSummary().Setup
  void SetState(metagame::PiggyBankState state, const PiggyBankAssets& assets);
  void SetRemainingTime(int64_t seconds);  // 0: no end
  void SetMaxRewardsShown(bool shown);
  void SetPurchaseLoading(bool isLoading);

 protected:
  void Update() override { Updated(); }

 private:
  core::Ref<Image> _background;
  core::Ref<PiggyBankMiniatureView> _miniature;
  core::Ref<PiggyBankRewardsSummaryView> _rewardsSummary;
  core::Ref<BuyButtonView> _buyButton;
  core::Ref<AnimatedButton> _maxRewards;
  core::Ref<Text> _hint;
  core::Ref<DateCountdown> _timer;
  core::Ref<PurchaseLoadingModal> _loading;
};

// Shows the piggy bank. Never buys it: the popup's creator does, and closes the popup.
class PiggyBankPopupViewController : public PopupViewController<PiggyBankPopupView> {
 public:
  PiggyBankPopupViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                               std::string location, PiggyBankPopupMode mode);

  core::Event<> Purchased, OnInfoClicked;
  void HidePurchaseLoading() {
    _isPaying = false;
    TView().SetPurchaseLoading(false);
  }
  const std::string& ImpressionId() const { return _impressionId; }  // empty unless the bank costs money

 protected:
  void Present() override;
  void Back() override;

 private:
  void OnUpdate();
  void OnBuy();
  void OnMaxRewards();
  void OnChanged(const metagame::MetagamePiggyBankCache&) {  // the bank has expired, or was opened
    if (!_isPaying) Close();  // otherwise the creator closes the popup, and shows the content
  }
  void ReportOffer();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::string _location;
  const PiggyBankPopupMode _mode;
  std::string _impressionId;
  bool _showsMaxRewards = false, _isConfirming = false, _isPaying = false;
};

std::shared_ptr<PiggyBankPopupViewController> CreatePiggyBankPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string location,
    PiggyBankPopupMode mode = PiggyBankPopupMode::Standard);

// The bank's current state, for statistics about who sees and buys it.
analytics::PurchaseAnalyticsDTO DescribePiggyBank(const Services& services, const std::string& sku,
                                                  std::string_view location);

// Explains how the bank fills.
std::shared_ptr<GuidePopupViewController> CreatePiggyBankTutorialPopupViewController();

}  // namespace ui
