#pragma once

#include "ui/framework/view.h"
#include "ui/screens/season/reward_track_view.h"

namespace ui {

class AnimatedButton;
class BattlePassProgressBarView;
struct BattlePassState;

// The pass of a free kick event: the score, the way to the next prize, and all prizes.
class FreeKickPassPanelView : public RegularView {
 public:
  static FreeKickPassPanelView& Create(core::Transform& parent);  // fills the parent

  core::Event<> BuyPassClicked;

  RewardTrackTabItemView& RewardTrack() const { return *_rewardTrack; }
  BattlePassProgressBarView& ProgressBar() const { return *_progressBar; }

  void ApplyAssets(const SeasonAssets& look);
  void SetProgress(int32_t score, int32_t finalScore);
  void SetOnSale(bool isOnSale);

 private:
  core::Ref<Image> _strip, _ground;
  core::Ref<Text> _progressLabel;
  core::Ref<RewardTrackTabItemView> _rewardTrack;
  core::Ref<BattlePassProgressBarView> _progressBar;
  core::Ref<AnimatedButton> _buyPassButton;
};

}  // namespace ui
