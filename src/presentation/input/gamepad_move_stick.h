#pragma once

#include "match/rules/input/i_court_view.h"

namespace presentation {

// The gamepad's left stick, while a match has it and no cursor.
class GamepadMoveStick final : public match::IMoveStick {
 public:
  bool SteersPlayer() const override;
  core::Vector2 Deflection() const override;
};

}  // namespace presentation
