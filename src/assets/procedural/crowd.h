#pragma once

#include "engine/render/renderer.h"

namespace assets {

// One movement that a spectator is in: since when and how often a second it runs, and where it lies in the
// baked sheet of all movements. Read by the shader as it stands.
struct CrowdMovement {
  float start = 0, rate = 0;  // seconds of game time; rounds a second, 0: no movement
  float firstFrame = 0, frames = 0;
};

// All the people of an arena in one draw. The graphics card moves them; from outside one only says who does
// what since when.
class Crowd : public render::Renderer {
 public:
  // What they can do, in the order of match::AudienceAnimationType.
  static constexpr size_t MovementCount = 8;
  static float Duration(size_t movement);  // seconds
  static CrowdMovement Movement(size_t movement, float start);

  // Also read by the shader. A movement of their own goes before the idle one for one round, or for good.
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
