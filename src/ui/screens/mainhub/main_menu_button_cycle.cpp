#include "ui/screens/mainhub/main_menu_button_cycle.h"

#include "engine/core/tween.h"
#include "engine/ui/rect_transform.h"

namespace ui {

void SlideButton(RectTransform& button, core::Vector2 from, core::Vector2 to, float seconds) {
  core::Tween::KillAll(button);
  button.SetOffset(from);
  core::Tween::Run(button, seconds, [&button, from, to](float progress) {
    button.SetOffset(LerpUnclamped(from, to, progress));
  });
}

MainMenuButtonCycle::MainMenuButtonCycle(RectTransform& button, core::Vector2 hidden,
                                         const Durations& durations, State initialState)
    : _button(&button), _hidden(hidden), _durations(durations) {
  Enter(initialState);
}

void MainMenuButtonCycle::Update(float deltaTime) {
  _currentStateTimeLeft -= deltaTime;
  if (_currentStateTimeLeft > 0) return;
  static constexpr std::array next{State::Entering, State::Hidden, State::Hiding, State::Exposed};
  static_assert(std::size(next) == core::MemberCount<State>());
  Enter(next[size_t(_currentState)]);
}

void MainMenuButtonCycle::Enter(State state) {
  _currentState = state;
  const float seconds = _currentStateTimeLeft = _durations[size_t(state)];
  if (!_button) return;
  if (state == State::Hiding) SlideButton(*_button, {}, _hidden, seconds);
  if (state == State::Entering) SlideButton(*_button, _hidden, {}, seconds);
}

}  // namespace ui
