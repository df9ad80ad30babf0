#pragma once

#include "ui/screens/gacha/roulette.h"

namespace ui {

class StoryboardPresenter;
class TutorialOverlayViewController;

// The first time: a pull that costs nothing and brings nothing, in which the coach explains rows, arrows and the bar.
// The academy's own button begins it.
class GachaRouletteTutorialViewController : public ViewControllerImplementation<GachaRouletteView> {
 public:
  GachaRouletteTutorialViewController(const Services& services, RectTransform& singlePullButton);

  core::Event<> Finished;

  bool TryConsumeSinglePullPress();  // true: it has waited for that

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
