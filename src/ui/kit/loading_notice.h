#pragma once

#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class LoadingCircle;

// In place of what isn't there: while it loads, when there is none, or when it couldn't be had.
class LoadingNotice : public core::Behaviour {
 public:
  // All over its parent, hidden.
  static LoadingNotice& Create(theme::Parent parent, core::Color ink = core::Color::White);

  core::Event<> RetryClicked;

  void ShowLoading();
  void ShowMessage(const LocalizedString& message);  // "No friends yet"
  void ShowConnectionError();                        // with a button to try again
  void Hide() { GetObject().SetActive(false); }

 private:
  void Show(bool isLoading, const LocalizedString& message, bool canRetry);

  core::Ref<LoadingCircle> _circle;
  core::Ref<Text> _message;
  core::Ref<AnimatedButton> _retry;
};

}  // namespace ui
