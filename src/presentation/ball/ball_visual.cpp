#include "presentation/ball/ball_visual.h"

#include "assets/characters/look.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/sphere_body.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"
#include "match/model/components/ball_visual_component.h"
#include "presentation/ball/ghost_effect.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::SceneObject;
using core::Vector3;

namespace {

constexpr float kRadius = 0.09f;  // larger than life, or nobody would see it
constexpr float kMaximumSpeedFactor = 1.4f;
constexpr size_t kTrailPoolSize = 4;

// Returns how hard a hit sounds.
float RTCPNormalization(float normalVelocity) {
  return normalVelocity > 4 ? 0.75f : normalVelocity > 2 ? 0.4f : 0.25f;
}

// Stays flat on the ground under its parent.
class BallBlobShadow : public core::Behaviour {
 protected:
  void LateUpdate() override {
    const Vector3 above = GetTransform().Parent()->Position();
    GetTransform().SetPosition({above.x, 0.01f, above.z});
    GetTransform().SetRotation(core::Quaternion::Identity);
  }
};

std::shared_ptr<render::Mesh> BallMesh() {
  static const auto mesh = [] {
    render::Solids solids;
    render::Paint paint = assets::PaintNamed("ball");
    paint.line = {0.03f, 0.12f, 0.1f};  // makes the ball stand out on grass
    solids.Hull({render::Knob::Ball({}, kRadius)}, paint, 6);
    return std::make_shared<render::Mesh>(solids.Take("Ball"));
  }();
  return mesh;
}

SceneObject& CreateBlobShadow(core::Transform& ball) {
  constexpr core::Color dark{0.016f, 0.067f, 0.184f, 0.5f};
  SceneObject& shadow = SceneObject::Create("BlobShadow", &ball);
  ground::AddShape(shadow, ground::Disc({kRadius * 1.7f, kRadius * 1.7f}, dark, dark.WithAlpha(0), 0.65f));
  shadow.Add<BallBlobShadow>();
  return shadow;
}

// Adds a thin glow, which makes the ball stand out on grass, too.
void AddHalo(core::Transform& ball) {
  auto& halo = SceneObject::Create("Halo", &ball).Add<render::ParticleSystem>();
  halo.SetSharedMaterial(render::BlendedGlow());
  halo.playOnAwake = halo.emits = false;
  halo.lifetime = std::numeric_limits<float>::max();
  halo.speed = halo.radius = 0;
  halo.size = kRadius * 5;
  halo.moveWithObject = true;
  halo.color = halo.otherColor = {0.96f, 1, 0.6f, 0.55f};
  halo.Emit(1);
}

SceneObject& CreateSignatureTrail(std::string name, core::Transform& ball, core::Color color) {
  SceneObject& object = SceneObject::Create(std::move(name), &ball);
  auto& trail = object.Add<render::TrailRenderer>();
  trail.SetSharedMaterial(render::AdditiveGlow());
  trail.time = 0.45f;
  trail.startWidth = 0;
  trail.endWidth = 0.4f;
  trail.fadeDistance = BallFadeDistance;
  trail.colors = core::Gradient({{0, color}, {1, core::Color::White}}, {{0, 0}, {1, 0.8f}});
  object.SetActive(false);
  return object;
}

}  // namespace

SceneObject& GameplayAssetsFactory::CreateBallVisual() const {
  SceneObject& object = SceneObject::Create("BallVisual");
  object.Add<render::MeshFilter>(BallMesh());
  auto material = std::make_shared<render::Material>();
  material->name = "Ball";
  material->SetFloat("_OutlineWidth", 1.8f);
  auto& renderer = object.Add<render::MeshRenderer>(material);
  auto& collider = object.Add<physics::CapsuleCollider>();
  collider.isTrigger = true;
  collider.radius = 0.15f;
  collider.height = 0.6f;

  auto& ball = object.Add<BallVisual>();
  ball._clothTrigger = &collider;
  core::Transform& place = object.GetTransform();
  ball._blobShadow = &CreateBlobShadow(place);
  AddHalo(place);
  for (size_t i = 0; i < kTrailPoolSize; ++i) ball._trailPool.push_back(&TrailGroup::Create(place));
  ball._signatureMovePowerTrail = &CreateSignatureTrail("PowerTrail", place, {1, 0.45f, 0.1f});
  ball._signatureMovePrecisionTrail = &CreateSignatureTrail("PrecisionTrail", place, {0.2f, 0.75f, 1});

  ball._ghostEffectVisual = &object.Add<GhostEffectVisual>();
  ball._ghostEffectVisual->Setup(GhostEffectData::Of({0.9f, 1, 0.4f}), renderer, BallMesh());
  return object;
}

