/*
 * Drives a particle system by hand: once the time gathered exceeds the interval set by the upper
 * end of its rate, it moves the emitter to each point in turn, emits one particle there and puts
 * the emitter back.
 */
#include "presentation/effects/emission_points.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/particles.h"

namespace presentation {

void ParticleSystemEmissionPoints::Awake() {
  if (auto* const emitter = GetObject().Get<render::ParticleSystem>()) emitter->emits = false;
}

void ParticleSystemEmissionPoints::Update() {
  auto* const emitter = GetObject().Get<render::ParticleSystem>();
  if (!emitter || !emitter->IsRunning() || emitter->rate.to <= 0) return;
  _time += core::Time::Delta();
  const float apart = 1 / emitter->rate.to;
  if (_time <= apart) return;
  // Keeps only the remainder, so a long frame gives one burst, not several: at rate 10, 0.25 s
  // gathered leaves 0.05 s.
  _time = std::fmod(_time, apart);
  std::vector<core::Vector3> places;  // in world space, as moving the emitter may move its points
  for (const auto& point : points)
    if (point) places.push_back(point->Position());
  core::Transform& emitting = GetTransform();
  const core::Vector3 own = emitting.Position();
  for (const core::Vector3 place : places) {
    emitting.SetPosition(place);
    emitter->Emit(1);
  }
  emitting.SetPosition(own);
}

}  // namespace presentation
