#pragma once

#include "engine/core/ref.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class LineupView;
class StoryboardPresenter;

// Once players have seen the popup about level caps, shows them where the lineup has its stats under a cap.
class LineupLevelCapTutorial {
 public:
  explicit LineupLevelCapTutorial(const HubRef& hub) : _hub(hub) {}
  ~LineupLevelCapTutorial() { Dismiss(); }

  bool HasToShowLevelCapTutorial() const;
  void PresentTutorial(const LineupView& lineup);  // from the start
  void FinishTutorial();                           // the player has found it, and isn't shown it again
  void Dismiss();

 private:
  void ShowTutorialOverlay(const LineupView& lineup);

  const HubRef _hub;
  core::Ref<StoryboardPresenter> _storyboard;
};

}  // namespace ui
