#pragma once

#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "metagame/model/rewards/reward_origin.h"
#include "ui/framework/client_services.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/events/event_menu.h"
#include "ui/sound/metagame_audio_collection.h"

namespace metagame {
class MetagamePopABarrelCache;
}

namespace ui {

class AnimatedButton;
class Bar;
class DateCountdown;
class IWalletViewController;
class PopABarrelRewardTrackScrollView;
class PurchaseLoadingModal;
class RewardHandler;
struct ShopBagsInfo;

// The event's own screen: how long it goes on, how far the player is, and the way into a match.
class PopABarrelMainMenuView : public ScreenView {
 public:
  static PopABarrelMainMenuView& Create();

  core::Event<> InfoClicked, TicketsClicked, LineupClicked, PlayClicked;

  PopABarrelRewardTrackScrollView& RewardTrack() const { return *_rewardTrack; }
  void SetTimer(int64_t timeToEnd);
  void SetEntryTokenCostQuantity(int32_t tickets);
  void SetPlayerTokenQuantity(int32_t tickets);
  void SetTicketsOnSale(bool areOnSale);
  void ShowLoading();
  void HideLoading();

  void SetupProgressionVisual(const Services& services, const metagame::MinigameProgression& progression);
  // Counts up to what it shows in the end.
  core::Task<> PlayProgression(Services services, metagame::MinigameProgression progression,
                               int32_t pendingXp);

 private:
  core::Ref<DateCountdown> _countdown;
  core::Ref<Text> _level, _points, _tickets, _cost;
  core::Ref<Bar> _progress;
  core::Ref<AnimatedButton> _ticketsButton;
  core::Ref<core::SceneObject> _plus;
  core::Ref<PopABarrelRewardTrackScrollView> _rewardTrack;
  core::Ref<PurchaseLoadingModal> _loadingModal;
};

class PopABarrelMainMenuViewController final : public ScreenViewController<PopABarrelMainMenuView>,
                                               public IEventMenuViewController {
 public:
  PopABarrelMainMenuViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

  void Destroy() override;

 protected:
  void Present() override;
  void Dismiss() override { _observing.clear(); }
  void Back() override;

 private:
  void OnPlay();
  void OnInfo();
  void OpenBuyTicket();
  void OnEditLineup();
  void OnClaimClick(int32_t milestoneXP) { ClaimMilestoneRewards(milestoneXP).Forget(); }
  void OnBagClick(const ShopBagsInfo& bag);
  core::Task<> ClaimMilestoneRewards(int32_t milestoneXP);
  bool EvaluateTutorials();
  void Start() { StartMatch().Forget(); }
  core::Task<> StartMatch();
  core::Task<> PresentPendingRewardsAndXp();
  core::Task<> PresentPendingRewards(metagame::RewardOrigin origin);
  core::Task<> UpdateEventTimerAsync();
  void ShowTickets();
  int32_t TicketCount() const;
  metagame::MetagamePopABarrelCache& Event() const;

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::shared_ptr<RewardHandler> _rewards;
  std::vector<core::Connection> _observing;
  core::CancelSource _closing;
  bool _hasEntered = false, _isBusy = false;
  MusicState _musicBefore = MusicState::None;
};

// Null while there is no such event.
std::shared_ptr<PopABarrelMainMenuViewController> CreatePopABarrelMainMenuViewController(
    const Services& services);
core::Task<> OpenPopABarrel(core::Ref<ViewController> over, const Services& services);

}  // namespace ui
