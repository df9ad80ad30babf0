#include "presentation/ball/trail_group.h"

#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "engine/render/effects.h"

namespace presentation {

using core::Color;
using core::Vector3;

namespace {

constexpr size_t kQueueCapacity = 8;
constexpr float kFadeSeconds = 0.5f;

struct TrailLook {
  float seconds, width;
  Color head, tail;
};
const TrailLook& LookOf(BallTrailForce force) {
  static const std::array<TrailLook, 5> looks = {{
      {0.15f, 0.05f, {0.86f, 0.95f, 1}, {0.55f, 0.8f, 1}},
      {0.2f, 0.07f, {0.8f, 1, 0.86f}, {0.4f, 0.82f, 1}},
      {0.3f, 0.1f, {0.92f, 1, 0.62f}, {0.42f, 0.9f, 0.8f}},
      {0.4f, 0.13f, {1, 0.95f, 0.5f}, {1, 0.55f, 0.12f}},
      {0.5f, 0.18f, {1, 0.85f, 1}, {0.72f, 0.35f, 1}},
  }};
  return looks.at(size_t(force) - 1);
}

}  // namespace

TrailGroup& TrailGroup::Create(core::Transform& ball) {
  core::SceneObject& object = core::SceneObject::Create("Trail", &ball);
  auto& trail = object.Add<render::TrailRenderer>();
  trail.SetSharedMaterial(render::CoveringGlow());
  trail.minDistance = 0.1f;
  auto& group = object.Add<TrailGroup>();
  group._parent = &ball;
  group._trail = &trail;
  object.SetActive(false);
  return group;
}

void TrailGroup::SpawnNewTrail(BallTrailForce force) {
  if (_showing || _fading) return;
  const TrailLook& look = LookOf(force);
  GetObject().SetActive(true);
  GetTransform().SetLocalPosition({});
  _initPos = _currPos = GetTransform().Position();
  _trail->time = look.seconds;
  _trail->startWidth = 0;
  _trail->endWidth = look.width * 2;
  _trail->colors = core::Gradient({{0, look.tail}, {0.8f, look.head}}, {{0, 0}, {1, 0.9f}});
  _trail->Clear();
  _trail->emitting = true;
  _trailPositions.clear();
  _showing = true;
}

void TrailGroup::LateUpdate() {
  if (!_showing || _fading) return;
  _currPos = GetTransform().Position();
  _lastDir = (_currPos - _initPos).Normalized();
  _trailPositions.push_back(_trail->Points());
  if (_trailPositions.size() >= kQueueCapacity) _trailPositions.pop_front();
}

void TrailGroup::HideTrail() {
  if (!_showing) {
    GetObject().SetActive(false);
    return;
  }
  GetTransform().SetParent(nullptr);
  _fading = true;
  // A ball that was hit back has already drawn the beginning of its new way.
  const Vector3 direction = (GetTransform().Position() - _currPos).Normalized();
  if (Dot(direction, _lastDir) < 0 && !_trailPositions.empty()) _trail->SetPoints(_trailPositions.front());
  _trail->emitting = false;
  _trail->time = kFadeSeconds;
  StartRoutine(core::CallAfter(kFadeSeconds, [this] { ClearTrails(); }));
}

void TrailGroup::ClearTrails() {
  if (!GetObject().IsActive()) return;
  _trail->Clear();
  _showing = _fading = false;
  _initPos = {};
  if (_parent) GetTransform().SetParent(_parent.Get(), false);
  GetObject().SetActive(false);
}

}  // namespace presentation
