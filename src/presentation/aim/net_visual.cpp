#include "presentation/aim/net_visual.h"

#include "assets/procedural/court.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "foundation/client/quality_wrapper.h"

namespace presentation {

using core::Vector3;

namespace {

constexpr float kReach = 0.15f;  // of the ball, metres
constexpr float kDentRadius = 0.6f;
constexpr float kTapeHolds = 0.3f;  // metres below the top
constexpr float kSwing = 14, kDamping = 5, kMaxSpeed = 6;

}  // namespace

NetVisual& NetVisual::Create(core::SceneObject& court) {
  core::SceneObject& object = court.GetTransform().Find("Net")->GetObject();
  object.tag = "NetVisual";
  auto& net = object.Add<NetVisual>();
  net._mesh = object.Get<render::MeshFilter>()->SharedMesh();
  return net;
}

void NetVisual::EnableCloth() { _isCloth = foundation::QualityWrapper::EnableCloth(); }
void NetVisual::DisableCloth() { _isCloth = false; }

void NetVisual::LateUpdate() {
  const float seconds = std::min(core::Time::Delta(), 1 / 30.f);
  if (!_isCloth || seconds <= 0) return;
  const float before = _depth;
  _speed -= (kSwing * kSwing * _depth + kDamping * _speed) * seconds;
  _depth += _speed * seconds;
  if (Ball && Ball->IsEnabled()) Push(seconds);
  constexpr float still = 0.002f;
  if (std::abs(_depth) < still && std::abs(_speed) < still * kSwing) _depth = _speed = 0;
  if (_depth != before) Show();
}

void NetVisual::Push(float seconds) {
  const Vector3 ball = GetTransform().ToLocal(Ball->GetTransform().Position());
  if (std::abs(ball.z) >= kReach) {
    _side = core::Sign(ball.z);
    return;
  }
  if (std::abs(ball.x) > assets::NetHalfWidth || ball.y > assets::NetHeight(ball.x) + kReach / 2) return;
  const float pushed = ball.z - _side * kReach;
  if ((pushed - _depth) * _side >= 0) return;  // the net is already further away
  _speed = core::Clamp((pushed - _depth) / seconds, -kMaxSpeed, kMaxSpeed);
  _depth = pushed;
  _place = ball;
}

void NetVisual::Show() const {
  for (Vector3& vertex : _mesh->vertices) {
    const float away = std::hypot(vertex.x - _place.x, vertex.y - _place.y) / kDentRadius;
    const float freedom = core::Clamp01((assets::NetHeight(vertex.x) - vertex.y) / kTapeHolds) *
                          core::Clamp01(assets::NetHalfWidth - std::abs(vertex.x));
    vertex.z = _depth * freedom * std::exp(-away * away);
  }
  _mesh->Changed();
}

}  // namespace presentation
