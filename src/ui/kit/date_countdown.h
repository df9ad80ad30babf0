#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"

namespace ui {

class Image;
class Text;
struct LocalizedString;

// A clock icon whose hand moves on a quarter turn at a time.
class AnimatedClock : public core::Behaviour {
 public:
  CLONEABLE(AnimatedClock)
  static AnimatedClock& Create(core::Transform& parent, float size = 50, bool hasShadow = false);

  void SetColor(core::Color color);  // of all but the hand's shadow

 protected:
  void Update() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  core::Ref<Image> _clockImage, _pointerImage, _pointerShadow;
  float _elapsed = 0;
};

// "Ends in ◷ 2d 4h". The time doesn't count down by itself: the owner sets it whenever it changes.
class DateCountdown : public core::Behaviour {
 public:
  CLONEABLE(DateCountdown)
  static DateCountdown& Create(core::Transform& parent, float size = 36);

  void SetLabel(const LocalizedString& label);
  void SetRemainingTime(int64_t seconds);
  void SetFullRemainingTime(int64_t seconds);  // all units down to seconds, even above one day
  void SetRemainingDays(int64_t seconds);      // from one day on, only whole days
  void SetForegroundColor(core::Color color);
  void SetTimerActive(bool active);  // shows or hides clock and time; the label stays

 protected:
  void OnCloned(const core::Copies& copies) override;

 private:
  core::Ref<Text> _labelText, _remainingTime;
  core::Ref<AnimatedClock> _animatedClock;
};

}  // namespace ui
