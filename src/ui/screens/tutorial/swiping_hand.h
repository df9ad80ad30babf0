#pragma once

#include "engine/core/behaviour.h"
#include "ui/theme/widgets.h"

namespace core {
class Tween;
}

namespace ui {

// A hand that swipes upwards, again and again. It stands at the lower end of its way.
class SwipingHand : public core::Behaviour {
 public:
  // As long as a good swipe is, on phones. A longer one brings most balls behind the baseline.
  static constexpr float Way = 570;
  static constexpr float Round = 1.6f;  // seconds from one swipe to the next

  static SwipingHand& Create(theme::Parent parent);
  // A small one that waits beyond the screen's right edge until it slides in.
  static SwipingHand& CreateBeside(core::Transform& screen);
  core::Tween& Slide(bool isShown);

 protected:
  void Update() override;

 private:
  core::Ref<RectTransform> _hand, _trail;
  float _time = 0;
};

}  // namespace ui
