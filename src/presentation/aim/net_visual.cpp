/*
 * Bends a net's mesh where balls press into it and lets it spring back. LateUpdate advances each
 * ball's dent as a damped spring, Push overrides the spring while the ball is within reach, and
 * Show rewrites the vertices once a dent looks different. The give function passed to Create keeps
 * the held edges in place. Nothing moves before EnableCloth, and a net at rest must lie in its
 * local plane z = 0.
 */
#include "presentation/aim/net_visual.h"

#include "assets/procedural/court.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "foundation/client/quality_wrapper.h"

namespace presentation {

using core::Vector2;
using core::Vector3;

namespace {

constexpr float kReach = 0.15f;  // metres; a ball that is nearer pushes the net
constexpr float kDentRadius = 0.6f;
constexpr float kTapeHolds = 0.3f;  // metres below the top in which the tape keeps the net from moving
constexpr float kSwing = 14, kDamping = 5, kMaxSpeed = 6;

}  // namespace

NetVisual& NetVisual::Create(core::SceneObject& net, Give give) {
  net.tag = "NetVisual";
  auto& visual = net.Add<NetVisual>();
  visual._mesh = net.Get<render::MeshFilter>()->SharedMesh();
  visual._give = std::move(give);
  return visual;
}

NetVisual& NetVisual::Create(core::SceneObject& court) {
  // The give is 0 at the top and above, 0.5 at 0.15 m below it, and 1 from 0.3 m down. Towards the
  // sides it fades over the last metre.
  return Create(court.GetTransform().Find("Net")->GetObject(), [](Vector2 at) {
    return core::Clamp01((assets::NetHeight(at.x) - at.y) / kTapeHolds) *
           core::Clamp01(assets::NetHalfWidth - std::abs(at.x));
  });
}

std::vector<NetVisual*> NetVisual::CreateInGoal(const core::SceneObject& goal) {
  std::vector<NetVisual*> nets;
  for (const core::Transform& part : goal.GetTransform().Children()) {
    if (part.GetObject().name != "Net") continue;
    const Vector3 size = part.GetObject().Get<render::MeshFilter>()->SharedMesh()->bounds.Size();
    const bool isRoof = part.Forward().y > 0.5f;  // the other nets hang
    nets.push_back(&Create(part.GetObject(), [size, isRoof](Vector2 at) {
      constexpr float frameHolds = 0.2f;
      // A hanging net is free at its lower edge, so `below` gets a value that cannot lower the
      // result. A roof is held on all four sides.
      const float aside = size.x / 2 - std::abs(at.x), below = isRoof ? at.y : frameHolds;
      return core::Clamp01(std::min({aside, size.y - at.y, below}) / frameHolds);
    }));
  }
  return nets;
}

void NetVisual::AddBall(physics::CapsuleCollider& ball) {
  // A dent whose ball is gone stays until the net has come to rest there.
  std::erase_if(_dents, [](const Dent& dent) { return !dent.Ball && dent.Depth == 0; });
  _dents.push_back({.Ball = &ball});
}

void NetVisual::EnableCloth() { _isCloth = foundation::QualityWrapper::EnableCloth(); }
void NetVisual::DisableCloth() { _isCloth = false; }

void NetVisual::LateUpdate() {
  const float seconds = std::min(core::Time::Delta(), 0.1f);  // longer steps would tear the net
  if (!_isCloth || seconds <= 0) return;
  bool hasChanged = false;
  for (Dent& dent : _dents) hasChanged |= Swing(dent, seconds);
  if (hasChanged) Show();
}

bool NetVisual::Swing(Dent& dent, float seconds) const {
  constexpr float still = 0.002f;
  // Depth uses the new speed, which keeps the spring stable up to the longest step. From rest at
  // depth 0.1, a step of 0.02 s gives speed -0.392 and depth 0.092.
  dent.Speed -= (kSwing * kSwing * dent.Depth + kDamping * dent.Speed) * seconds;
  dent.Depth += dent.Speed * seconds;
  if (dent.Ball && dent.Ball->IsRunning()) Push(dent, seconds);
  // Both must be small, as a net that swings through its plane has no depth but much speed.
  if (std::abs(dent.Depth) < still && std::abs(dent.Speed) < still * kSwing) dent.Depth = dent.Speed = 0;
  const Vector3 now{dent.Place.x, dent.Place.y, dent.Depth};
  // The second test draws the final snap to 0 even if it is shorter than `still`.
  if (Distance(now, dent.Shown) < still && (now.z == 0) == (dent.Shown.z == 0)) return false;
  dent.Shown = now;
  return true;
}

void NetVisual::Push(Dent& dent, float seconds) const {
  const Vector3 ball = GetTransform().ToLocal(dent.Ball->GetTransform().Position());
  if (std::abs(ball.z) >= kReach) {
    // Remembered for when the ball is near or already through the plane. Until it is first set,
    // Side is 0 and the ball pushes nothing.
    dent.Side = core::Sign(ball.z);
    return;
  }
  if (_give({ball.x, ball.y - kReach / 2}) <= 0) return;
  // With Side 1 and the ball at z = 0.05, the net is pressed to -0.1.
  const float pushed = ball.z - dent.Side * kReach;
  if ((pushed - dent.Depth) * dent.Side >= 0) return;  // the net is already further away
  dent.Speed = core::Clamp((pushed - dent.Depth) / seconds, -kMaxSpeed, kMaxSpeed);
  dent.Depth = pushed;
  dent.Place = ball;
}

void NetVisual::Show() const {
  for (Vector3& vertex : _mesh->vertices) {
    float depth = 0;
    for (const Dent& dent : _dents) {
      if (dent.Depth == 0) continue;
      const float away = std::hypot(vertex.x - dent.Place.x, vertex.y - dent.Place.y) / kDentRadius;
      // The deepest dent wins instead of the sum, so balls close together don't stretch the net
      // further.
      const float moved = dent.Depth * std::exp(-away * away);
      if (std::abs(moved) > std::abs(depth)) depth = moved;
    }
    vertex.z = depth * _give({vertex.x, vertex.y});
  }
  _mesh->Changed();
}

}  // namespace presentation
