/*
 * Builds six bags out of simple solids, measured in metres from the ground at y = 0, with the
 * front towards -z. Each function fills two groups: the body stays put, and the lid turns about a
 * hinge at the back of the seam. Whatever must move with the lid goes into its group, including
 * the lining and emblem on its underside, which show once it is open. Many parts overlap their
 * neighbours or stand slightly off them, which keeps surfaces out of the same plane. The functions
 * share no state.
 */
#include "ui/screens/rewards/bags/bag_shapes.h"
#include "ui/screens/rewards/bags/ornaments.h"

namespace ui::bags {

using core::kPi;
using core::Vector2;
using core::Vector3;
using render::Knob;
using render::Paint;
using render::Solids;

// A satchel whose flap covers its front. Its strap has fallen back, out of the flap's way.
BagShape MakeFirstBag() {
  constexpr Paint cloth = Dye(0x5CC6FF, 0x1B77DE, 0x0A3C86), flap = Dye(0x8BDCFF, 0x2F8EEA, 0x0A3C86),
                  lining = Dye(0xFFF3CC, 0xE9BE62, 0x0A3C86);
  const Box box{0.45f, {0.76f, 0.32f}, {0.72f, 0.27f}};
  const Face front = box.Front(), back = box.Back();
  BagShape bag{{0, 0.44f, 0.13f}};
  box.Draw(bag.body, 0.055f, cloth);
  // The trim is 0.0075 wider than the body on either side and starts 0.002 below it. If the faces
  // coincided, the two colours would flicker.
  Box{0.075f, {0.775f, 0.338f}, {0.772f, 0.334f}, -0.002f}.Draw(bag.body, 0.034f, Navy);
  Opening(bag.body, 0.45f, {0.66f, 0.23f}, Navy, Dye(0x0B3A80, 0x082A60, 0x061C44));

  // The lid starts at 0.43, below the body's top at 0.45, so no slit shows while it is closed.
  Box{0.05f, {0.75f, 0.31f}, {0.73f, 0.27f}, 0.43f}.Draw(bag.lid, 0.024f, flap);
  // Four pads, wrapped by one hull, make the flap. The lower two sit further in but are larger: it
  // narrows from 0.375 to 0.35 on either side and ends at 0.155, just below the stitches at 0.178.
  std::vector<Knob> knobs;
  for (const float side : kSides) {
    knobs.push_back(front.Pad(side * 0.325f, 0.4f, {0.05f, 0.05f, 0.034f}, 0.01f));
    knobs.push_back(front.Pad(side * 0.27f, 0.235f, {0.08f, 0.08f, 0.03f}, 0.008f));
  }
  bag.lid.Hull(knobs, flap, 6);
  Lining(bag.lid, 0.422f, {0.69f, 0.25f}, lining, cloth);
  const Face sign = Face::Below(0.42f);  // a ball with its two seams
  Disc(bag.lid, sign, {}, 0.085f, 0.012f, Felt);
  for (const float side : kSides) {
    // Each seam is an arc around a centre outside the ball, curving towards the middle: for the
    // right one, 180 degrees points inwards, for the left one 0. It ends about 0.077 from the
    // ball's centre, inside its radius of 0.085.
    const float middle = side > 0 ? 180.f : 0.f;
    Bend(bag.lid, sign.Moved(side * 0.115f, 0, 0.013f),
         {.width = 0.08f, .height = 0.08f, .from = middle - 42, .to = middle + 42}, 0.0055f, Thin(White));
  }
  // The side of the flap that faces the body. Right and out are both reversed, a half turn that
  // keeps the axes' handedness.
  const Face inside{front.At(0, 0, -0.02f), Vector3::Left, front.up, front.out * -1};
  Plate(bag.lid, inside, {0, 0.3f, 0.6f, 0.2f}, 0.06f, 0.008f, Thin(lining, 0.4f));
  Stitch(bag.lid, front,
         {{-0.335f, 0.4f},
          {-0.315f, 0.22f},
          {-0.265f, 0.178f},
          {0.265f, 0.178f},
          {0.315f, 0.22f},
          {0.335f, 0.4f}},
         0.037f, White);
  Disc(bag.lid, front.Moved(0, 0, 0.035f), {0, 0.17f}, 0.083f, 0.012f, Navy);
  Ball(bag.lid, front.At(0, 0.17f, 0.055f), 0.068f, {-0.25f, 0.2f, -1});

  for (const Face& end : {box.Left(), box.Right()}) {
    Plate(bag.body, end, {0, 0.18f, 0.2f, 0.22f}, 0.05f, 0.025f, flap);
    Band(bag.body, end, {-0.07f, 0.255f}, {0.07f, 0.255f}, 0.028f, 0.03f, Navy);
  }
  constexpr float lean = 36 * core::kDegreesToRadians;
  // The strap's plane leans back by 36 degrees, with up and out perpendicular. The strap's top,
  // 0.46 along up, comes to about y = 0.73 and z = 0.44, behind the bag.
  const Face strap{{0, 0.36f, 0.165f},
                   Vector3::Right,
                   {0, std::cos(lean), std::sin(lean)},
                   {0, std::sin(lean), -std::cos(lean)}};
  Bend(bag.body, strap, {.width = 0.325f, .height = 0.46f, .steps = 28}, 0.026f, flap);
  Plate(bag.body, strap, {0, 0.46f, 0.2f, 0.075f}, 0.035f, 0.042f, White);
  for (const float side : kSides)
    Plate(bag.body, back, {side * 0.32f, 0.36f, 0.08f, 0.09f}, 0.03f, 0.055f, Steel);
  Plate(bag.body, back, {0, 0.24f, 0.52f, 0.26f}, 0.05f, 0.022f, flap);
  StitchAround(bag.body, back, {0, 0.24f, 0.46f, 0.2f}, 0.024f, White);
  Band(bag.body, back, {-0.2f, 0.3f}, {0.2f, 0.3f}, 0.028f, 0.026f, Navy);
  return bag;
}

// A sack, drawn together by its cords.
BagShape MakeFreeBag() {
  constexpr Paint red = Dye(0xFF7A6E, 0xD02A3A, 0x6E1020), deep = Dye(0xE8414C, 0x9E1428, 0x5A0A18),
                  inside = Dye(0x5A0A18, 0x3A0510, 0x2A0208);
  BagShape bag{{0, 0.5f, 0.17f}};
  Turn(bag.body,
       {{0.02f, 0},
        {0.24f, 0},
        {0.31f, 0.03f},
        {0.355f, 0.12f},
        {0.37f, 0.22f},
        {0.35f, 0.32f, 0.006f},
        {0.3f, 0.41f, 0.018f},
        {0.235f, 0.47f, 0.03f},
        {0.2f, 0.5f, 0.035f},
        {0, 0.505f}},
       {.square = 2.7f, .steps = 72}, red);
  // The trim lies just outside the sack, but its last ring, 0.34 at y = 0.13, dips under the
  // sack's wall of about 0.357, which hides the edge.
  Turn(bag.body,
       {{0.02f, -0.002f},
        {0.25f, -0.004f},
        {0.325f, 0.028f},
        {0.362f, 0.1f},
        {0.366f, 0.115f},
        {0.34f, 0.13f}},
       {.square = 2.7f, .steps = 48}, deep);
  Turn(bag.body, {{0.17f, 0.502f}, {0.16f, 0.512f}, {0, 0.512f}}, {.square = 2.5f}, Thin(inside, 0.3f));
  // The profile starts and ends on the axis: out along the underside, in to the neck at 0.135, up
  // the ruffle to 0.245 and back down its inside.
  Turn(bag.lid,
       {{0, 0.49f},
        {0.19f, 0.49f, 0.035f},
        {0.205f, 0.495f, 0.035f},
        {0.15f, 0.535f, 0.07f},
        {0.135f, 0.56f, 0.08f},
        {0.165f, 0.6f, 0.1f},
        {0.225f, 0.655f, 0.13f},
        {0.245f, 0.675f, 0.14f},
        {0.215f, 0.672f, 0.13f},
        {0.1f, 0.6f, 0.08f},
        {0, 0.585f}},
       {.square = 2.2f, .steps = 72}, red);
  Disc(bag.lid, Face::Below(0.49f), {}, 0.11f, 0.008f, White);
  Disc(bag.lid, Face::Below(0.49f), {}, 0.075f, 0.014f, Felt);
  Bend(bag.lid, Face::Level(0.556f), {.width = 0.152f, .height = 0.152f, .to = 360, .steps = 28}, 0.021f,
       White);
  for (const float side : kSides) {
    bag.body.Tube(std::array<Vector3, 4>{{{side * 0.03f, 0.507f, -0.2f},
                                          {side * 0.06f, 0.485f, -0.26f},
                                          {side * 0.085f, 0.44f, -0.325f},
                                          {side * 0.095f, 0.385f, -0.35f}}},
                  0.014f, false, White);
    Rod(bag.body, {side * 0.096f, 0.385f, -0.352f}, {side * 0.1f, 0.335f, -0.366f}, 0.024f, Felt);
    std::vector<Vector3> cord;  // for the shoulder
    // The cord runs from the neck down to the base. `bulge` is 0 at both ends and 1 halfway, so it
    // bends the middle out, to about x = 0.27 and z = 0.33, and leaves the ends in place.
    for (int i = 0; i <= 14; ++i) {
      const float t = float(i) / 14, bulge = std::sin(t * kPi);
      cord.push_back(
          {side * (0.1f + 0.245f * t + 0.05f * bulge), 0.5f - 0.42f * t, 0.13f + 0.14f * bulge + 0.12f * t});
    }
    bag.body.Tube(cord, 0.019f, false, White);
    Rod(bag.body, {side * 0.335f, 0.075f, 0.24f}, {side * 0.35f, 0.075f, 0.26f}, 0.04f, Steel);
  }
  Disc(bag.body, Face::Front({0, 0.215f, -0.36f}), {}, 0.115f, 0.012f, White);
  Ball(bag.body, {0, 0.215f, -0.325f}, 0.088f, {-0.2f, 0.15f, -1});
  return bag;
}

// A crate with handles of rope.
BagShape MakeWoodenBag() {
  constexpr Paint plank = Dye(0xE5A868, 0xB06A30, 0x5A2C0C), pale = Dye(0xF3C286, 0xC2803F, 0x5A2C0C),
                  gap = Dye(0x7A4420, 0x4E270E, 0x2E1406), rope = Dye(0xF7E3B4, 0xC29A58, 0x6A4410);
  const Box box{0.46f, {0.74f, 0.42f}, {0.78f, 0.45f}};
  const Face front = box.Front();
  BagShape bag{{0, 0.47f, 0.215f}};
  box.Draw(bag.body, 0.02f, gap);
  const auto nail = [&](const Face& face, float width) {  // adds planks to a face
    // Planks 0.125 high at steps of 0.145 leave gaps of 0.02, where the dark box shows. Each is
    // 0.014 wider than the one below, as the crate widens upwards.
    for (int i = 0; i < 3; ++i)
      Plate(bag.body, face, {0, 0.085f + 0.145f * float(i), width + 0.014f * float(i), 0.125f}, 0.016f,
            0.018f, i == 1 ? pale : plank);
  };
  for (const Face& face : {front, box.Back()}) {
    nail(face, 0.75f);
    for (const float side : kSides) {
      Band(bag.body, face, {side * 0.335f, 0.02f}, {side * 0.352f, 0.455f}, 0.085f, 0.026f, pale);
      // These heights are the middles of the three planks, so they must change together with the
      // planks' steps.
      for (const float y : {0.085f, 0.23f, 0.375f})
        bag.body.Hull({face.Pad(side * 0.342f, y, {0.013f, 0.013f, 0.01f}, 0.03f)}, Thin(Steel, 0.4f), 3);
    }
  }
  for (const Face& end : {box.Left(), box.Right()}) {
    nail(end, 0.41f);
    Bend(bag.body, end.Moved(0, 0.31f, 0.03f),
         {.width = 0.085f, .height = 0.13f, .from = 180, .to = 360, .steps = 12}, 0.02f, rope);
    for (const float side : kSides)
      Rod(bag.body, end.At(side * 0.085f, 0.31f, 0.03f), end.At(side * 0.085f, 0.335f, 0.03f), 0.03f, rope);
  }
  Opening(bag.body, 0.46f, {0.72f, 0.38f}, pale, gap);

  // Radius of the balls at a board's corners. They add to its size on each side: boards 0.12 deep
  // become 0.152, which leaves 0.011 between them at steps of 0.163.
  constexpr float edge = 0.016f;
  const auto board = [&](Vector2 at, Vector2 size, float bottom, float height, const Paint& paint) {
    std::vector<Knob> knobs;
    for (const float x : kSides)
      for (const float z : kSides)
        for (const float y : {bottom, bottom + height})
          knobs.push_back(Knob::Ball({at.x + x * size.x / 2, y, at.y + z * size.y / 2}, edge));
    bag.lid.Hull(knobs, paint, 3);
  };
  for (int i = -1; i <= 1; ++i)
    board({0, 0.163f * float(i)}, {0.81f, 0.12f}, 0.49f, 0.035f, i == 0 ? pale : plank);
  // A height of 0 leaves just the balls' thickness. The slats start at 0.537, sunk 0.004 into the
  // boards, whose top is at 0.541.
  for (const float side : kSides) board({side * 0.27f, 0}, {0.06f, 0.43f}, 0.553f, 0, pale);
  // 0.474 is the underside of the boards: 0.49 less the edge of 0.016.
  Star(bag.lid, Face::Below(0.474f), {}, 0.1f, 0.012f, Thin(gap, 0.5f));
  Plate(bag.lid, front, {0, 0.475f, 0.12f, 0.15f}, 0.02f, 0.036f, Steel);
  Disc(bag.body, front, {0, 0.235f}, 0.105f, 0.03f, Dye(0xFFF0D0, 0xD9B070, 0x6A3810));
  Ball(bag.body, front.At(0, 0.235f, 0.012f), 0.075f, {-0.2f, 0.1f, -1});
  return bag;
}

// A pig with a coin in its back. The upper part of its body is the lid.
BagShape MakePiggyBag() {
  constexpr Paint pink = Dye(0xFFB3CB, 0xE0527F, 0x7D1F45), deep = Dye(0xFF8FB0, 0xC23A6C, 0x7D1F45),
                  inside = Dye(0x7D1F45, 0x5A1030, 0x3A0820), dark = Dye(0x4A1030, 0x30081E, 0x200010);
  constexpr float middle = 0.36f, radius = 0.365f, height = 0.315f;
  // The body is 1.04 times as deep as it is wide, so a ring around it needs that factor too: 0.324
  // by 0.337 for the golden one.
  constexpr Lathe lathe{.depth = 1.04f};
  BagShape bag{{0, 0.47f, 0.22f}};
  // Gives the rings of an ellipsoid between two latitudes in degrees: -90 is the lowest point, 0
  // the widest ring and 90 the top.
  const auto shell = [&](float from, float to, int steps, float size) {
    std::vector<Ring> rings;
    for (int i = 0; i <= steps; ++i) {
      const float angle = core::LerpUnclamped(from, to, float(i) / float(steps)) * core::kDegreesToRadians;
      rings.push_back({size * radius * std::cos(angle), middle + size * height * std::sin(angle)});
    }
    return rings;
  };
  std::vector<Ring> lower = shell(-90, 25, 14, 1);
  // Closes the body with a last ring of radius 0, on the axis and 0.001 above the rim.
  lower.push_back({0, lower.back().height + 0.001f});
  Turn(bag.body, lower, lathe, pink);
  // The lid starts 2 degrees higher and is 1% larger; the golden ring at 0.492 covers the seam.
  Turn(bag.lid, shell(27, 90, 9, 1.01f), lathe, pink);
  Turn(bag.body, {{0.27f, 0.488f}, {0.26f, 0.492f}, {0, 0.492f}}, lathe, Thin(inside, 0.2f));
  Turn(bag.lid, {{0, 0.488f}, {0.31f, 0.488f}, {0.31f, 0.5f}}, lathe, Thin(deep, 0.2f));
  Disc(bag.lid, Face::Below(0.488f), {}, 0.13f, 0.012f, Gilt);
  Star(bag.lid, Face::Below(0.476f), {}, 0.085f, 0.012f, Thin(Gilt, 0.6f));
  Bend(bag.lid, Face::Level(0.492f), {.width = 0.324f, .height = 0.337f, .to = 360, .steps = 40}, 0.019f,
       Gilt);

  const Face snout = Face::Front({0, middle, -0.36f});
  Disc(bag.body, snout, {}, 0.115f, 0.07f, deep);
  for (const float side : kSides) {
    bag.body.Hull({snout.Pad(side * 0.042f, 0, {0.018f, 0.03f, 0.012f}, 0.07f)}, Thin(dark, 0.3f));
    bag.body.Hull({Egg({side * 0.165f, 0.45f, -0.298f}, {0.03f, 0.04f, 0.02f})}, Thin(dark, 0.3f), 5);
    // The glints are shifted by -0.01 for both eyes, not mirrored, as if lit from one side.
    bag.body.Hull({Egg({side * 0.165f - 0.01f, 0.463f, -0.316f}, {0.01f, 0.012f, 0.006f})}, Thin(White), 3);
    bag.lid.Hull({Knob::Ball({side * 0.17f, 0.575f, -0.15f}, 0.055f),
                  Knob::Ball({side * 0.26f, 0.575f, -0.13f}, 0.05f),
                  Knob::Ball({side * 0.275f, 0.7f, -0.18f}, 0.022f)},
                 deep, 5);
    for (const float z : kSides)
      Rod(bag.body, {side * 0.175f, 0.075f, z * 0.175f}, {side * 0.16f, 0.16f, z * 0.16f}, 0.078f, deep, 6);
  }
  std::vector<Vector3> tail;
  for (int i = 0; i <= 26; ++i) {
    const float t = float(i) / 26, angle = t * 4 * kPi;
    tail.push_back({0.04f * std::sin(angle), 0.39f + 0.04f * std::cos(angle), 0.365f + 0.09f * t});
  }
  bag.body.Tube(tail, 0.017f, false, deep);

  const Vector3 slot{0.02f, 0.012f, 0.02f};
  bag.lid.Hull({Egg({-0.07f, 0.665f, 0}, slot), Egg({0.07f, 0.665f, 0}, slot)}, Thin(dark, 0.5f));
  // A coin is the hull of two discs along z. Its lower edge, 0.635, is below the pig's back at
  // about 0.678, so it sticks in the slot.
  const auto coin = [&](float radius, float from, float to, const Paint& paint, int detail) {
    bag.lid.Hull({Knob::Disc({0, 0.72f, from}, Vector3::Forward, radius),
                  Knob::Disc({0, 0.72f, to}, Vector3::Forward, radius)},
                 paint, detail);
  };
  coin(0.085f, 0, 0.025f, Gilt, 8);
  coin(0.05f, -0.004f, 0.029f, Thin(Dye(0xFFE98E, 0xD98A00, 0x7A4300), 0.5f), 6);
  return bag;
}

// A crystal with a belt of steel.
BagShape MakePrismBag() {
  constexpr Paint violet = Dye(0xB56CFF, 0x5A22CC, 0x2B0E6E), lilac = Dye(0xE3B8FF, 0x8E4BEA, 0x2B0E6E),
                  pink = Dye(0xFF9BE4, 0xC13BD0, 0x5A0E70), rose = Dye(0xFFC7F0, 0xE06AD8, 0x5A0E70),
                  cyan = Dye(0x9BF6FF, 0x2F9BE8, 0x0B3F88), sky = Dye(0xC9FBFF, 0x59C6F5, 0x0B3F88);
  constexpr int sides = 8;
  BagShape bag{{0, 0.4f, 0.2f}};
  // `side` counts in eighths of a turn and may be a fraction. The outline is stretched to 1.08 in
  // x and squeezed to 0.74 in z, so the crystal is wide and shallow.
  const auto at = [](float radius, float height, float side) {
    const float angle = side * 2 * kPi / sides;
    return Vector3{radius * std::cos(angle) * 1.08f, height, radius * std::sin(angle) * 0.74f};
  };
  struct Edge {
    float radius, height, turn;
  };
  // A belt of triangles that point up and down in turn. Each reaches inwards to the axis, at height `core`.
  const auto facets = [&](Solids& solids, const Edge& low, const Edge& high, float core, const Paint& up,
                          const Paint& down) {
    const auto cut = [&](Vector3 a, Vector3 b, Vector3 c, const Paint& paint) {
      constexpr float edge = 0.004f;
      solids.Hull(
          {Knob::Ball(a, edge), Knob::Ball(b, edge), Knob::Ball(c, edge), Knob::Ball({0, core, 0}, edge)},
          Thin(paint, 0.8f));
    };
    for (int i = 0; i < sides; ++i) {
      const auto corner = [&](const Edge& edge, int next) {
        return at(edge.radius, edge.height, float(i + next) + edge.turn);
      };
      cut(corner(low, 0), corner(low, 1), corner(high, 0), up);
      cut(corner(low, 1), corner(high, 0), corner(high, 1), down);
    }
  };
  // Each edge is turned half a side further than the one below, so its corners stand over the
  // middle of the sides there. With 8 sides, a turn of 1 gives the same corners as 0, where the
  // lid starts again.
  const Edge foot{0.22f, 0.005f, 0}, waist{0.4f, 0.19f, 0.5f}, belt{0.385f, 0.395f, 1};
  facets(bag.body, foot, waist, 0.2f, violet, pink);
  facets(bag.body, waist, belt, 0.3f, lilac, cyan);
  const Edge rim{0.385f, 0.425f, 0}, shoulder{0.29f, 0.57f, 0.5f}, top{0.13f, 0.665f, 1};
  facets(bag.lid, rim, shoulder, 0.43f, pink, sky);
  facets(bag.lid, shoulder, top, 0.5f, rose, lilac);

  std::vector<Knob> hole, lining, tip{Knob::Ball({0, 0.6f, 0}, 0.01f)};
  for (int i = 0; i < sides; ++i) {
    const auto side = float(i);
    hole.push_back(Knob::Ball(at(0.35f, 0.39f, side), 0.01f));
    hole.push_back(Knob::Ball(at(0.34f, 0.404f, side), 0.01f));
    lining.push_back(Knob::Ball(at(0.36f, 0.43f, side), 0.01f));
    lining.push_back(Knob::Ball(at(0.34f, 0.415f, side), 0.008f));
    tip.push_back(Knob::Ball(at(0.13f, 0.66f, side), 0.006f));
    // For the last side, `side + 1` is 8, a full turn, so the belt closes without wrapping the
    // index. The rods run in the slit between the body's edge at 0.395 and the lid's at 0.425.
    Rod(bag.lid, at(0.395f, 0.412f, side), at(0.395f, 0.412f, side + 1), 0.021f, Steel);
    bag.lid.Hull({Knob::Ball(at(0.395f, 0.412f, side), 0.032f)}, Steel);
  }
  bag.body.Hull(hole, Thin(Dye(0x3A0F8A, 0x26075E, 0x14033A), 0.3f), 6);
  bag.lid.Hull(lining, Thin(cyan, 0.3f), 6);
  bag.lid.Hull(tip, sky, 6);
  Gem(bag.lid, Face::Below(0.407f), 0.12f, 0.03f, pink);

  const Face front = Face::Front({0, 0.395f, -0.3f});
  Gem(bag.lid, front, 0.135f, 0.08f, Dye(0xF4FFFF, 0x66DDF8, 0x0B3F88));
  // Six steps from 30 to 390 degrees make a closed hexagon with a corner at the top.
  Bend(bag.lid, front, {.width = 0.14f, .height = 0.14f, .from = 30, .to = 390, .steps = 6}, 0.02f, Steel);
  Bend(bag.lid, Face::Front({0, 0.665f, 0}), {.width = 0.13f, .height = 0.15f, .steps = 5}, 0.027f, Steel);
  for (const float side : kSides) {
    const Face end{{side * 0.425f, 0.33f, 0}, Vector3::Forward, Vector3::Down, Vector3::Right};
    Bend(bag.body, end, {.width = 0.07f, .height = 0.09f, .steps = 4}, 0.019f, Steel);
  }
  return bag;
}

// A castle's tower under a golden roof.
BagShape MakeTowerBag() {
  constexpr Paint red = Dye(0xFF7B6B, 0xC92A3A, 0x6A0E1E), deep = Dye(0xD93A48, 0x8E1426, 0x4E0814),
                  inside = Dye(0x4E0814, 0x30040C, 0x200208), stone = Dye(0xFFD98A, 0xE0922C, 0x7A4300);
  constexpr Lathe lathe{.square = 2.4f, .steps = 44};
  // Both planes touch the tower at its top, where the radius is 0.275. Further down the wall comes
  // out past them, which is why the arches' feet stand 0.013 further out.
  const Face front = Face::Front({0, 0, -0.275f}), back = Face::Back({0, 0, 0.275f});
  BagShape bag{{0, 0.55f, 0.2f}};
  Turn(bag.body,
       {{0, 0}, {0.31f, 0}, {0.33f, 0.02f}, {0.315f, 0.1f}, {0.285f, 0.25f}, {0.275f, 0.55f}, {0, 0.552f}},
       lathe, red);
  Turn(bag.body, {{0, -0.002f}, {0.325f, -0.002f}, {0.345f, 0.02f}, {0.335f, 0.09f}, {0.31f, 0.1f}}, lathe,
       deep);
  Turn(bag.body, {{0.24f, 0.55f}, {0.235f, 0.562f}, {0, 0.562f}}, lathe, Thin(inside, 0.3f));

  Turn(bag.lid,
       {{0, 0.56f},
        {0.285f, 0.56f},
        {0.34f, 0.61f},
        {0.345f, 0.66f},
        {0.33f, 0.675f},
        {0.3f, 0.672f},
        {0.29f, 0.65f},
        {0, 0.65f}},
       lathe, deep);
  Star(bag.lid, Face::Below(0.56f), {}, 0.15f, 0.02f, Gilt);
  Bend(bag.lid, Face::Level(0.565f), {.width = 0.3f, .height = 0.3f, .to = 360, .steps = 40}, 0.018f, Gilt);
  for (int i = 0; i < 8; ++i) {  // battlements
    // The half step puts battlements at 22.5 degrees, 67.5 and so on, which leaves the front's
    // middle free. `along` is `out` turned by a quarter about the y axis.
    const float angle = (float(i) + 0.5f) * kPi / 4;
    const Vector3 out{std::cos(angle), 0, std::sin(angle)}, along{-out.z, 0, out.x};
    constexpr float reach = 0.322f;
    // Eight small balls, the corners of one battlement. In this loop `deep` is an offset and hides
    // the paint of that name.
    std::vector<Knob> knobs;
    for (const float x : {-0.052f, 0.052f})
      for (const float y : {0.66f, 0.745f})
        for (const float deep : {-0.02f, 0.02f})
          knobs.push_back(Knob::Ball(out * (reach + deep) + along * x + Vector3::Up * y, 0.02f));
    bag.lid.Hull(knobs, red);
  }
  Turn(bag.lid, {{0.18f, 0.65f}, {0.185f, 0.68f}, {0.1f, 0.8f}, {0, 0.9f}}, {.steps = 30}, Thin(Gilt));
  Rod(bag.lid, {0, 0.86f, 0}, {0, 1.03f, 0}, 0.013f, White);
  bag.lid.Hull({Knob::Ball({0.01f, 1.02f, 0}, 0.012f), Knob::Ball({0.01f, 0.935f, 0}, 0.012f),
                Knob::Ball({0.16f, 0.975f, 0}, 0.008f)},
               Felt, 3);

  const auto arch = [&](float width, float height, float radius, float proud, const Paint& paint) {
    // The feet are a third of the top's size, and `width` makes up for it: 0.07 + 0.033 is about
    // the 0.1 of the top, so the sides are upright.
    const Vector3 foot{radius / 3, radius / 3, 0.03f}, top{radius, radius, 0.03f};
    bag.body.Hull({front.Pad(-width, 0.06f, foot, proud + 0.013f),
                   front.Pad(width, 0.06f, foot, proud + 0.013f), front.Pad(0, height, top, proud)},
                  paint, 7);
  };
  arch(0.07f, 0.23f, 0.1f, 0.012f, stone);
  // Smaller than the stone arch and 0.01 further out, so the stone remains visible as its frame.
  arch(0.045f, 0.22f, 0.065f, 0.022f, Leather);
  bag.body.Hull({front.Pad(0.035f, 0.15f, {0.014f, 0.014f, 0.012f}, 0.06f)}, Thin(Gilt, 0.5f));
  for (const float side : kSides) {  // windows
    const Vector3 half{0.028f, 0.028f, 0.02f};
    bag.body.Hull(
        {front.Pad(side * 0.15f, 0.4f, half, -0.012f), front.Pad(side * 0.15f, 0.46f, half, -0.012f)},
        Thin(Felt, 0.7f), 5);
    // Up points outwards and down, with a length of about 1, so the handle hangs away from the
    // wall.
    const Face handle{{side * 0.285f, 0.36f, 0}, Vector3::Forward, {side * 0.75f, -0.66f, 0}, Vector3::Right};
    Bend(bag.body, handle, {.width = 0.1f, .height = 0.13f, .steps = 14}, 0.024f, Leather);
    for (const float z : {-0.1f, 0.1f})
      bag.body.Hull({Knob::Ball({side * 0.285f, 0.365f, z}, 0.036f)}, Gilt, 5);
  }
  // The strap reaches from 0.33, the top of the stone arch, to 0.53, close to the lid.
  Plate(bag.body, front, {0, 0.43f, 0.11f, 0.2f}, 0.03f, 0.026f, Leather);
  Buckle(bag.body, front, {0, 0.43f, 0.1f, 0.08f}, Gilt, 0.034f);
  Plate(bag.body, back, {0, 0.28f, 0.26f, 0.3f}, 0.06f, 0.03f, deep);
  StitchAround(bag.body, back, {0, 0.28f, 0.19f, 0.22f}, 0.032f, White);
  return bag;
}

}  // namespace ui::bags
