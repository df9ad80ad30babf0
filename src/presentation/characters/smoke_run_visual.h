#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/vector.h"

namespace assets {
struct RunSmokes;
}

namespace presentation {

// Dust from a running foot.
class SmokeRunVisual : public core::Behaviour {
 public:
  static SmokeRunVisual& Create(core::Color dust, core::Transform& toe);
  void ToggleParticles(bool enabled);  // dust in the air settles by itself
};

// The dust of one foot: it looks different beside the court.
class CourtTerrainSmokes {
 public:
  static std::shared_ptr<CourtTerrainSmokes> Create(const assets::RunSmokes& ofTour, core::Transform& toe);
  CourtTerrainSmokes(core::Ref<SmokeRunVisual> insideCourt, core::Ref<SmokeRunVisual> outsideCourt)
      : _insideCourt(insideCourt), _outsideCourt(outsideCourt) {}

  void ToggleParticles(bool insideActive, bool outsideActive) const;
  core::Vector2 GetPosition() const;  // on the ground, x and z

 private:
  core::Ref<SmokeRunVisual> _insideCourt, _outsideCourt;
};

}  // namespace presentation
