#pragma once

#include "foundation/time/update_rate_limiter.h"
#include "metagame/model/rewards/player_bags.h"
#include "ui/cards/reward_cards.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/rewards/bag_content.h"

namespace ui {

class AnimatedClock;
class IWalletViewController;

// What a bag can hold, and what can be done with it.
class BagContentView : public PopupView {
 public:
  static BagContentView& Create();

  core::Event<> OpenNowClicked, StartUnlockingClicked, AddToQueueClicked, SpeedUpClicked, BuyClicked,
      StartPassClicked;
  core::Event<> Ticked;  // each second, while the bag's situation may change

  // Call SetupCommon first, then the method for the bag's situation.
  BagContentPanel& SetupCommon(const LocalizedString& bagName, const LocalizedString& tourName,
                               const assets::SpritePromise& bagImage, const BagContentData& content,
                               std::string_view descriptionKey = {});
  void SetupLockedBag(int64_t totalTimeToOpen, int32_t gemCost);
  void SetupLockedBagAnotherInProgress(int64_t totalTimeToOpen, int32_t gemCost, bool offersPass);
  void HidePassOffer();
  void SetupAddToQueue(int64_t totalTimeToOpen, int32_t gemCost);
  void SetupUnlockingInProgress(int64_t secondsLeft, int32_t gemCost);  // call again as time passes
  void SetupForShop(int32_t price);

  // Returns the button that leads to a locked bag's prizes: the free one if it shows, else the one for gems.
  AnimatedButton& PrimaryButton() const;

  void SetupLeagueBonus(const LocalizedString& bonus);
  void SetupPrizeCapped(bool capped);
  void SetupSpeedUp(int32_t minutes);  // 0 hides the button
  void SetSpeedUpButtonEnabled(bool enabled);

 protected:
  void Update() override;

 private:
  void ShowTime(std::string_view key, const std::string& time, bool isPassing);
  void ShowPrice(int32_t gemCost);

  core::Ref<BagContentDescriptionView> _bag;
  core::Ref<Image> _timeLabel, _leagueBonus;
  core::Ref<AnimatedClock> _turningClock;  // in place of the label's own clock while time passes
  core::Ref<BagContentPanel> _content;
  core::Ref<Text> _message;
  core::Ref<AnimatedButton> _startUnlocking, _addToQueue, _openNow, _speedUp, _buy, _startPass;
  bool _shouldTick = false;
  foundation::UpdateRateLimiter _ticks{1};
};

// For a bag won in a match, given by its slot.
class BagContentViewController : public PopupViewController<BagContentView> {
 public:
  BagContentViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                           int32_t slotIndex);

  core::Event<> OpenNow;  // the player pays with gems; the popup's creator collects the bag

 protected:
  void Present() override;

 private:
  const metagame::MetagameMatchBag& Bag() const;
  int32_t GemCost() const;
  void Setup();
  void Tick();
  void OnOpenNow();
  void OnStartUnlocking();
  void OnAddToQueue();
  void OnSpeedUp() { SpeedUp().Forget(); }
  core::Task<> SpeedUp();
  bool OffersPass() const;
  void OnStartPass();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const int32_t _slotIndex;
  metagame::MetagameBagState _state{};  // the bag's situation, as the popup shows it
  bool _isAnotherUnlocking = false;
  core::Connection _offeringPass;
};

// For any other bag. Bags from the shop can be bought here.
class BagRankingContentViewController : public PopupViewController<BagContentView> {
 public:
  BagRankingContentViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                  const ShopBagsInfo& bag, bool isForSale);
  core::Event<> BuyClicked;

 protected:
  void Present() override;

 private:
  const std::shared_ptr<IWalletViewController> _wallet;
};

std::shared_ptr<BagContentViewController> CreateBagContentViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, int32_t slotIndex);
std::shared_ptr<BagRankingContentViewController> CreateRankingBagPopupController(
    const Services& services, const ShopBagsInfo& bag, std::shared_ptr<IWalletViewController> wallet);

// Describes the bag as it is filled for a tour. Returns none if the bag doesn't exist for that tour.
std::optional<ShopBagsInfo> DescribeBag(const Services& services, const std::string& bagType,
                                        const std::string& tourId);

// Creates a card for any reward. A bag's card has an info button, which calls `showBag`.
SquareCardView& GetSquareRewardInfoCard(theme::Parent parent, const Services& services,
                                        const std::string& rewardId, int32_t quantity,
                                        std::function<void(const ShopBagsInfo&)> showBag);

// What the player's league adds to a bag's coins: "Gold league: +15 %". None where it adds nothing.
std::optional<LocalizedString> GetLeaguePerk(const Services& services);

}  // namespace ui
