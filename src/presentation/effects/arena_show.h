#pragma once

#include "engine/core/behaviour.h"

namespace presentation {

class ArenaAnimationVisual;

// What the arena does when whoever plays at its near end has won: confetti over the court, fireworks behind
// the stands, cameras flashing in them.
class ArenaShow : public core::Behaviour {
 public:
  static ArenaShow& Create(ArenaAnimationVisual& arena);  // on the same object

 private:
  void Celebrate();
};

}  // namespace presentation
