/*
 * Draws the disc of possible landing points, its marker and the part lost to the net, all as flat
 * shapes on the ground. Awake builds the shapes, and the setters need them. `_touched` decides who
 * controls the disc: while the player aims, callers set its size and LateUpdate cuts it at the
 * court's lines; otherwise Update shrinks it towards the size and score stored by
 * SetInnerRingSizeOnReceive. ShowRenderers picks the fillings to match, and the lucky effect takes
 * the place of them all.
 */
#include "presentation/aim/random_polar_net_visual.h"

#include "engine/core/gradient.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/effects.h"
#include "engine/render/material.h"
#include "engine/render/particles.h"
#include "match/simulation/net_projection/ground_area.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::Color;
using core::SceneObject;
using core::Vector2;
using core::Vector3;
using match::GroundArea;

namespace {

constexpr float kShadeAlpha = 0.34f;
constexpr Color kOutside{0.8f, 0.1f, 0.12f, 0.5f}, kInNet{0.02f, 0.07f, 0.22f, 0.55f};

// Starts at the top and runs clockwise with y up, the same way round as Outline.
GroundArea::Contour Circle(float radius, int corners = 32) {
  GroundArea::Contour points;
  for (int i = 0; i < corners; ++i) {
    const float angle = float(i) / corners * 2 * core::kPi;
    points.push_back({radius * std::sin(angle), radius * std::cos(angle)});
  }
  return points;
}

GroundArea::Contour Outline(const core::Rect& rect) {
  return {rect.Min(), {rect.XMin(), rect.YMax()}, rect.Max(), {rect.XMax(), rect.YMin()}};
}

// One mesh of diameter 1 for all visuals, so it must not be changed in place. Because of that
// diameter, the disc's local scale is its size in metres across.
const std::shared_ptr<render::Mesh>& WholeDisc() {
  static const auto disc = ground::Disc({0.5f, 0.5f}, Color::White, Color::White, 1);
  return disc;
}

// Two rings, a dot in the middle, and four ticks between them.
std::shared_ptr<render::Mesh> Crosshair() {
  // `turn` counts from the y axis towards x, so odd eighths of a full turn put the ticks on the
  // diagonals.
  const auto tick = [](float turn) {
    const Vector2 way{std::sin(turn), std::cos(turn)};
    const std::array ends{way * 0.35f, way * 0.43f};
    return ground::Line(ends, 0.025f, Color::White.WithAlpha(0.9f));
  };
  constexpr float eighth = core::kPi / 4;
  return ground::Joined({ground::Ring(0.24f, 0.262f, Color::White.WithAlpha(0.85f)),
                         ground::Disc({0.055f, 0.055f}, Color::White, Color::White, 1), tick(eighth),
                         tick(3 * eighth), tick(5 * eighth), tick(7 * eighth)});
}

// A ring with an arrow that points along the stroke.
std::shared_ptr<render::Mesh> Marker() {
  const std::array arrow{Vector2{-0.11f, 0.26f}, Vector2{0, 0.38f}, Vector2{0.11f, 0.26f}};
  return ground::Joined({ground::Ring(0.12f, 0.17f, Color::White),
                         ground::Disc({0.05f, 0.05f}, Color::White, Color::White, 1),
                         ground::Line(arrow, 0.05f, Color::White)});
}

// Adds a circle around the disc. Its line is equally wide on discs of any size.
render::LineRenderer& AddCircle(core::Transform& disc, float width, int order) {
  auto& line = SceneObject::Create("Ring", &disc).Add<render::LineRenderer>();
  line.SetSharedMaterial(render::BlendedGlow());
  line.facing = render::Ribbon::Facing::Ground;
  line.inWorld = false;
  line.closed = true;
  line.sortingOrder = order;
  line.startWidth = line.endWidth = width;
  // These points are in the disc's space, where the rim is at 0.5, so the circle grows with
  // SetScale.
  for (const Vector2 point : Circle(0.5f, 48)) line.points.push_back({point.x, 0, point.y});
  return line;
}

RandomPolarNetVisual& Create(std::string name) {
  auto& visual = SceneObject::Create(std::move(name)).Add<RandomPolarNetVisual>();
  // The setters use objects that Awake creates, so Awake must have run by the time Add returns.
  visual.SetTargetPositionVisible(false);
  visual.SetNetVisible(false);
  visual.SetVisible(false);
  return visual;
}

}  // namespace

