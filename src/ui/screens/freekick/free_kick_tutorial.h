#pragma once

#include "engine/core/task.h"
#include "modes/free_kick/free_kick_tutorial.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view.h"

namespace modes {
class ScoreMarkersView;
}

namespace ui {

class Group;
class ViewController;

// Explains free kick over the match: the coach, a counter of balls, a hand that shows how to swipe, and a
// button that skips the tutorial.
class FreeKickTutorialView final : public RegularView, public modes::IFreeKickTutorialView {
 public:
  static FreeKickTutorialView& Create(const Services& services, ViewController& screen);

  void ShowCoachMessage(std::string_view localizationKey) override;
  void ShowBallCounter(int32_t totalBalls, int32_t filledBalls) override;
  void SetBallsResolved(int32_t resolved) override;
  void SetBallCounterShown(bool isShown) override;
  void ShowHandDemo(bool show) override;
  bool ConsumeContinueTap() override { return std::exchange(_continueTapped, false); }
  bool ConsumeSkip() override { return std::exchange(_skipRequested, false); }
  void Dispose() override;

 protected:
  void OnDestroy() override;

 private:
  void OnSkip() { AskToSkip().Forget(); }
  core::Task<> AskToSkip();

  Services _services;
  core::Ref<ViewController> _screen;
  core::Ref<modes::ScoreMarkersView> _scoreMarkerGroup;
  core::Ref<Group> _swipeHelper;
  core::Ref<core::SceneObject> _skipButton;  // over whatever the coach shows
  bool _skipRequested = false, _continueTapped = false, _handDemoShown = false;
  int32_t _lastCounterValue = 0;
};

}  // namespace ui
