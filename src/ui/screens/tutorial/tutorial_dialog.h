#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/localization/localized_string.h"

namespace ui {

class Button;
class Image;
class RectTransform;
class Text;

// A short message from the coach over the court. When the text changes, the dialog closes and opens again. A
// tap anywhere answers the dialog, which its owner then removes.
class TutorialDialogView : public CanvasView {
 public:
  using Callback = std::function<void()>;
  static TutorialDialogView& Create(const Services& services);

  void Setup(const LocalizedString& title, Callback dismissed);
  // Appears after `timeToAppear`, and accepts taps after `timeToAcceptInput`, so that the player can read it
  // first. In seconds.
  void SetupHiddenView(const LocalizedString& title, Callback dismissed, float timeToAppear,
                       float timeToAcceptInput);
  void SetNextText(const LocalizedString& next);
  void ChangeText(const LocalizedString& text);
  void SetDismissCallback(Callback callback, bool playTransition);
  void PlayEnterTransition();
  void PlayLeaveTransition(Callback ended);

 private:
  void OnDismiss();

  core::Ref<Image> _ground;
  core::Ref<Button> _button;
  core::Ref<RectTransform> _dialog;
  core::Ref<Text> _title, _prompt;
  Callback _dismissed;
};

class TutorialDialogViewController : public ViewControllerImplementation<TutorialDialogView> {
 public:
  explicit TutorialDialogViewController(const Services& services);

  void Setup(const LocalizedString& title, std::function<void()> dismissed) {
    TView().Setup(title, std::move(dismissed));
  }
  void SetNextText(const LocalizedString& next) { TView().SetNextText(next); }
  void SetDismissCallback(std::function<void()> callback, bool playTransition) {
    TView().SetDismissCallback(std::move(callback), playTransition);
  }

 protected:
  void Present() override;
  void Dismiss() override;
};

// Appears after a few seconds, so that the player first sees what it explains. Early taps are ignored.
class ScoreTutorialViewController final : public TutorialDialogViewController {
 public:
  using TutorialDialogViewController::TutorialDialogViewController;
  void Setup(const LocalizedString& dialogText, std::function<void()> dismissed);
  void ChangeCurrentText(const LocalizedString& text) { TView().ChangeText(text); }
};

// A short message that praises or warns, and blocks no touches.
class TutorialFeedbackView : public CanvasView {
 public:
  static TutorialFeedbackView& Create();
  void Setup(const LocalizedString& text);
  void Open();

 private:
  core::Ref<Text> _text;
};

class TutorialFeedbackViewController final : public ViewControllerImplementation<TutorialFeedbackView> {
 public:
  TutorialFeedbackViewController() : ViewControllerImplementation(TutorialFeedbackView::Create()) {}
  void Setup(const LocalizedString& text) { TView().Setup(text); }

 protected:
  void Present() override { TView().Open(); }
};

}  // namespace ui
