#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/localization/localized_string.h"

namespace ui {

class Button;
class Image;
class RectTransform;
class Text;

// The coach's few words over the court, which may change: the dialog closes and opens with the next ones. A tap anywhere
// answers it; whoever shows it then takes it away.
class TutorialDialogView : public CanvasView {
 public:
  using Callback = std::function<void()>;
  static TutorialDialogView& Create(const Services& services);

  void Setup(const LocalizedString& title, Callback dismissed);
  // Nothing shows until it is time, and no tap answers it before the player could read it. Times are seconds.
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

// Comes once the player has seen what it is about, and stays long enough to be read.
class ScoreTutorialViewController final : public TutorialDialogViewController {
 public:
  using TutorialDialogViewController::TutorialDialogViewController;
  void Setup(const LocalizedString& dialogText, std::function<void()> dismissed);
  void ChangeCurrentText(const LocalizedString& text) { TView().ChangeText(text); }
};

// A few words that praise or warn, in nobody's way.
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
