/*
 * Builds the barrels, the bomb box and the bombs out of simple solids and particles, and animates
 * them. A barrel view has two levels: the outer object holds the place, the collider and the
 * bursts, and an inner one holds the mesh, the sign and the lights, which can swing, change size
 * or vanish. SetHitPoints drives the barrel: it updates the sign first and then breaks, grows or
 * shudders. These three share one set of tweens on the view, and each stops what was running
 * before. The bomb box and the explosion view are simpler and just play an effect on demand.
 */
#include "modes/pop_a_barrel/barrel_views.h"

#include "assets/characters/look.h"
#include "engine/core/numbers.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/physics/collider.h"
#include "engine/render/effects.h"
#include "engine/render/particles.h"
#include "engine/render/solids.h"
#include "modes/minigames/object_layers.h"
#include "modes/pop_a_barrel/barrel_sign.h"
#include "modes/pop_a_barrel/barrel_types.h"

namespace modes {

using assets::PaintNamed;
using core::Color;
using core::SceneObject;
using core::Vector3;
using render::Knob;
using render::ParticleSettings;
using render::Solids;

namespace {

// The barrel's height is used for both collider and mesh; change the hull's radii in BarrelMesh
// along with the width here, or balls will hit what isn't seen.
constexpr Vector3 kBarrelSize{0.9f, 1.1f, 0.9f}, kBombBoxSize{0.8f, 1, 0.8f};
constexpr std::string_view kWood = "#D08A48";

enum class Damage : uint8_t { None, Some, Much };

// Puts the box on a child with its own tag and layer. The views keep the returned object, and
// IsColliderOwner compares it with what was hit.
SceneObject& AddCollider(core::Transform& owner, std::string tag, Vector3 center, Vector3 size) {
  SceneObject& object = SceneObject::Create("Collider", &owner);
  object.tag = std::move(tag);
  object.layer = kObjectColliderLayer;
  auto& box = object.Add<physics::BoxCollider>();
  box.center = center;
  box.size = size;
  return object;
}

// The mesh may be null, as for a new barrel. The filter is returned so that the mesh can be
// swapped later.
render::MeshFilter& AddMesh(SceneObject& object, std::shared_ptr<render::Mesh> mesh) {
  auto& filter = object.Add<render::MeshFilter>(std::move(mesh));
  object.Add<render::MeshRenderer>(std::make_shared<render::Material>());
  return filter;
}

// Makes a band that reaches 0.05 up and down from its height: a hoop at 0.36 covers 0.31 to 0.41.
// There the barrel's radius is at most about 0.415, so a hoop of 0.425 stands out a little.
void AddHoop(Solids& solids, float height, float radius, const render::Paint& paint) {
  constexpr float half = 0.05f;
  solids.Hull({Knob::Disc(Vector3::Up * (height + half), Vector3::Up, radius),
               Knob::Disc(Vector3::Up * (height - half), Vector3::Up, radius)},
              paint, 6);
}

// All points have a negative z, which is the side that the sign is on. The upper crack comes with
// the first damage and the lower one joins it, so the damage grows instead of moving.
void AddCracks(Solids& solids, Damage damage) {
  constexpr float radius = 0.016f;
  const std::array upper{Vector3{-0.22f, 0.5f, -0.34f}, Vector3{-0.12f, 0.3f, -0.44f},
                         Vector3{-0.24f, 0.12f, -0.41f}};
  const std::array lower{Vector3{0.24f, -0.5f, -0.32f}, Vector3{0.12f, -0.28f, -0.44f},
                         Vector3{0.26f, -0.1f, -0.4f}, Vector3{0.16f, 0.1f, -0.45f}};
  solids.Tube(upper, radius, false, PaintNamed("brown"));
  if (damage == Damage::Much) solids.Tube(lower, radius, false, PaintNamed("brown"));
}

// Returns a barrel's mesh. It has cracks after a third of the hit points is lost, and one hoop less after two
// thirds.
std::shared_ptr<render::Mesh> BarrelMesh(std::string_view hoops, Damage damage, bool golden) {
  // Keeps one mesh for each mix of hoops, damage and gold, shared by all barrels, so a mesh from
  // here mustn't be altered for a single one. The key owns its text, because the view passed in
  // may not live as long.
  static std::map<std::tuple<std::string, Damage, bool>, std::shared_ptr<render::Mesh>> made;
  // A new key starts with a null mesh. The reference stays good while the mesh is built, as
  // entries of a std::map don't move.
  std::shared_ptr<render::Mesh>& mesh = made[{std::string(hoops), damage, golden}];
  if (mesh) return mesh;
  Solids solids;
  const float top = kBarrelSize.y / 2;
  const auto disc = [](float height, float radius) {
    return Knob::Disc(Vector3::Up * height, Vector3::Up, radius);
  };
  // The four discs give the belly: radius 0.36 at both ends and 0.44 from -0.2 to 0.2.
  solids.Hull({disc(top, 0.36f), disc(0.2f, 0.44f), disc(-0.2f, 0.44f), disc(-top, 0.36f)},
              PaintNamed(golden ? "gold" : kWood), 6);
  // The lid lies on top, 0.02 high and narrower than the rim, so that an edge of the body shows
  // around it.
  solids.Hull({disc(top, 0.3f), disc(top + 0.02f, 0.3f)}, PaintNamed(golden ? "lemon" : "#A9662C"), 6);
  const render::Paint paint = PaintNamed(hoops);
  AddHoop(solids, -0.36f, 0.425f, paint);
  // Leaves out the upper hoop of a badly damaged barrel.
  if (damage != Damage::Much) AddHoop(solids, 0.36f, 0.425f, paint);
  if (damage != Damage::None) AddCracks(solids, damage);
  return mesh = std::make_shared<render::Mesh>(solids.Take("Barrel"));
}

// Adds particles that burst out once each time they are played.
render::ParticleSystem& AddBurst(core::Transform& parent, int count, float size, Color from, Color to) {
  auto& burst = SceneObject::Create("Burst", &parent).Add<render::ParticleSystem>();
  // With a rate of 0 and no start on its own, nothing is seen until Play is called.
  burst.playOnAwake = burst.looping = false;
  burst.duration = 0.3f;
  burst.rate = 0;
  burst.burst = count;
  burst.shape = ParticleSettings::Shape::Sphere;
  burst.radius = 0.3f;
  burst.lifetime = {0.35f, 0.8f};
  burst.speed = {1.5f, 5};
  burst.size = {size * 0.5f, size};
  burst.spin = {-300, 300};
  burst.gravity = 8;
  burst.color = from;
  burst.otherColor = to;
  // The particles keep their colour and fade in the last 30 percent of their life.
  burst.colorOverLife = core::Gradient({{0, Color::White}, {1, Color::White}}, {{0, 1}, {0.7f, 1}, {1, 0}});
  return burst;
}

// Changes a plain burst into fire with smoke. The size also sets the speed, so larger explosions
// reach farther: 0.9 gives speeds from 0.9 to 4.5, and 1.6 gives 1.6 to 8.
render::ParticleSystem& AddExplosion(core::Transform& parent, float size) {
  auto& fire = AddBurst(parent, 40, size * 0.8f, {1, 0.93f, 0.45f}, {1, 0.6f, 0.15f});
  fire.lifetime = {0.3f, 0.7f};
  fire.speed = {size, size * 5};
  fire.drag = 4;
  // Negative gravity lets the fire rise, where the pieces of an ordinary burst fall.
  fire.gravity = -1;
  fire.colorOverLife = core::Gradient({{0, Color::White}, {0.5f, {1, 0.6f, 0.4f}}, {1, {0.8f, 0.25f, 0.2f}}},
                                      {{0, 1}, {0.5f, 0.9f}, {1, 0}});
  // The smoke hangs under the fire and begins a little later, so the flash is seen first. Only the
  // fire is returned, and callers hold nothing else.
  auto& smoke =
      AddBurst(fire.GetTransform(), 10, size * 0.9f, {0.45f, 0.42f, 0.5f, 0.5f}, {0.7f, 0.68f, 0.75f, 0.4f});
  smoke.delay = 0.15f;
  smoke.lifetime = {0.6f, 1.1f};
  smoke.speed = {0.4f, size * 1.5f};
  smoke.gravity = -1.2f;
  smoke.drag = 2;
  smoke.colorOverLife = core::Gradient({{0, Color::White}, {1, Color::White}}, {{0, 0}, {0.2f, 1}, {1, 0}});
  return fire;
}

// Adds particles that stay with a barrel: the light around it, or the glitter of golden clock matches.
render::ParticleSystem& AddLight(core::Transform& barrel, const char* name, float rate, float seconds) {
  auto& light = SceneObject::Create(name, &barrel).Add<render::ParticleSystem>();
  light.sortingOrder = -1;  // behind the sign
  light.rate = rate;
  // Rate and lifetime belong together: the glow's 8 a second for 0.5 s keep about 4 particles
  // alive. As each one fades in and out, fewer would make the light blink.
  light.lifetime = seconds;
  light.speed = 0;
  light.moveWithObject = true;
  light.colorOverLife = core::Gradient({{0, Color::White}, {1, Color::White}}, {{0, 0}, {0.5f, 1}, {1, 0}});
  return light;
}

}  // namespace

PopABarrelBarrelView& PopABarrelBarrelView::Create() {
  constexpr Color wood{0.82f, 0.54f, 0.28f}, dark{0.55f, 0.32f, 0.14f};
  SceneObject& object = SceneObject::Create("PopABarrelBarrel");
  auto& view = object.Add<PopABarrelBarrelView>();
  core::Transform& place = object.GetTransform();
  // The collider is on the outer object, so it doesn't swing or shrink with the barrel and isn't
  // switched off when the barrel breaks.
  view._colliderObject = &AddCollider(place, "Barrel", {}, kBarrelSize);
  view._spawn = &AddBurst(place, 16, 0.22f, {1, 1, 1, 0.8f}, {0.7f, 0.85f, 1, 0.7f});
  // The bursts are on the outer object too, so the pieces go on flying once the inner one is
  // inactive.
  view._spawn->gravity = 0;
  view._hit = &AddBurst(place, 9, 0.14f, wood, dark);
  view._break = &AddBurst(place, 34, 0.26f, wood, dark);
  view._bombBreak = &AddExplosion(place, 0.9f);

  SceneObject& barrel = SceneObject::Create("Barrel", &place);
  view._shape = &AddMesh(barrel, nullptr);
  view._sign = &barrel.Add<BarrelSign>();
  view._barrelObject = &barrel;
  view._glow = &AddLight(barrel.GetTransform(), "Glow", 8, 0.5f);
  view._glow->size = 2.6f;
  view._glow->radius = 0;
  view._glitter = &AddLight(barrel.GetTransform(), "Glitter", 14, 0.6f);
  view._glitter->SetSharedMaterial(render::AdditiveGlow());
  view._glitter->size = {0.12f, 0.3f};
  view._glitter->shape = ParticleSettings::Shape::Sphere;
  view._glitter->radius = 0.75f;
  view._glitter->color = {1, 0.95f, 0.6f};
  view._glitter->otherColor = {1, 0.75f, 0.2f};
  // Sets _type, which SetHitPoints uses without a check.
  view.SetBarrelType("");
  // Stays hidden until SetHitPoints is called with hit points left.
  barrel.SetActive(false);
  return view;
}

// Only stores the choice; it shows once the type or the hit points are set again.
void PopABarrelBarrelView::SetGoldenClock(bool goldenClockMatch) { _goldenClockMatch = goldenClockMatch; }
void PopABarrelBarrelView::SetPosition(Vector3 position) { GetTransform().SetPosition(position); }
// Scales the inner object alone, so the bursts and the collider keep their size.
void PopABarrelBarrelView::SetScale(Vector3 scale) { _barrelObject->GetTransform().SetLocalScale(scale); }

void PopABarrelBarrelView::SetBarrelType(std::string_view barrelType) {
  _type = &BarrelTypeOf(barrelType);
  _sign->SetIcon(_type->Icon);
  // Shows the whole barrel whatever its hit points are, so SetHitPoints has to follow for one that
  // is damaged.
  _shape->SetSharedMesh(BarrelMesh(_type->Paint, Damage::None, _goldenClockMatch));
}

// Picks the look from the share left, with the same limits as the sign's colours: 200 of 300 show
// the first cracks, and 100 of 300 show both cracks and one hoop less. Nothing left means a break,
// even if barrelSpawn is set.
void PopABarrelBarrelView::SetHitPoints(int32_t currentHitPoints, int32_t totalHitPoints, bool bombBreak,
                                        bool barrelSpawn) {
  constexpr float worn = 0.67f, weak = 0.34f;
  const float left = float(currentHitPoints) / float(std::max(totalHitPoints, 1));
  // Must come first, since the glow below takes its colour from the sign's new share.
  _sign->SetHitPoints(currentHitPoints, totalHitPoints);
  if (left <= 0) return Break(bombBreak);
  // Brings back a barrel that a break has hidden.
  _barrelObject->SetActive(true);
  const Damage damage = left <= weak ? Damage::Much : left <= worn ? Damage::Some : Damage::None;
  _shape->SetSharedMesh(BarrelMesh(_type->Paint, damage, _goldenClockMatch));
  _glow->color = _glow->otherColor = _sign->HitPointsColor().WithAlpha(0.6f);
  SetLit(true);
  if (barrelSpawn) return GrowIn();
  // Reached in each call that is neither a break nor a spawn, so it plays even if the hit points
  // are the same as before.
  _hit->Play();
  Shudder();
}

// The pieces fly at once, but the bar over the barrel takes a moment to go.
void PopABarrelBarrelView::Break(bool byBomb) {
  (byBomb ? _bombBreak : _break)->Play();
  // Removes just the body. The inner object stays active for now, because the sign on it still has
  // to update and draw its leaving.
  _shape->SetSharedMesh(nullptr);
  SetLit(false);
  // Stops a shudder or growth that would go on changing the scale while the bar leaves.
  core::Tween::KillAll(*this);
  // The tween changes nothing and serves as a clock: its end hides the inner object when the sign
  // has shrunk to nothing.
  core::Tween::Run(*this, BarrelSign::LeavingSeconds, [](float) {}).OnEnd([this] {
    _barrelObject->SetActive(false);
  });
}

// The glitter also needs a golden clock match, and is checked anew at each hit or spawn.
void PopABarrelBarrelView::SetLit(bool isLit) {
  _glow->GetObject().SetActive(isLit);
  _glitter->GetObject().SetActive(isLit && _goldenClockMatch);
}

void PopABarrelBarrelView::GrowIn() {
  constexpr float wait = 0.3f, seconds = 0.45f;
  // A flash from the last barrel could otherwise still shine on the new bar.
  _sign->EndFlash();
  _spawn->Play();
  // Set at once and not by the tween, which waits 0.3 s first; until then the barrel would stand
  // there in full size.
  SetScale(Vector3::Zero);
  // An earlier tween must not go on: a shudder would fight over the scale, and the wait of a break
  // would hide the new barrel.
  core::Tween::KillAll(*this);
  // OutBack goes a little past full size and then settles, 0.75 s after the call in all.
  core::Tween::Run(*this, seconds, [this](float way) { SetScale(Vector3::One * way); })
      .Delayed(wait)
      .Eased(core::Ease::OutBack);
}

void PopABarrelBarrelView::Shudder() {
  constexpr float seconds = 0.35f, squashed = 0.22f;
  core::Tween::KillAll(*this);
  core::Tween::Run(*this, seconds, [this](float way) {
    // Starts at 0.22, so the barrel is 1.22 wide and 0.78 high. A third of the way on it is about
    // -0.15, which makes it slim and tall. At the end it is 0, so the scale returns to exactly 1.
    const float wave = squashed * (1 - way) * std::cos(way * 3 * core::kPi);
    SetScale({1 + wave, 1 - wave, 1 + wave});
  }).Eased(core::Ease::Linear);
}

void PopABarrelBarrelView::Update() {
  constexpr float degrees = 4, pace = 1.4f;
  const float at = GetTransform().Position().x + GetTransform().Position().z;  // barrels don't swing in step
  // Swings up to 4 degrees to each side, once in about 4.5 s.
  const float swing = degrees * float(std::sin(core::Time::Now() * pace + at));
  _barrelObject->GetTransform().SetLocalRotation(core::Quaternion::AngleAxis(swing, Vector3::Forward));
}

// Compares the objects themselves and not their tags, since all barrels have the same tag.
bool PopABarrelBarrelView::IsColliderOwner(const physics::Collider& collider) const {
  return &collider.GetObject() == _colliderObject.Get();
}

PopABarrelBombBoxView& PopABarrelBombBoxView::Create() {
  SceneObject& object = SceneObject::Create("PopABarrelBombBox");
  auto& view = object.Add<PopABarrelBombBoxView>();
  // The box stands on its origin, so its centre is half its height up. A barrel's origin is in its
  // middle instead.
  const Vector3 size = kBombBoxSize, center = Vector3::Up * (size.y / 2);
  view._colliderObject = &AddCollider(object.GetTransform(), "BombBox", center, size);
  view._bombHit = &AddExplosion(object.GetTransform(), 0.9f);
  // Lets the explosion come out of the top, where the bombs go in.
  view._bombHit->GetTransform().SetLocalPosition(Vector3::Up * size.y);

  Solids solids;
  solids.Box(center, size, PaintNamed("red"));
  // The bands are 0.12 thick, so these heights end them flush with the box: the lower one covers 0
  // to 0.12 and the upper one 0.88 to 1.
  for (const float height : {0.06f, size.y - 0.06f})
    solids.Box(Vector3::Up * height, {size.x + 0.08f, 0.12f, size.z + 0.08f}, PaintNamed("lemon"));
  // Reaches from 0.995 to 1.015 and so ends above the upper band, whose top is at 1; at equal
  // heights the two faces would flicker.
  solids.Box(Vector3::Up * (size.y + 0.005f), {size.x - 0.12f, 0.02f, size.z - 0.12f}, PaintNamed("black"));
  // A bomb on the box's front shows what belongs in it.
  const Vector3 emblem{0, 0.46f, -size.z / 2 - 0.01f};
  solids.Hull({Knob::Disc(emblem, Vector3::Back, 0.21f),
               Knob::Disc(emblem + Vector3::Back * 0.03f, Vector3::Back, 0.2f)},
              PaintNamed("black"), 6);
  const std::array fuse{emblem + Vector3{0.1f, 0.16f, -0.02f}, emblem + Vector3{0.18f, 0.25f, -0.02f},
                        emblem + Vector3{0.27f, 0.22f, -0.02f}};
  solids.Tube(fuse, 0.025f, false, PaintNamed("lemon"));
  AddMesh(object, std::make_shared<render::Mesh>(solids.Take(object.name)));
  return view;
}

// A second bomb during an explosion doesn't start it over.
void PopABarrelBombBoxView::PlayExplosion() {
  if (!_bombHit->IsPlaying()) _bombHit->Play();
}
void PopABarrelBombBoxView::SetPosition(Vector3 position) { GetTransform().SetPosition(position); }
bool PopABarrelBombBoxView::IsColliderOwner(const physics::Collider& collider) const {
  return &collider.GetObject() == _colliderObject.Get();
}

// Large, black and sparkling, in a red glow: nobody takes it for a ball.
SceneObject& CreatePopABarrelBomb() {
  constexpr float radius = 0.24f;
  SceneObject& object = SceneObject::Create("PopABarrelBomb");
  Solids solids;
  solids.Hull({Knob::Ball({}, radius)}, PaintNamed("black"), 7);
  // The cap begins at 0.216, inside the ball of 0.24, so that no gap shows between them, and ends
  // at 0.3.
  solids.Hull({Knob::Disc(Vector3::Up * radius * 0.9f, Vector3::Up, 0.08f),
               Knob::Disc(Vector3::Up * radius * 1.25f, Vector3::Up, 0.08f)},
              PaintNamed("steel"), 5);
  AddMesh(object, std::make_shared<render::Mesh>(solids.Take(object.name)));

  auto& halo = SceneObject::Create("Halo", &object.GetTransform()).Add<render::ParticleSystem>();
  halo.SetSharedMaterial(render::AdditiveGlow());
  halo.rate = 5;
  halo.lifetime = 0.4f;
  // Without speed or spread the particles lie on top of each other in the middle and look like a
  // single glow.
  halo.speed = halo.radius = 0;
  halo.size = radius * 7;
  halo.moveWithObject = true;
  halo.color = halo.otherColor = {1, 0.2f, 0.1f, 0.75f};
  halo.colorOverLife = core::Gradient({{0, Color::White}, {1, Color::White}}, {{0, 0}, {0.5f, 1}, {1, 0}});

  auto& sparks = SceneObject::Create("Sparks", &object.GetTransform()).Add<render::ParticleSystem>();
  // 1.4 radii are 0.336, just over the end of the cap, so the sparks seem to come from a fuse.
  sparks.GetTransform().SetLocalPosition(Vector3::Up * radius * 1.4f);
  sparks.SetSharedMaterial(render::AdditiveGlow());
  sparks.rate = 60;
  sparks.lifetime = {0.15f, 0.4f};
  sparks.speed = {0.5f, 2};
  sparks.size = {0.05f, 0.12f};
  sparks.shape = ParticleSettings::Shape::Sphere;
  sparks.radius = 0.03f;
  sparks.color = {1, 0.95f, 0.6f};
  sparks.otherColor = {1, 0.6f, 0.15f};
  return object;
}

PopABarrelBombView& PopABarrelBombView::Create() {
  SceneObject& object = SceneObject::Create("Pop_BombHit");
  auto& view = object.Add<PopABarrelBombView>();
  // Larger than the 0.9 used for the barrels and the box.
  view._bombExplosion = &AddExplosion(object.GetTransform(), 1.6f);
  return view;
}

void PopABarrelBombView::PlayExplosion(Vector3 position) {
  // Checked before the move, so that an explosion under way isn't pulled to another place; the new
  // position is dropped.
  if (_bombExplosion->IsPlaying()) return;
  GetTransform().SetPosition(position);
  _bombExplosion->Play();
}

}  // namespace modes