RandomPolarNetVisual& GameplayAssetsFactory::CreateLocalRandomPolarNetVisual() const {
  return Create("LocalRandomPolarNetVisual");
}
RandomPolarNetVisual& GameplayAssetsFactory::CreateRemoteRandomPolarNetVisual() const {
  return Create("RemoteRandomPolarNetVisual");
}

void RandomPolarNetVisual::Awake() {
  const auto& white = Color::White;
  // What hangs below this object is scaled with the disc. The ghost, the marker and the net's area
  // are its siblings and keep their own size.
  _scoreCircle = &SceneObject::Create("ScoreCircle", &GetTransform()).GetTransform();
  _courtShade = &ground::AddShape("CourtShade", *_scoreCircle, WholeDisc());
  // Has no mesh until LateUpdate finds a part of the disc outside the lines.
  _errorShade = &ground::AddShape("ErrorShade", *_scoreCircle, nullptr);
  _courtEnemyShade = &ground::AddShape("CourtEnemyShade", *_scoreCircle,
                                       ground::Disc({0.5f, 0.5f}, white.WithAlpha(0.4f), white, 0));
  _innerRing = &ground::AddShape("InnerRing", *_scoreCircle, Crosshair(), 2);
  AddCircle(*_scoreCircle, 0.2f, 0).colors = core::Gradient({{0, white}}, {{0, 0.85f}});
  _ring = &AddCircle(*_scoreCircle, 0.1f, 1);

  _ghostEffect =
      &ground::AddShape("Ghost", GetTransform(), ground::Ring(0.5f, 0.56f, white), 3).GetTransform();
  _ghostEffect->GetObject().SetActive(false);
  _targetTransform = &ground::AddShape("Target", GetTransform(), Marker(), 4).GetTransform();
  _netProjection = &ground::AddShape("Net", GetTransform(), nullptr, 1);
  // Colours the ring and the shades and sizes the inner ring, so it has to come after all of them
  // are made.
  SetScore(100);
  ShowRenderers();
}

bool RandomPolarNetVisual::Visible() const { return GetObject().IsActiveSelf(); }
void RandomPolarNetVisual::SetVisible(bool visible) { GetObject().SetActive(visible); }

float RandomPolarNetVisual::Scale() const { return _scoreCircle->LocalScale().x; }
void RandomPolarNetVisual::SetScale(float radius) {
  _scoreCircle->SetLocalScale(Vector3::One * (radius * 2));
}
bool RandomPolarNetVisual::ShowScoreCircle() const { return _scoreCircle->GetObject().IsActiveSelf(); }
void RandomPolarNetVisual::SetShowScoreCircle(bool shown) { _scoreCircle->GetObject().SetActive(shown); }

Color RandomPolarNetVisual::GetColorWithScore(float score) {
  static const core::Gradient colors(
      {{0.2f, Color{1, 0.35f, 0.29f}}, {0.55f, Color{1, 0.82f, 0.23f}}, {0.85f, Color{0.48f, 0.94f, 0.24f}}},
      {});
  // A score of 37.5 becomes 0.375, halfway between the keys of red and yellow.
  return colors.Evaluate(score / 100).WithAlpha(0.9f);
}

void RandomPolarNetVisual::SetScore(int32_t score) {
  // Keeps the inner ring's scale below within 0.5 to 1, whatever the caller passes.
  score = std::clamp(score, 0, 100);
  const Color color = GetColorWithScore(float(score));
  _ring->colors = core::Gradient({{0, color}}, {{0, color.a}});
  for (const Renderer& shade : {_courtShade, _courtEnemyShade})
    shade->OwnMaterial().SetColor("_Color", color.WithAlpha(kShadeAlpha));
  // The better the ball, the larger the inner ring, as more strokes land in the middle.
  _innerRing->GetTransform().SetLocalScale(Vector3::One * (1 / core::Lerp(2, 1, float(score) / 100)));
}

