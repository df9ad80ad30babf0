/*
 * Makes the dust that a running foot raises, from particle systems hung on the toe.
 * CourtTerrainSmokes::Create builds up to two SmokeRunVisuals, one for inside and one for outside
 * the court, in the colours that the tour gives. They start idle and emit once ToggleParticles
 * switches them on.
 */
#include "presentation/characters/smoke_run_visual.h"

#include "assets/factories/tour_assets.h"
#include "engine/core/scene_object.h"
#include "engine/render/particles.h"

namespace presentation {

SmokeRunVisual& SmokeRunVisual::Create(core::Color dust, core::Transform& toe) {
  core::SceneObject& object = core::SceneObject::Create("RunSmoke", &toe);
  auto& puffs = object.Add<render::ParticleSystem>();
  // No dust rises until ToggleParticles sets this same flag.
  puffs.emits = false;
  puffs.rate = 14;
  puffs.lifetime = {0.25f, 0.45f};
  puffs.speed = {0.1f, 0.4f};
  puffs.size = {0.08f, 0.16f};
  // Puffs grow along this curve while the gradient below takes their alpha from 1 to 0, so they
  // thin out instead of vanishing at once.
  puffs.sizeOverLife = core::Curve::Linear({{0, 0.5f}, {1, 1.6f}});
  puffs.color = dust.WithAlpha(0.35f);
  puffs.otherColor = dust.WithAlpha(0.2f);
  puffs.colorOverLife = core::Gradient({{0, core::Color::White}}, {{0, 1}, {1, 0}});
  puffs.shape = render::ParticleSettings::Shape::Sphere;
  puffs.radius = 0.05f;
  return object.Add<SmokeRunVisual>();
}

void SmokeRunVisual::ToggleParticles(bool enabled) {
  // Needs a ParticleSystem on the same object, where Create puts it.
  GetObject().Get<render::ParticleSystem>()->emits = enabled;
}

std::shared_ptr<CourtTerrainSmokes> CourtTerrainSmokes::Create(const assets::RunSmokes& ofTour,
                                                               core::Transform& toe) {
  const auto create = [&toe](const std::optional<core::Color>& dust) {
    // A tour without a colour for one side gets no visual there, so the methods below test both
    // pointers.
    return dust ? &SmokeRunVisual::Create(*dust, toe) : nullptr;
  };
  return std::make_shared<CourtTerrainSmokes>(create(ofTour.InsideCourt), create(ofTour.OutsideCourt));
}

void CourtTerrainSmokes::ToggleParticles(bool insideActive, bool outsideActive) const {
  if (_insideCourt) _insideCourt->ToggleParticles(insideActive);
  if (_outsideCourt) _outsideCourt->ToggleParticles(outsideActive);
}

core::Vector2 CourtTerrainSmokes::GetPosition() const {
  // Both visuals hang on the same toe, so either can tell the place.
  const SmokeRunVisual* smoke = _insideCourt ? _insideCourt.Get() : _outsideCourt.Get();
  if (!smoke) return {};
  const core::Vector3 place = smoke->GetTransform().Position();
  return {place.x, place.z};
}

}  // namespace presentation
