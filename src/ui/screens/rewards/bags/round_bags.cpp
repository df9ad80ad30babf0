/*
 * Builds two bags shaped like upright discs, each as a body and a lid that turns about the shape's
 * hinge. Both makers cut the same disc into two arcs and put a part in `bag.body` if it must stay
 * and in `bag.lid` if it must swing. The arcs' angles are picked so that their flat cuts nearly
 * meet at the hinge's height, so radius, edge, angles and hinge have to change together. Things
 * that cross the cut, such as rims, strings and rings, are drawn once for each side. What is seen
 * only with the lid open overlaps inside the closed bag.
 */
#include "ui/screens/rewards/bags/bag_shapes.h"
#include "ui/screens/rewards/bags/ornaments.h"

namespace ui::bags {

using core::Vector2;
using core::Vector3;
using render::Knob;
using render::Paint;
using render::Solids;

namespace {

Paint ClothOf(const theme::Tone& tone) { return {tone.light, tone.dark, tone.line}; }

// Part of an upright disc's edge, in degrees from the right.
struct Part {
  float from, to;
};

// A part of an upright disc. `depth` is half its thickness.
void Slab(Solids& solids, Vector3 center, Vector2 size, const Part& part, float depth, float edge,
          const Paint& paint) {
  // The hull closes the arc with a straight cut between its two ends. The balls are drawn in by
  // `edge`, so the outside still touches `size` and `depth`, but at the cut they reach past their
  // centres. The super bag's body ends at 7 degrees: 0.37 + 0.32 * sin 7 + 0.05 gives a top at
  // 0.459. Its lid starts at 27 degrees: 0.37 + 0.32 * sin 27 - 0.05 gives 0.465.
  constexpr int steps = 28;
  std::vector<Knob> knobs;
  for (int i = 0; i <= steps; ++i) {
    const float angle = core::LerpUnclamped(part.from, part.to, float(i) / steps) * core::kDegreesToRadians;
    for (const float z : kSides)
      knobs.push_back(Knob::Ball(center + Vector3{(size.x - edge) * std::cos(angle),
                                                  (size.y - edge) * std::sin(angle), z * (depth - edge)},
                                 edge));
  }
  solids.Hull(knobs, paint, 7);
}

// A flat part of a disc on a face, around the face's origin.
void Field(Solids& solids, const Face& face, Vector2 size, const Part& part, float thick,
           const Paint& paint) {
  constexpr int steps = 28;
  std::vector<Knob> knobs;
  for (int i = 0; i <= steps; ++i) {
    const float angle = core::LerpUnclamped(part.from, part.to, float(i) / steps) * core::kDegreesToRadians;
    // The pads are nearly flat discs with their middle on the face, so half of `thick` is sunk in
    // the cloth and the field stands out by `thick`.
    knobs.push_back(face.Pad(size.x * std::cos(angle), size.y * std::sin(angle), {0.004f, 0.004f, thick}));
  }
  solids.Hull(knobs, Thin(paint, 0.5f), 8);
}

void Rim(Solids& solids, const Face& face, Vector2 size, const Part& part, float radius, const Paint& paint) {
  Bend(solids, face, {.width = size.x, .height = size.y, .from = part.from, .to = part.to, .steps = 32},
       radius, paint);
}

}  // namespace

// `stars` must be from 1 to 4, as it picks a row of the table below. Four stars are ruby, fewer
// are gilt.
BagShape MakeSuperBag(const theme::Tone& tone, int stars) {
  const Paint cloth = ClothOf(tone), inside{tone.line, tone.line, tone.line},
              trim{core::Lerp(tone.light, core::Color::White, 0.7f), tone.light, tone.line};
  const Vector3 center{0, 0.37f, 0};
  // The rim's tube has a radius of 0.03 and runs 0.028 inside the disc's edge, so it stands out
  // 0.002 past the cloth.
  const Vector2 size{0.385f, 0.37f}, rim = size - Vector2::One * 0.028f, strings{0.285f, 0.27f};
  const Face front = Face::Front({0, center.y, -0.135f}), back = Face::Back({0, center.y, 0.135f});
  BagShape bag{.hinge = {0, 0.46f, 0.1f}, .size = 0.9f};
  Slab(bag.body, center, size, {-187, 7}, 0.135f, 0.05f, cloth);
  Slab(bag.lid, center, size, {27, 153}, 0.135f, 0.05f, cloth);
  // This dark slab spans 0.449 to 0.479. It shows above the body's cut at 0.459 and is hidden in
  // the lid while the bag is closed.
  Box{0.03f, {0.64f, 0.19f}, {0.64f, 0.19f}, 0.449f}.Draw(bag.body, 0.012f, Thin(inside, 0.3f));
  Lining(bag.lid, 0.462f, {0.56f, 0.17f}, trim, cloth);
  Star(bag.lid, Face::Below(0.46f), {}, 0.055f, 0.016f, stars == 4 ? Ruby : Gilt);
  Box{0.06f, {0.42f, 0.3f}, {0.34f, 0.22f}}.Draw(bag.body, 0.024f, trim);
  for (const Face& face : {front, back}) {
    // The rim's ends have other angles than the slab's, because the slab's balls add their own
    // radius at the cut. Here 0.37 + 0.342 * sin 14 ends at 0.453, and the lid's rim starts at
    // 0.464.
    Rim(bag.body, face.Moved(0, 0, -0.012f), rim, {-194, 14}, 0.03f, trim);
    Rim(bag.lid, face.Moved(0, 0, -0.012f), rim, {16, 164}, 0.03f, trim);
  }

  Field(bag.body, front, strings, {-197.5f, 17.5f}, 0.008f, White);
  Field(bag.lid, front, strings, {20.5f, 159.5f}, 0.008f, White);
  const Paint thread = Thin({cloth.lit, cloth.lit, cloth.line});
  const auto string = [&](Solids& solids, Vector2 from, Vector2 to) {
    // The strings' middle lies at 0.007 and the white field reaches 0.008, so with a radius of
    // 0.006 they are half sunk and stand out to 0.013.
    Rod(solids, front.At(from.x, from.y, 0.007f), front.At(to.x, to.y, 0.007f), 0.006f, thread, 2);
  };
  constexpr float below = 0.077f, above = 0.102f;  // where the lid parts from the body
  for (int i = -4; i <= 4; ++i) {
    const float at = 0.06f * float(i);
    // Half the length of a string at distance `at` from the middle of the ellipse. `at` goes up to
    // 0.24 and must stay below both half axes, 0.285 and 0.27, or the root has no real value. At
    // 0.24 a level string reaches 0.131 to each side.
    const auto reach = [&](float along, float across) {
      return along * std::sqrt(1 - at * at / (across * across));
    };
    const float x = reach(strings.x, strings.y), y = reach(strings.y, strings.x);
    string(bag.body, {at, -y}, {at, below});
    if (y > above) string(bag.lid, {at, above}, {at, y});
    // A level string belongs wholly to one part. Those at 0.06 and lower go to the body, those
    // from 0.12 up to the lid, so none lies in the gap between `below` and `above`.
    string(at > below ? bag.lid : bag.body, {-x, at}, {x, at});
  }

  for (const float side : kSides) {
    // The throat, its ball and the handle all belong to the lid and swing with it.
    Rod(bag.lid, {side * 0.16f, 0.685f, 0}, {side * 0.03f, 0.875f, 0}, 0.036f, cloth, 5);
    Rod(bag.body, {side * 0.365f, 0.445f, -0.12f}, {side * 0.365f, 0.445f, 0.12f}, 0.024f, trim);
  }
  bag.lid.Hull({Knob::Ball({0, 0.875f, 0}, 0.064f)}, cloth, 5);
  Racket(bag.lid, {0, 0.87f, 0}, {0, 1.08f, 0}, 0.055f, Grip, trim);

  struct Stars {
    float radius;
    std::vector<Vector2> places;
  };
  const Stars all[]{{0.165f, {{0, 0.01f}}},
                    {0.105f, {{-0.085f, 0}, {0.085f, 0}}},
                    {0.092f, {{-0.09f, -0.055f}, {0.09f, -0.055f}, {0, 0.085f}}},
                    {0.086f, {{-0.11f, 0}, {0.11f, 0}, {0, 0.105f}, {0, -0.105f}}}};
  const Stars& its = all[stars - 1];
  // The stars start at 0.014, just in front of the strings, and are centred 0.08 below the middle
  // of the disc.
  for (const Vector2 at : its.places)
    Star(bag.body, front.Moved(0, -0.08f, 0.014f), at, its.radius, 0.03f, stars == 4 ? Ruby : Gilt);

  Plate(bag.body, back, {0, -0.1f, 0.4f, 0.24f}, 0.08f, 0.026f, trim);
  // The pocket stands out 0.026, so the stitches at 0.028 lie on top of it.
  StitchAround(bag.body, back, {0, -0.11f, 0.32f, 0.16f}, 0.028f, cloth);
  Band(bag.body, back, {-0.13f, -0.005f}, {0.13f, -0.005f}, 0.022f, 0.034f, cloth);
  return bag;
}

// `isSuper` swaps the navy trim for gilt and adds a gilt star to each side of the lid's front.
BagShape MakeBullseyeBag(const theme::Tone& tone, bool isSuper) {
  const Paint cloth = ClothOf(tone), inside{tone.line, tone.line, tone.line}, rim = isSuper ? Gilt : Navy;
  constexpr float radius = 0.385f;
  const Vector3 center{0, radius, 0};
  const Vector2 size = Vector2::One * radius, edge = size - Vector2::One * 0.016f;
  const Face front = Face::Front({0, radius, -0.205f}), back = Face::Back({0, radius, 0.205f});
  BagShape bag{{0, 0.5f, 0.18f}};
  // The same cut as on the other bag: the body's top is at 0.385 + 0.35 * sin 11.5 + 0.035 = 0.490
  // and the lid begins at 0.506, around the hinge at 0.5.
  Slab(bag.body, center, size, {-191.5f, 11.5f}, 0.205f, 0.035f, cloth);
  Slab(bag.lid, center, size, {26.5f, 153.5f}, 0.205f, 0.035f, cloth);
  Box{0.03f, {0.66f, 0.33f}, {0.66f, 0.33f}, 0.478f}.Draw(bag.body, 0.012f, Thin(inside, 0.3f));
  Lining(bag.lid, 0.503f, {0.6f, 0.3f}, rim, White);
  // The smaller a disc, the thicker it is: 0.008, 0.011 and 0.015, so each one shows in front of
  // the larger one. The first entry names its type because the braced ones take theirs from it.
  for (const auto& [size, paint] : {std::pair(0.1f, White), {0.068f, cloth}, {0.034f, White}})
    Disc(bag.lid, Face::Below(0.503f), {}, size, 0.018f - 0.1f * size, Thin(paint, 0.5f));
  for (const Face& face : {front, back}) {
    Rim(bag.body, face.Moved(0, 0, -0.008f), edge, {-199, 19}, 0.026f, rim);
    Rim(bag.lid, face.Moved(0, 0, -0.008f), edge, {21, 159}, 0.026f, rim);
  }

  const auto ring = [&](float outside, float thick, const Paint& paint) {
    constexpr float parting = 0.122f;  // height above the middle at which the lid parts from the body
    // Gives the angle at which a ring of this size crosses the parting, so that every ring is cut
    // at the same height. For 0.295 it is asin(0.122 / 0.295) = 24.4 degrees, and for 0.135 it is
    // 64.6. `outside` must not be less than `parting`, or there is no such angle.
    const float cut = std::asin(parting / outside) / core::kDegreesToRadians;
    Field(bag.body, front, Vector2::One * outside, {-180 - cut, cut}, thick, paint);
    Field(bag.lid, front, Vector2::One * outside, {cut, 180 - cut}, thick, paint);
  };
  // Each smaller ring stands out 0.01 further than the one around it and would be hidden
  // otherwise.
  ring(0.295f, 0.012f, White);
  ring(0.215f, 0.022f, cloth);
  ring(0.135f, 0.032f, White);
  // The ball's top is at 0.475, below the parting at 0.507, so it can stay on the body when the
  // lid opens.
  Ball(bag.body, front.At(0, 0, 0.035f), 0.09f, {-0.3f, 0.2f, -1});

  Bend(bag.lid, Face::Front({0, 0.755f, 0}), {.width = 0.13f, .height = 0.12f}, 0.028f, rim);
  for (const float side : kSides) {
    // These balls cover the open ends of the handle's arc.
    bag.lid.Hull({Knob::Ball({side * 0.13f, 0.748f, 0}, 0.042f)}, rim, 5);
    std::vector<Knob> foot;
    // One hull over a front and a back pair makes a runner along the bag. Its lower balls have
    // their centre at their own radius, so they touch the ground at 0.
    for (const float z : {-0.17f, 0.17f}) {
      foot.push_back(Knob::Ball({side * 0.2f, 0.035f, z}, 0.035f));
      foot.push_back(Knob::Ball({side * 0.13f, 0.05f, z}, 0.03f));
    }
    bag.body.Hull(foot, rim, 5);
    Rod(bag.body, {side * 0.375f, 0.49f, -0.1f}, {side * 0.375f, 0.49f, 0.1f}, 0.028f, rim);
    if (isSuper) Star(bag.lid, front.Moved(0, 0, 0.005f), {side * 0.235f, 0.245f}, 0.095f, 0.045f, Gilt);
  }
  Plate(bag.body, back, {0, -0.08f, 0.36f, 0.24f}, 0.07f, 0.03f, Navy);
  StitchAround(bag.body, back, {0, -0.09f, 0.28f, 0.16f}, 0.032f, White);
  Band(bag.body, back, {-0.12f, 0.012f}, {0.12f, 0.012f}, 0.024f, 0.036f, White);
  return bag;
}

}  // namespace ui::bags
