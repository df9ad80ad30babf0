#include "presentation/ball/ball_hit_splash_visual.h"

#include "engine/core/scene_object.h"
#include "engine/render/particles.h"

namespace presentation {

void BallHitSplashVisual::PlayHit() {
  auto& particles = *GetObject().Get<render::ParticleSystem>();
  particles.Stop();  // or particles that still play wouldn't start again
  particles.Play();
}

void BallHitSplashVisual::SetSplashPosition(core::Vector3 position) { GetTransform().SetPosition(position); }

}  // namespace presentation
