#pragma once

#include "engine/core/behaviour.h"

namespace presentation {

class ArenaAnimationVisual;

// Lights that flash up here and there in the stands.
void AddStandLights(core::Transform& arena, int32_t count, float size);

// Pennants on strings over the stands.
core::SceneObject& AddPennants(core::Transform& arena);

// What the arena does when whoever plays at its near end has won: confetti over the court, fireworks behind
// the stands, cameras flashing in them.
class ArenaShow : public core::Behaviour {
 public:
  static ArenaShow& Create(ArenaAnimationVisual& arena);  // on the same object

 private:
  void Celebrate();
};

}  // namespace presentation
