#pragma once

#include "engine/core/event.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;

// Asks for another match, for as long as its clock runs.
class RematchButton : public core::Behaviour {
 public:
  static RematchButton& Create(theme::Parent parent);

  core::Event<> Clicked, TimerFinished;

  void SetupTimer(float seconds);
  void StartCountdown();
  void SetActive(bool isActive, bool saysWhyNot = false);  // `saysWhyNot`: clickable though inactive
  void Hide();                                             // fades
  void Return();                                           // shows the button again, with the whole time left

 private:
  void ShowTimer();

  core::Ref<AnimatedButton> _button;
  core::Ref<Image> _clock;
  core::Ref<Text> _timerText;
  float _time = 0, _timer = 0;  // in seconds: the whole countdown, and what is left of it
};

// What a player says about a rematch, over the button on their side.
class MessageBalloon : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{490, 92};
  static MessageBalloon& Create(theme::Parent parent);  // hidden

  void Show(const LocalizedString& message);
};

}  // namespace ui
