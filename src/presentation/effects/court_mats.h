#pragma once

#include "assets/factories/tour_assets.h"
#include "engine/core/behaviour.h"

namespace render {
class MeshRenderer;
}

namespace presentation {

// Mats beside the court, whose colours change as one of the arena's animations says.
class CourtMats : public core::Behaviour {
 public:
  // The arena must have at least two colours of mats.
  static CourtMats& Create(core::Transform& parent, const assets::ArenaSceneCollection& arena);

  void TriggerAnimation(int32_t index);  // after the last one comes the first; −1: no animation
  void TriggerNextAnimation() { TriggerAnimation(_animation + 1); }
  void TriggerPrevAnimation();

 protected:
  void Update() override;

 private:
  std::array<core::Color, 3> _colors;
  std::vector<assets::MatAnimation> _animations;
  int32_t _animation = 0;
  double _start = 0;
  std::array<core::Ref<render::MeshRenderer>, 2> _sides;  // left and right
};

}  // namespace presentation
