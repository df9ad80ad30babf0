/*
 * Builds the meshes of small props out of hulls, tubes and sheets. MakeProp hands one Solids to
 * the builder for the chosen prop, and Take then turns what was gathered into a named mesh. The
 * cup takes another path, because its colours depend on finished normals: MakeCup polishes the
 * body vertex by vertex, and only then appends the flat signs, which keep their plain colours.
 */
#include "assets/characters/props.h"

#include "engine/render/solids.h"

namespace assets {

using core::Vector3;
using render::Knob;
using render::Solids;

namespace {

void Ball(Solids& solids) {
  constexpr float Radius = 0.062f;
  solids.Hull({Knob::Ball({}, Radius)}, PaintNamed("ball"), 8);
  std::vector<Vector3> seam;  // one line that winds around the whole ball
  for (int i = 0; i < 40; ++i) {
    // Forty steps of π/20 make one full turn, and the last point stops a step short of the first,
    // so none is doubled.
    const float angle = float(i) * core::kPi / 20;
    seam.push_back(Vector3{std::cos(angle) + 0.4f * std::cos(3 * angle), 0.9f * std::sin(2 * angle),
                           std::sin(angle) - 0.4f * std::sin(3 * angle)}
                       .Normalized() *
                   Radius);
  }
  render::Paint white = PaintNamed("white");
  white.line.a = 0;
  solids.Tube(seam, 0.004f, true, white, 4);
}

void Bottle(Solids& solids) {
  const Vector3 up = Vector3::Up;
  solids.Hull({Knob::Disc(up * -0.1f, up, 0.038f), Knob::Disc(up * 0.07f, up, 0.038f),
               Knob::Disc(up * 0.1f, up, 0.02f)},
              PaintNamed("sky"), 5);
  // The label's radius is 3 mm larger than the body's (0.041 against 0.038), or the two surfaces
  // would coincide.
  solids.Hull({Knob::Disc(up * -0.03f, up, 0.041f), Knob::Disc(up * 0.03f, up, 0.041f)}, PaintNamed("white"),
              5);
  solids.Hull({Knob::Disc(up * 0.1f, up, 0.023f), Knob::Disc(up * 0.135f, up, 0.018f)}, PaintNamed("navy"),
              5);
}

// Slants forward towards its lower end, to lie over the shorts.
void Towel(Solids& solids) {
  const auto cloth = [&](float top, float bottom, float width, float depth, std::string_view paint) {
    const auto fold = [&](float y) {
      return Knob::Disc({0, y, -0.25f * y}, Vector3::Up, width, depth, Vector3::Right);
    };
    solids.Hull({fold(top), fold(bottom)}, PaintNamed(paint), 5);
  };
  cloth(0.03f, -0.16f, 0.05f, 0.022f, "gold");
  // The stripe shares the cloth's slant and is 0.004 larger in width and depth, so it encloses the
  // cloth.
  cloth(-0.11f, -0.135f, 0.054f, 0.026f, "white");
}

// How bright polished metal is where it faces `side`, from its left edge (−1) to its right one (1) as seen
// from the front. This imitates reflections of the surroundings.
float Polish(float side) {
  constexpr std::pair<float, float> stops[] = {{-1, 0.55f}, {-0.72f, 1},   {-0.3f, 0.86f}, {0.1f, 0.6f},
                                               {0.5f, 0},   {0.8f, 0.12f}, {1, 0.5f}};
  // The stops must stay sorted by position for this search. A side of 0.3 finds the stop at 0.5
  // and lies halfway from the one at 0.1; smoothing leaves that half unchanged, so the brightness
  // is midway between 0.6 and 0, which is 0.3.
  const auto next = std::ranges::lower_bound(stops, side, {}, &std::pair<float, float>::first);
  if (next == std::begin(stops)) return next->second;
  if (next == std::end(stops)) return std::prev(next)->second;
  const auto& [from, before] = *std::prev(next);
  return core::Lerp(before, next->second, core::SmoothStep(0, 1, core::InverseLerp(from, next->first, side)));
}

// A cup on its plinth, 0.9 m high: large compared to whoever lifts it.
void Cup(Solids& solids) {
  using core::Color, core::Vector2;
  const render::Paint gold = render::Paint::Hex("FFE26A", "D97E08", "7A3C00"),
                      navy = render::Paint::Hex("5A74B8", "1B2C66", "0A1740"),
                      hollow{Color::ParseHex("B86A0A").value(), Color::ParseHex("7A3C00").value(),
                             Color::Clear};
  // Adds a round body from a profile of radii and heights. `inside` is the height of a point within it.
  const auto turned = [&](std::initializer_list<Vector2> profile, float inside, const render::Paint& paint) {
    constexpr int sides = 40;
    std::vector<Vector3> points;
    for (const Vector2 at : profile)
      for (int i = 0; i < sides; ++i) {
        const float angle = 2 * core::kPi * float(i) / sides;
        points.push_back({std::sin(angle) * at.x, at.y, std::cos(angle) * at.x});
      }
    solids.Sheet(points, profile.size(), true, Vector3::Up * inside, paint);
  };
  turned({{0, 0},
          {0.222f, 0},
          {0.236f, 0.016f},
          {0.238f, 0.08f},
          {0.236f, 0.144f},
          {0.222f, 0.16f},
          {0, 0.162f}},
         0.08f, navy);
  turned({{0.184f, 0.15f},
          {0.184f, 0.178f},
          {0.172f, 0.198f},
          {0.13f, 0.222f},
          {0.088f, 0.25f},
          {0.062f, 0.285f},
          {0.055f, 0.31f}},
         0, gold);
  turned({{0.055f, 0.31f},
          {0.062f, 0.34f},
          {0.09f, 0.368f},
          {0.145f, 0.398f},
          {0.195f, 0.438f},
          {0.232f, 0.5f},
          {0.254f, 0.58f},
          {0.267f, 0.68f},
          {0.279f, 0.8f},
          {0.283f, 0.85f}},
         0.65f, gold);
  turned({{0.28f, 0.838f},
          {0.304f, 0.846f},
          {0.308f, 0.868f},
          {0.304f, 0.89f},
          {0.288f, 0.898f},
          {0.274f, 0.89f}},
         0.86f, gold);
  // The hollow stays inside the outer wall, with a radius of 0.262 against 0.279 at height 0.8.
  // Its reference point lies far below, so that the face towards the opening counts as outside.
  turned({{0.276f, 0.888f}, {0.262f, 0.8f}, {0.235f, 0.65f}, {0, 0.55f}}, -9, hollow);

  for (const float side : {-1.f, 1.f}) {
    std::vector<Vector3> ear;
    // The handle runs from the rim at 76° to a point inside the bowl at about −130°. There it is
    // 0.126 from the axis and 0.49 high, below the hollow's floor at 0.55, so the lower end is
    // hidden.
    for (float angle = 76; angle >= -130; angle -= 10.3f) {
      const float a = angle * core::kDegreesToRadians;
      ear.push_back(
          {side * (0.245f + 0.185f * std::cos(a)), 0.68f + (a > 0 ? 0.185f : 0.25f) * std::sin(a), 0});
    }
    solids.Tube(ear, 0.034f, false, gold, 10);
  }
}

// Flat shapes on the cup's bowl: a streak of light, and a star.
void CupSigns(Solids& solids) {
  using core::Color;
  constexpr float height = 0.69f, front = 0.288f, lean = 0.1f;  // the bowl's shape at that height
  const auto at = [&](float x, float y, float out) {
    // x must stay within ±0.288 or the root becomes NaN; the widest use is 0.194. The sign is
    // flipped so that x grows to the right for someone facing the cup.
    return Vector3{-x, height + y, std::sqrt(front * front - x * x) + lean * y + out};
  };
  const auto star = [&](float size, float out, Color color) {
    const auto point = [&](int i) {
      const float angle = float(i) * core::kPi / 5, radius = size * (i % 2 ? 0.44f : 1.f);
      return at(std::sin(angle) * radius, std::cos(angle) * radius, out);
    };
    // Even corners are tips, and each makes a quad with the centre and the notches beside it. i +
    // 9 is the corner before i, counted one turn of ten further on.
    for (int i = 0; i < 10; i += 2)
      solids.Quad({{at(0, 0, out), point(i + 9), point(i), point(i + 1)}}, color);
  };
  star(0.122f, 0.002f, Color::ParseHex("9A5200").value());
  // Lies 4 mm in front of the larger dark star, which remains visible as a border.
  star(0.1f, 0.006f, Color::ParseHex("FFF9E6").value());
  const Color light = Color::ParseHex("FFFBD6").value();
  solids.Quad({{at(-0.178f, -0.14f, 0.004f), at(-0.194f, 0.09f, 0.004f), at(-0.17f, 0.09f, 0.004f),
                at(-0.156f, -0.14f, 0.004f)}},
              light);
}

render::Mesh MakeCup() {
  Solids solids;
  Cup(solids);
  render::Mesh cup = solids.Take("Cup");
  for (size_t i = 0; i < cup.vertices.size(); ++i) {
    // A polish of 1 keeps the colour and 0 gives the shade. With colour 1, shade 0.2 and polish
    // 0.5 the new colour is 0.6; the next line builds on this new value and gets 0.6 − 0.3 · 0.4 =
    // 0.48.
    cup.colors[i] = Lerp(cup.shades[i], cup.colors[i], Polish(-cup.normals[i].x));
    cup.shades[i] = Lerp(cup.colors[i], cup.shades[i], 0.3f);  // metal has no dull side
  }
  CupSigns(solids);
  render::Mesh signs = solids.Take("Signs");
  std::ranges::fill(signs.lines, core::Color::Clear);
  cup.Append(signs);
  return cup;
}

}  // namespace

render::Mesh MakeProp(Prop prop) {
  Solids solids;
  switch (prop) {
    case Prop::None: break;
    case Prop::Ball: Ball(solids); break;
    case Prop::Bottle: Bottle(solids); break;
    case Prop::Towel: Towel(solids); break;
    case Prop::Cup: return MakeCup();
  }
  return solids.Take(std::string(core::Name(prop)));
}

}  // namespace assets
