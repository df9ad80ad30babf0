#pragma once

#include "configuration/shop_settings.h"
#include "ui/screens/season/pass_popup.h"

namespace ui {

class BasicPurchaseHandler;
class OfferValueView;
class PurchaseLoadingModal;

// Offers the pro pass. Operators choose one of four looks.
class BattlePassConversionPopupView : public BattlePassPopupView {
 public:
  // FreeTier begins with free days, ProPass has one price. Resized and Plain are older: they may let the
  // player choose between a week and a month.
  enum class Look : uint8_t { FreeTier, ProPass, Resized, Plain };
  enum class PeriodicityType : uint8_t { Weekly, Monthly };
  struct PricingData {
    bool FreeTrialEnabled = false, ShowPriceOnDisclaimer = false;
    int32_t FreeTrialDays = 0;
    std::string WeeklyPrice, MonthlyPrice;
    configuration::DiscountType Discount{};
    float MonthlyValue = 1;  // the price of a month of weekly passes, divided by MonthlyPrice
  };

  static BattlePassConversionPopupView& Create(Look look, bool hasChoice);

  core::Event<PeriodicityType> PurchaseClicked;
  core::Event<> InfoClicked, TermsOfUseClicked, PrivacyPolicyClicked;

  void SetPricing(PricingData pricing);
  void SetPeriodicity(PeriodicityType periodicity);
  void ShowPerks(const metagame::PremiumPerksConfig& perks);
  void ShowRewards(const metagame::RewardsSummary& rewards);
  int32_t VisibleRewards() const { return _rewards->TotalVisible(); }
  void HideValue();  // hides how much a month saves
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
  std::string Location;      // for statistics
  bool IsAutoShow = false;   // the player didn't ask for the popup
  bool IsContextual = true;  // the look comes from ProPassContextualPopupConfiguration
  bool OffersFreeTier = true;
  bool IsAboutPerks = false;  // otherwise about the price
};

class BattlePassConversionPopupViewController final
    : public BattlePassPopupViewController<BattlePassConversionPopupView> {
 public:
  using Settings = configuration::ProPassPopupConfiguration;  // how operators want the popup to look

  BattlePassConversionPopupViewController(const Services& services, Season season,
                                          ProPassPopupOptions options, Settings settings);

  // These set what the popup is about. They return the popup.
  using Self = BattlePassConversionPopupViewController;
  Self& WithPerks();
  Self& WithUnlockableRewards();  // what the pass would unlock at once; if that is little, shows the perks
  Self& WithBankrupt();
  Self& WithPeriodicity();
  Self& WithQuestTriggeredMessage();

  void Destroy() override;

 protected:
  void Present() override;

 private:
  using Periodicity = BattlePassConversionPopupView::PeriodicityType;
  using Look = BattlePassConversionPopupView::Look;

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
  const Settings _settings;
  const Look _look;
  BattlePassSubscriptionPopupType _popupType{};
  std::shared_ptr<BasicPurchaseHandler> _purchase;
  core::Connection _buying;
  std::string _impressionId;
  bool _isReported = false;
};

// Creates the popup with the look that operators have chosen.
std::shared_ptr<BattlePassConversionPopupViewController> CreateBattlePassConversionPopupViewController(
    const Services& services, ProPassPopupOptions options);
// For players who want something that the pass includes. Shows the popup on top of `over`. If the pass isn't
// sold now, tells the player so and returns null.
std::shared_ptr<BattlePassConversionPopupViewController> OfferProPass(ViewController& over,
                                                                      const Services& services,
                                                                      ProPassPopupOptions options);

}  // namespace ui
