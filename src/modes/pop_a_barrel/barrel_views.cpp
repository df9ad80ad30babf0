#include "modes/pop_a_barrel/barrel_views.h"

#include "assets/characters/look.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/render/effects.h"
#include "engine/render/particles.h"
#include "engine/render/solids.h"

namespace modes {

using assets::PaintNamed;
using core::SceneObject;
using core::Vector3;
using render::Knob;

namespace {

constexpr Vector3 kBarrelSize{0.9f, 1.1f, 0.9f}, kBombBoxSize{0.8f, 1, 0.8f};

SceneObject& AddCollider(core::Transform& owner, std::string tag, Vector3 center, Vector3 size) {
  SceneObject& object = SceneObject::Create("Collider", &owner);
  object.tag = std::move(tag);
  object.layer = kObjectColliderLayer;
  auto& box = object.Add<physics::BoxCollider>();
  box.center = center;
  box.size = size;
  return object;
}

void AddMesh(SceneObject& object, render::Solids& solids) {
  object.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take(object.name)));
  object.Add<render::MeshRenderer>(std::make_shared<render::Material>());
}

render::ParticleSystem& AddExplosion(core::Transform& parent, float size) {
  auto& fire = SceneObject::Create("Explosion", &parent).Add<render::ParticleSystem>();
  fire.SetSharedMaterial(render::AddingGlow());
  fire.playOnAwake = fire.looping = false;
  fire.duration = 0.5f;
  fire.rate = 0;
  fire.burst = 40;
  fire.shape = render::ParticleSettings::Shape::Sphere;
  fire.lifetime = {0.3f, 0.7f};
  fire.speed = {size, size * 4};
  fire.size = {size * 0.2f, size * 0.6f};
  fire.drag = 4;
  fire.colorOverLife = core::Gradient(
      {{0, core::Color::White}, {0.3f, {1, 0.7f, 0.2f}}, {1, {0.8f, 0.1f, 0}}}, {{0, 1}, {1, 0}});
  return fire;
}

}  // namespace

PopABarrelBarrelView& PopABarrelBarrelView::Create() {
  SceneObject& object = SceneObject::Create("PopABarrelBarrel");
  auto& view = object.Add<PopABarrelBarrelView>();
  core::Transform& place = object.GetTransform();
  view._colliderObject = &AddCollider(place, "Barrel", {}, kBarrelSize);
  SceneObject& barrel = SceneObject::Create("Barrel", &place);
  render::Solids solids;
  const Vector3 top = Vector3::Up * (kBarrelSize.y / 2);
  solids.Hull({Knob::Disc(top, Vector3::Up, 0.36f), Knob::Disc({}, Vector3::Up, 0.45f),
               Knob::Disc(-top, Vector3::Up, 0.36f)},
              PaintNamed("coral"), 6);
  AddMesh(barrel, solids);
  barrel.SetActive(false);
  view._barrelObject = &barrel;
  return view;
}

void PopABarrelBarrelView::SetGoldenClock(bool) {}
void PopABarrelBarrelView::SetPosition(Vector3 position) { GetTransform().SetPosition(position); }
void PopABarrelBarrelView::SetScale(Vector3 scale) { _barrelObject->GetTransform().SetLocalScale(scale); }
void PopABarrelBarrelView::SetBarrelType(std::string_view) {}
void PopABarrelBarrelView::SetHitPoints(int32_t currentHitPoints, int32_t, bool, bool) {
  _barrelObject->SetActive(currentHitPoints > 0);
}
bool PopABarrelBarrelView::IsColliderOwner(const physics::Collider& collider) const {
  return &collider.GetObject() == _colliderObject.Get();
}

PopABarrelBombBoxView& PopABarrelBombBoxView::Create() {
  SceneObject& object = SceneObject::Create("PopABarrelBombBox");
  auto& view = object.Add<PopABarrelBombBoxView>();
  const Vector3 center = Vector3::Up * (kBombBoxSize.y / 2);
  view._colliderObject = &AddCollider(object.GetTransform(), "BombBox", center, kBombBoxSize);
  view._bombHit = &AddExplosion(object.GetTransform(), 0.8f);
  render::Solids solids;
  solids.Box(center, kBombBoxSize, PaintNamed("navy"));
  AddMesh(object, solids);
  return view;
}

void PopABarrelBombBoxView::PlayExplosion() {
  if (!_bombHit->IsPlaying()) _bombHit->Play();
}
void PopABarrelBombBoxView::SetPosition(Vector3 position) { GetTransform().SetPosition(position); }
bool PopABarrelBombBoxView::IsColliderOwner(const physics::Collider& collider) const {
  return &collider.GetObject() == _colliderObject.Get();
}

SceneObject& CreatePopABarrelBomb() {
  SceneObject& object = SceneObject::Create("PopABarrelBomb");
  render::Solids solids;
  solids.Hull({Knob::Ball({}, 0.2f)}, PaintNamed("black"), 6);
  solids.Hull({Knob::Disc(Vector3::Up * 0.18f, Vector3::Up, 0.07f),
               Knob::Disc(Vector3::Up * 0.24f, Vector3::Up, 0.07f)},
              PaintNamed("steel"), 5);
  AddMesh(object, solids);
  return object;
}

PopABarrelBombView& PopABarrelBombView::Create() {
  SceneObject& object = SceneObject::Create("Pop_BombHit");
  auto& view = object.Add<PopABarrelBombView>();
  view._bombExplosion = &AddExplosion(object.GetTransform(), 1.5f);
  return view;
}

void PopABarrelBombView::PlayExplosion(Vector3 position) {
  if (_bombExplosion->IsPlaying()) return;
  GetTransform().SetPosition(position);
  _bombExplosion->Play();
}

}  // namespace modes
