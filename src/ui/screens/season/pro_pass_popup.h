#pragma once

#include "configuration/shop_settings.h"
#include "ui/screens/season/pass_popup.h"

namespace configuration {
struct ProPassPopupConfiguration;
}

namespace ui {

class BasicPurchaseHandler;
class OfferValueView;
class PurchaseLoadingModal;

// Offers the pro pass. Operators choose among four looks.
class BattlePassConversionPopupView : public BattlePassPopupView {
 public:
  // A free beginning, the pro pass for one price, and two where the player chooses how long he pays for.
  enum class Look : uint8_t { FreeTier, ProPass, Resized, Plain };
  enum class PeriodicityType : uint8_t { Weekly, Monthly };
  struct PricingData {
    bool FreeTrialEnabled = false, ShowPriceOnDisclaimer = false;
    int32_t FreeTrialDays = 0;
    std::string WeeklyPrice, MonthlyPrice;
    configuration::DiscountType Discount{};
    float MonthlyValue = 1;  // times what it would cost week by week
  };

  static BattlePassConversionPopupView& Create(Look look, bool hasChoice);

  core::Event<PeriodicityType> PurchaseClicked;
  core::Event<> InfoClicked, TermsOfUseClicked, PrivacyPolicyClicked;

  void SetPricing(PricingData pricing);
  void SetPeriodicity(PeriodicityType periodicity);
  void ShowPerks(const metagame::PremiumPerksConfig& perks);
  void ShowRewards(const metagame::RewardsSummary& rewards);
  int32_t VisibleRewards() const { return _rewards->TotalVisible(); }
  void HideValue();  // of paying for a month
  void SetLoading(bool isLoading);
  void DressCloseButton(const configuration::ProPassPopupConfiguration& its);

 private:
  struct Period {
    core::Ref<Image> Panel;
    core::Ref<Text> Price;
  };
  void BuildPeriods();
  void ApplyPricing();
  LocalizedString Disclaimer() const;
  LocalizedString ButtonText() const;
  void ChooseWeekly() { SetPeriodicity(PeriodicityType::Weekly); }
  void ChooseMonthly() { SetPeriodicity(PeriodicityType::Monthly); }
  void Purchase() { PurchaseClicked(_periodicity); }
  bool IsTrial() const { return _pricing.FreeTrialEnabled && _periodicity == PeriodicityType::Weekly; }
  const std::string& Price() const {
    return _periodicity == PeriodicityType::Weekly ? _pricing.WeeklyPrice : _pricing.MonthlyPrice;
  }

  Look _look = Look::Plain;
  float _footer = 0;
  bool _showsValue = true;
  PricingData _pricing;
  PeriodicityType _periodicity = PeriodicityType::Weekly;
  std::array<Period, 2> _periods;
  core::Ref<OfferValueView> _monthlyValue;
  core::Ref<Image> _trialBadge;
  core::Ref<Text> _disclaimer;
  core::Ref<AnimatedButton> _purchaseButton;
  core::Ref<BattlePassPerksSummaryView> _perks;
  core::Ref<BattlePassRewardsSummaryView> _rewards;
  core::Ref<PurchaseLoadingModal> _loading;
};

// How the offer came about.
struct ProPassPopupOptions {
  std::string Location;      // which statistics name
  bool IsAutoShow = false;   // nobody asked for it
  bool IsContextual = true;  // operators may give those another look
  bool MayStartFree = true;
  bool IsAboutPerks = false;  // else about what it costs
};

class BattlePassConversionPopupViewController final
    : public BattlePassPopupViewController<BattlePassConversionPopupView> {
 public:
  BattlePassConversionPopupViewController(const Services& services, Season season,
                                          ProPassPopupOptions options);

  // What it is about. Each returns the popup.
  using Self = BattlePassConversionPopupViewController;
  Self& WithPerks();
  Self& WithUnlockableRewards();  // that it would bring at once; with few of them it shows the perks
  Self& WithBankrupt();
  Self& WithPeriodicity();
  Self& WithQuestTriggeredMessage();

  void Destroy() override;

 protected:
  void Present() override;

 private:
  using Periodicity = BattlePassConversionPopupView::PeriodicityType;
  using Look = BattlePassConversionPopupView::Look;

  const configuration::ProPassPopupConfiguration& Configuration() const;
  BattlePassSubscriptionPopupType Type() const;
  std::string SkuOf(Periodicity periodicity) const;
  void SetupPrice();
  void ReportShown();
  void OnPurchase(Periodicity periodicity);
  void OnPurchased();
  void OnFailed();
  void OnInfo();
  void OnTermsOfUse();
  void OnPrivacyPolicy();

  const ProPassPopupOptions _options;
  const Look _look;
  BattlePassSubscriptionPopupType _popupType{};
  std::shared_ptr<BasicPurchaseHandler> _purchase;
  core::Connection _buying;
  std::string _impressionId;
  bool _isReported = false;
};

std::shared_ptr<BattlePassConversionPopupViewController> CreateBattlePassConversionPopupViewController(
    const Services& services, ProPassPopupOptions options);
// To who has asked for what comes with it, over the screen on which he did. Null: it isn't sold, and he hears so.
std::shared_ptr<BattlePassConversionPopupViewController> OfferProPass(ViewController& over,
                                                                      const Services& services,
                                                                      ProPassPopupOptions options);

}  // namespace ui
