#pragma once

#include "engine/core/behaviour.h"
#include "ui/screens/tutorial/tutorial_overlay.h"

namespace ui {

class AnimatedButton;
class FxActionPlayer;
class Group;
class Text;
struct TutorialAssets;

// A short message from the coach beside its subject, with a tip that points there.
class CoachDialogView : public core::Behaviour {
 public:
  static CoachDialogView& Create(core::Transform& parent, const TutorialAssets& coach);

  core::Event<> CloseClicked;

  void Show(const LocalizedString& message, bool canClose);
  void Hide();
  // Places the dialog inside the screen, on the side of the target where no hand is. If there is no room, the
  // dialog stands beyond the hand.
  void Setup(const RectTransform& target, core::Vector2 offset,
             TutorialOverlayConfig::DialogAnchorType anchor, const core::Rect& hand);

 private:
  core::Ref<Image> _messageBox, _tip;
  core::Ref<Text> _message;
  core::Ref<AnimatedButton> _closeButton;
  core::Ref<RectTransform> _roomForClose;  // beside the message
  core::Ref<Group> _group;
  core::Ref<FxActionPlayer> _transitions;
};

}  // namespace ui
