#pragma once

#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class LoadingCircle;

// Stands in for content that is loading, empty or couldn't be loaded.
class LoadingNotice : public core::Behaviour {
 public:
  // Creates a hidden notice that fills `parent`.
  static LoadingNotice& Create(theme::Parent parent, core::Color ink = core::Color::White);

  core::Event<> RetryClicked;

  void ShowLoading();
  void ShowMessage(const LocalizedString& message);  // "No friends yet"
  // With a button to try again.
  void ShowConnectionError(std::string_view textKey = "build_connection_error_message");
  void Hide() { GetObject().SetActive(false); }

 private:
  void Show(bool isLoading, const LocalizedString& message, bool canRetry);

  core::Ref<LoadingCircle> _circle;
  core::Ref<Text> _message;
  core::Ref<AnimatedButton> _retry;
};

}  // namespace ui
