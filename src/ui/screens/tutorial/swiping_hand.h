#pragma once

#include "engine/core/behaviour.h"
#include "ui/theme/widgets.h"

namespace core {
class Tween;
}

namespace ui {

// A hand that swipes upwards, again and again. Its position is the lower end of the swipe.
class SwipingHand : public core::Behaviour {
 public:
  // The length of a good swipe on phones. Longer swipes bring most balls behind the baseline.
  static constexpr float SwipeLength = 570;
  static constexpr float Round = 1.6f;  // seconds from one swipe to the next

  static SwipingHand& Create(theme::Parent parent);
  // Creates a small hand, which waits beyond the screen's right edge until it slides in. In wide windows it
  // stands as close to the court as on a tablet.
  static SwipingHand& CreateBeside(core::Transform& screen);
  core::Tween& Slide(bool isShown);

 protected:
  void Update() override;

 private:
  core::Ref<RectTransform> _hand, _trail, _aside;  // `_aside`: where a hand from CreateBeside stands
  float _shown = 0;                                // how far that hand has slid in, from 0 to 1
  float _time = 0;
};

}  // namespace ui