// Enlarges the ball when it is far away, and shrinks it right in front of the camera.
void BallVisual::LateUpdate() {
  constexpr float smallest = 0.004f;  // radius, as a share of the picture's height
  const render::Camera* camera = render::Camera::Main();
  if (!camera || camera->orthographic) return;
  const float away = Distance(camera->GetTransform().Position(), GetTransform().Position());
  const float height = 2 * away * std::tan(camera->fieldOfView * core::kDegreesToRadians / 2);
  const float near = std::min(away / BallFadeDistance, 1.f);
  GetTransform().SetLocalScale(Vector3::One * std::max(near * near, smallest * height / kRadius));
}

BallTrailForce BallVisual::MapTrailForce(Vector3 initialVelocity, float maxShotSpeed, float powerBall) {
  const float speed = core::Vector2{initialVelocity.x, initialVelocity.z}.Magnitude();
  const float share = speed * powerBall / (maxShotSpeed * kMaximumSpeedFactor);
  if (share > 0.98f) return BallTrailForce::Special;
  if (share > 0.9f) return BallTrailForce::SuperStrong;
  if (share > 0.7f) return BallTrailForce::Strong;
  return share > 0.5f ? BallTrailForce::Medium : BallTrailForce::Weak;
}

void BallVisual::SetTrailForce(BallTrailForce force) {
  if (force == BallTrailForce::None) return ClearTrails();
  for (const auto& trail : _trailPool)
    if (trail->IsShowing() && !trail->IsFading()) trail->HideTrail();
  const auto idle = std::ranges::find_if(_trailPool, [](const core::Ref<TrailGroup>& trail) {
    return !trail->IsShowing() && !trail->IsFading();
  });
  if (idle != _trailPool.end()) (*idle)->SpawnNewTrail(force);
}

void BallVisual::ClearTrails() {
  for (const auto& trail : _trailPool) trail->ClearTrails();
  SignatureMoveDisableTrails();
}

void BallVisual::ToggleBlobShadow(bool active) {
  for (auto* mesh : GetObject().GetAllInChildren<render::MeshRenderer>()) mesh->castShadows = !active;
  _blobShadow->SetActive(active);
}

void BallVisual::TriggerBounceSound(float verticalSpeed) {
  BallHitEvent.Raise(GetObject(), RTCPNormalization(verticalSpeed), "Ground");
}

void BallVisual::OnCollision(const physics::Collision& collision) {
  const float speed = std::abs(Dot(collision.relativeVelocity, collision.normal));
  BallHitEvent.Raise(GetObject(), RTCPNormalization(speed), collision.other.GetObject().tag);
}

void BallVisual::RunGhostEffect(float seconds) { _ghostEffectVisual->Run(seconds); }

void BallVisual::SignatureMoveDisableTrails() {
  _signatureMovePowerTrail->SetActive(false);
  _signatureMovePrecisionTrail->SetActive(false);
}
void BallVisual::SetSignatureMovePowerTrail(bool active) {
  _signatureMovePowerTrail->SetActive(active);
  _signatureMovePrecisionTrail->SetActive(false);
}
void BallVisual::SetSignatureMovePrecisionTrail(bool active) {
  _signatureMovePowerTrail->SetActive(false);
  _signatureMovePrecisionTrail->SetActive(active);
}

void BallVisual::SetBombInstance(SceneObject* bomb) {
  _bombInstance = bomb;
  if (!bomb) return;
  bomb->GetTransform().SetParent(&GetTransform(), false);
  bomb->SetActive(false);
}
void BallVisual::SetBombActive(bool active) {
  if (_bombInstance) _bombInstance->SetActive(active);
}

}  // namespace presentation

namespace match {

core::Vector3 BallVisualComponent::Position() const { return Visual->GetTransform().Position(); }
void BallVisualComponent::SetPosition(core::Vector3 position) {
  Visual->GetTransform().SetPosition(position);
}

}  // namespace match
