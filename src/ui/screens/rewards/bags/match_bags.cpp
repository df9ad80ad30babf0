/*
 * Builds five styles of bag, each as two groups of solids, body and lid, with a hinge point at the
 * back. A maker takes its faces from a box, draws that box into the body, adds the opening, shapes
 * and lines the lid, then lays ornaments on the faces. Two of the styles share one builder and
 * differ only in paint. The front is at negative z and the back at positive z. A part that belongs
 * to the lid must go into bag.lid even when it is placed from a face of the body box, as the
 * clasps are. Heights and depths are tuned to each other, so move them together.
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

// One Hull call per knob keeps the feet apart. Passing all the knobs to a single call, as the lids
// do, would fill the space between them and give one slab.
void AddFeet(Solids& body, const Corner& foot, const Paint& paint) {
  for (const Knob& knob : AtCorners({foot})) body.Hull({knob}, paint, 6);
}

// Adds a strap from the front over the lid to the back. `half` is its path from the front edge to the top;
// the back mirrors it. The strap is one piece, so that no seams show where it bends.
void AddStrapOver(Solids& lid, float side, std::initializer_list<Vector3> half, float width,
                  const Paint& paint) {
  std::vector<Vector3> way;
  for (const Vector3 at : half) way.push_back({side * at.x, at.y, -at.z});
  // Starts one step past the top point, so that the top enters the path once. Five points in
  // `half` give 5 + 4 = 9 stations. `half` needs at least two points, and its last one should have
  // z = 0 for the two halves to meet evenly.
  for (auto at = std::rbegin(half) + 1; at != std::rend(half); ++at)
    way.push_back({side * at->x, at->y, at->z});

  constexpr float thick = 0.015f, edge = 0.008f;
  const float reach = width / 2;
  // Cross-section of the strap: x runs across the width and y away from the lid, with both outer
  // corners cut off. For a width of 0.068 the flat outer side runs from -0.026 to 0.026 and the
  // sides stand at -0.034 and 0.034.
  const Vector2 profile[]{{-reach, -thick},      {-reach, thick - edge}, {edge - reach, thick},
                          {reach - edge, thick}, {reach, thick - edge},  {reach, -thick}};
  std::vector<Vector3> points;
  for (size_t i = 0; i < way.size(); ++i) {
    // The direction at a station runs from its previous to its next neighbour, which shares each
    // bend between two segments; at the ends the station itself stands in for the neighbour it
    // lacks. The cross product with Right points away from the lid: to the front where the path
    // climbs, up at the top, to the back where it descends. No stretch may run purely sideways, as
    // `out` would then have no length.
    const Vector3 along = way[std::min(i + 1, way.size() - 1)] - way[i > 0 ? i - 1 : 0],
                  out = Cross(along, Vector3::Right).Normalized();
    for (const Vector2 at : profile) points.push_back(way[i] + Vector3::Right * at.x + out * at.y);
  }
  // The points lie station by station, six to each, so the station count passed here must agree
  // with the loop above: 9 stations make 54 points.
  lid.Sheet(points, way.size(), false, {way.front().x, way.front().y, 0}, paint);
}

// All fields have one type and MakeBackpackOf unpacks them by position, so changing their order
// here without changing it there would swap colours and still compile.
struct BackpackPaints {
  Paint cloth, trim, inside, lining, accent;
};

BagShape MakeBackpackOf(const BackpackPaints& paints) {
  const auto& [cloth, trim, inside, lining, accent] = paints;
  const Box box{0.5f, {0.64f, 0.36f}, {0.62f, 0.34f}};
  const Face front = box.Front(), back = box.Back(), right = box.Right(), left = box.Left();
  BagShape bag{{0, 0.49f, 0.155f}};
  box.Draw(bag.body, 0.085f, cloth, 6);
  Box{0.1f, {0.655f, 0.376f}, {0.652f, 0.372f}, -0.002f}.Draw(bag.body, 0.045f, trim);
  Opening(bag.body, 0.5f, {0.5f, 0.23f}, trim, inside);

  // Both rings of corner knobs go into one hull: the lower, wider ring forms the rim and the
  // higher, narrower one the crown, with the sloping cloth between them. The lower ring reaches
  // 0.245 + 0.07 = 0.315 to the side, close to half the box's width of 0.64.
  bag.lid.Hull(AtCorners({{{0.245f, 0.565f, 0.105f}, 0.07f}, {{0.14f, 0.635f, 0.05f}, 0.08f}}), cloth, 6);
  Lining(bag.lid, 0.488f, {0.48f, 0.22f}, lining, White);
  // This box is only a guide for the piping and is not drawn itself.
  Box{0.02f, {0.63f, 0.35f}, {0.63f, 0.35f}, 0.5f}.Piping(bag.lid, 0.508f, 0, 0.085f, 0.017f, trim);
  Rod(bag.lid, {0.09f, 0.505f, -0.185f}, {0.16f, 0.485f, -0.2f}, 0.017f, accent);  // the zip's tag
  Bend(bag.lid, Face::Front({0, 0.69f, 0}), {.width = 0.095f, .height = 0.085f, .steps = 12}, 0.022f, trim);
  // The face is written out by hand so that the star leans back with the lid. Its last two axes
  // must stay at right angles: 0.93 * 0.36 - 0.36 * 0.93 = 0. Change them as a pair.
  Star(bag.lid, {{0, 0.6f, -0.155f}, Vector3::Right, {0, 0.93f, 0.36f}, {0, 0.36f, -0.93f}}, {}, 0.085f,
       0.024f, accent);

  Plate(bag.body, front, {0, 0.235f, 0.44f, 0.27f}, 0.07f, 0.06f, cloth, 6);
  // The thread lies at 0.062, just above the pocket's 0.06. At a smaller depth it would sink into
  // the cloth; the other plates with stitching follow the same rule.
  StitchAround(bag.body, front, {0, 0.215f, 0.34f, 0.17f}, 0.062f, trim);
  bag.body.Tube(
      std::array{front.At(-0.205f, 0.3f, 0.05f), front.At(-0.1f, 0.318f, 0.063f), front.At(0, 0.322f, 0.066f),
                 front.At(0.1f, 0.318f, 0.063f), front.At(0.205f, 0.3f, 0.05f)},
      0.013f, false, trim);
  Rod(bag.body, front.At(-0.13f, 0.31f, 0.075f), front.At(-0.13f, 0.25f, 0.078f), 0.016f, accent);

  Plate(bag.body, right, {0, 0.21f, 0.17f, 0.3f}, 0.05f, 0.06f, trim);
  Racket(bag.body, right.At(0, 0.3f, 0.045f), right.At(0, 0.8f, 0.115f), 0.042f, Grip, White);
  Loop(bag.body, right, 0.41f, 0.125f, accent);
  Plate(bag.body, left, {0, 0.16f, 0.18f, 0.22f}, 0.05f, 0.05f, trim);
  Rod(bag.body, left.At(0, 0.17f, 0.05f), left.At(0, 0.36f, 0.05f), 0.052f, accent);  // a bottle
  Rod(bag.body, left.At(0, 0.4f, 0.05f), left.At(0, 0.425f, 0.05f), 0.03f, White);

  for (const float side : kSides) {  // shoulder straps
    std::array<Vector3, 13> way;
    // The path runs down and outwards while a half sine lifts it off the back: it starts at x 0.1,
    // y 0.47, depth 0.015, is furthest out at t = 0.5 with x 0.145, y 0.27, depth 0.09, and
    // returns to depth 0.015 at x 0.19, y 0.07.
    for (size_t i = 0; i < way.size(); ++i) {
      const float t = float(i) / float(way.size() - 1);
      way[i] =
          back.At(side * (0.1f + 0.09f * t), 0.47f - 0.4f * t, 0.015f + 0.075f * std::sin(t * core::kPi));
    }
    // Both pieces contain point 8: the first covers points 0 to 8 and the second 8 to 12. Without
    // the shared point a gap would open where the colour changes.
    Strap(bag.body, std::span(way).first(9), 0.1f, 0.02f, trim);
    Strap(bag.body, std::span(way).subspan(8), 0.1f, 0.02f, accent);
  }
  Plate(bag.body, back, {0, 0.27f, 0.24f, 0.34f}, 0.05f, 0.02f, cloth);
  Band(bag.body, back, {-0.16f, 0.44f}, {0.16f, 0.44f}, 0.05f, 0.024f, trim);
  return bag;
}

}  // namespace

// Each Dye call lists its colours from light to dark.
BagShape MakeSilverBag() {
  return MakeBackpackOf({.cloth = Dye(0xE6EDFA, 0x9DAECF, 0x3C4E78),
                         .trim = Dye(0x6C86BE, 0x3B5289, 0x1C2B54),
                         .inside = Dye(0x33446E, 0x1E2A49, 0x0B1228),
                         .lining = Dye(0x7FA6E8, 0x3F66B4, 0x1C2B54),
                         .accent = Dye(0x54C8FF, 0x1A7BE0, 0x0A3C86)});
}

// Derives all paints but the white accent from one tone. `deeper` blends the tone's foot colour
// towards the common shade, 0 leaving it as it is and 1 giving the shade itself. The inside starts
// at 0.3, where the trim has its second colour, so the opening looks darker than the trim around
// it.
BagShape MakeBackpack(const theme::Tone& tone) {
  const auto deeper = [&](float share) { return core::Lerp(tone.foot, theme::Shade, share); };
  return MakeBackpackOf({.cloth = {core::Lerp(tone.light, tone.dark, 0.25f), tone.dark, tone.line},
                         .trim = {tone.foot, deeper(0.3f), deeper(0.6f)},
                         .inside = {deeper(0.3f), deeper(0.6f), deeper(0.8f)},
                         .lining = {tone.light, tone.dark, tone.line},
                         .accent = White});
}

BagShape MakeGoldBag() {
  constexpr Paint cloth = Dye(0xFFDA55, 0xEE9C10, 0x7A4300), trim = Dye(0xFFEFA8, 0xF5B21E, 0x7A4300);
  constexpr float straps = 0.215f;
  const Box box{0.37f, {0.88f, 0.43f}, {0.86f, 0.42f}};
  const Face front = box.Front(), back = box.Back();
  BagShape bag{{0, 0.37f, 0.19f}};
  box.Draw(bag.body, 0.075f, cloth, 6);
  Opening(bag.body, 0.37f, {0.74f, 0.3f}, Leather, Dye(0x6A3A08, 0x4A2604, 0x2A1400));
  bag.lid.Hull(AtCorners({{{0.36f, 0.425f, 0.14f}, 0.065f}, {{0.31f, 0.485f, 0.055f}, 0.07f}}), cloth, 6);
  Lining(bag.lid, 0.353f, {0.72f, 0.28f}, Dye(0xFFF3CC, 0xE9BE62, 0x7A4300), Leather);
  Star(bag.lid, Face::Below(0.351f), {}, 0.075f, 0.02f, Ruby);
  Box{0.02f, {0.865f, 0.42f}, {0.865f, 0.42f}, 0.37f}.Piping(bag.lid, 0.375f, 0, 0.075f, 0.018f, Leather);

  for (const float x : kSides)  // corners of metal
    for (const float z : kSides) {
      // The signs in x and z pick one of the four bottom corners. Three smaller balls, moved
      // inwards along x, up, and inwards along z, stretch the metal along the three edges that
      // meet there.
      const Vector3 at{x * 0.365f, 0.075f, z * 0.14f};
      bag.body.Hull(
          {Knob::Ball(at, 0.087f), Knob::Ball(at - Vector3{x * 0.055f, 0, 0}, 0.076f),
           Knob::Ball(at + Vector3{0, 0.06f, 0}, 0.076f), Knob::Ball(at - Vector3{0, 0, z * 0.05f}, 0.076f)},
          Gilt, 6);
      bag.body.Hull({Egg(at + Vector3{x * 0.025f, 0.03f, z * 0.085f}, {0.014f, 0.014f, 0.012f})},
                    Thin(Leather, 0.3f), 3);
    }
  for (const float side : kSides) {
    const float x = side * straps;
    // The leather stops at 0.37, the height of the opening, and the lid's own straps start at 0.4.
    // Keeping them as separate pieces lets the lid part from the body.
    for (const Face& face : {front, back})
      Band(bag.body, face, {x, 0.02f}, {x, 0.37f}, 0.085f, 0.022f, Leather);
    for (const float seam : {x - 0.028f, x + 0.028f})
      Stitch(bag.body, front, {{seam, 0.03f}, {seam, 0.2f}}, 0.024f, trim);
    Buckle(bag.body, front, {x, 0.265f, 0.115f, 0.095f}, Gilt, 0.034f);
    for (const float z : kSides)
      Strap(bag.lid, std::array{Vector3{x, 0.4f, z * 0.205f}, Vector3{x, 0.535f, z * 0.07f}}, 0.084f, 0.02f,
            Leather);
    // The two handles lean towards each other. Over a height of 0.205 the lean is 0.205 * 0.22 =
    // 0.045, so their tops come to about 0.023 on either side of the middle, near enough for the
    // one grip below to enclose both.
    const Face handle{{0, 0.53f, side * 0.068f}, Vector3::Right, {0, 1, -side * 0.22f}, Vector3::Back};
    Bend(bag.lid, handle, {.width = straps, .height = 0.205f, .steps = 20}, 0.026f, Leather);
  }
  const Vector3 grip{0.03f, 0.045f, 0.065f};  // around both handles
  bag.lid.Hull({Egg({-0.06f, 0.725f, 0}, grip), Egg({0.06f, 0.725f, 0}, grip)}, Gilt, 6);

  Plate(bag.body, front, {0, 0.17f, 0.24f, 0.2f}, 0.05f, 0.035f, trim, 6);
  Star(bag.body, front, {0, 0.168f}, 0.1f, 0.058f, Thin(Ruby, 0.8f));
  for (const Face& end : {box.Left(), box.Right()}) {
    // Each disc is smaller than the last but stands further out, 0.04, 0.055 and 0.072, so that
    // the earlier ones remain visible as rings.
    Disc(bag.body, end, {0, 0.19f}, 0.145f, 0.04f, trim);
    Disc(bag.body, end, {0, 0.19f}, 0.1f, 0.055f, cloth);
    Disc(bag.body, end, {0, 0.19f}, 0.055f, 0.072f, Leather);
  }
  Plate(bag.body, back, {0, 0.17f, 0.28f, 0.2f}, 0.05f, 0.03f, cloth);
  Band(bag.body, back, {-0.1f, 0.235f}, {0.1f, 0.235f}, 0.022f, 0.036f, Leather);
  StitchAround(bag.body, back, {0, 0.16f, 0.22f, 0.12f}, 0.031f, trim);
  return bag;
}

BagShape MakeKingBag() {
  constexpr Paint velvet = Dye(0xA96BFF, 0x5F25D2, 0x2B0E6E), deep = Dye(0x7538E2, 0x40128F, 0x22074F);
  constexpr float edge = 0.1f, straps = 0.235f;
  const Box box{0.44f, {0.8f, 0.43f}, {0.84f, 0.44f}, 0.03f};
  const Face front = box.Front(), back = box.Back(), right = box.Right();
  BagShape bag{{0, 0.472f, 0.2f}};
  box.Draw(bag.body, edge, velvet, 7);
  Box{0.13f, {0.8f, 0.43f}, {0.826f, 0.452f}, 0.018f}.Draw(bag.body, 0.062f, deep, 6);
  // Piping takes the same `edge` as the box's own Draw call, so that the cord follows its rounded
  // corners.
  box.Piping(bag.body, 0.152f, 0.004f, edge, 0.017f, Gilt);
  box.Piping(bag.body, 0.455f, -0.006f, edge, 0.02f, Gilt);
  AddFeet(bag.body, {{0.3f, 0.035f, 0.13f}, 0.045f}, Gilt);
  Opening(bag.body, 0.472f, {0.68f, 0.29f}, Gilt, Dye(0x3A0F8A, 0x26075E, 0x14033A));

  bag.lid.Hull(AtCorners({{{0.335f, 0.555f, 0.135f}, 0.075f}, {{0.25f, 0.605f, 0.05f}, 0.1f}}), velvet, 8);
  box.Piping(bag.lid, 0.494f, -0.004f, edge, 0.021f, Gilt);
  Lining(bag.lid, 0.478f, {0.66f, 0.27f}, Dye(0xFFB3D9, 0xC256B8, 0x4A0E70), Gilt);
  Crown(bag.lid, Face::Below(0.476f), {0.17f, 0.12f}, Diamond);

  for (const Face& face : {front, back}) {  // quilted
    constexpr float cell = 0.15f, height = 0.135f;
    constexpr Thread thread{0.022f, 0.014f};
    for (int column = -2; column < 2; ++column)
      for (int row = 0; row < 2; ++row) {
        // Four columns by two rows of cells, each crossed by two diagonals with a stud where they
        // meet. Columns -2 to 1 start at x -0.3, -0.15, 0 and 0.15, so the pattern spans -0.3 to
        // 0.3 and is centred, and the diagonals of neighbouring cells join at the corners.
        const float x = cell * float(column), y = 0.14f + height * float(row);
        Stitch(bag.body, face, {{x, y}, {x + cell, y + height}}, 0.001f, Gilt, thread);
        Stitch(bag.body, face, {{x, y + height}, {x + cell, y}}, 0.001f, Gilt, thread);
        bag.body.Hull({face.Pad(x + cell / 2, y + height / 2, {0.018f, 0.018f, 0.014f})}, Thin(Gilt, 0.4f));
      }
  }
  for (const float side : kSides) {
    for (const Face& face : {front, back})
      Band(bag.body, face, {side * straps, 0.12f}, {side * straps, 0.42f}, 0.068f, 0.016f, Gilt);
    // The width and the starting x repeat those of the bands on the body, so that the strap seems
    // to run on across the opening.
    AddStrapOver(bag.lid, side,
                 {{straps, 0.495f, 0.222f},
                  {straps, 0.56f, 0.218f},
                  {0.23f, 0.63f, 0.185f},
                  {0.225f, 0.69f, 0.1f},
                  {0.225f, 0.715f, 0}},
                 0.068f, Gilt);
    // Covers the foot of the handle: Bend's width counts from the middle to one foot, so 0.15
    // there matches 0.15 here.
    bag.lid.Hull({Knob::Ball({side * 0.15f, 0.712f, 0}, 0.036f)}, Gilt, 5);
  }
  Bend(bag.lid, Face::Front({0, 0.712f, 0}), {.width = 0.15f, .height = 0.125f, .steps = 18}, 0.026f, Gilt);
  Rod(bag.lid, {-0.07f, 0.835f, 0}, {0.07f, 0.835f, 0}, 0.037f, deep, 5);

  Crown(bag.lid, front.Moved(0, 0.475f, 0.05f), {0.42f, 0.31f}, Diamond);  // the clasp
  Disc(bag.body, front, {0, 0.245f}, 0.088f, 0.022f, Gilt);
  // The gem is raised by the disc's thickness of 0.022, so it rests on the disc.
  Gem(bag.body, front.Moved(0, 0.245f, 0.022f), 0.06f, 0.035f, Ruby);
  BallPocket(bag.body, box.Left(), deep, Gilt);
  Plate(bag.body, right, {0, 0.22f, 0.18f, 0.3f}, 0.05f, 0.065f, deep);
  Racket(bag.body, right.At(0, 0.34f, 0.05f), right.At(0, 0.86f, 0.12f), 0.043f, deep, Gilt);
  Loop(bag.body, right, 0.4f, 0.125f, Gilt);
  return bag;
}

BagShape MakePlatinumBag() {
  constexpr Paint pearl = Dye(0xFFFFFF, 0xB2CBE8, 0x2C5A86), teal = Dye(0x42EBC8, 0x0A9688, 0x044850);
  constexpr float edge = 0.11f;
  const Box box{0.48f, {0.84f, 0.46f}, {0.9f, 0.47f}, 0.04f};
  const Face front = box.Front(), back = box.Back();
  BagShape bag{.hinge = {0, 0.522f, 0.215f}, .size = 0.95f};
  box.Draw(bag.body, edge, pearl, 7);
  Box{0.14f, {0.84f, 0.46f}, {0.872f, 0.478f}, 0.028f}.Draw(bag.body, 0.07f, teal, 6);
  box.Piping(bag.body, 0.172f, 0.004f, edge, 0.019f, Gilt);
  box.Piping(bag.body, 0.505f, -0.006f, edge, 0.021f, Gilt);
  AddFeet(bag.body, {{0.31f, 0.042f, 0.14f}, 0.05f}, Gilt);
  Opening(bag.body, 0.522f, {0.72f, 0.31f}, Gilt, Dye(0x06606A, 0x044048, 0x022A30));

  bag.lid.Hull(AtCorners({{{0.355f, 0.61f, 0.145f}, 0.08f}, {{0.265f, 0.675f, 0.05f}, 0.11f}}), pearl, 8);
  box.Piping(bag.lid, 0.545f, -0.004f, edge, 0.022f, Gilt);
  // The emblem's face lies 0.002 below the lining, so that the ornaments stay visible against it.
  // The other lined lids with an emblem use the same gap.
  const Face lining = Face::Below(0.526f);
  Lining(bag.lid, 0.528f, {0.7f, 0.29f}, Dye(0xB8FFF0, 0x35C9B4, 0x044850), White);
  Gem(bag.lid, lining.Moved(0, -0.01f, 0), 0.05f, 0.03f, Diamond, 8);

  for (const float side : kSides) {
    Wing(bag.lid, lining.Moved(side * 0.035f, -0.03f, 0), side, 0.15f, White);
    for (const Face& face : {front, back}) {
      // The bands lean slightly outwards, and `top` equals the x at which the lid's strap starts.
      // The seams shift both ends by one amount and so stay parallel to the band.
      const float foot = side * 0.275f, top = side * 0.28f;
      Band(bag.body, face, {foot, 0.13f}, {top, 0.46f}, 0.1f, 0.018f, teal);
      for (const float seam : {-0.033f, 0.033f})
        Stitch(bag.body, face, {{foot + seam, 0.15f}, {top + seam, 0.44f}}, 0.019f, White);
    }
    AddStrapOver(bag.lid, side,
                 {{0.28f, 0.545f, 0.238f},
                  {0.28f, 0.61f, 0.234f},
                  {0.27f, 0.69f, 0.195f},
                  {0.265f, 0.765f, 0.105f},
                  {0.26f, 0.795f, 0}},
                 0.1f, teal);
    bag.lid.Hull({Knob::Ball({side * 0.15f, 0.795f, 0}, 0.038f)}, Gilt, 5);

    const Face end = side > 0 ? box.Right() : box.Left();
    Plate(bag.body, end, {0, 0.24f, 0.19f, 0.32f}, 0.05f, 0.068f, teal);
    Racket(bag.body, end.At(0, 0.36f, 0.05f), end.At(0, 0.88f, 0.17f), 0.045f, teal, Gilt);
    Loop(bag.body, end, 0.42f, 0.14f, Gilt);
    Gem(bag.body, end.Moved(0, 0.22f, 0.066f), 0.062f, 0.035f, Diamond);
  }
  Bend(bag.lid, Face::Front({0, 0.795f, 0}), {.width = 0.15f, .height = 0.115f, .steps = 18}, 0.027f, Gilt);
  Rod(bag.lid, {-0.07f, 0.908f, 0}, {0.07f, 0.908f, 0}, 0.038f, teal, 5);

  // The clasp: a winged diamond under a crown. The lock is behind it.
  const Face clasp = front.Moved(0, 0.47f, 0.045f);
  // The clasp is built in layers, measured from the front face: this plate starts at 0.045 - 0.04
  // = 0.005, the wings at 0.055, and the gem at 0.045 + 0.034 = 0.079, on top of the gilt disc.
  // The disc is wide enough to hide the roots of the wings.
  Plate(bag.lid, clasp.Moved(0, 0, -0.04f), {0, 0.02f, 0.7f, 0.3f}, 0.1f, 0.034f, teal, 6);
  for (const float side : kSides)
    Wing(bag.lid, clasp.Moved(side * 0.1f, -0.05f, 0.01f), side, 0.35f, Dye(0xFFFFFF, 0xA9CBEA, 0x1E4A78));
  Disc(bag.lid, clasp, {0, -0.04f}, 0.165f, 0.034f, Gilt, 10);
  Gem(bag.lid, clasp.Moved(0, -0.04f, 0.034f), 0.13f, 0.075f, Diamond, 8);
  Crown(bag.lid, clasp.Moved(0, 0.205f, 0.01f), {0.31f, 0.22f}, Emerald);
  // The lock belongs to the body. Its centre at 0.375 lies behind the clasp's disc, which spans
  // 0.43 - 0.165 = 0.265 to 0.595, so the closed lid covers it.
  Disc(bag.body, front, {0, 0.375f}, 0.082f, 0.022f, Gilt);
  Gem(bag.body, front.Moved(0, 0.375f, 0.022f), 0.058f, 0.022f, Diamond, 8);

  Plate(bag.body, back, {0, 0.25f, 0.3f, 0.22f}, 0.05f, 0.03f, teal);
  StitchAround(bag.body, back, {0, 0.24f, 0.23f, 0.15f}, 0.032f, White);
  Band(bag.body, back, {-0.1f, 0.33f}, {0.1f, 0.33f}, 0.024f, 0.036f, Gilt);
  return bag;
}

}  // namespace ui::bags
