/*
 * Draws a glowing trail of three layers behind a ball and lets it fade in place once the ball is
 * struck again. SpawnNewTrail sets the look and starts drawing, LateUpdate remembers the points up
 * to a turn, HideTrail detaches the object from the ball, and ClearTrails attaches it again half a
 * second later. _showing stays true through the fade, so no new trail can start until ClearTrails
 * has reset both flags.
 */
#include "presentation/ball/trail_group.h"

#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "engine/render/effects.h"

namespace presentation {

using core::Color;
using core::Vector3;

namespace {

constexpr float kFadeSeconds = 0.5f;

struct TrailLook {
  float seconds, width;
  Color light, halo;
};
const TrailLook& LookOf(BallTrailForce force) {
  static const std::array<TrailLook, 5> looks = {{
      {0.15f, 0.05f, {0.9f, 0.98f, 0.8f}, {0.56f, 0.86f, 1}},
      {0.2f, 0.07f, {0.95f, 1, 0.54f}, {0.56f, 0.97f, 1}},
      {0.3f, 0.1f, {0.95f, 1, 0.54f}, {0.5f, 1, 0.85f}},
      {0.4f, 0.13f, {1, 0.9f, 0.42f}, {1, 0.6f, 0.2f}},
      {0.5f, 0.18f, {1, 0.72f, 0.95f}, {0.72f, 0.45f, 1}},
  }};
  // The first look belongs to the value 1. For 0 the subtraction wraps round to a huge index and
  // at() throws.
  return looks.at(size_t(force) - 1);
}

}  // namespace

TrailGroup& TrailGroup::Create(core::Transform& ball) {
  core::SceneObject& object = core::SceneObject::Create("Trail", &ball);
  auto& group = object.Add<TrailGroup>();
  group._parent = &ball;
  for (size_t i = 0; i < group._trails.size(); ++i) {
    auto& trail = object.Add<render::TrailRenderer>();
    trail.SetSharedMaterial(render::BlendedGlow());
    trail.minDistance = 0.1f;
    trail.fadeDistance = BallFadeDistance;
    trail.sortingOrder = int(i);
    group._trails[i] = &trail;
  }
  object.SetActive(false);
  return group;
}

void TrailGroup::SpawnNewTrail(BallTrailForce force) {
  if (_showing || _fading) return;
  GetObject().SetActive(true);
  // HideTrail had detached the object, so its local position may no longer be that of the ball.
  GetTransform().SetLocalPosition({});
  _initPos = _currPos = GetTransform().Position();

  const TrailLook& look = LookOf(force);
  const std::tuple<float, Color, float> layers[] = {
      {3.2f, look.halo, 0.26f}, {1.7f, look.light, 0.75f}, {0.7f, Color::White, 0.95f}};
  for (size_t i = 0; i < _trails.size(); ++i) {
    const auto& [width, color, alpha] = layers[i];
    render::TrailRenderer& trail = *_trails[i];
    trail.time = look.seconds;
    // The old end is a tenth as wide as the end at the ball: for the first look, the halo grows
    // from 0.016 to 0.05 * 3.2 = 0.16.
    trail.startWidth = look.width * width * 0.1f;
    trail.endWidth = look.width * width;
    trail.colors = core::Gradient({{0, color}}, {{0, 0}, {0.45f, alpha * 0.45f}, {1, alpha}});
    trail.Clear();
    trail.emitting = true;
  }
  _lastPoints.clear();
  _lastDir = {};
  _hasTurned = false;
  _showing = true;
}

void TrailGroup::LateUpdate() {
  if (!_showing || _fading) return;
  // When a ball is hit back, the trail draws the beginning of its new path before HideTrail is called.
  const Vector3 position = GetTransform().Position();
  // A step against the direction flown so far counts as a turn: after flying along +z, a move of
  // -0.5 in z gives a dot product of -0.5. From then on _lastPoints keeps the path before the
  // turn. In the first frame _lastDir is zero, so no turn is found.
  _hasTurned = Dot(position - _currPos, _lastDir) < 0;
  if (_hasTurned) return;
  _currPos = position;
  _lastDir = (_currPos - _initPos).Normalized();
  _lastPoints = _trails[0]->Points();
}

void TrailGroup::HideTrail() {
  if (!_showing) {
    GetObject().SetActive(false);
    return;
  }
  GetTransform().SetParent(nullptr);
  _fading = true;
  for (const auto& trail : _trails) {
    // Drops the piece that was already drawn along the new path.
    if (_hasTurned) trail->SetPoints(_lastPoints);
    trail->emitting = false;
    trail->time = kFadeSeconds;
  }
  StartRoutine(core::CallAfter(kFadeSeconds, [this] { ClearTrails(); }));
}

void TrailGroup::ClearTrails() {
  if (!GetObject().IsActive()) return;
  for (const auto& trail : _trails) trail->Clear();
  _showing = _fading = false;
  _initPos = {};
  if (!_parent) return GetObject().Destroy();  // the match ended while it faded
  GetTransform().SetParent(_parent.Get(), false);
  GetObject().SetActive(false);
}

}  // namespace presentation
