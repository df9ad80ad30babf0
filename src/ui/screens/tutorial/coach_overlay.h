#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/localization/localized_string.h"

namespace core {
class Tween;
}

namespace ui {

class Group;
class Image;
class RectTransform;
class Text;
class TextAnimator;
struct TutorialAssets;

// What the coach says.
struct CoachMessage {
  enum class Position : uint8_t { Top, Bottom };

  LocalizedString Text;  // empty: no coach, only the request for a tap
  std::optional<LocalizedString> TapText;
  Position MessagePosition = Position::Top;
  bool HidesOverlay = false;   // the screen behind isn't darkened
  bool IsFloating = false;     // can't be tapped away, and blocks no touches
  bool StaysAfterTap = false;  // until the screen below closes
  bool CanRecover = false;     // offers a way back to an earlier account, if operators want it
};

// Lets the words "Tap to continue" shrink and grow back, like a pressed button.
core::Tween& PressPrompt(core::Transform& prompt);

// The coach over a darkened screen. A first tap shows the whole text at once, the next one goes on.
class CoachOverlayView : public CanvasView {
 public:
  static CoachOverlayView& Create();

  core::Event<> OnOverlayClick, SkipClicked;

  void SetupCoach(const Services& services, const TutorialAssets& assets);
  void SetupMessage(const CoachMessage& message);
  void ShowSkipButton();
  void AnimateShowText();
  void AnimateTapToContinueTransition(std::function<void()> callback);
  RectTransform& FreeArea() const { return *_free; }  // the screen's safe area

 private:
  void HandleOverlayClick();
  void AnimateTapToContinue();

  core::Ref<core::SceneObject> _overlay, _coach, _messageBox;
  core::Ref<Image> _overlayImage;
  core::Ref<RectTransform> _free, _place, _portrait, _nameplate;
  core::Ref<ui::Text> _message, _coachName, _tapToContinueText;
  core::Ref<TextAnimator> _textAnimator;
  core::Ref<Group> _tapToContinue;
};

// Closes by itself after two taps.
class CoachOverlayViewController : public ViewControllerImplementation<CoachOverlayView> {
 public:
  CoachOverlayViewController(const Services& services, const CoachMessage& message);

  core::Event<> Dismissed;  // by the player

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void ExecuteDismiss();

  const bool _waitsForTap, _staysAfterTap;
  bool _isLeaving = false;
};

// The first words that a new player hears. If operators allow it, the player may skip all lessons.
class CoachOverlayIntroViewController final : public CoachOverlayViewController {
 public:
  CoachOverlayIntroViewController(const Services& services, const CoachMessage& message, bool canSkip);

 protected:
  void Present() override;

 private:
  void OnSkip();
  core::Task<> SkipOnboarding();

  const Services _services;
};

std::shared_ptr<CoachOverlayViewController> CreateCoachOverlayViewController(const Services& services,
                                                                             const CoachMessage& message);

}  // namespace ui
