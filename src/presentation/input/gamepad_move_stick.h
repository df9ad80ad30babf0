#pragma once

#include "match/rules/input/i_court_view.h"

namespace presentation {

// The gamepad's left stick, which moves the player while the gamepad's cursor is suppressed.
class GamepadMoveStick final : public match::IMoveStick {
 public:
  bool SteersPlayer() const override;
  core::Vector2 Deflection() const override;
};

}  // namespace presentation
