#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/popup/popup.h"

namespace metagame {
struct ChampionBadge;
struct PurchasePackData;
}  // namespace metagame

namespace ui {

class BuyButtonView;
class ChampionBadgeProgressBarView;
class ChampionBadgePurchaseHandler;
class ChampionBadgeView;
class DateCountdown;
class IWalletViewController;
class PurchaseLoadingModal;

// The gems that matches have put into a badge, for money or for nothing, and the next badge that comes with them.
class ChampionBadgePopupView : public PopupView {
 public:
  static ChampionBadgePopupView& Create();

  core::Event<> BuyClicked, BuyDisabledClicked, InfoClicked, Updated;

  // `price` is empty for a badge without one.
  void SetupBadge(const Services& services, int32_t gems, const metagame::ChampionBadge& current,
                  const metagame::ChampionBadge& next, std::string_view price);
  enum class Layout : uint8_t { CannotBuy, CanBuyAndNotFull, CanBuyAndFull, LastChance };
  void SetLayout(Layout layout);
  void SetRemainingTime(int64_t seconds);  // below 0: no end shows

  void SetPurchaseLoading(bool isLoading);
  // The badge gives its gems away, then the next one is there. Meanwhile nothing can be bought.
  void PlayUpgrade(std::function<void()> refresh, std::function<void()> completed);
  core::Vector2 Origin() const;  // from where the gems fly

 protected:
  void Update() override { Updated(); }

 private:
  void OnBuy();
  void SetupWords(const Services& services, int32_t gems, const metagame::ChampionBadge& current,
                  const metagame::ChampionBadge& next, std::string_view price);

  core::Ref<ChampionBadgeView> _currentBadge, _upgradeBadge;
  core::Ref<RectTransform> _upgradeSection;
  core::Ref<Text> _maxGemsIncrease, _gemsPerPointIncrease;
  core::Ref<ChampionBadgeProgressBarView> _progressBar;
  core::Ref<Text> _buyingWillGiveYou, _tip;
  core::Ref<DateCountdown> _timer;
  core::Ref<BuyButtonView> _buy;
  core::Ref<AnimatedButton> _giveUp;
  core::Ref<PurchaseLoadingModal> _loadingModal;
  LocalizedString _fillTip;
  std::string _price;
  bool _canBuy = false, _isUpgrading = false;
};

class ChampionBadgePopupViewController : public PopupViewController<ChampionBadgePopupView> {
 public:
  ChampionBadgePopupViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                   std::string location);

  void ShowTaken(int32_t gems);  // they are his now
  void OnNotTaken();
  void SetWalletVisibility(bool visible);

 protected:
  void Present() override;
  void Back() override;

 private:
  void CheckLastChance();
  void SetupView();
  void OnUpdate();
  void OnBuy();
  void OnCannotBuy();
  void OnInfo();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::string _location;
  std::shared_ptr<ChampionBadgePurchaseHandler> _purchase;
  bool _isLastChance = false, _isTaking = false;
};

// Where it is opened from goes into the reports.
std::shared_ptr<ChampionBadgePopupViewController> CreateChampionBadgePopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string location);

// The badge by itself, and how it fills.
std::shared_ptr<PopupViewController<PopupView>> CreateChampionBadgeInfoPopupViewController(
    const Services& services, int32_t level);

}  // namespace ui
