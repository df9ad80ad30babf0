#pragma once

#include "ui/screens/gacha/roulette.h"

namespace ui {

class StoryboardPresenter;
class TutorialOverlayViewController;

// The academy's tutorial: a pull without cost or prize, in which the coach explains the rows, the arrows and
// the bar. It begins when the player presses the academy's button for a single pull.
class GachaRouletteTutorialViewController : public ViewControllerImplementation<GachaRouletteView> {
 public:
  GachaRouletteTutorialViewController(const Services& services, RectTransform& singlePullButton);

  core::Event<> Finished;

  bool TryConsumeSinglePullPress();  // true if the tutorial was waiting for this press

  void Destroy() override;

 protected:
  void Present() override;

 private:
  void RequestPressStart();
  core::Task<> MockJackpotAnimation();
  core::Task<> MockMilestoneAnimation();
  core::Task<> ShowXpTutorial();
  void FinishTutorial();

  const Services _services;
  const core::Ref<RectTransform> _singlePullButton;
  core::CancelSource _leaving;
  const std::shared_ptr<GachaRouletteAnimationController> _animations;
  const std::shared_ptr<TutorialOverlayViewController> _overlay;
  core::Ref<StoryboardPresenter> _storyboard;
  bool _waitingForButtonPress = false;
};

}  // namespace ui
