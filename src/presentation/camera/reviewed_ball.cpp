/*
 * Builds and animates the close-up of a bounce: ground grains, light, the mark, and a ball that
 * falls, touches and flies off. Create builds the parts once for a surface. Show then places them
 * and makes a new mesh for the mark, whose shape and shading depend on the bounce. ShowAt sets the
 * state of the moving parts from the time alone, so it can be called for any moment, but only
 * after Show. The meshes lie flat, apart from the seam, since the camera looks straight down.
 */
#include "presentation/camera/reviewed_ball.h"

#include "engine/core/ease.h"
#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"
#include "presentation/effects/ground_shapes.h"
#include "ui/theme/colors.h"

namespace presentation {

using assets::Surface;
using core::Color;
using core::Quaternion;
using core::Transform;
using core::Vector2;
using core::Vector3;
using match::official_review::BallEllipse;
using render::Solids;
using ui::theme::Rgb;

namespace {

constexpr float kRadius = 0.09f;                              // of the ball, as in the match
constexpr float kFall = 0.1f, kTouch = 0.4f, kLeave = 0.46f;  // seconds
constexpr float kMarkHeightAboveCourtLines = 0.03f;
constexpr Vector2 kTowardsLight{-0.707f, 0.707f};  // in the picture: from the upper left
// Slightly more than the first view needs: a half height of 0.6 in a picture of 640 by 558 is
// about 0.69 to each side.
constexpr Vector2 kGround{0.74f, 0.64f};           // half the size of the ground shown at first

struct Tones {
  Color deep, floor, rim;   // of the mark: in its shade, in the light, and around it
  Color lit, dark, thrown;  // grains on the ground, and those that fly
};
// The surface's value is the index, so the rows must keep the order of the enum. A value beyond
// the three rows throws.
const Tones& TonesOf(Surface surface) {
  static const std::array<Tones, 3> all{{
      {Rgb(0x06173C, 0.96f), Rgb(0x12305F, 0.95f), Rgb(0xD5E8FF), Rgb(0xFFFFFF, 0.2f), Rgb(0x04112F, 0.22f),
       Rgb(0xFFFFFF)},
      {Rgb(0x5E1C06, 0.97f), Rgb(0x8E3813, 0.95f), Rgb(0xFFD2A8), Rgb(0xFFFFFF, 0.22f), Rgb(0x4A1604, 0.3f),
       Rgb(0xFFC79A)},
      {Rgb(0x0E3510, 0.96f), Rgb(0x2E6A22, 0.95f), Rgb(0xDDFFB0), Rgb(0xE8FFB8, 0.26f), Rgb(0x0C4218, 0.3f),
       Rgb(0xC8F08A)},
  }};
  return all.at(size_t(surface));
}

std::shared_ptr<render::Mesh> Taken(Solids& solids, std::string name) {
  return std::make_shared<render::Mesh>(solids.Take(std::move(name)));
}

// Adds the part of an ellipse between two shares of its half axes. `paint` gives the colour for a point of
// the unit circle.
void Ring(Solids& solids, Vector2 halfAxes, float inner, float outer, const auto& paint) {
  constexpr int corners = 48;
  for (int i = 0; i < corners; ++i) {
    // Corner 0 is at the top of the picture, and the angle grows to the right: corner 12 of 48 is
    // at (1, 0).
    const auto at = [](int corner, float share) {
      const float angle = float(corner) / corners * 2 * core::kPi;
      return Vector2{std::sin(angle), std::cos(angle)} * share;
    };
    // With an inner share of 0 the first and last place coincide, and the quad becomes a triangle.
    const std::array places{at(i, inner), at(i, outer), at(i + 1, outer), at(i + 1, inner)};
    std::array<Vector3, 4> quad;
    std::array<Color, 4> colors;
    for (size_t k = 0; k < places.size(); ++k) {
      quad[k] = {places[k].x * halfAxes.x, 0, places[k].y * halfAxes.y};
      // The colour is taken before the half axes stretch the place, so a long, narrow mark is
      // shaded like a round one.
      colors[k] = paint(places[k]);
    }
    solids.Quad(quad, colors);
  }
}

// The ball's dent in the ground: dark on the side towards the light, lit on the far side, where the rim is
// brightest, too.
std::shared_ptr<render::Mesh> Mark(Vector2 halfAxes, Vector2 towardsLight, const Tones& tones) {
  // Colours are worked out at the corners only and blended between them. The floor is therefore
  // cut into several rings, which lets its shading follow the curve of the steps more closely.
  Solids solids;
  const auto towards = [&](Vector2 place, float from, float to) {
    return core::SmoothStep(from, to, Dot(place, towardsLight));
  };
  // Is 1 at the edge opposite the light, where the place turned around gives a product of 1, and 0
  // at the edge nearest to it.
  const auto away = [&](Vector2 place) { return towards(place * -1, -0.2f, 0.9f); };
  const auto floor = [&](Vector2 place) {
    return Lerp(tones.floor, tones.deep, towards(place, -0.7f, 0.6f));
  };
  const auto wall = [&](Vector2 place) {
    return Lerp(floor(place), Lerp(tones.deep, Color::Black, 0.35f), towards(place, 0, 0.9f));
  };
  for (const auto& [inner, outer] : {std::pair(0.f, 0.4f), {0.4f, 0.7f}, {0.7f, 0.84f}})
    Ring(solids, halfAxes, inner, outer, floor);
  Ring(solids, halfAxes, 0.84f, 1, wall);
  // Lies within the wall's ring at the same height, so it is added after the wall to be drawn over
  // it.
  Ring(solids, halfAxes, 0.86f, 0.91f,
       [&](Vector2 place) { return tones.rim.WithAlpha(0.5f * away(place)); });
  Ring(solids, halfAxes, 1, 1.06f,
       [&](Vector2 place) { return tones.rim.WithAlpha(core::Lerp(0.45f, 1, away(place))); });
  return Taken(solids, "Mark");
}

void Grain(Solids& solids, Vector2 place, float radius, Color color) {
  const auto at = [&](int corner) {
    const float angle = float(corner) / 8 * 2 * core::kPi;
    return Vector3{place.x + radius * std::sin(angle), 0, place.y + radius * std::cos(angle)};
  };
  // Three quads fill the octagon: one half, the strip across the middle, and the other half.
  for (const auto& [a, b, c, d] : {std::array{0, 1, 2, 3}, {0, 3, 4, 7}, {4, 5, 6, 7}})
    solids.Quad({{at(a), at(b), at(c), at(d)}}, color);
}

// The meshes are kept, because each match creates a review of its own.
std::shared_ptr<render::Mesh> Grains(Surface surface) {
  static std::array<std::shared_ptr<render::Mesh>, 3> all;
  std::shared_ptr<render::Mesh>& grains = all.at(size_t(surface));
  if (grains) return grains;
  constexpr float perSquareMetre = 600;
  const Tones& tones = TonesOf(surface);
  // A fixed seed gives the same ground each time. Another number of draws, or another order,
  // changes the whole pattern.
  core::SeededRandom random(5);
  const auto between = [&](float from, float to) { return core::Lerp(from, to, float(random.NextDouble())); };
  Solids solids;
  // The ground measures 1.48 by 1.28 metres, which gives 1136 grains, or 2272 blades on grass.
  const int count = int(perSquareMetre * 4 * kGround.x * kGround.y) * (surface == Surface::Grass ? 2 : 1);
  for (int i = 0; i < count; ++i) {
    const Vector2 place{between(-kGround.x, kGround.x), between(-kGround.y, kGround.y)};
    const Color color = i % 2 ? tones.lit : tones.dark;
    if (surface == Surface::Grass) {  // blades, which lean a little to one side
      const float angle = between(-0.5f, 0.7f), length = between(0.012f, 0.03f);
      const Vector3 foot{place.x, 0, place.y}, side{between(0.0014f, 0.0026f), 0, 0};
      const Vector3 tip = foot + Vector3{std::sin(angle), 0, std::cos(angle)} * length;
      // The tip is used twice, which makes the blade a triangle. It lies flat, as its height could
      // not be seen from above.
      solids.Quad({{foot - side, tip, tip, foot + side}}, color);
    } else {
      const float size = between(0, 1), largest = surface == Surface::Clay ? 0.0062f : 0.0044f;
      // Squaring makes small grains more common. A draw of 0.5 counts as 0.25, which on clay gives
      // a radius of about 3 millimetres out of at most 6.2.
      Grain(solids, place, core::Lerp(0.002f, largest, size * size), color);
    }
  }
  return grains = Taken(solids, "Grain");
}

// Makes a picture of half height 1 brighter on the upper left and darker on the lower right.
void AddLight(Solids& solids) {
  // Wider than the picture's shape of about 1.147 to 1, so that no edge shows once ShowAt has
  // scaled it to the half height.
  constexpr float wide = 1.2f, high = 1.05f;
  const std::array<Vector3, 4> corners{
      {{-wide, 0, -high}, {-wide, 0, high}, {wide, 0, high}, {wide, 0, -high}}};
  constexpr Color white = Color::White, dark = ui::theme::Shade;
  // The corners run from the lower left by way of the upper left and upper right to the lower
  // right. Only the second is bright here, and only the fourth dark in the next quad.
  solids.Quad(corners, {white.WithAlpha(0), white.WithAlpha(0.2f), white.WithAlpha(0), white.WithAlpha(0)});
  solids.Quad(corners, {dark.WithAlpha(0), dark.WithAlpha(0), dark.WithAlpha(0), dark.WithAlpha(0.3f)});
}

// Clay is swept: faint strokes of the broom, lit and dark in turn.
void AddBroomStrokes(Solids& solids) {
  constexpr float every = 0.085f, width = 0.01f;
  constexpr int steps = 16;
  // The outermost strokes lie at 0.68, just beyond the ground's 0.64.
  for (int i = -8; i <= 8; ++i) {
    // An odd negative number leaves -1, which also counts as true, so the colours alternate across
    // zero as well.
    const Color color = i % 2 ? Rgb(0x7A2E12, 0.16f) : Rgb(0xFFD9B8, 0.16f);
    const auto at = [&](int step, float aside) {
      const float along = float(step) / steps * 2 - 1;
      // The squared term bows each stroke by 0.03 in the middle and by nothing at the ends. The
      // term after it tilts the stroke a little.
      return Vector3{along * kGround.x, 0,
                     float(i) * every + 0.03f * (1 - along * along) + 0.012f * along + aside};
    };
    for (int k = 0; k < steps; ++k)
      solids.Quad({{at(k, 0), at(k, width), at(k + 1, width), at(k + 1, 0)}}, color);
  }
}

// The ball from above, lit from the upper left.
std::shared_ptr<render::Mesh> BallFace() {
  constexpr Color lit = Rgb(0xFBFFC0), middle = Rgb(0xE6FB4E), dark = Rgb(0x9CC010);
  constexpr Vector2 size{kRadius, kRadius};
  Solids solids;
  const auto paint = [&](Vector2 place) {
    // The brightest point lies 0.55 of the radius towards the light. The far edge is 1.55 away
    // from it, which comes to about 1, the dark end of the scale.
    const float away = Distance(place, kTowardsLight * 0.55f) / 1.5f;
    return away < 0.35f ? Lerp(lit, middle, away / 0.35f) : Lerp(middle, dark, (away - 0.35f) / 0.65f);
  };
  // Five rings, because a single one would blend straight from the middle to the edge and lose the
  // bright spot.
  for (int i = 0; i < 5; ++i) Ring(solids, size, float(i) / 5, float(i + 1) / 5, paint);
  return Taken(solids, "BallFace");
}

// The ball's seam, the whole way around.
std::shared_ptr<render::Mesh> Seam() {
  constexpr int steps = 72;
  std::vector<Vector3> points;
  // Stops one step before the full turn, because the tube is closed and the first point must not
  // come twice.
  for (int i = 0; i < steps; ++i) {
    const float t = float(i) / steps * 2 * core::kPi;
    // The curve already keeps within about 1 percent of the unit sphere. Normalizing removes the
    // rest.
    const Vector3 place{0.75f * std::cos(t) + 0.25f * std::cos(3 * t), 0.87f * std::sin(2 * t),
                        0.75f * std::sin(t) - 0.25f * std::sin(3 * t)};
    // The tube's middle lies at 0.95 of the radius and its thickness adds 0.07, so the seam stands
    // out by 2 percent.
    points.push_back(place.Normalized() * (kRadius * 0.95f));
  }
  Solids solids;
  solids.Tube(points, kRadius * 0.07f, true, {Color::White, Color::White, Color::White}, 6);
  return Taken(solids, "Seam");
}

// A trail from the ball's middle back to a point, with a white core.
std::shared_ptr<render::Mesh> Trail() {
  constexpr float length = 0.52f;
  Solids solids;
  for (const auto& [share, color] : {std::pair(0.86f, Rgb(0xF2FF8A, 0.85f)), {0.4f, Rgb(0xFFFFFF, 0.9f)}}) {
    const float side = kRadius * share;
    const Vector3 end{0, 0, -length};
    // Both far corners are the same point, which makes a wedge that fades to nothing. It points to
    // -z, where the ball comes from.
    solids.Quad({{{-side, 0, 0}, {side, 0, 0}, end, end}},
                {color, color, color.WithAlpha(0), color.WithAlpha(0)});
  }
  return Taken(solids, "Trail");
}

std::shared_ptr<render::Mesh> Grit(Color color) {
  constexpr int count = 15;
  core::SeededRandom random(3);
  Solids solids;
  for (int i = 0; i < count; ++i) {
    // Each grain has a sector of 24 degrees and moves by at most 19.2 within it. Neighbours
    // therefore stay at least 4.8 degrees apart, and yet look scattered.
    const float angle = (float(i) + float(random.NextDouble()) * 0.8f) / count * 2 * core::kPi;
    const float away = core::Lerp(0.17f, 0.27f, float(random.NextDouble()));
    Grain(solids, Vector2{std::sin(angle), std::cos(angle)} * away,
          core::Lerp(0.006f, 0.014f, float(random.NextDouble())), color);
  }
  return Taken(solids, "Grit");
}

Transform& Add(std::string name, Transform& parent, std::shared_ptr<render::Mesh> mesh, int order) {
  return ground::AddShape(std::move(name), parent, std::move(mesh), order).GetTransform();
}

// Returns how far `time` is on the way between two others, from 0 to 1.
float Share(float time, float from, float to) { return core::Clamp01((time - from) / (to - from)); }

// The tint goes into the renderer's property block and not into the material, so that other parts
// with the same material keep their own alpha. A part with no alpha left is switched off.
void Fade(Transform& part, float alpha) {
  part.GetObject().SetActive(alpha > 0);
  render::Values tint;
  tint.SetColor("_Color", Color::White.WithAlpha(alpha));
  part.GetObject().Get<render::MeshRenderer>()->SetPropertyBlock(tint);
}

}  // namespace

ReviewedBall& ReviewedBall::Create(Transform& parent, Surface surface) {
  core::SceneObject& object = core::SceneObject::Create("ReviewedBall", &parent);
  auto& ball = object.Add<ReviewedBall>();
  // Set before the building steps, which choose the grains, the strokes and the grit's colour by
  // it.
  ball._surface = surface;
  ball.BuildGround();
  ball.BuildBall();
  // Comes after both building steps, so that the tree holds all parts. The review's camera draws
  // only this layer and the court's.
  for (core::SceneObject* part : object.Tree()) part->layer = assets::ReviewLayer;
  return ball;
}

void ReviewedBall::BuildGround() {
  Transform& place = GetTransform();
  const auto underLines = [&](std::string name, Solids& solids, int order) -> Transform& {
    auto& shape = ground::AddShape(name, place, Taken(solids, name), order);
    // The queue is changed on the shape's own material, so other shapes keep theirs.
    shape.OwnMaterial().renderQueue = GroundQueue;
    return shape.GetTransform();
  };
  Solids light, strokes;
  AddLight(light);
  _light = &underLines("Light", light, 1);
  if (_surface == Surface::Clay) {
    AddBroomStrokes(strokes);
    underLines("BroomStrokes", strokes, 0);
  }
  // Has no mesh yet. Show makes one for each bounce.
  _mark = &Add("BallMark", place, nullptr, 0);
  Add("Grain", place, Grains(_surface), 1);
}

void ReviewedBall::BuildBall() {
  Transform& place = GetTransform();
  constexpr Color shade = ui::theme::Shade, white = Color::White;
  const auto disc = [](float radius, Color middle, Color rim, float edge) {
    return ground::Disc({radius, radius}, middle, rim, edge);
  };
  _shadow = &Add("Shadow", place, disc(kRadius * 1.15f, shade.WithAlpha(0.42f), shade.WithAlpha(0), 0.7f), 2);
  _rings = &Add("Rings", place,
                ground::Joined({ground::Ring(0.147f, 0.163f, white.WithAlpha(0.95f)),
                                ground::Ring(0.21f, 0.219f, white.WithAlpha(0.6f))}),
                3);
  _grit = &Add("Grit", place, Grit(TonesOf(_surface).thrown), 4);

  // Show turns this transform along the mark, so that ShowAt can move the ball along one axis,
  // whatever the direction of flight.
  _way = &core::SceneObject::Create("Way", &place).GetTransform();
  _ball = &core::SceneObject::Create("Ball", _way.Get()).GetTransform();
  _trail = &Add("Trail", *_ball, Trail(), 6);
  constexpr Color glow = Rgb(0xF4FF9A);
  Add("Glow", *_ball, disc(kRadius * 1.9f, glow.WithAlpha(0.5f), glow.WithAlpha(0), 0.5f), 5);
  // Reaches a tenth of the radius beyond the face and so leaves a dark border of 9 millimetres
  // around the ball.
  Add("Edge", *_ball, disc(kRadius * 1.1f, Rgb(0x3F5600), Rgb(0x3F5600), 1), 7);
  // LastSolid, because the review's lines cover everything solid that is drawn before them.
  const auto solid = std::make_shared<render::Material>(render::Toon(), render::Queue::LastSolid);
  solid->SetFloat("_OutlineWidth", 0);
  const auto face = [&](std::string name, std::shared_ptr<render::Mesh> mesh) -> Transform& {
    auto& part = ground::AddShape(std::move(name), *_ball, std::move(mesh));
    part.SetSharedMaterial(solid);
    part.GetTransform().SetLocalPosition({0, kRadius, 0});
    return part.GetTransform();
  };
  face("Face", BallFace());
  _seam = &face("Seam", Seam());
}

// The parent is turned first, because the mark's rotation is set in world space and then read back
// relative to the parent. In the other order, turning the parent would turn the mark and the way
// once more.
void ReviewedBall::Show(const BallEllipse& mark, Vector3 up) {
  Transform& place = GetTransform();
  place.SetPosition(Vector3{mark.Position.x, kMarkHeightAboveCourtLines, mark.Position.y});
  place.SetRotation(Quaternion::LookRotation(up));
  const Vector3 alignment{mark.Alignment.x, 0, mark.Alignment.y};
  for (const Part& part : {_mark, _way}) part->SetRotation(Quaternion::LookRotation(alignment));
  // Brings the picture's light direction into the mark's own axes, so that the shade stays at the
  // upper left however the mark is turned. If the mark's z axis points to the right of the
  // picture, the light becomes (-0.707, -0.707).
  const Vector3 light = Inverse(_mark->LocalRotation()) * Vector3{kTowardsLight.x, 0, kTowardsLight.y};
  // P is the half axis across the alignment and Q the one along it, as the mesh's z axis follows
  // the alignment.
  _mark->GetObject().Get<render::MeshFilter>()->SetSharedMesh(
      Mark({mark.P, mark.Q}, {light.x, light.z}, TonesOf(_surface)));
}

void ReviewedBall::ShowAt(float time, float halfHeight) {
  _light->SetLocalScale(Vector3::One * halfHeight);
  _mark->GetObject().SetActive(time >= kTouch);

  constexpr float from = 0.5f, above = 1.25f, squashed = 0.88f, gone = 1.1f;
  // Both shares are clamped, which makes the exact comparisons with 0 and 1 below reliable: during
  // the touch fall is exactly 1 and leave exactly 0.
  const float fall = Share(time, kFall, kTouch), leave = Share(time, kLeave, kLeave + 0.15f);
  const bool isThere = fall > 0 && leave < 1, touches = fall == 1 && leave == 0;
  // Runs from 1 down to 0 in the fall, stays 0 during the touch and rises to 1 again. At 0.25
  // seconds it is 0.5.
  const float height = fall < 1 ? 1 - fall : leave;  // 1: the greatest height shown
  _ball->GetObject().SetActive(isThere);
  // The ball comes from half a metre behind the mark, rests on it during the touch and leaves to
  // 1.1 metres beyond. By then the zoom shows less than 0.65 metres even towards the corners, so
  // the ball is out of the picture before it is switched off.
  _ball->SetLocalPosition({0, 0.1f, fall < 1 ? -from * (1 - fall) : gone * leave});
  // Seen straight from above without perspective, height does not show, so the ball grows by up to
  // a quarter instead.
  const float size = core::Lerp(1, above, height);
  // During the touch the ball is 0.88 long in its direction of flight and 1.12 wide.
  _ball->SetLocalScale(touches ? Vector3{2 - squashed, 1, squashed} : Vector3::One * size);
  _seam->SetLocalRotation(Quaternion::Euler(260 * time, 0, 25));
  _trail->GetObject().SetActive(fall < 1);
  Fade(*_shadow, isThere ? core::Lerp(1, 0.55f, height) : 0);
  // The shadow lies away from the light, the farther the higher the ball is.
  const Vector3 under = Inverse(GetTransform().Rotation()) * (_ball->Position() - GetTransform().Position());
  // The shift is made in the picture's axes and not the ball's, so the shadow falls to the lower
  // right for each direction of flight: by 0.12 and 0.156 at the greatest height, by 0.02 and
  // 0.026 on the ground.
  const float aside = core::Lerp(0.02f, 0.12f, height);
  _shadow->SetLocalPosition({under.x + aside, 0, under.z - 1.3f * aside});

  const float rings = Share(time, kTouch, kTouch + 0.3f), grit = Share(time, kTouch, kTouch + 0.4f);
  _rings->SetLocalScale(Vector3::One * core::Lerp(0.7f, 1.35f, Evaluate(core::Ease::OutQuad, rings)));
  // Before the touch the share is 0, and 1 - 0 would show the rings in full, hence the test. The
  // grit below needs it, too.
  Fade(*_rings, rings > 0 ? 1 - rings : 0);
  _grit->SetLocalScale(Vector3::One * core::Lerp(0.45f, 1, Evaluate(core::Ease::OutQuad, grit)));
  // The square keeps the grit visible for longer: halfway it still has 0.75 of its alpha, where
  // the rings have 0.5 halfway through theirs.
  Fade(*_grit, grit > 0 ? 1 - grit * grit : 0);
}

}  // namespace presentation
