/*
 * Turns presses and releases into one pair of callbacks for each hold and measures how long it
 * lasted.
 */
#include "presentation/hud/hold_to_reveal_handler.h"

#include "engine/core/time.h"

namespace presentation {

HoldToRevealHandler::HoldToRevealHandler() : _now([] { return float(core::Time::UnscaledNow()); }) {}

void HoldToRevealHandler::Setup(std::function<void()> onPress, std::function<void(float)> onRelease,
                                Clock now) {
  _onPress = std::move(onPress);
  _onRelease = std::move(onRelease);
  if (now) _now = std::move(now);
}

void HoldToRevealHandler::Press() {
  // A second press during a hold must not restart the time.
  if (std::exchange(_pressed, true)) return;
  _pressTime = _now();
  if (_onPress) _onPress();
}

void HoldToRevealHandler::Release() {
  if (!std::exchange(_pressed, false)) return;
  // Setup may change the clock during a hold, so a negative time becomes 0.
  const float held = std::max(0.f, _now() - _pressTime);
  if (_onRelease) _onRelease(held);
}

}  // namespace presentation