void RandomPolarNetVisual::SetInnerRingSizeOnAim(float innerSize, bool serve, int32_t originalScore) {
  ClearLuckyScoreCircleVfx();
  // From here on Update leaves the disc alone, until SetInnerRingSizeOnReceive or
  // DidReachFinalPosition clears the flag.
  _touched = true;
  SetScale(innerSize);
  _ghostEffect->GetObject().SetActive(false);
  if (serve) {
    // A serve has no receive before it, so the values to which DidReachFinalPosition returns are
    // stored here. Other strokes keep those of the last receive.
    _finalScore = originalScore;
    _ghostTargetSize = innerSize * 2;
    SetScore(originalScore);
  } else {
    _isRunning = false;
  }
  ShowRenderers();
}

void RandomPolarNetVisual::SetInnerRingSizeOnReceive(float fullSize, float innerSize, int32_t originalScore,
                                                     int32_t finalScore, bool runAnimation) {
  ClearLuckyScoreCircleVfx();
  _originalScore = originalScore;
  _finalScore = finalScore;
  _touched = false;
  _ghostTargetSize = innerSize * 2;
  const float whole = fullSize * 2;
  // Without a difference in size there is nothing to animate, and the disc takes its final size at
  // once.
  if (whole == _ghostTargetSize || !runAnimation) {
    _ghostEffect->GetObject().SetActive(false);
    // While a shrink is under way, neither branch restarts it: a further call only moves the
    // target and the final score. `_isRunning` also stays true after the target is reached, so
    // repeated calls don't replay the animation.
    SetScale(innerSize);
  } else if (!_isRunning) {
    constexpr float seconds = 1 / 6.f;
    // The speed is chosen so that each shrink takes a sixth of a second. Radii 1.5 and 1 are
    // diameters 3 and 2, which makes 6 metres per second.
    _ghostSpeed = std::abs(whole - _ghostTargetSize) / seconds;
    _ghostSize = whole;
    _isRunning = true;
    SetScale(fullSize);
  }
  ShowRenderers();
}

void RandomPolarNetVisual::DidReachFinalPosition() {
  _isRunning = _touched = false;
  _ghostSize = _ghostTargetSize;
  _ghostEffect->GetObject().SetActive(false);
  SetScore(_finalScore);
  SetScale(_ghostTargetSize / 2);
}

void RandomPolarNetVisual::Update() {
  if (_touched) return;
  // The exact comparison works because MoveTowards ends on the target itself instead of passing
  // it.
  if (!_isRunning || _ghostSize == _ghostTargetSize) {
    SetScale(_ghostTargetSize / 2);
    SetScore(_finalScore);
    // ShowGhost refills this on every step of the shrink, so the ghost stays for 0.2 s after the
    // last one.
    _ghostRest -= core::Time::Delta();
    if (_ghostRest <= 0) _ghostEffect->GetObject().SetActive(false);
    return;
  }
  _ghostSize = core::MoveTowards(_ghostSize, _ghostTargetSize, _ghostSpeed * core::Time::Delta());
  SetScale(_ghostSize / 2);
  // The quotient rises to 1 as the ghost shrinks. From diameter 3 to 2 it goes from 0.67 to 1, so
  // the colour starts well on its way to the final score's. The disc itself changes colour only at
  // the end.
  ShowGhost(core::Lerp(float(_originalScore), float(_finalScore), _ghostTargetSize / _ghostSize));
}

void RandomPolarNetVisual::ShowGhost(float score) {
  _ghostRest = 0.2f;
  _ghostEffect->GetObject().SetActive(true);
  _ghostEffect->SetLocalScale(Vector3::One * _ghostSize);
  _ghostEffect->GetObject().Get<render::MeshRenderer>()->OwnMaterial().SetColor("_Color",
                                                                                GetColorWithScore(score));
}

