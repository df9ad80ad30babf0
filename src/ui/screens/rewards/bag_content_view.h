#pragma once

#include "metagame/model/rewards/player_bags.h"
#include "ui/cards/reward_cards.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/rewards/bag_content.h"

namespace ui {

class IWalletViewController;

// What a bag can hold, and what can be done with it.
class BagContentView : public PopupView {
 public:
  static BagContentView& Create();

  core::Event<> OpenNowClicked, StartUnlockingClicked, AddToQueueClicked, SpeedUpClicked, BuyClicked,
      StartPassClicked;
  core::Event<> Ticked;  // each second, while the bag unlocks

  // First the bag itself, then one of its situations.
  BagContentPanel& SetupCommon(const LocalizedString& bagName, const LocalizedString& tourName,
                               const assets::SpritePromise& bagImage, const BagContentData& content,
                               std::string_view descriptionKey = {});
  void SetupLockedBag(int64_t totalTimeToOpen, int32_t gemCost);
  void SetupLockedBagAnotherInProgress(int64_t totalTimeToOpen, int32_t gemCost, bool offersPass);
  void HidePassOffer();
  void SetupAddToQueue(int64_t totalTimeToOpen, int32_t gemCost);
  void SetupUnlockingInProgress(int64_t secondsLeft, int32_t gemCost);  // also as time passes
  void SetupForShop(int32_t price);

  // To a locked bag's prizes, without paying if that's possible.
  AnimatedButton& WayOn() const;

  void SetupLeagueBonus(const LocalizedString& bonus);
  void SetupPrizeCapped(bool capped);
  void SetupSpeedUp(int32_t minutes);  // 0: not now
  void SetSpeedUpButtonEnabled(bool enabled);

 protected:
  void Update() override;

 private:
  void ShowTime(std::string_view key, const std::string& time);
  void ShowPrice(int32_t gemCost);

  core::Ref<BagContentDescriptionView> _bag;
  core::Ref<Image> _timeLabel, _leagueBonus;
  core::Ref<BagContentPanel> _content;
  core::Ref<Text> _message;
  core::Ref<AnimatedButton> _startUnlocking, _addToQueue, _openNow, _speedUp, _buy, _startPass;
  bool _shouldTick = false;
  float _sinceTick = 0;
};

// Of a bag that a match has brought, by its place.
class BagContentViewController : public PopupViewController<BagContentView> {
 public:
  BagContentViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                           int32_t slotIndex);

  core::Event<> OpenNow;  // the player pays with gems; whoever opened this collects the bag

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
  core::Connection _offeringPass;
};

// Of any other bag; the shop's may be bought here.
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

// A bag as it is packed for a tour. None: nobody packs it there.
std::optional<ShopBagsInfo> DescribeBag(const Services& services, const std::string& bagType,
                                        const std::string& tourId);

// A card of any reward. A bag's has a button that asks for what the bag may hold.
SquareCardView& GetSquareRewardInfoCard(theme::Parent parent, const Services& services,
                                        const std::string& rewardId, int32_t quantity,
                                        std::function<void(const ShopBagsInfo&)> showBag);

// What the player's league adds to a bag's coins: "Gold league: +15 %". None where it adds nothing.
std::optional<LocalizedString> GetLeaguePerk(const Services& services);

}  // namespace ui
