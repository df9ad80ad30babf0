/*
 * Turns simple measures into knobs, tubes and sheets and adds them to the `Solids` it is given.
 * Parts on a surface are laid out in a `Face`, whose axes turn flat x and y into points in space,
 * so the same code serves the front, the back and a lid's lower side. Most bodies are hulls over a
 * few balls or eggs that are drawn in by their own radius, so that the given size is the outer
 * size. Nothing is kept between calls.
 */
#include "ui/screens/rewards/bags/sewing.h"

namespace ui::bags {

using core::kPi;
using core::Vector2;
using core::Vector3;
using render::Knob;
using render::Paint;
using render::Solids;

Face Face::Front(Vector3 at) { return {at, Vector3::Right, Vector3::Up, Vector3::Back}; }
// The right axis is reversed here, so x still runs to the right for someone who looks at the bag
// from behind.
Face Face::Back(Vector3 at) { return {at, Vector3::Left, Vector3::Up, Vector3::Forward}; }
// Here y leads towards the bag's front and a larger `proud` goes down, out of the lid.
Face Face::Below(float height) {
  return {Vector3::Up * height, Vector3::Right, Vector3::Back, Vector3::Down};
}
Face Face::Level(float height) {
  return {Vector3::Up * height, Vector3::Right, Vector3::Forward, Vector3::Up};
}

Knob Egg(Vector3 center, Vector3 half) {
  return {center, Vector3::Right * half.x, Vector3::Up * half.y, Vector3::Forward * half.z};
}

std::vector<Knob> AtCorners(std::initializer_list<Corner> corners) {
  std::vector<Knob> knobs;
  for (const auto& [at, radius] : corners)
    for (const float x : kSides)
      for (const float z : kSides) knobs.push_back(Knob::Ball({x * at.x, at.y, z * at.z}, radius));
  return knobs;
}

// Boxes

void Box::Draw(Solids& solids, float edge, const Paint& paint, int detail) const {
  const auto corner = [&](Vector2 size, float y) {
    // Drawing the balls in by `edge` keeps the box's outer size exact. A box 0.64 wide with an
    // edge of 0.012 has its centres at 0.308 and its side at 0.32. `edge` must not exceed half the
    // width, depth or height, or the balls change sides and the box grows.
    return Corner{{size.x / 2 - edge, bottom + y, size.y / 2 - edge}, edge};
  };
  solids.Hull(AtCorners({corner(lower, edge), corner(upper, height - edge)}), paint, detail);
}

// `out` must be one of the four level directions. If the box narrows towards the top, the face
// leans with it: a depth of 0.3 below and 0.22 above moves the top 0.04 inwards, and `up` follows
// that slope.
Face Box::Side(Vector3 out) const {
  const auto reach = [&](Vector2 size) { return (std::abs(out.x) > 0.5f ? size.x : size.y) / 2; };
  const Vector3 foot = out * reach(lower) + Vector3::Up * bottom,
                top = out * reach(upper) + Vector3::Up * (bottom + height);
  const Vector3 up = (top - foot).Normalized(), right = Cross(out, Vector3::Up).Normalized();
  const Vector3 away = Cross(up, right).Normalized();
  // The cross product gives a line at right angles to the face but may lead into the box, so it is
  // turned round if it does.
  return {foot, right, up, Dot(away, out) > 0 ? away : -away};
}

void Box::Piping(Solids& solids, float at, float proud, float edge, float radius, const Paint& paint) const {
  constexpr int steps = 6;
  // `at` is a height above the ground, not above the box's bottom. The size is taken between the
  // lower and upper sides at that height, so the seam follows sloping walls.
  const Vector2 half = LerpUnclamped(lower, upper, (at - bottom) / height) / 2 + Vector2::One * proud;
  const float bend = edge + proud;
  std::vector<Vector3> way;
  for (int corner = 0; corner < 4; ++corner) {
    const float x = corner == 0 || corner == 3 ? 1.f : -1.f, z = corner < 2 ? 1.f : -1.f;
    for (int i = 0; i <= steps; ++i) {
      // Each corner covers a quarter turn, starting where the last one stopped: 0 to 90 degrees
      // with x and z positive, then 90 to 180 with x negative, and so on. The straight sides need
      // no points of their own, as the closed tube joins one corner's last point to the next one's
      // first.
      const float angle = kPi / 2 * (float(corner) + float(i) / steps);
      way.push_back(
          {x * (half.x - bend) + bend * std::cos(angle), at, z * (half.y - bend) + bend * std::sin(angle)});
    }
  }
  solids.Tube(way, radius, true, paint);
}

// Visible under the open lid

void Opening(Solids& body, float height, Vector2 size, const Paint& rim, const Paint& inside) {
  Box{0.03f, size, size, height - 0.022f}.Draw(body, 0.014f, rim);
  const Vector2 hole = Scale(size, {0.9f, 0.84f});
  // The rim's top is at `height` + 0.008 and the dark slab's at `height` + 0.014. The slab covers
  // the rim's middle and leaves a frame around it.
  Box{0.03f, hole, hole, height - 0.016f}.Draw(body, 0.012f, Thin(inside, 0.4f));
}

void Lining(Solids& lid, float height, Vector2 size, const Paint& paint, const Paint& seam) {
  Box{0.02f, size, size, height}.Draw(lid, 0.009f, Thin(paint, 0.4f));
  // The seam runs 0.002 below the lining, about 0.03 in from its edges.
  StitchAround(lid, Face::Below(height - 0.002f), {0, 0, size.x - 0.06f, size.y - 0.055f}, 0, seam);
}

// On a face

void Plate(Solids& solids, const Face& face, const Patch& patch, float round, float thick, const Paint& paint,
           int detail) {
  std::vector<Knob> knobs;
  for (const float y : kSides)
    for (const float x : kSides)
      knobs.push_back(face.Pad(patch.x + x * (patch.width / 2 - round),
                               patch.y + y * (patch.height / 2 - round), {round, round, thick}));
  solids.Hull(knobs, paint, detail);
}

void Band(Solids& solids, const Face& face, Vector2 from, Vector2 to, float width, float thick,
          const Paint& paint) {
  // `from` and `to` must differ, as the band takes its direction from them. Its rounded ends reach
  // past both by `thick`.
  const Vector2 along = (to - from).Normalized(), across = Vector2{along.y, -along.x} * (width / 2 - thick);
  std::vector<Knob> knobs;
  for (const Vector2 end : {from, to})
    for (const float side : kSides)
      knobs.push_back(face.Pad(end.x + side * across.x, end.y + side * across.y, Vector3::One * thick));
  solids.Hull(knobs, paint);
}

void Disc(Solids& solids, const Face& face, Vector2 at, float radius, float thick, const Paint& paint,
          int detail) {
  constexpr float sunk = 0.01f;
  // The back starts below the face so that no gap shows, and the narrower front gives a sloping
  // edge.
  solids.Hull({Knob::Disc(face.At(at.x, at.y, -sunk), face.out, radius),
               Knob::Disc(face.At(at.x, at.y, thick), face.out, radius * 0.94f)},
              paint, detail);
}

void Stitch(Solids& solids, const Face& face, std::initializer_list<Vector2> way, float proud,
            const Paint& paint, const Thread& thread) {
  // `way` must hold at least one point; a single one draws nothing.
  for (const Vector2 *from = way.begin(), *to = from + 1; to != way.end(); from = to++) {
    const Vector2 along = (*to - *from).Normalized();
    // The last dash needs no gap after it, so one gap is added before dividing. The dashes are
    // then stretched to end exactly at `to`. For 0.12 with the usual thread, 0.142 / 0.052 gives 2
    // dashes, each step is 0.071 and each dash 0.049. A stretch too short for one dash gets a
    // single one over its whole length.
    const float length = (*to - *from).Magnitude() + thread.gap;
    const int count = std::max(1, int(length / (thread.dash + thread.gap)));
    const float step = length / float(count);
    for (int i = 0; i < count; ++i) {
      const Vector2 begin = *from + along * (step * float(i)), end = begin + along * (step - thread.gap);
      solids.Tube(std::array{face.At(begin.x, begin.y, proud), face.At(end.x, end.y, proud)}, thread.radius,
                  false, Thin(paint), 5);
    }
  }
}

void StitchAround(Solids& solids, const Face& face, const Patch& patch, float proud, const Paint& paint) {
  constexpr float corner = 0.02f;
  const float x = patch.width / 2, y = patch.height / 2;
  for (const float side : kSides) {
    // Each side stops 0.02 before the corners, so the seams don't cross there. Both sides of the
    // patch must be longer than 0.04.
    Stitch(solids, face,
           {{patch.x + side * x, patch.y - y + corner}, {patch.x + side * x, patch.y + y - corner}}, proud,
           paint);
    Stitch(solids, face,
           {{patch.x - x + corner, patch.y + side * y}, {patch.x + x - corner, patch.y + side * y}}, proud,
           paint);
  }
}

void Bend(Solids& solids, const Face& face, const Bow& bow, float radius, const Paint& paint) {
  const bool closed = bow.to - bow.from > 359;
  std::vector<Vector3> way;
  // A full circle leaves out its last point, which would fall on the first, and lets the tube
  // close itself. An arc of 16 steps has 17 points, a circle 16.
  for (int i = 0; i < bow.steps + !closed; ++i) {
    const float angle =
        core::LerpUnclamped(bow.from, bow.to, float(i) / float(bow.steps)) * core::kDegreesToRadians;
    way.push_back(face.At(bow.width * std::cos(angle), bow.height * std::sin(angle)));
  }
  solids.Tube(way, radius, closed, paint, 10);
}

// Free in space

void Rod(Solids& solids, Vector3 from, Vector3 to, float radius, const Paint& paint, int detail) {
  solids.Hull({Knob::Ball(from, radius), Knob::Ball(to, radius)}, paint, detail);
}

void Strap(Solids& solids, std::span<const Vector3> way, float width, float thick, const Paint& paint) {
  const Vector3 half{width / 2, thick, thick};
  // Neighbouring pieces share an egg, so the belt has no gaps where it bends. The width always
  // lies along x, whichever way the belt runs. Fewer than two points draw nothing.
  for (size_t i = 0; i + 1 < way.size(); ++i) solids.Hull({Egg(way[i], half), Egg(way[i + 1], half)}, paint);
}

void Turn(Solids& solids, std::span<const Ring> rings, const Lathe& lathe, const Paint& paint) {
  constexpr float folds = 9;
  std::vector<Vector3> points;
  for (const Ring& ring : rings)
    for (int i = 0; i < lathe.steps; ++i) {
      const float angle = 2 * kPi * float(i) / float(lathe.steps), x = std::cos(angle), z = std::sin(angle);
      // Stretches a circle towards a square. With `square` at 2 the factor is 1. With 4 it is
      // still 1 along the axes but 1.19 at 45 degrees, which pushes the corners out. The folds are
      // a whole number of waves, so the ring closes without a step.
      const float reach = std::pow(std::pow(std::abs(x), lathe.square) + std::pow(std::abs(z), lathe.square),
                                   -1 / lathe.square) *
                          ring.radius * (1 + ring.folds * std::cos(angle * folds));
      points.push_back({x * reach, ring.height, z * reach * lathe.depth});
    }
  // The points lie ring after ring, `lathe.steps` to each, and the sheet is told only the number
  // of rings. There must be at least one ring, as the first and last give the middle height.
  solids.Sheet(points, rings.size(), true, {0, (rings.front().height + rings.back().height) / 2, 0}, paint);
}

}  // namespace ui::bags
