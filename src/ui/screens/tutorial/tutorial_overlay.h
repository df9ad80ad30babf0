#pragma once

#include "engine/ui/rect_transform.h"
#include "engine/ui/surface.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/colors.h"

namespace ui {

class AnimatedButton;
class CoachDialogView;
class Image;
class ShapeMask;

// What an overlay shows. Parts without a value are left out.
struct TutorialOverlayConfig {
  enum class HandState : uint8_t { Pointing, Tapping, None };
  enum class DialogAnchorType : uint8_t { Left, Center, Right, None };  // the side with the tip

  core::Ref<RectTransform> Target, SubTarget;  // the hand points at the first; both stay bright
  bool IsHighlighted = true;                   // false: nothing gets dark
  bool BlocksBackground = false;               // only what is bright can be touched
  ui::Fill Shade = theme::Shade;               // over everything else
  HandState Hand = HandState::Pointing;

  LocalizedString Message;
  core::Ref<RectTransform> MessagePosition;  // none: at the target
  core::Vector2 MessageOffset;
  DialogAnchorType MessageAnchor = DialogAnchorType::Center;

  std::function<void()> OnTap;    // anywhere but on what is bright, which is pressed as always
  std::function<void()> OnClose;  // of the message
};

// Points at something on another screen, which stays alive: the target may move, and is pressed as always.
class TutorialOverlayView : public CanvasView {
 public:
  static TutorialOverlayView& Create(const Services& services);

  // Asked in each frame. While it returns true for a target, the target counts as invisible.
  std::function<bool(const RectTransform& target)> IsCovered;

  void Display(const TutorialOverlayConfig& config);
  void Hide();

  void AddAsSubview(View* parentView, RelativeViewPlacement placement, float depthOffset) override;

 protected:
  void LateUpdate() override;

 private:
  struct Hole {
    core::Ref<Image> shape;
    core::Ref<ShapeMask> mask;
  };
  struct Touch {
    core::Vector2 place;        // of the fingertip
    core::Vector2 side{1, -1};  // the direction from the fingertip to the hand
    float lean = 35;            // of the finger, in degrees
    core::Rect Area() const;    // covered by the hand
  };
  static Touch TouchOf(const RectTransform& target);

  bool CanSee(const RectTransform& target) const;
  bool HasSettled(const RectTransform& target);
  void MoveHand(const Touch& touch);
  float Pressure() const;  // of a tapping finger, 0 to 1
  void Follow(const Hole& hole, const RectTransform* target);
  void OnTapToContinue();
  void OnClose();

  TutorialOverlayConfig _config;
  bool _isShown = false, _isTalking = false;
  std::optional<core::Vector2> _lastPlace;  // the target's place in the last frame, until it rests
  int _framesAtRest = 0;
  float _darkness = 0;

  std::array<Hole, 2> _holes;
  core::Ref<Image> _highlightMask, _handImage;
  core::Ref<RectTransform> _hand;
  core::Ref<AnimatedButton> _tapToContinueButton;
  core::Ref<CoachDialogView> _coachDialog;
};

// If the overlay is attached to a screen, it makes way for whatever opens over its target, such as a friend's
// challenge, and comes back afterwards.
class TutorialOverlayViewController : public ViewControllerImplementation<TutorialOverlayView> {
 public:
  explicit TutorialOverlayViewController(TutorialOverlayView& view);
  void Display(const TutorialOverlayConfig& config) { TView().Display(config); }
  void Hide() { TView().Hide(); }

 private:
  bool IsCovered(const RectTransform& target) const;
};

std::shared_ptr<TutorialOverlayViewController> CreateTutorialOverlayViewController(const Services& services);

}  // namespace ui
