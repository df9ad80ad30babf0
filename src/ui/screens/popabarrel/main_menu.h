/*
 * Declares the event's menu as a view and a controller on top of the shared minigame menu, which
 * calls the overridden methods. The view raises events and draws a given progression; the
 * controller decides when to draw, claims rewards and starts matches. Other screens open the menu
 * through the two free functions at the end.
 */
#pragma once

#include "metagame/model/minigames/minigame_progression.h"
#include "metagame/model/rewards/reward_origin.h"
#include "ui/screens/match/minigame_menu.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

class Bar;
class PopABarrelRewardTrackScrollView;
struct ShopBagsInfo;

// The event's own screen: the time left, the player's progress, and the button that starts a match.
class PopABarrelMainMenuView : public MinigameMenuView {
 public:
  static PopABarrelMainMenuView& Create();

  core::Event<> InfoClicked, LineupClicked;

  PopABarrelRewardTrackScrollView& RewardTrack() const { return *_rewardTrack; }
  // Can be called as often as needed: it replaces what is shown, and does nothing for a
  // progression without milestones.
  void SetupProgressionVisual(const Services& services, const metagame::MinigameProgression& progression);
  // Counts up from `progression` by `pendingXp`.
  core::Task<> PlayProgression(Services services, metagame::MinigameProgression progression,
                               int32_t pendingXp);

 private:
  core::Ref<Text> _level, _points;
  core::Ref<Bar> _progress;
  core::Ref<PopABarrelRewardTrackScrollView> _rewardTrack;
};

class PopABarrelMainMenuViewController final : public MinigameMenuViewController {
 public:
  PopABarrelMainMenuViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

 protected:
  void Back() override;
  void Enter(bool returnsToMatch) override;
  bool IsMatchRunning() const override;
  core::Task<> Rejoin() override;

 private:
  void OnPlay();
  void OnInfo();
  void OnEditLineup();
  // The event handler can't wait, so the claim runs on by itself and reports its own failure to
  // the player.
  void OnClaimClick(int32_t milestoneXP) { ClaimMilestoneRewards(milestoneXP).Forget(); }
  void OnBagClick(const ShopBagsInfo& bag);
  core::Task<> ClaimMilestoneRewards(int32_t milestoneXP);
  bool EvaluateTutorials();
  void Start();
  core::Task<> PresentPendingRewardsAndXp();
  core::Task<> PresentPendingRewards(metagame::RewardOrigin origin);
  // The cast holds because the constructor always hands a PopABarrelMainMenuView to the base
  // class.
  PopABarrelMainMenuView& TView() const {
    return static_cast<PopABarrelMainMenuView&>(MinigameMenuViewController::TView());
  }

  // Set by Enter and played again by Back.
  MusicState _musicBefore = MusicState::None;
};

// Returns null while there is no such event.
std::shared_ptr<PopABarrelMainMenuViewController> CreatePopABarrelMainMenuViewController(
    const Services& services);
core::Task<> OpenPopABarrel(core::Ref<ViewController> over, const Services& services);

}  // namespace ui
