/*
 * Draws the small ornaments that the bags share, adding each to the solids it is given and keeping
 * nothing between calls. Flat ones are laid out on a face, with x and y along it and depth away
 * from it, so the same code serves any side or a lid's lining. Curved or star-like forms are split
 * into several convex hulls or swept as tubes, because a single hull would fill their hollows.
 */
#include "ui/screens/rewards/bags/ornaments.h"

namespace ui::bags {

using core::kPi;
using core::Vector2;
using core::Vector3;
using render::Knob;
using render::Paint;
using render::Solids;

void Buckle(Solids& solids, const Face& face, const Patch& patch, const Paint& paint, float proud) {
  constexpr float thick = 0.014f;
  const Face middle = face.Moved(patch.x, patch.y, proud);
  const float x = patch.width / 2, y = patch.height / 2;
  const auto bar = [&](Vector2 from, Vector2 to) {
    Rod(solids, middle.At(from.x, from.y), middle.At(to.x, to.y), thick, Thin(paint, 0.6f), 3);
  };
  // Each pass adds one horizontal and one vertical bar, which closes the frame after two. The last
  // bar is the prong, from the middle of the top edge to just below the centre.
  for (const float side : kSides) {
    bar({-x, side * y}, {x, side * y});
    bar({side * x, -y}, {side * x, y});
  }
  bar({0, y}, {0, -0.2f * y});
}

void Star(Solids& solids, const Face& face, Vector2 at, float radius, float thick, const Paint& paint) {
  for (int i = 0; i < 5; ++i) {
    // Angle 0 points up the face, so one arm stands upright. The tip's centre at 0.86 plus its own
    // 0.09 keeps the arm within 0.95 of the radius. All arms share the centre pad, which joins
    // them.
    const float angle = 2 * kPi * float(i) / 5, tip = 0.86f * radius;
    solids.Hull({face.Pad(at.x, at.y, {0.4f * radius, 0.4f * radius, thick}),
                 face.Pad(at.x + tip * std::sin(angle), at.y + tip * std::cos(angle),
                          {0.09f * radius, 0.09f * radius, 0.55f * thick})},
                paint);
  }
}

void Gem(Solids& solids, const Face& face, float radius, float thick, const Paint& paint, int sides) {
  constexpr float edge = 0.001f;  // so small that the faces stay flat
  std::vector<Knob> knobs;
  for (int i = 0; i < sides; ++i) {
    // The half step turns the gem so that with 8 sides the first corner is at 22.5 degrees and a
    // flat edge is on top. The outer ring lies on the face and the ring at 0.55 of the radius is
    // raised, which gives sloping facets around a flat top.
    const float angle = 2 * kPi * (float(i) + 0.5f) / float(sides), x = std::cos(angle), y = std::sin(angle);
    knobs.push_back(Knob::Ball(face.At(radius * x, radius * y), edge));
    knobs.push_back(Knob::Ball(face.At(0.55f * radius * x, 0.55f * radius * y, thick), edge));
  }
  solids.Hull(knobs, paint, 6);
}

void Crown(Solids& solids, const Face& face, Vector2 size, const Paint& jewel) {
  // Tip heights as shares of the full height, the middle one tallest. For a height of 0.31 the
  // bottom is at -0.155 and the middle tip at 0.155.
  constexpr float points[]{0.74f, 0.62f, 1, 0.62f, 0.74f};
  const float bottom = -size.y / 2, band = 0.24f * size.y;
  Plate(solids, face, {0, bottom + band / 2, size.x, band}, 0.45f * band, 0.045f, Gilt);
  for (int i = 0; i < 5; ++i) {
    const bool isMiddle = i == 2;
    // Tips are spaced wider than feet, 0.255 against 0.215, so the points fan out. The pads below
    // have fixed sizes and do not shrink with the crown, so a small crown has relatively thicker
    // points.
    const float foot = float(i - 2) * 0.215f * size.x, tip = float(i - 2) * 0.255f * size.x,
                top = bottom + points[i] * size.y, half = 0.085f * size.x;
    solids.Hull({face.Pad(foot - half, bottom + band, {0.014f, 0.014f, 0.032f}),
                 face.Pad(foot + half, bottom + band, {0.014f, 0.014f, 0.032f}),
                 face.Pad(tip, top - 0.02f, {0.012f, 0.012f, 0.022f})},
                Gilt);
    solids.Hull({Knob::Ball(face.At(tip, top, 0.004f), (isMiddle ? 0.062f : 0.05f) * size.x)},
                isMiddle ? Ruby : Gilt, 5);
  }
  for (int i = -1; i <= 1; ++i)
    solids.Hull({face.Pad(float(i) * 0.28f * size.x, bottom + band / 2,
                          {0.05f * size.x, 0.05f * size.x, 0.02f}, 0.04f)},
                Thin(i == 0 ? Ruby : jewel, 0.5f));
}

void Wing(Solids& solids, const Face& face, float side, float size, const Paint& paint) {
  for (int i = 3; i >= 0; --i) {
    // Feathers 0 to 3 stand at 8, 29, 50 and 71 degrees with lengths of 0.61, 0.74, 0.87 and 1
    // times `size`. Each has its own depth, so that overlapping feathers do not share a plane.
    const float angle = float(8 + 21 * i) * core::kDegreesToRadians,
                length = size * (0.61f + 0.13f * float(i)), x = side * length * std::cos(angle),
                y = length * std::sin(angle), layer = float(i);
    solids.Hull({face.Pad(0, 0, {0.1f * size, 0.1f * size, 0.02f}, 0.004f * layer),
                 face.Pad(0.62f * x, 0.62f * y, {0.125f * size, 0.125f * size, 0.022f}, 0.006f * layer),
                 face.Pad(x, y, {0.045f * size, 0.045f * size, 0.012f}, 0.006f * layer)},
                paint, 5);
  }
}

void Ball(Solids& solids, Vector3 center, float radius, Vector3 seam) {
  solids.Hull({Knob::Ball(center, radius)}, Felt, 9);
  // `seam` need not have unit length, but it must not be zero or parallel to Up, or there is no
  // sideways axis.
  const Vector3 right = Cross(seam, Vector3::Up).Normalized(), up = Cross(right, seam).Normalized();
  for (const float side : kSides) {
    std::vector<Vector3> way;
    for (int i = -8; i <= 8; ++i) {
      const float t = 0.16f * float(i);
      // The two lines are closest at t = 0, where the offset is 0.95 - 0.6 = 0.35, and bend apart
      // towards both ends. Normalizing puts each point on the ball's surface.
      const Vector3 out = seam.Normalized() + right * (side * (0.95f - 0.6f * std::cos(1.3f * t))) +
                          up * (1.15f * std::sin(t));
      way.push_back(center + out.Normalized() * radius);
    }
    solids.Tube(way, 0.055f * radius, false, Thin(White), 5);
  }
}

void BallPocket(Solids& solids, const Face& face, const Paint& pocket, const Paint& rim) {
  constexpr float radius = 0.068f;
  for (const float side : kSides)
    Ball(solids, face.At(side * radius, 0.265f, 0.035f), radius,
         face.out + face.right * (side > 0 ? 0.5f : -0.3f) + Vector3::Up * 0.3f);
  Plate(solids, face, {0, 0.165f, 0.3f, 0.19f}, 0.05f, 0.085f, pocket, 6);
  Rod(solids, face.At(-0.125f, 0.25f, 0.055f), face.At(0.125f, 0.25f, 0.055f), 0.022f, rim, 5);
}

void Racket(Solids& solids, Vector3 from, Vector3 to, float radius, const Paint& grip, const Paint& cap) {
  const Vector3 along = (to - from).Normalized();
  Rod(solids, from, to, radius, grip, 5);
  solids.Hull({Knob::Disc(to - along * 0.01f, along, radius * 1.3f),
               Knob::Disc(to + along * 0.035f, along, radius * 1.22f)},
              cap, 5);

  constexpr float turn = 0.05f, step = turn / 8;  // of the grip band: length per turn and per step
  const Paint band = Thin({core::Lerp(grip.lit, core::Color::White, 0.45f),
                           core::Lerp(grip.shade, core::Color::White, 0.3f), grip.line});
  // `up` needs no normalizing, as `along` and `right` are perpendicular unit vectors. The grip
  // must not run parallel to Forward.
  const Vector3 right = Cross(along, Vector3::Forward).Normalized(), up = Cross(along, right);
  std::vector<Vector3> way;
  // Stops 0.02 before the end, ahead of the cap, which begins at 0.01. A grip 0.5 long gets 0.48 /
  // 0.05 = 9.6 turns.
  for (float at = 0; at < (to - from).Magnitude() - 0.02f; at += step) {
    const float angle = 2 * kPi * at / turn;
    way.push_back(from + along * at + (right * std::cos(angle) + up * std::sin(angle)) * radius);
  }
  solids.Tube(way, 0.006f, false, band, 5);
}

void Loop(Solids& solids, const Face& face, float height, float reach, const Paint& paint) {
  constexpr int steps = 10;
  const auto at = [&](int step) {
    const float angle = kPi * float(step) / steps;
    // At steps 0 and 10 the sine is zero and the depth -0.01, so both ends are sunk into the face.
    // Halfway, a reach of 0.125 gives a depth of 0.115.
    return Knob{face.At(0.078f * std::cos(angle), height, -0.01f + reach * std::sin(angle)),
                face.right * 0.015f, Vector3::Up * 0.032f, face.out * 0.015f};
  };
  for (int i = 0; i < steps; ++i) solids.Hull({at(i), at(i + 1)}, paint);
}

}  // namespace ui::bags
