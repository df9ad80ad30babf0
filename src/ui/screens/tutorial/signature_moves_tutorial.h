#pragma once

#include "engine/core/ref.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class LineupView;
class SignatureMoveShardsProgressViewController;
class StoryboardPresenter;

// Once players have a signature move, shows them where the lineup has it, and what it is good for.
class SignatureMovesTutorial {
 public:
  explicit SignatureMovesTutorial(const HubRef& hub) : _hub(hub) {}
  ~SignatureMovesTutorial() { Dismiss(); }

  bool HasToShowTutorial() const;
  void PresentTutorial(const LineupView& lineup);  // from the start
  bool IsPointing() const { return _isPointing; }  // at the lineup's button for the move
  void OnClickPresentSignatureMoves(SignatureMoveShardsProgressViewController& progress);
  void Dismiss();

 private:
  void PresentClickOnSignatureMoveOverlay(const LineupView& lineup);

  const HubRef _hub;
  core::Ref<StoryboardPresenter> _storyboard;
  bool _isPointing = false;
};

}  // namespace ui
