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

// Offers the gems that matches have put into the player's badge, for money or for free, and the next badge.
class ChampionBadgePopupView : public PopupView {
 public:
  static ChampionBadgePopupView& Create();

  core::Event<> BuyClicked, BuyDisabledClicked, InfoClicked, Updated;

  // `price` is empty for a free badge.
  void SetupBadge(const Services& services, int32_t gems, const metagame::ChampionBadge& current,
                  const metagame::ChampionBadge& next, std::string_view price);
  enum class Layout : uint8_t { CannotBuy, CanBuyAndNotFull, CanBuyAndFull, LastChance };
  void SetLayout(Layout layout);
  void SetRemainingTime(int64_t seconds);  // below 0: no end is shown

  void SetPurchaseLoading(bool isLoading);
  // The badge gives away its gems, then the next badge appears. Nothing can be bought meanwhile.
  void PlayUpgrade(std::function<void()> refresh, std::function<void()> completed);
  core::Vector2 Origin() const;  // where the gems start to fly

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

  void ShowTaken(int32_t gems);  // the player has received the gems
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

// `location` is for statistics.
std::shared_ptr<ChampionBadgePopupViewController> CreateChampionBadgePopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string location);

// Shows the badge, and explains how it fills.
std::shared_ptr<PopupViewController<PopupView>> CreateChampionBadgeInfoPopupViewController(
    const Services& services, int32_t level);

}  // namespace ui
