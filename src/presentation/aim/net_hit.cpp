/*
 * Shoots a fan of fading rays from the point given to SetHit. Awake creates the lines once, SetHit
 * starts the clock, and Update moves the rays until the time is up, then hides the object and lets
 * the next hit in.
 */
#include "presentation/aim/net_hit.h"

#include "engine/core/scene_object.h"
#include "engine/core/shared_random.h"
#include "engine/core/time.h"
#include "engine/render/effects.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

namespace {
constexpr int kRays = 9;
constexpr float kAnimTime = 0.4f, kAnimMoveDistance = 4;
}  // namespace

NetHit& GameplayAssetsFactory::CreateNetHitVisual() const {
  auto& hit = core::SceneObject::Create("NetHit").Add<NetHit>();
  hit.GetObject().SetActive(false);
  return hit;
}

void NetHit::Awake() {
  for (int i = 0; i < kRays; ++i) {
    // Nine rays cover the half circle in steps of 22.5 degrees, with ray 4 pointing straight up,
    // give or take 0.05 radians so that the fan looks uneven.
    const float angle = float(i) / (kRays - 1) * core::kPi + core::SharedRandom::Range(-0.05f, 0.05f);
    auto& line = core::SceneObject::Create("Ray", &GetTransform()).Add<render::LineRenderer>();
    line.SetSharedMaterial(render::BlendedGlow());
    line.inWorld = false;
    line.startWidth = 0.02f;
    line.endWidth = core::SharedRandom::Range(0.04f, 0.06f);
    _rays.push_back({{std::cos(angle), std::sin(angle), 0}, &line});
  }
}

void NetHit::SetHit(core::Vector3 localPosition) {
  if (std::exchange(_hitSet, true)) return;
  GetObject().SetActive(true);
  GetTransform().SetLocalPosition(localPosition);
  _time = 0;
}

void NetHit::Update() {
  if (!_hitSet) return;
  _time += core::Time::Delta();
  const float way = _time / kAnimTime;
  for (const auto& [direction, line] : _rays) {
    constexpr float length = 0.35f;
    // At 0.2 s, way is 0.5: the ray reaches from 1.65 to 2 and is half faded. The tail is held at
    // 0 until the head is 0.35 out.
    const float head = way * kAnimMoveDistance;
    line->points = {direction * std::max(0.f, head - length), direction * head};
    line->colors = core::Gradient({}, {{0, 1 - way}});
  }
  if (way <= 1) return;
  GetObject().SetActive(false);
  _hitSet = false;
}

}  // namespace presentation
