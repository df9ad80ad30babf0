#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace ui {

class RectTransform;

ENUM(MainMenuButtonCycleState, uint8_t, Hidden, Hiding, Exposed, Entering)

// A button that slides out of its drawer and in again, for ever.
class MainMenuButtonCycle {
 public:
  using State = MainMenuButtonCycleState;
  using Durations = std::array<float, 4>;  // of each state, in seconds

  // `hidden` is the button's offset while it is out of sight.
  MainMenuButtonCycle(RectTransform& button, core::Vector2 hidden, const Durations& durations,
                      State initialState);

  void Update(float deltaTime);
  State CurrentState() const { return _currentState; }

 private:
  void Enter(State state);

  const core::Ref<RectTransform> _button;
  const core::Vector2 _hidden;
  const Durations _durations;
  State _currentState = State::Hidden;
  float _currentStateTimeLeft = 0;
};

// Slides a button from one offset to another. Any earlier movement stops.
void SlideButton(RectTransform& button, core::Vector2 from, core::Vector2 to, float seconds);

}  // namespace ui
