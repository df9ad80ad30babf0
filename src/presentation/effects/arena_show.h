#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"

namespace presentation {

class ArenaAnimationVisual;

// Lights that flash up here and there in the stands.
void AddStandLights(core::Transform& arena, int32_t count, float size);

// Adds fog before the stands, which thins out upwards. Near the ground it hides the share `factor` of what is
// behind it.
void AddHeightFog(core::Transform& arena, float factor);

// Pennants on strings over the stands.
core::SceneObject& AddPennants(core::Transform& arena);

// What the arena does when the player at its near end has won: confetti over the court, fireworks behind the
// stands, cameras flashing in them. In team tournaments it does so for either team.
class ArenaShow : public core::Behaviour {
 public:
  // Adds the show to `arena`'s object. In team events, `teams` has both teams' colours, the first team's
  // first.
  static ArenaShow& Create(ArenaAnimationVisual& arena, std::span<const core::Color> teams = {});

 private:
  void CelebratePlayer() { Celebrate(std::nullopt); }
  void CelebrateHome() { Celebrate(_teams.front()); }
  void CelebrateOpponent() { Celebrate(_teams.back()); }
  void Celebrate(std::optional<core::Color> color);  // none: in all colours

  std::vector<core::Color> _teams;
};

}  // namespace presentation
