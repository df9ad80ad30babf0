#pragma once

#include "metagame/model/player/lifetime_events.h"
#include "metagame/model/rewards/pack_reward.h"
#include "ui/screens/tower/popups.h"
#include "ui/screens/tower/tower_view.h"

namespace ui {

class IWalletViewController;
class StoryboardPresenter;

// What each player sees once.
inline constexpr std::string_view kTowerOfFortuneTutorial = "TowerOfFortuneTutorial",
                                  kTowerOfFortuneIntroVideo = "TowerOfFortuneIntroVideo",
                                  kTowerOfFortuneOutroVideo = "TowerOfFortuneOutroVideo";
metagame::MetagameLifetimeEvents TowerOfFortuneMemory(const Services& services);

// A run in the tower, from the first can to the loot. New players are told how it works.
class TowerOfFortuneViewController final : public ScreenViewController<TowerOfFortuneView> {
 public:
  TowerOfFortuneViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

  core::Event<> Closed;
  const metagame::ClaimedReward& Won() const { return _won; }  // credited already

  void Destroy() override;

 protected:
  void Present() override;
  void Back() override;

 private:
  metagame::TowerOfFortuneProvider& Tower() const;
  core::Task<> Begin();
  void StartTutorial();
  core::Task<> ShowFloor(std::optional<int32_t> next);  // none: stays on this floor

  core::Task<> OpenFloor();
  void EnableCards();  // lets the player open one of them
  void OnCardClick(int card);
  core::Task<> PickCard(int card);
  void OnCardsOpened(const std::vector<metagame::TowerOfFortuneReward>& cards);

  template <class Popup>
  core::Task<TowerOfFortuneChoice> Ask(Popup& view);
  core::Task<> DisplayBomb();
  core::Task<> Continue();
  core::Task<> ContinueWithAds();
  void OnContinued(metagame::ContinueTowerOfFortuneStatus status,
                   const metagame::TowerOfFortuneCurrency& cost, int32_t continues);

  core::Task<> LeaveOrStay();
  core::Task<> Leave();
  core::Task<> DisplayFinalFloorReached();
  core::Task<> GiveUp();
  void OnInfoClick();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  metagame::MetagameLifetimeEvents _memory;
  core::Ref<StoryboardPresenter> _guide;
  metagame::ClaimedReward _won;
  bool _hasEntered = false, _hasClosed = false;
  bool _isBusy = true;  // during requests and animations
};

std::shared_ptr<TowerOfFortuneViewController> CreateTowerOfFortuneViewController(const Services& services);

}  // namespace ui
