/*
 * Moves virtual cameras through positionCorrection alone, so an offset lasts no longer than the
 * state that Advance builds. The confiner acts at the Aim stage and the impulse listener later, at
 * Noise, so a shake can push a confined camera out of its box. Sources and listeners share one
 * static list: sources add impulses and clear out old ones, listeners just read them.
 */
#include "engine/render/rig/camera_corrections.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace render {

using core::Vector3;

namespace {

struct Impulse {
  Vector3 place, push;
  float seconds, swings, radius;
  double begin;
};
std::vector<Impulse>& Impulses() {
  static std::vector<Impulse> impulses;
  return impulses;
}

}  // namespace

Vector3 CameraVolume::Nearest(Vector3 point) const {
  return GetTransform().ToWorld(box.ClosestPoint(GetTransform().ToLocal(point)));
}

void CameraConfiner::OnCloned(const core::Copies& copies) { copies.Follow(volume); }

void CameraConfiner::Correct(VirtualCamera&, CameraStage stage, CameraState& state, float) {
  if (stage != CameraStage::Aim || !volume) return;
  state.positionCorrection += volume->Nearest(state.FinalPosition()) - state.FinalPosition();
}

void ImpulseSource::GenerateImpulseAt(Vector3 position, Vector3 velocity) const {
  auto& all = Impulses();
  const double now = core::Time::Now();
  // Old impulses are dropped when a new one arrives. Those that begin after now go too, in case
  // the clock was set back.
  std::erase_if(all, [&](const Impulse& one) { return now > one.begin + one.seconds || now < one.begin; });
  all.push_back(
      {position, velocity * (amplitudeGain * metres), std::max(seconds, 1e-3f), swings, radius, now});
}

void ImpulseListener::Correct(VirtualCamera&, CameraStage stage, CameraState& state, float) {
  if (stage != CameraStage::Noise) return;
  const Vector3 place = state.FinalPosition();
  for (const Impulse& impulse : Impulses()) {
    const float t = float(core::Time::Now() - impulse.begin) / impulse.seconds;
    if (t < 0 || t >= 1) continue;
    const float beyond = Distance(place, impulse.place) - impulse.radius;
    // Full strength inside the radius, then a linear fade: with radius 100 and a distance of 150,
    // beyond is 50 and half the push is left.
    const float left = core::Clamp01(1 - beyond / std::max(impulse.radius, 1e-3f));
    state.positionCorrection +=
        impulse.push * (std::sin(t * impulse.swings * 2 * core::kPi) * (1 - t) * (1 - t) * left * gain);
  }
}

}  // namespace render
