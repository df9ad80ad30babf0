#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"

namespace presentation {

class ArenaAnimationVisual;

// Lights that flash up here and there in the stands.
void AddStandLights(core::Transform& arena, int32_t count, float size);

// Fog that lies before the stands and thins out upwards. Down there it hides that share of what is behind it.
void AddHeightFog(core::Transform& arena, float factor);

// Pennants on strings over the stands.
core::SceneObject& AddPennants(core::Transform& arena);

// What the arena does when whoever plays at its near end has won: confetti over the court, fireworks behind
// the stands, cameras flashing in them. In team tournaments it does so for either team.
class ArenaShow : public core::Behaviour {
 public:
  // On the same object. With the teams' colours, the first team's first: theirs are the arena's events then.
  static ArenaShow& Create(ArenaAnimationVisual& arena, std::span<const core::Color> teams = {});

 private:
  void CelebratePlayer() { Celebrate(std::nullopt); }
  void CelebrateHome() { Celebrate(_teams.front()); }
  void CelebrateOpponent() { Celebrate(_teams.back()); }
  void Celebrate(std::optional<core::Color> color);  // none: in all colours

  std::vector<core::Color> _teams;
};

}  // namespace presentation
