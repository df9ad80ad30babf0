/*
 * Draws the target on the court, the path it moves along, and the sparks and words that follow a
 * ball. The target is a flat square on which a shader paints the rings; Enable sets its radii and
 * grows it, and Hit or Disable shrinks it until it hides. Tweens drive the motion, with flags that
 * tell whether one is still running, so a new animation first kills the old one on the same
 * object. Places are given in two dimensions on the court, and OnGround turns them into local
 * positions.
 */
#include "modes/bullseye/bullseye_target.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/render/material.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "engine/render/text.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/effects/scene_behaviours.h"
#include "ui/kit/localization/localizer.h"

namespace modes {

using core::Color;
using core::SceneObject;
using core::Vector2;
using core::Vector3;
namespace ground = presentation::ground;

namespace {

constexpr Color kOuterRing{0.16f, 0.5f, 0.98f, 0.92f}, kMiddleRing{0.98f, 0.98f, 1, 0.95f},
    kInnerRing{0.93f, 0.2f, 0.24f, 1}, kRim{1, 1, 1, 1}, kPath{1, 0.85f, 0.3f, 0.75f},
    kGold{1, 0.83f, 0.25f, 1};

// The second coordinate runs along the court's z axis; height stays 0.
Vector3 OnGround(Vector2 place) { return {place.x, 0, place.y}; }

// Draws rings on flat ground, but only within the court: beyond it, no ball counts.
std::shared_ptr<render::Material> CreateRingsMaterial() {
  const render::Shader& usual = render::Toon().GetShader();
  // Static, so the shader is built once for all targets. _CircleMask holds the three radii and the
  // least softness of an edge; with radii 1, 2 and 3, seen from close up, the rim begins at 3 -
  // 0.07 = 2.93. Distances from the middle are taken before scaling, so the rings grow with the
  // object, while _CourtMask is compared with world positions and stays put. The colour is
  // multiplied by its cover before it is written.
  static const render::Look look("BullseyeTarget", usual.vertex, usual.instance, {},
                                 {{"_CircleMask", {}}, {"_CourtMask", {}}, {"_Colors", {}, 4}}, R"(
VARYING vec2 ground, around;
#ifdef VERTEX
void main() {
  vec4 p = vec4(position, 1.0);
  vec3 at = vec3(dot(world0, p), dot(world1, p), dot(world2, p));
  ground = at.xz;
  around = position.xz;
  gl_Position = viewProjection * vec4(at, 1.0);
}
#else
void main() {
  float away = length(around), soft = max(_CircleMask.w, fwidth(away)), line = max(0.07, 2.0 * soft);
  vec4 color = mix(_Colors[0], _Colors[1], smoothstep(0.0, soft, away - _CircleMask.x));
  color = mix(color, _Colors[2], smoothstep(0.0, soft, away - _CircleMask.y));
  color = mix(color, _Colors[3], smoothstep(0.0, soft, away - _CircleMask.z + line));
  float cover = color.a * smoothstep(0.0, soft, _CircleMask.z - away);
  if (cover <= 0.0 || ground.x < _CourtMask.x || ground.x > _CourtMask.y || ground.y < _CourtMask.z ||
      ground.y > _CourtMask.w) discard;
  result = vec4(color.rgb * cover, cover);
}
#endif
)");
  // Comes before the usual transparent things, so that those are drawn over the rings.
  auto material = std::make_shared<render::Material>(look, render::Queue::Transparent - 10);
  std::vector<core::Vector4> colors;
  // The order is that of _Colors in the shader: from the middle outwards, then the rim.
  for (const Color& color : {kInnerRing, kMiddleRing, kOuterRing, kRim})
    colors.push_back({color.r, color.g, color.b, color.a});
  material->SetVectors("_Colors", colors);
  return material;
}

render::ParticleSystem& CreateSparks(core::Transform& parent, int count, Color color) {
  auto& sparks = SceneObject::Create("Sparks", &parent).Add<render::ParticleSystem>();
  sparks.playOnAwake = false;
  sparks.looping = false;
  sparks.duration = 0.3f;
  // No steady flow: all the sparks come in one burst, once Play is called.
  sparks.rate = 0;
  sparks.burst = count;
  sparks.shape = render::ParticleSettings::Shape::Sphere;
  sparks.radius = 0.5f;
  sparks.lifetime = {0.5f, 1.1f};
  sparks.speed = {2, 6};
  sparks.size = {0.1f, 0.24f};
  sparks.gravity = 5;
  sparks.color = color;
  sparks.otherColor = Color::White;
  return sparks;
}

}  // namespace

// The target

BullseyeTarget& BullseyeTarget::Create(core::Transform& court, const core::Rect& inBounds) {
  SceneObject& object = SceneObject::Create("BullseyeTarget", &court);
  auto& target = object.Add<BullseyeTarget>();
  target._path = &SceneObject::Create("Path", &object.GetTransform()).GetTransform();
  SceneObject& rings = SceneObject::Create("Rings", &object.GetTransform());
  const auto material = CreateRingsMaterial();
  // Lowest and highest x, then lowest and highest z, as the shader reads them. The rectangle's y
  // is the court's z.
  material->SetVector("_CourtMask", {inBounds.XMin(), inBounds.XMax(), inBounds.YMin(), inBounds.YMax()});
  ground::AddShape(rings, nullptr, 2).SetSharedMaterial(material);
  rings.SetActive(false);
  target._rings = &rings.GetTransform();
  return target;
}

// Draws the path piece by piece, in the direction in which the target moves.
void BullseyeTarget::ShowPath(std::span<const Vector2> keys) {
  constexpr float pieceSeconds = 0.3f, width = 0.12f;
  HidePath();
  // Three keys give three pieces, the last leading back to the first. They start after 0, 0.3 and
  // 0.6 seconds, and the drawing is over after 0.9.
  const size_t pieces = keys.size() == 2 ? 1 : keys.size();  // between two keys, the way back is the same
  float delay = 0;
  for (size_t i = 0; i < pieces; ++i) {
    const std::array ends{keys[i], keys[(i + 1) % keys.size()]};
    // Equal neighbours add neither a piece nor a pause. A single key is its own neighbour, so it
    // draws nothing.
    if (ends[0] == ends[1]) continue;
    render::MeshRenderer& piece = ground::AddShape("Piece", *_path, ground::Line(ends, width, kPath));
    // Invisible until its turn, as the tween that fades it in may start much later.
    piece.OwnMaterial().SetColor("_Color", Color::White.WithAlpha(0));
    core::Tween::Run(piece, pieceSeconds, [&piece](float t) {
      piece.OwnMaterial().SetColor("_Color", Color::White.WithAlpha(t));
    }).Delayed(delay);
    delay += pieceSeconds;
  }
  _isDrawing = delay > 0;
  // This tween changes nothing and serves as a timer for the whole drawing. It runs on _path, so
  // HidePath can stop it before it clears the flag of a newer path.
  if (_isDrawing) core::Tween::Run(*_path, delay, [](float) {}).OnEnd([this] { _isDrawing = false; });
}

void BullseyeTarget::HidePath() {
  core::Tween::KillAll(*_path);
  _isDrawing = false;
  SceneObject& object = SceneObject::Create("Path", &GetTransform());
  // Puts an empty path in place before the old one is destroyed together with its pieces, so _path
  // stays usable.
  std::exchange(_path, core::Ref<core::Transform>(&object.GetTransform()))->GetObject().Destroy();
}

// The radii go from the innermost ring to the outermost. The mesh is a square just large enough
// for the outer one: a radiusC of 3 spans -3 to 3, and the shader cuts away the corners.
void BullseyeTarget::Enable(Vector2 position, float radiusA, float radiusB, float radiusC) {
  SceneObject& rings = _rings->GetObject();
  const core::Rect around{-radiusC, -radiusC, 2 * radiusC, 2 * radiusC};
  rings.Get<render::MeshFilter>()->SetSharedMesh(ground::Rects({&around, 1}, Color::White));
  rings.Get<render::MeshRenderer>()->OwnMaterial().SetVector("_CircleMask",
                                                             {radiusA, radiusB, radiusC, 0.01f});
  // Grow starts from the current size, so without this a target shown before might not grow from
  // nothing.
  _rings->SetLocalScale({0, 1, 0});
  rings.SetActive(true);
  PositionUpdate(position);
  Grow(1);
}

void BullseyeTarget::Disable(bool playAnimation) {
  if (playAnimation) return Grow(0);
  core::Tween::KillAll(*_rings);
  // Cleared here, as the killed tween can't be relied on to do it.
  _isAnimating = false;
  Hide();
}
void BullseyeTarget::Hide() { _rings->GetObject().SetActive(false); }

void BullseyeTarget::Hit() {
  constexpr float seen = 0.12f;
  // Leaves the target in view for a moment, so it is gone 0.12 + 0.3 = 0.42 seconds after the hit.
  Grow(0, seen);
}

// Scales from the present size to `to`, so a change of direction halfway doesn't jump. The flag is
// set at once and so covers the delay too.
void BullseyeTarget::Grow(float to, float delay) {
  constexpr float seconds = 0.3f;
  core::Tween::KillAll(*_rings);
  _isAnimating = true;
  core::Tween::Run(*_rings, seconds,
                   [this, from = _rings->LocalScale().x, to](float t) {
                     const float size = core::Lerp(from, to, t);
                     _rings->SetLocalScale({size, 1, size});
                   })
      .OnEnd([this, to] {
        _isAnimating = false;
        // Only a shrunken target is switched off; one that has grown stays.
        if (to == 0) Hide();
      })
      .Delayed(delay);
}

void BullseyeTarget::PositionUpdate(Vector2 position) { _rings->SetLocalPosition(OnGround(position)); }

// Effects and messages for a ball's result

BullseyeTargetFeedback& BullseyeTargetFeedback::Create(core::Transform& court) {
  auto& feedback = SceneObject::Create("BullseyeTargetFeedback", &court).Add<BullseyeTargetFeedback>();
  // The order matters: PlayHit takes the hit type's value less 1 as the index, so the type with
  // value 1 gets the 90 golden sparks.
  const std::pair<int, Color> looks[] = {{90, kGold}, {50, kMiddleRing}, {28, kOuterRing}};
  for (size_t ring = 0; const auto& [count, color] : looks)
    feedback._rings[ring++] = &CreateSparks(feedback.GetTransform(), count, color);
  feedback._miss = &CreateSparks(feedback.GetTransform(), 14, {0.7f, 0.74f, 0.8f});
  return feedback;
}

void BullseyeTargetFeedback::PlayHit(match::BullseyeHitTargetType ring, Vector2 position, float radius) {
  if (ring != match::BullseyeHitTargetType::NoHit)
    Play(*_rings.at(static_cast<size_t>(ring) - 1), position, radius);
}
void BullseyeTargetFeedback::PlayMiss(Vector2 position, float radius) { Play(*_miss, position, radius); }

void BullseyeTargetFeedback::Play(render::ParticleSystem& sparks, Vector2 position, float radius) {
  // The emitters share this object's place, so it is moved before the burst.
  GetTransform().SetLocalPosition(OnGround(position));
  sparks.radius = radius / 2;
  sparks.Play();
}

bool BullseyeTargetFeedback::IsAnimating() const {
  return _miss->IsAlive() ||
         std::ranges::any_of(_rings, [](const auto& sparks) { return sparks->IsAlive(); });
}

BullseyeTargetMsg& BullseyeTargetMsg::Create(core::Transform& court) {
  SceneObject& object = SceneObject::Create("BullseyeTargetMsg", &court);
  auto& message = object.Add<BullseyeTargetMsg>();
  SceneObject& words = SceneObject::Create("Words", &object.GetTransform());
  // Only the words turn to the camera. The hit point belongs to the parent and stays flat on the
  // ground.
  words.Add<presentation::Billboard>();
  message._text = &words.Add<render::TextRenderer>();
  message._text->size = 0.9f;
  message._text->sortingOrder = 5;
  constexpr float radius = 0.12f;
  message._hitPoint = &ground::AddShape("HitPoint", object.GetTransform(),
                                        ground::Disc({radius, radius}, Color::White, Color::White, 1), 3);
  object.SetActive(false);
  return message;
}

void BullseyeTargetMsg::SetupMark(Vector2 position, bool isPremiumRound) {
  // The object is reused, so the words of the last message have to go; only the hit point is to
  // show.
  _text->text.clear();
  Rise(position, isPremiumRound);
}
void BullseyeTargetMsg::Setup(std::string_view textKey, Vector2 position, bool isPremiumRound) {
  ui::Localizer::ApplyLocalization(_text.Get(), ui::Localizer::Localize(textKey));
  Rise(position, isPremiumRound);
}
void BullseyeTargetMsg::SetupScore(int32_t score, Vector2 position, bool isPremiumRound) {
  _text->text = "+" + std::to_string(score);
  Rise(position, isPremiumRound);
}

void BullseyeTargetMsg::Rise(Vector2 position, bool isPremiumRound) {
  constexpr float seconds = 1.2f, height = 3, fade = 0.2f;
  // Ends a message that is still rising, whose end would otherwise hide the new one.
  core::Tween::KillAll(*this);
  GetObject().SetActive(true);
  GetTransform().SetLocalPosition(OnGround(position));
  const Color color = isPremiumRound ? kGold : Color::White;
  core::Tween::Run(*this, seconds, [this, color](float t) {
    // The words rise from 0.6 to 3.6.
    _text->GetTransform().SetLocalPosition({0, 0.6f + height * t, 0});
    // Fades in over the first fifth of the time and out over the last: at t = 0.1 the alpha is
    // 0.5, from 0.2 to 0.8 it is 1, and at 0.9 it is 0.5 again. The hit point just fades from the
    // start.
    _text->color = color.WithAlpha(std::min({t / fade, (1 - t) / fade, 1.f}));
    _hitPoint->OwnMaterial().SetColor("_Color", color.WithAlpha(1 - t));
  }).OnEnd([this] { GetObject().SetActive(false); });
}

}  // namespace modes
