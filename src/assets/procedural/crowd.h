#pragma once

#include "engine/render/renderer.h"

namespace assets {

// A spectator's movement: when it started, how fast it runs, and where it is in the baked sheet of all
// movements. The shader reads this struct as it is.
struct CrowdMovement {
  float start = 0, rate = 0;  // seconds of game time; rounds a second, 0: no movement
  float firstFrame = 0, frames = 0;
};

// All people of an arena in one draw call. The graphics card animates them; callers only set who makes which
// movement since when.
class Crowd : public render::Renderer {
 public:
  // What they can do, in the order of match::AudienceAnimationType.
  static constexpr size_t MovementCount = 8;
  static float Duration(size_t movement);  // seconds
  static CrowdMovement Movement(size_t movement, float start);

  // Also read by the shader. `own` replaces `idle` for one round or, if ownLoops is 1, until it changes.
  struct Spectator {
    core::Vector3 place;
    CrowdMovement idle, own;
    float ownLoops = 0;
    std::array<uint8_t, 4> shirt, skin, hair;
    core::Color light = core::Color::White;
  };

  Crowd() { castShadows = false; }
  CLONEABLE(Crowd)

  const std::vector<Spectator>& Spectators() const { return _spectators; }
  std::vector<Spectator>& Spectators() { return _spectators; }
  void Seat(std::vector<Spectator> spectators);

  core::Bounds WorldBounds() const override;
  void Draw(render::Recorder& recorder) const override;

 private:
  std::vector<Spectator> _spectators;
  core::Bounds _bounds;
  mutable render::Values _world;
};

}  // namespace assets