// Cuts the disc along the court's lines where they cross it.
void RandomPolarNetVisual::LateUpdate() {
  const float size = Scale();
  if (!_touched || size <= 0) return;
  const Vector3 middle = GetTransform().Position();
  // Moves the court's area into the disc's space, with the world's z as y. For a disc of diameter
  // 2 at x = 3, a line at x = 4 comes to (4 - 3) / 2 = 0.5, just on the rim.
  const core::Rect inbounds{(_courtInbounds.x - middle.x) / size, (_courtInbounds.y - middle.z) / size,
                            _courtInbounds.width / size, _courtInbounds.height / size};
  // Building meshes is costly, so it is done only when the disc or the area has moved or changed
  // size.
  if (inbounds == _shownInbounds) return;
  _shownInbounds = inbounds;

  static const GroundArea::Contour disc = Circle(0.5f);
  // Lines that miss the disc's bounding square cut nothing, so the shared mesh will do and no
  // error part is needed.
  const bool isWhole = inbounds.XMin() <= -0.5f && inbounds.YMin() <= -0.5f && inbounds.XMax() >= 0.5f &&
                       inbounds.YMax() >= 0.5f;
  const std::array both{disc, Outline(inbounds)};
  const auto show = [](const Renderer& renderer, std::shared_ptr<render::Mesh> mesh) {
    renderer->GetObject().Get<render::MeshFilter>()->SetSharedMesh(std::move(mesh));
  };
  // The two meshes complement each other: what lies in both outlines keeps the score's colour, and
  // the rest of the disc turns red.
  show(_courtShade, isWhole ? WholeDisc() : ground::Area(GroundArea::Inside(both), Color::White));
  show(_errorShade,
       isWhole ? nullptr
               : ground::Area(GroundArea::InsideExcept(std::span(both).first(1), both[1]), kOutside));
}

void RandomPolarNetVisual::ShowRenderers() {
  // The result depends on `_luckyVfxInstance` and `_touched` alone, so call this after changing
  // either. The aiming player sees the disc cut at the lines, and otherwise a plain one is shown.
  // The white outer circle isn't switched here.
  const bool shown = !_luckyVfxInstance;
  _courtShade->SetEnabled(shown && _touched);
  _errorShade->SetEnabled(shown && _touched);
  _courtEnemyShade->SetEnabled(shown && !_touched);
  _innerRing->SetEnabled(shown);
  _ring->SetEnabled(shown);
}

void RandomPolarNetVisual::ActiveLuckyScoreCircleVFX() {
  if (_luckyVfxInstance) return;
  constexpr Color gold{1, 0.85f, 0.25f}, green{0.45f, 1, 0.35f};
  // As a child of the disc, the effect follows its size.
  SceneObject& object = SceneObject::Create("Lucky", _scoreCircle.Get());
  ground::AddShape(object,
                   ground::Joined({ground::Disc({0.5f, 0.5f}, gold.WithAlpha(0.1f), gold.WithAlpha(0.6f), 0),
                                   ground::Ring(0.46f, 0.5f, gold)}),
                   2);
  SceneObject& above = SceneObject::Create("Stars", &object.GetTransform());
  above.GetTransform().SetLocalRotation(core::Quaternion::Euler(-90, 0, 0));
  auto& stars = above.Add<render::ParticleSystem>();
  stars.SetSharedMaterial(render::AdditiveGlow());
  stars.rate = 24;
  stars.lifetime = {0.4f, 0.8f};
  stars.speed = {0.6f, 1.4f};
  stars.size = {0.06f, 0.14f};
  stars.radius = 0.6f;
  stars.color = gold;
  stars.otherColor = green;
  stars.colorOverLife = core::Gradient({{0, Color::White}}, {{0, 1}, {1, 0}});
  // Runs last, when all parts exist, so that cameras treat them like the rest of the visual.
  for (SceneObject* part : object.Tree()) part->layer = GetObject().layer;
  _luckyVfxInstance = &object;
  ShowRenderers();
}

void RandomPolarNetVisual::ClearLuckyScoreCircleVfx() {
  if (!_luckyVfxInstance) return;
  _luckyVfxInstance->Destroy();
  // Must be empty before ShowRenderers, which would otherwise keep the disc hidden.
  _luckyVfxInstance = nullptr;
  ShowRenderers();
}

