#include "presentation/ball/ball_shade.h"

#include "engine/core/scene_object.h"
#include "engine/render/material.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::Vector3;

namespace {

constexpr size_t kShades = 5;
constexpr float kHeight = 0.01f;  // above the ground

render::ParticleSystem& CreateSmoke(core::Transform& shade) {
  auto& smoke = core::SceneObject::Create("Smoke", &shade).Add<render::ParticleSystem>();
  smoke.playOnAwake = false;
  smoke.looping = false;
  smoke.rate = 0;
  smoke.burst = 14;
  smoke.lifetime = {0.25f, 0.5f};
  smoke.speed = {0.6f, 1.6f};
  smoke.size = {0.1f, 0.24f};
  smoke.drag = 0.9f;
  smoke.color = {1, 1, 1, 0.5f};
  smoke.colorOverLife = core::Gradient({{0, core::Color::White}}, {{0, 1}, {1, 0}});
  smoke.GetTransform().SetLocalRotation(core::Quaternion::Euler(-90, 0, 0));
  smoke.angle = 70;
  return smoke;
}

}  // namespace

std::vector<core::Ref<BallShade>> GameplayAssetsFactory::CreateBallShades() const {
  std::vector<core::Ref<BallShade>> shades;
  for (size_t i = 0; i < kShades; ++i) {
    core::SceneObject& object = core::SceneObject::Create("BallShade");
    const match::official_review::BallEllipse mark{};
    ground::AddShape(object, ground::Disc({mark.P, mark.Q}, core::Color::White, core::Color::White, 1));
    CreateSmoke(object.GetTransform());
    shades.push_back(&object.Add<BallShade>());
  }
  return shades;
}

void BallShade::Show(const match::official_review::BallEllipse& mark, bool playSmoke) {
  GetTransform().SetPosition({mark.Position.x, kHeight, mark.Position.y});
  const Vector3 along{mark.Alignment.x, 0, mark.Alignment.y};
  if (along.Magnitude() > core::kShortestDirection)
    GetTransform().SetRotation(core::Quaternion::LookRotation(along));
  auto& smoke = *GetObject().GetInChildren<render::ParticleSystem>(core::Including::Inactive);
  if (playSmoke)
    smoke.Play();
  else
    smoke.Stop();
}

void BallShade::SetTransparency(float transparency) {
  // Pale, because a dark mark would look like a second ball's shadow.
  GetObject().Get<render::MeshRenderer>()->OwnMaterial().SetColor(
      "_Color", core::Color{0.85f, 0.95f, 1, 0.35f * transparency});
}

}  // namespace presentation
