#include "assets/procedural/figure.h"

#include "engine/core/quaternion.h"

namespace assets {

using core::Quaternion;
using core::Vector3;
using render::Knob;
using render::Paint;
using render::Solids;

const Pose Pose::Hit{{.02f, .78f, 0},
                     {.06f, 1.17f, .08f},
                     -14,
                     -34,
                     {{{-.24f, 0, .22f}, {.22f, 0, -.24f}}},
                     {{{-.46f, 1.18f, .26f}, {.50f, 1.03f, .36f}}},
                     {-10, 25},
                     {0, 30},
                     {.86f, .10f, .30f},
                     {-.25f, .1f, 1}};
const Pose Pose::Reach{{.05f, .70f, 0},
                       {.24f, 1.05f, .07f},
                       24,
                       30,
                       {{{-.46f, 0, -.10f}, {.42f, 0, .06f}}},
                       {{{-.30f, 1.16f, -.14f}, {.74f, .94f, .14f}}},
                       {40, 40},
                       {20, 0},
                       {.90f, .34f, .10f},
                       {-.1f, .1f, 1}};

namespace {
const Paint White = Paint::Hex("FFFFFF", "B9C9EA", "3C5288"), Navy = Paint::Hex("2C55AE", "14306F", "081A45"),
            Coral = Paint::Hex("FF7A5C", "CF3A3F", "6E1526"), Gold = Paint::Hex("FFD548", "E8920F", "7A4300"),
            Violet = Paint::Hex("A06BFF", "5D2BC6", "2B0E6E"),
            Brown = Paint::Hex("6B4128", "3A2014", "1D0E08"),
            Black = Paint::Hex("3B3340", "1D1824", "0B080F"),
            Light = Paint::Hex("F6C79E", "D08A5E", "7A3B22"), Dark = Paint::Hex("96603F", "643A24", "33190F"),
            Grip = Paint::Hex("3D4C74", "1E2A49", "0B1228");

// The joint between two limbs whose ends are given; it bends towards the pole. Draws the target within reach.
Vector3 Joint(Vector3 from, Vector3& target, float first, float second, Vector3 pole) {
  const Vector3 way = target - from, along = way.Normalized();
  const float reach = std::min(way.Magnitude(), (first + second) * .999f);
  target = from + along * reach;
  const float x = (first * first - second * second + reach * reach) / (2 * reach);
  return from + along * x +
         ProjectOnPlane(pole, along).Normalized() * std::sqrt(std::max(0.f, first * first - x * x));
}
}  // namespace

const Clothes Clothes::Coral{Light, Brown, assets::Coral, White, Navy, assets::Coral, assets::Gold};
const Clothes Clothes::Gold{Dark, Black, assets::Gold, Violet, White, Violet, Violet, false};

render::Mesh MakeFigure(const Pose& pose, const Clothes& c) {
  Solids solids;
  Paint stripe = c.stripe;
  stripe.line.a = 0.4f;
  const auto turn = [](float degrees, Vector3 v) { return Quaternion::Euler(0, degrees, 0) * v; };
  const auto mix = [](Vector3 a, Vector3 b, float t) { return a + (b - a) * t; };
  const Vector3 up = (pose.chest - pose.hips).Normalized();
  std::array<Vector3, 2> hips, shoulders;
  for (size_t k = 0; k < 2; ++k) {
    const float side = k ? 1.f : -1.f;
    hips[k] = pose.hips + turn(pose.hipsTurn, {side * .098f, -.02f, 0});
    shoulders[k] = pose.chest + turn(pose.chestTurn, {side * .172f, 0, 0});

    const float footTurn = pose.feetTurn[k] + pose.hipsTurn * .3f;
    const Quaternion foot = Quaternion::Euler(pose.heels[k], footTurn, 0);
    const Vector3 forward = foot * Vector3::Forward, above = foot * Vector3::Up;
    Vector3 ankle =
        pose.feet[k] + Vector3{0, .085f + std::sin(pose.heels[k] * core::kDegreesToRadians) * .13f, 0};
    const Vector3 knee =
        Joint(hips[k], ankle, .395f, .375f, turn(footTurn, Vector3::Forward) + Vector3{side * .12f, 0, 0});
    const Vector3 thigh = (knee - hips[k]).Normalized(), shin = (ankle - knee).Normalized();
    solids.Hull({Knob::Ball(hips[k], .094f), Knob::Ball(knee, .069f)}, c.skin);
    solids.Hull({Knob::Ball(knee, .069f), Knob::Ball(mix(knee, ankle, .34f) - forward * .014f, .071f),
                 Knob::Ball(ankle, .047f)},
                c.skin);
    solids.Hull({Knob::Disc(mix(knee, ankle, .58f) - forward * .008f, shin, .073f), Knob::Ball(ankle, .058f)},
                White);
    const Vector3 sole = ankle + forward * .06f - above * .07f;
    solids.Hull({Knob::Disc(sole, above, .166f, .07f, forward),
                 Knob::Disc(sole + above * .032f, above, .166f, .07f, forward)},
                White);
    solids.Hull({Knob::Ball(ankle - forward * .035f - above * .022f, .06f),
                 Knob::Ball(ankle + forward * .045f - above * .006f, .062f),
                 Knob::Ball(ankle + forward * .155f - above * .036f, .048f)},
                c.shoes);
    solids.Hull({Knob::Ball(hips[k], .104f), Knob::Disc(hips[k] + thigh * .2f, thigh, .1175f)}, c.shorts);
    solids.Hull({Knob::Disc(hips[k] + thigh * .202f, thigh, .121f),
                 Knob::Disc(hips[k] + thigh * .228f, thigh, .122f)},
                stripe);
  }
  solids.Hull({Knob::Ball(hips[0], .1f), Knob::Ball(hips[1], .1f),
               Knob::Disc(pose.hips + up * .07f, up, .16f, .112f, hips[1] - hips[0])},
              c.shorts);

  const Vector3 across = shoulders[1] - shoulders[0];
  solids.Hull({Knob::Ball(mix(shoulders[0], shoulders[1], .12f), .084f),
               Knob::Ball(mix(shoulders[1], shoulders[0], .12f), .084f),
               Knob::Ball(pose.chest + up * .05f, .078f), Knob::Ball(pose.chest - up * .1f, .135f),
               Knob::Disc(pose.hips + up * .045f, up, .152f, .112f, across)},
              c.shirt, 8);
  solids.Hull({Knob::Disc(pose.hips + up * .185f, up, .184f, .145f, across),
               Knob::Disc(pose.hips + up * .255f, up, .196f, .150f, across)},
              stripe, 10);

  for (size_t k = 0; k < 2; ++k) {
    const float side = k ? 1.f : -1.f;
    Vector3 hand = pose.hands[k];
    const Vector3 elbow = Joint(shoulders[k], hand, .245f, .225f, {side * .8f, -.6f, -.6f});
    const Vector3 upper = (elbow - shoulders[k]).Normalized(), fore = (hand - elbow).Normalized();
    solids.Hull({Knob::Ball(shoulders[k], .056f), Knob::Ball(elbow, .049f)}, c.skin);
    solids.Hull({Knob::Ball(elbow, .049f), Knob::Ball(hand - fore * .045f, .04f)}, c.skin);
    solids.Hull({Knob::Ball(hand, .062f), Knob::Ball(hand + fore * .03f, .052f)}, c.skin);
    solids.Hull(
        {Knob::Disc(mix(elbow, hand, .6f), fore, .053f), Knob::Disc(mix(elbow, hand, .8f), fore, .053f)},
        White);
    solids.Hull({Knob::Ball(shoulders[k], .079f), Knob::Disc(shoulders[k] + upper * .135f, upper, .081f)},
                c.shirt);
    if (k == 0) continue;
    const Vector3 along = pose.racket.Normalized(),
                  face = ProjectOnPlane(pose.racketFace, along).Normalized();
    const Vector3 wide = Cross(along, face), middle = hand + along * .47f, throat = hand + along * .17f;
    std::vector<Vector3> ring;
    for (int i = 0; i < 28; ++i) {
      const float angle = float(i) * core::kPi / 14;
      ring.push_back(middle + wide * (.158f * std::cos(angle)) + along * (.2f * std::sin(angle)));
    }
    solids.Tube(ring, .017f, true, c.frame);
    for (const float s : {-.095f, .095f})
      solids.Hull({Knob::Ball(throat, .015f), Knob::Ball(middle + wide * s - along * .16f, .015f)}, c.frame,
                  3);
    solids.Hull({Knob::Ball(hand - along * .075f, .021f), Knob::Ball(throat, .021f)}, Grip, 3);
    const Paint strings{White.lit, White.lit, {1, 1, 1, 0}};
    for (int i = -3; i <= 3; ++i) {
      const float t = float(i) / 4, half = std::sqrt(1 - t * t);
      solids.Hull({Knob::Ball(middle + wide * (.158f * t) - along * (.2f * half), .003f),
                   Knob::Ball(middle + wide * (.158f * t) + along * (.2f * half), .003f)},
                  strings, 1);
      solids.Hull({Knob::Ball(middle + along * (.2f * t) - wide * (.158f * half), .003f),
                   Knob::Ball(middle + along * (.2f * t) + wide * (.158f * half), .003f)},
                  strings, 1);
    }
  }

  const Vector3 neck = pose.chest + up * .07f, head = neck + up * .235f + Vector3{0, 0, .018f};
  solids.Hull({Knob::Ball(neck, .066f), Knob::Ball(head, .06f)}, c.skin);
  solids.Hull({Knob::Ball(head, .19f), Knob::Ball(head + Vector3{0, -.052f, .022f}, .158f)}, c.skin, 12);
  for (const float side : {-1.f, 1.f})
    solids.Hull({Knob::Ball(head + Vector3{side * .184f, -.024f, -.004f}, .043f)}, c.skin);
  if (c.ponytail) {
    solids.Hull({Knob::Ball(head + Vector3{0, .03f, -.035f}, .196f)}, c.hair, 12);
    const Vector3 root = head + Vector3{0, .1f, -.2f};
    solids.Hull({Knob::Ball(root + Vector3{0, 0, -.06f}, .058f),
                 Knob::Ball(root + Vector3{.03f, -.1f, -.11f}, .074f)},
                c.hair);
    solids.Hull({Knob::Ball(root + Vector3{.03f, -.1f, -.11f}, .074f),
                 Knob::Ball(root + Vector3{.06f, -.24f, -.12f}, .06f)},
                c.hair);
    solids.Hull({Knob::Ball(root + Vector3{.06f, -.24f, -.12f}, .06f),
                 Knob::Ball(root + Vector3{.08f, -.34f, -.1f}, .018f)},
                c.hair);
    solids.Hull({Knob::Disc(root + Vector3{0, 0, -.01f}, {0, .3f, -1}, .054f),
                 Knob::Disc(root + Vector3{0, .01f, -.04f}, {0, .3f, -1}, .054f)},
                c.shirt);
  } else {
    for (int i = 0; i < 16; ++i) {
      const float angle = float(i) * 2.4f, height = .95f - float(i) * .05f,
                  out = std::sqrt(1 - height * height);
      solids.Hull(
          {Knob::Ball(head + Vector3{std::cos(angle) * out, height, std::sin(angle) * out - .1f} * .178f,
                      .076f)},
          c.hair, 4);
    }
  }
  const Vector3 tilt{0, .94f, .34f};
  solids.Hull({Knob::Disc(head + tilt * .05f + Vector3{0, 0, -.025f}, tilt, .212f),
               Knob::Disc(head + tilt * .1f + Vector3{0, 0, -.025f}, tilt, .202f)},
              c.ponytail ? White : c.stripe, 10);
  return solids.Take("Figure");
}

}  // namespace assets