Vector3 RandomPolarNetVisual::TargetPosition() const { return _targetTransform->Position(); }
void RandomPolarNetVisual::SetTargetPosition(Vector3 position) {
  // The height passed in is ignored: the marker lies 2 mm above the ground so that it doesn't
  // flicker against it.
  _targetTransform->SetPosition({position.x, 0.002f, position.z});
}
Vector3 RandomPolarNetVisual::TargetDirection() const { return _targetTransform->Rotation().EulerAngles(); }
void RandomPolarNetVisual::SetTargetDirection(Vector3 direction) {
  _targetTransform->SetRotation(core::Quaternion::LookRotation(direction));
}
bool RandomPolarNetVisual::TargetPositionVisible() const {
  return _targetTransform->GetObject().IsActiveSelf();
}
void RandomPolarNetVisual::SetTargetPositionVisible(bool visible) {
  _targetTransform->GetObject().SetActive(visible);
}

bool RandomPolarNetVisual::NetVisible() const { return _netProjection->GetObject().IsActiveSelf(); }
void RandomPolarNetVisual::SetNetVisible(bool visible) { _netProjection->GetObject().SetActive(visible); }

void RandomPolarNetVisual::UpdateClosedNetProjection(const GroundArea& area) {
  // The area has to be relative to this object's position, as the mesh belongs to its child.
  _netProjection->GetObject().Get<render::MeshFilter>()->SetSharedMesh(ground::Area(area, kInNet));
}

void RandomPolarNetVisual::UpdateNetProjection(std::span<const Vector3> edge) {
  const Vector3 middle = GetTransform().Position();
  const auto count = uint32_t(edge.size());
  auto strip = std::make_shared<render::Mesh>("Strip");
  // First come the points of the edge, then as many on the net's line, so that point i faces point
  // i + count. The net stands at z = 0 in the world, which is -middle.z from here.
  for (const bool isNet : {false, true})
    for (const Vector3& point : edge) {
      const Vector3 place = point - middle;
      strip->vertices.push_back(isNet ? Vector3{place.x, 0, -middle.z} : place);
      const float width = std::abs(edge.back().x - edge.front().x);
      // Runs from 0 to 1 along the edge and from 0 at the net to 1 at the edge. An edge without
      // width gets 0 instead of a division by zero.
      strip->uv.push_back({width > 0 ? std::abs(point.x - edge.front().x) / width : 0, isNet ? 0.f : 1.f});
    }
  // Two triangles join each pair of neighbours; three points give 0-3-4, 0-4-1, 1-4-5 and 1-5-2.
  // Written as i + 1 < count, the test also holds for an empty edge, where count - 1 would wrap
  // around.
  for (uint32_t i = 0; i + 1 < count; ++i)
    strip->Triangles().insert(strip->Triangles().end(),
                              {i, i + count, i + 1 + count, i, i + 1 + count, i + 1});
  strip->colors.assign(strip->vertices.size(), kInNet);
  strip->shades = strip->colors;
  strip->normals.assign(strip->vertices.size(), Vector3::Up);
  strip->RecalculateBounds();
  _netProjection->GetObject().Get<render::MeshFilter>()->SetSharedMesh(std::move(strip));
}

void RandomPolarNetVisual::UpdateFakeNetProjection(float percentage, Vector3 position, float errorRadius,
                                                   bool clearNet) {
  const float z = GetTransform().Position().z, towardsNet = -core::Sign(z);
  if (clearNet) {
    // The share of the disc between its rim at the net and `position`. With z = -10 and radius 2
    // the rim is at -8, so a ball landing at -9 gives 1 / 4 = 0.25. A percentage of 0.4 then drops
    // to 0.15, which leaves a gap before the marker.
    const float most = std::abs(position.z - (z + towardsNet * errorRadius)) / (2 * errorRadius);
    if (most < percentage) percentage = most - 0.1f;
  }
  // The clamp also catches a negative share, which arises when `position` is within a tenth of the
  // disc from the rim.
  const float depth = core::Clamp01(percentage) * 2 * errorRadius, edge = towardsNet * errorRadius;
  // The strip reaches from the rim inwards, and min finds its lower side for either half of the
  // court. With radius 2 and depth 0.6 it covers 1.4 to 2, or -2 to -1.4 on the other half.
  const core::Rect strip{-errorRadius, std::min(edge, edge - towardsNet * depth), 2 * errorRadius, depth};
  UpdateClosedNetProjection(GroundArea::Inside(std::array{Circle(errorRadius), Outline(strip)}));
}

}  // namespace presentation
