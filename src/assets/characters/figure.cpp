/*
 * Builds the meshes of a character, its fingers and its racket from a Look, out of hulls, tubes
 * and sheets gathered in a Solids. FigureOf hands out a kept mesh if one with the same looks
 * exists; otherwise MakeFigure runs the parts of Figure one after another. The parts stand in the
 * coordinates of BindPose and are added under the bone that On chose last, so the order of those
 * calls matters. Then the shirt's vertices are shared out along the spine, and Bind appends the
 * inverse bind poses. Fingers and racket are made around their own origin, without joints.
 */
#include "assets/characters/figure.h"

namespace assets {

using core::Color;
using core::Quaternion;
using core::Vector3;
using render::Knob;
using render::Paint;
using render::Solids;

namespace {

// Metres, for a height of 1.80.
constexpr float HeadRadius = 0.190f, JawRadius = 0.158f, HairRadius = 0.205f;
// The jaw's ball reaches down to 0.052 + 0.158 = 0.210 below the head's centre and the head's own
// only to 0.190, so the chin stands out by 2 cm. SkinAt and Head must both use these values.
constexpr Vector3 HairCenter{0, 0.010f, -0.010f}, JawCenter{0, -0.052f, 0.022f};  // relative to the head

// The alpha stays that of `a`, whatever `t` is.
Color Mixed(Color a, Color b, float t) {
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a};
}
// The outline comes from `a` alone, so callers can leave the line of the second paint empty.
Paint Mixed(const Paint& a, const Paint& b, float t) {
  return {Mixed(a.lit, b.lit, t), Mixed(a.shade, b.shade, t), a.line};
}
Paint Flat(Color color) { return {color, color, {0, 0, 0, 0}}; }  // unshaded, no outline
Paint Flat(std::string_view hex) { return Flat(Color::ParseHex(hex).value()); }
// Works on a copy, so the named paint that was passed in keeps its own outline. A strength of 0
// makes the line fully transparent.
Paint WithLine(Paint paint, float strength) {
  paint.line.a = strength;
  return paint;
}

// The direction from the head's centre, by yaw to the right and elevation in degrees.
Vector3 Direction(float yaw, float elevation) {
  // The result has length 1. Yaw 0 and elevation 0 give {0, 0, 1}, the way the face looks; yaw 90
  // gives +x; at elevation 90 the yaw no longer matters.
  const float a = yaw * core::kDegreesToRadians, b = elevation * core::kDegreesToRadians;
  return {std::sin(a) * std::cos(b), std::sin(b), std::cos(a) * std::cos(b)};
}

// Rises smoothly from 0 to 1 while `value` goes from `from` to `to`.
float Rise(float from, float to, float value) {
  return core::SmoothStep(0, 1, core::InverseLerp(from, to, value));
}

// How far the skin of head and jaw is from the head's centre.
float SkinAt(Vector3 direction) {
  // The hull of two balls is approximated by nine balls between them, and the farthest one along
  // the ray counts. For the first, centred on the head, this is HeadRadius, so the result never
  // falls below 0.190.
  float farthest = 0;
  for (int i = 0; i <= 8; ++i) {
    const float t = float(i) / 8, radius = core::Lerp(HeadRadius, JawRadius, t);
    const Vector3 center = JawCenter * t;
    const float along = Dot(center, direction);
    // The far crossing of a ray with a ball, which holds only if `direction` has length 1.
    // Straight down, the jaw's ball gives 0.052 + 0.156 = 0.208.
    farthest = std::max(
        farthest, along + std::sqrt(std::max(0.f, along * along - center.SqrMagnitude() + radius * radius)));
  }
  return farthest;
}

// Builds the parts of one figure onto the joints of its bind pose.
struct Figure {
  // Only a reference, so the look must outlive the figure. It has to be declared before `joints`,
  // whose initializer reads it.
  const Look& look;
  const Skeleton& joints = BindPose(look.LeftHanded);
  Solids solids{};

  // These styles also bring lashes and thinner brows, and all but the bob take the long hairline.
  bool HasLongHair() const {
    return look.Style == HairStyle::Tail || look.Style == HairStyle::Bun || look.Style == HairStyle::Bob;
  }
  bool HasLashes() const { return HasLongHair() || look.Has(FaceDetail::Lashes); }
  Vector3 At(Joint joint) const { return joints[size_t(joint)].position; }
  // Chooses the bone for the solids added from here on. Helpers such as Dab, Beard and Tufts don't
  // call it themselves, so their callers must have set the right joint.
  void On(Joint joint) { solids.SetBone(uint8_t(joint)); }

  void Leg(bool right) {
    // Both legs are written in terms of the left joints; each lookup goes through this, or the
    // right leg would take a position or a bone from the left one.
    const auto own = [&](Joint left) { return right ? RightOf(left) : left; };
    const Paint &skin = PaintNamed(look.Skin), &shorts = PaintNamed(look.Shorts),
                &sock = PaintNamed(look.Sock);
    const Vector3 hip = At(own(Joint::LeftUpperLeg)), knee = At(own(Joint::LeftLowerLeg)),
                  ankle = At(own(Joint::LeftFoot));
    // Both have length 1, so the factors below are metres along the bone.
    const Vector3 thigh = (knee - hip).Normalized(), shin = (ankle - knee).Normalized();
    On(own(Joint::LeftUpperLeg));
    // The skin begins 12 cm below the hip, under the shorts, which reach down to 20 cm. The ball
    // at the knee has the same radius as the one on the lower leg, so the knee stays round when
    // the two bones bend against each other.
    solids.Hull({Knob::Ball(hip + thigh * 0.12f, 0.088f), Knob::Ball(knee, 0.069f)}, skin);
    solids.Hull({Knob::Ball(hip, 0.104f), Knob::Disc(hip + thigh * 0.2f, thigh, 0.1175f)}, shorts, 5);
    // Starts 3 mm past the hem and is 1 mm wider there, so that the surfaces of stripe and shorts
    // don't coincide.
    solids.Hull(
        {Knob::Disc(hip + thigh * 0.203f, thigh, 0.1185f), Knob::Disc(hip + thigh * 0.228f, thigh, 0.1200f)},
        WithLine(PaintNamed(look.Stripe), 0.6f), 5);

    On(own(Joint::LeftLowerLeg));
    const Quaternion foot = joints[size_t(own(Joint::LeftFoot))].rotation;
    // The foot's own axes in the bind pose. Calf and shoe are offset along them and not along the
    // world's, so they follow a foot that is turned outwards.
    const Vector3 forward = foot * Vector3::Forward, above = foot * Vector3::Up;
    const Vector3 calf = Lerp(knee, ankle, 0.34f) - forward * 0.014f;
    solids.Hull({Knob::Ball(knee, 0.069f), Knob::Ball(calf, 0.071f), Knob::Ball(ankle, 0.047f)}, skin);
    // Begins at 58% of the way down the shin. Its ball at the ankle is 11 mm larger than that of
    // the skin and covers it.
    solids.Hull(
        {Knob::Disc(Lerp(knee, ankle, 0.58f) - forward * 0.006f, shin, 0.071f), Knob::Ball(ankle, 0.058f)},
        sock);
    if (look.Shoes == ShoeShape::High) {  // the shaft moves with the shin
      solids.Hull({Knob::Ball(ankle, 0.066f), Knob::Disc(ankle - shin * 0.075f, shin, 0.073f)},
                  PaintNamed(look.Shoe), 5);
      // A ring around the shaft's upper end: it spans 7 to 9.5 cm above the ankle, while the shaft
      // ends at 7.5 cm, and it is 4 mm wider, so it hides that edge.
      solids.Hull(
          {Knob::Disc(ankle - shin * 0.07f, shin, 0.077f), Knob::Disc(ankle - shin * 0.095f, shin, 0.077f)},
          PaintNamed(look.Sole), 5);
    }

    Shoe(own(Joint::LeftFoot), ankle, forward, above);
  }

  // Everything is measured from the ankle along `forward` and `above`, which must have length 1
  // and be perpendicular, as they do when they come from one rotation.
  void Shoe(Joint foot, Vector3 ankle, Vector3 forward, Vector3 above) {
    const Paint &upper = PaintNamed(look.Shoe), &rubber = PaintNamed(look.Sole);
    On(foot);
    // `up` counts from the underside of the sole, 8.5 cm below the ankle. With 0.044 the disc lies
    // 0.085 - 0.044 = 0.041 below the ankle.
    const auto sole = [&](float along, float up, float radius) {
      return Knob::Disc(ankle + forward * along - above * (0.085f - up), above, radius);
    };
    solids.Hull({sole(-0.035f, 0, 0.062f), sole(-0.035f, 0.044f, 0.068f), sole(0.15f, 0, 0.055f),
                 sole(0.15f, 0.044f, 0.061f)},
                rubber, 5);
    // The middle and the front ball are repeated below as `back` and `front`; if they move here,
    // the trim has to move with them.
    solids.Hull({Knob::Ball(ankle - forward * 0.035f - above * 0.020f, 0.06f),
                 Knob::Ball(ankle + forward * 0.045f - above * 0.006f, 0.062f),
                 Knob::Ball(ankle + forward * 0.155f - above * 0.036f, 0.048f)},
                upper, 5);
    // Laces, a stripe on either side and a heel tab lie on the upper.
    const Vector3 right = Cross(above, forward), back = ankle + forward * 0.045f - above * 0.006f,
                  front = ankle + forward * 0.155f - above * 0.036f, along = front - back,
                  top = Cross(along, right).Normalized();
    // A point just above the upper: `share` runs from its middle ball (0) to its front ball (1),
    // and `angle` from the top, positive to the right. The radii 0.063 and 0.049 are those of the
    // two balls plus 1 mm.
    const auto on = [&](float share, float angle) {
      const float a = angle * core::kDegreesToRadians;
      return back + along * share +
             (right * std::sin(a) + top * std::cos(a)) * core::Lerp(0.063f, 0.049f, share);
    };
    const Paint trim = WithLine(rubber, 0.55f);
    // The ends of a lace lie at `share` - 0.05 and its middle at `share` + 0.03, so it bows
    // towards the toes.
    for (const float share : {0.2f, 0.45f, 0.7f})
      solids.Tube(std::array{on(share - 0.05f, -38), on(share + 0.03f, -13), on(share + 0.03f, 13),
                             on(share - 0.05f, 38)},
                  0.0065f, false, trim, 5);
    for (const float side : {-1.f, 1.f})
      solids.Tube(std::array{on(0.32f, side * 55), on(0.08f, side * 76),
                             ankle - forward * 0.014f - above * 0.046f + right * (side * 0.055f)},
                  0.011f, false, trim, 5);
    solids.Hull({Knob::Ball(ankle - forward * 0.083f - above * 0.035f, 0.018f),
                 Knob::Ball(ankle - forward * 0.076f + above * 0.012f, 0.020f)},
                rubber, 3);
    if (look.Shoes == ShoeShape::High)  // the toe cap
      solids.Hull({Knob::Ball(ankle + forward * 0.158f - above * 0.0345f, 0.05f),
                   Knob::Ball(ankle + forward * 0.138f - above * 0.031f, 0.0535f)},
                  rubber, 5);
  }

  void Trunk() {
    const Vector3 hips = At(Joint::Hips), chest = At(Joint::Spine2);
    const Vector3 left = At(Joint::LeftUpperArm), right = At(Joint::RightUpperArm), up = Vector3::Up;
    // The shorts stay rigid with the hips, apart from the pieces on the thighs. Their large balls
    // at the hip joints overlap those pieces, which keeps the gap closed when a leg swings.
    On(Joint::Hips);
    solids.Hull({Knob::Ball(At(Joint::LeftUpperLeg), 0.1f), Knob::Ball(At(Joint::RightUpperLeg), 0.1f),
                 Knob::Disc(hips + up * 0.06f, up, 0.155f, 0.112f, Vector3::Right)},
                PaintNamed(look.Shorts), 5);
    // This bone also serves as a mark: SpreadAlongSpine gives new weights to each vertex that has
    // it first. A part that shouldn't bend with the shirt must not be added under it.
    On(Joint::Spine1);  // later spread along the spine
    // The hem is an ellipse, 0.168 to the sides and 0.128 to front and back. It lies at 3.5 cm
    // above the hips and the top of the shorts at 6 cm, so the two overlap by 2.5 cm and no skin
    // shows when the spine bends.
    solids.Hull({Knob::Ball(Lerp(left, right, 0.12f), 0.084f), Knob::Ball(Lerp(right, left, 0.12f), 0.084f),
                 Knob::Ball(chest + up * 0.05f, 0.078f), Knob::Ball(chest - up * 0.1f, 0.135f),
                 Knob::Disc(hips + up * 0.035f, up, 0.168f, 0.128f, Vector3::Right)},
                PaintNamed(look.Shirt), 8);
    solids.Hull({Knob::Disc(hips + up * 0.185f, up, 0.183f, 0.141f, Vector3::Right),
                 Knob::Disc(hips + up * 0.255f, up, 0.196f, 0.147f, Vector3::Right)},
                WithLine(PaintNamed(look.Stripe), 0.3f), 10);
  }

  void Arm(bool right) {
    const auto own = [&](Joint left) { return right ? RightOf(left) : left; };
    const Paint& skin = PaintNamed(look.Skin);
    const Vector3 shoulder = At(own(Joint::LeftUpperArm)), elbow = At(own(Joint::LeftLowerArm)),
                  hand = At(own(Joint::LeftHand));
    const Vector3 upper = (elbow - shoulder).Normalized(), fore = (hand - elbow).Normalized();
    On(own(Joint::LeftUpperArm));
    solids.Hull({Knob::Ball(shoulder + upper * 0.08f, 0.055f), Knob::Ball(elbow, 0.049f)}, skin);
    solids.Hull({Knob::Ball(shoulder, 0.079f), Knob::Disc(shoulder + upper * 0.135f, upper, 0.081f)},
                PaintNamed(look.Shirt), 5);
    // Worn on the right arm by a right-handed character and on the left arm by a left-handed one.
    // It starts at 16 cm, past the sleeve's end at 13.5 cm. An empty name means no armband.
    if (!look.Armband.empty() && right != look.LeftHanded)
      solids.Hull({Knob::Disc(shoulder + upper * 0.16f, upper, 0.061f),
                   Knob::Disc(shoulder + upper * 0.205f, upper, 0.059f)},
                  PaintNamed(look.Armband));
    On(own(Joint::LeftLowerArm));
    // The ball at the elbow equals the one on the upper arm, so that the joint stays closed when
    // it bends.
    solids.Hull({Knob::Ball(elbow, 0.049f), Knob::Ball(hand - fore * 0.045f, 0.04f)}, skin);
    const bool isLong = look.Wristbands == WristbandShape::Long;
    // Both lengths end at 80% of the forearm; the long one starts at 30% instead of 58%.
    solids.Hull({Knob::Disc(Lerp(elbow, hand, isLong ? 0.3f : 0.58f), fore, isLong ? 0.056f : 0.053f),
                 Knob::Disc(Lerp(elbow, hand, 0.8f), fore, 0.054f)},
                PaintNamed(look.Wrist));
    // A stripe in the shirt's colour, between 49% and 61% of the forearm. Its radius of 0.059
    // lifts it above the band's, which is at most 0.056.
    if (isLong)
      solids.Hull({Knob::Disc(Lerp(elbow, hand, 0.49f), fore, 0.059f),
                   Knob::Disc(Lerp(elbow, hand, 0.61f), fore, 0.059f)},
                  WithLine(PaintNamed(look.Shirt), 0.5f));
    On(own(Joint::LeftHand));
    solids.Hull({Knob::Ball(hand, 0.062f), Knob::Ball(hand + fore * 0.03f, 0.052f)}, skin, 5);
    // The thumb.
    const Vector3 front = joints[size_t(own(Joint::LeftHand))].rotation * Vector3::Forward;
    // Set off along the hand's own forward axis, so the thumb's side follows from how the bind
    // pose turns the hand.
    solids.Hull({Knob::Ball(hand - fore * 0.01f + front * 0.045f, 0.024f),
                 Knob::Ball(hand + fore * 0.035f + front * 0.05f, 0.021f)},
                skin);
  }

  // A small flat shape lying on the face.
  void Dab(float yaw, float elevation, float width, float height, const Paint& paint, float turn = 0,
           float lift = 0.002f) {
    // Scaled to the head's radius so that `width` and `height`, the half axes of the ellipse, are
    // metres on the head and not degrees.
    const Vector3 middle = Direction(yaw, elevation) * HeadRadius;
    // The cross product vanishes straight above or below the head, so a dab must keep away from
    // elevations of 90 and -90.
    const Vector3 right = Cross(Vector3::Up, middle).Normalized(), up = Cross(middle, right).Normalized();
    const Quaternion roll = Quaternion::AngleAxis(-turn, middle);
    std::vector<Vector3> points;
    // Ring 0 puts all 18 points on the middle and ring 1 on the outline, 20 degrees apart, so a
    // sheet of two rows fills the ellipse. Since each point is projected by itself, the shape
    // curves with the skin.
    for (const float ring : {0.f, 1.f})
      for (int i = 0; i < 18; ++i) {
        const float angle = float(i) * core::kPi / 9;
        points.push_back(OnFace(middle + roll * (right * (width * ring * std::cos(angle)) +
                                                 up * (height * ring * std::sin(angle))),
                                lift));
      }
    solids.Sheet(points, 2, true, At(Joint::Head), paint);
  }
  // Only the direction of `fromMiddle` counts, its length is dropped. `lift` goes outwards from
  // the head's centre, and shapes that overlap need different lifts to keep their order.
  Vector3 OnFace(Vector3 fromMiddle, float lift) const {
    const Vector3 direction = fromMiddle.Normalized();
    return At(Joint::Head) + direction * (SkinAt(direction) + lift);
  }

  // Returns a line's height at a yaw. The line runs smoothly through the given points.
  using Edge = std::pair<float, float>;
  // The points must be sorted by yaw, and there must be at least one. Beyond either end the height
  // stays that of the end. On the short hairline, yaw -58 is halfway between {-66, -8} and {-50,
  // 20} and gives 6.
  static float Height(std::span<const Edge> line, float yaw) {
    const auto next = std::ranges::find_if(line, [&](const Edge& edge) { return yaw <= edge.first; });
    // Without this, the step back to the previous point would leave the line.
    if (next == line.begin()) return line.front().second;
    if (next == line.end()) return line.back().second;
    const auto& [from, low] = *std::prev(next);
    return core::Lerp(low, next->second, Rise(from, next->first, yaw));
  }

  // Hair on the lower face: from ear to ear, thicker below. The mouth lies on it.
  void Beard(bool isFull) {
    // Only one half is listed, because the lookup uses the absolute yaw; this keeps both cheeks
    // alike.
    static constexpr Edge Upper[] = {{0, -19.5f}, {12, -20}, {22, -27}, {34, -33},
                                     {50, -25},   {66, -8},  {78, 4},   {88, 4}};
    constexpr int Rows = 8, Columns = 32;
    const Paint &hair = PaintNamed(look.Hair), &skin = PaintNamed(look.Skin);
    std::vector<Vector3> points;
    for (int row = 0; row <= Rows; ++row)
      for (int i = 0; i <= Columns; ++i) {
        const float yaw = 88 * (float(i) / Columns * 2 - 1), down = float(row) / Rows;
        // Nothing at the upper edge, so that the beard grows out of the skin without a step, 4 mm
        // at a quarter of the way down, and more below.
        const float thick = Rise(0, 0.25f, down) * 0.004f + Rise(0.25f, 0.7f, down) * 0.014f;
        points.push_back(OnFace(Direction(yaw, core::Lerp(Height(Upper, std::abs(yaw)), -82, down)),
                                isFull ? 0.001f + thick : 0.001f));
      }
    // Stubble uses the same sheet at an even 1 mm, with a third of the hair's colour mixed into
    // the skin and no outline.
    solids.Sheet(points, Rows + 1, false, At(Joint::Head),
                 isFull ? hair : WithLine(Mixed(skin, hair, 0.33f), 0));
  }
  void Goatee() {
    std::vector<Vector3> points;
    constexpr int Rows = 6, Columns = 12;
    for (int row = 0; row <= Rows; ++row)
      for (int i = 0; i <= Columns; ++i) {
        // `round` is 1 in the middle and 0 at the sides, which gives the goatee its rounded shape.
        // In the middle it reaches from -27 + 7.5 = -19.5 down to -33 - 30 = -63 degrees, at the
        // sides only from -27 to -33.
        const float x = float(i) / Columns * 2 - 1, down = float(row) / Rows, round = std::sqrt(1 - x * x);
        points.push_back(
            OnFace(Direction(23 * x, core::Lerp(-27 + 7.5f * round, -33 - 30 * round, down)),
                   0.001f + 0.004f * Rise(0, 0.3f, down) + 0.008f * Rise(0.5f, 1, down) * round));
      }
    solids.Sheet(points, Rows + 1, false, At(Joint::Head), PaintNamed(look.Hair));
  }
  void Moustache() {
    // Each half tapers from 18 mm near the middle to 5 mm at the tip. The thick balls are centred
    // on the skin, so about half of each stands out.
    for (const float e : {-1.f, 1.f})
      solids.Hull({Knob::Ball(OnFace(Direction(e * 4, -21.5f), 0), 0.018f),
                   Knob::Ball(OnFace(Direction(e * 13, -22.5f), 0), 0.017f),
                   Knob::Ball(OnFace(Direction(e * 26, -19), 0.004f), 0.005f)},
                  PaintNamed(look.Hair), 4);
  }
  void Glasses() {
    const Paint& frame = PaintNamed("navy");
    for (const float e : {-1.f, 1.f}) {
      std::vector<Vector3> rim;
      // The rim is an ellipse in degrees around yaw 23.5, so it runs from 23.5 - 14.5 = 9 to 23.5
      // + 14.5 = 38. The bridge starts at 9 and the temples at 38; all three must change together.
      for (int i = 0; i < 20; ++i) {
        const float angle = float(i) * core::kPi / 10;
        rim.push_back(
            OnFace(Direction(e * 23.5f + 14.5f * std::cos(angle), -6.5f + 14 * std::sin(angle)), 0.012f));
      }
      solids.Tube(rim, 0.0062f, true, frame, 6);
      solids.Tube(std::array{OnFace(Direction(e * 38, -4), 0.012f), OnFace(Direction(e * 62, -3), 0.012f),
                             OnFace(Direction(e * 86, -2), 0.012f)},
                  0.0055f, false, frame, 5);
    }
    solids.Tube(std::array{OnFace(Direction(-9, -5), 0.012f), OnFace(Direction(0, -3), 0.014f),
                           OnFace(Direction(9, -5), 0.012f)},
                0.006f, false, frame, 5);
  }
  void Freckles() {
    const Paint& skin = PaintNamed(look.Skin);
    // Multiplying the shade by itself gives a darker tone of the same skin, so freckles suit every
    // skin colour without a paint of their own.
    const Paint paint = WithLine(Mixed(skin, {skin.shade * skin.shade, skin.shade, {}}, 0.6f), 0);
    // Their lift of 3.5 mm puts them above the blush on the cheeks, which overlaps them at 2 mm.
    for (const float e : {-1.f, 1.f})
      for (const auto& [yaw, elevation] : {std::pair(27.f, -20.5f),
                                           {33.f, -18.5f},
                                           {39.f, -20.f},
                                           {30.f, -25.f},
                                           {36.f, -24.f},
                                           {12.f, -17.f}})
        Dab(e * yaw, elevation, 0.0042f, 0.0036f, paint, 0, 0.0035f);
  }
  void Earrings() {
    for (const float side : {-1.f, 1.f}) {
      const Vector3 lobe = At(Joint::Head) + Vector3{side * 0.205f, -0.066f, 0.004f};
      std::vector<Vector3> hoop;
      // At angle 0 the point is the lobe itself, and at half a turn it is 4.8 cm lower, so the
      // hoop hangs from the ear. The x term tilts it outwards.
      for (int i = 0; i < 12; ++i) {
        const float angle = float(i) * core::kPi / 6;
        hoop.push_back(lobe + Vector3{side * 0.012f * std::sin(angle), -0.024f + 0.024f * std::cos(angle),
                                      0.022f * std::sin(angle)});
      }
      solids.Tube(hoop, 0.0062f, true, PaintNamed("gold"), 5);
    }
  }

  void Face() {
    const Paint& skin = PaintNamed(look.Skin);
    const Paint ink = Flat("2A1712"), white = Flat("FFFFFF");
    for (const bool right : {false, true}) {
      const float e = right ? 1.f : -1.f;
      // Needed on each pass, because the first one ends with the bone of an eye.
      On(Joint::Head);
      Dab(e * 38, -25, 0.030f, 0.019f, WithLine(Mixed(skin, Flat("FF6B5A"), 0.24f), 0));
      // The factor `e` mirrors the turn as well as the yaw, so both brows slant alike. A frown
      // lowers them from 10 to 7 degrees and reverses the slant.
      Dab(e * 24, look.Has(FaceDetail::Frown) ? 7.f : 10.f, 0.032f, HasLashes() ? 0.0078f : 0.0105f,
          WithLine({PaintNamed(look.Hair).shade, PaintNamed(look.Hair).shade, {}}, 0),
          e * (look.Has(FaceDetail::Frown) ? -22 : 10), 0.003f);
      On(right ? Joint::RightEye : Joint::LeftEye);
      // The layers of an eye are told apart by their lift: ink at 3 mm, the iris at 4 mm and the
      // lights at 5 mm. They follow the eye's joint, while brows and cheeks follow the head.
      Dab(e * 23, -7, 0.0255f, 0.037f, ink, 0, 0.003f);
      Dab(e * 23 + 0.8f, -11.2f, 0.0165f, 0.0195f,
          Flat(Mixed(PaintNamed(look.Eyes).lit, PaintNamed(look.Eyes).shade, 0.5f)), 0, 0.004f);
      // The offsets of iris and lights aren't multiplied by `e`: both eyes have them on the same
      // side, as if lit by one lamp.
      Dab(e * 23 - 3.5f, -3.2f, 0.0088f, 0.011f, white, 0, 0.005f);
      Dab(e * 23 + 2.5f, -12.5f, 0.0045f, 0.0055f, Flat(Color{0.75f, 0.72f, 0.72f, 1}), 0, 0.005f);
      if (!HasLashes()) continue;
      Dab(e * 31.5f, -0.5f, 0.0105f, 0.003f, ink, e * -32, 0.003f);  // lashes
      Dab(e * 32.5f, -5, 0.0105f, 0.003f, ink, e * -12, 0.003f);
    }
    // Leaves the eye's joint again. The nose and all details up to the mouth rely on this.
    On(Joint::Head);
    // The nose is a ball of 15 mm whose centre lies 3 mm under the skin, so 12 mm stand out.
    solids.Hull(
        {Knob::Ball(At(Joint::Head) + Direction(0, -17) * (SkinAt(Direction(0, -17)) - 0.003f), 0.015f)},
        WithLine({Mixed(skin.lit, skin.shade, 0.35f), skin.shade, {}}, 0));

    const bool isBearded = look.Has(FaceDetail::Beard);
    // With both details set, the full beard wins and no stubble is added.
    if (isBearded || look.Has(FaceDetail::Stubble)) Beard(isBearded);
    if (look.Has(FaceDetail::Goatee)) Goatee();
    if (look.Has(FaceDetail::Moustache)) Moustache();
    if (look.Has(FaceDetail::Glasses)) Glasses();
    if (look.Has(FaceDetail::Freckles)) Freckles();
    if (look.Has(FaceDetail::Earrings)) Earrings();

    On(Joint::Jaw);
    // A smile: the mouth between two curves, teeth above, the tongue below.
    const float over = isBearded || look.Has(FaceDetail::Goatee) ? 0.005f : 0;
    // Fills the area between two curves with 4 rows of 21 points. `x` runs from -1 to 1 and stands
    // for yaws from -`width` to `width`; the curves return elevations.
    const auto mouth = [&](float width, auto upper, auto lower, const Paint& paint, float lift) {
      std::vector<Vector3> points;
      for (int row = 0; row <= 3; ++row)
        for (int i = -10; i <= 10; ++i) {
          const float x = float(i) / 10;
          points.push_back(
              OnFace(Direction(x * width, core::Lerp(upper(x), lower(x), float(row) / 3)), lift + over));
        }
      solids.Sheet(points, 4, false, At(Joint::Head), paint);
    };
    // Both curves meet in the corners at -21.5 degrees: -26 + 4.5 above and -21.5 - 0 below. In
    // the middle the mouth is open from -26 to -37.
    const auto top = [](float x) { return -26 + 4.5f * x * x; };
    const auto bottom = [](float x) { return -21.5f - 15.5f * std::sqrt(std::max(0.f, 1 - x * x)); };
    // The same shape, one degree larger above and below and 1 mm lower than the next layer, so it
    // shows as a dark line around the mouth.
    mouth(
        18.6f, [&](float x) { return top(x) + 1; }, [&](float x) { return bottom(x) - 1; }, ink, 0.002f);
    mouth(17.5f, top, bottom, Flat("7A1F2B"), 0.003f);
    // The teeth follow the upper lip, 4 degrees high in the middle and 4 - 1.2 = 2.8 at the ends.
    mouth(
        14.5f, [&](float x) { return top(x * 0.9f) - 0.6f; },
        [&](float x) { return top(x * 0.9f) - 4.6f + 1.2f * x * x; }, white, 0.0042f);
    mouth(
        9, [&](float x) { return bottom(x * 0.6f) + 5.6f - 1.8f * x * x; },
        [&](float x) { return bottom(x * 0.6f) + 0.9f; }, Flat("F0707A"), 0.0042f);
  }

  // Adds a shell around the head, between a lower and an upper edge, whose elevations depend on the yaw. Rims
  // close the gap between the edges and the head.
  void Shell(const std::function<float(float yaw)>& lower, const std::function<float(float yaw)>& upper,
             float radius, Vector3 center, const Paint& paint) {
    constexpr int Columns = 60;
    // About one row per 14 degrees, measured at the back of the head. Hair from -40 to 90 gets 130
    // / 14, so 9 steps; a headband of 15 degrees would get 1 and is raised to 2.
    const int Steps = std::max(2, int((upper(180) - lower(180)) / 14));
    const Vector3 middle = At(Joint::Head) + center;
    std::vector<Vector3> outside, below, above;
    const auto at = [&](int column, float share, float r) {
      // Columns are 6 degrees apart, from -180 to 174. The closed sheet joins the last to the
      // first, so both edges need the same height at -180 and 180.
      const float yaw = float(column) * 360 / Columns - 180;
      return middle + Direction(yaw, core::Lerp(lower(yaw), upper(yaw), share)) * r;
    };
    for (int row = 0; row <= Steps; ++row)
      for (int i = 0; i < Columns; ++i) outside.push_back(at(i, float(row) / Steps, radius));
    // The rims run inwards to 0.17, which is below the head's surface at 0.19, so one can't look
    // under the hair.
    for (const float r : {radius, HeadRadius - 0.02f})
      for (int i = 0; i < Columns; ++i) {
        below.push_back(at(i, 0, r));
        above.push_back(at(i, 1, r));
      }
    solids.Sheet(outside, Steps + 1, true, middle, paint);
    solids.Sheet(below, 2, true, middle + Vector3::Up * 0.4f, paint);
    // An upper edge at 90 degrees already closes in a point and needs no rim. Only yaw 0 is
    // tested, so an edge that reaches the top there should do so all around.
    if (upper(0) < 89) solids.Sheet(above, 2, true, middle - Vector3::Up * 0.4f, paint);
  }

  void Hair() {
    const Paint& hair = PaintNamed(look.Hair);
    const Vector3 head = At(Joint::Head), middle = head + HairCenter;
    // The hairline by yaw, from the back of the head over the left ear, the forehead and the right ear: nape,
    // ears, sideburns. Long hair has a fringe that is swept to the left.
    static constexpr Edge Short[] = {{-180, -40}, {-128, -38}, {-113, -32}, {-104, -2}, {-97, 6}, {-88, -12},
                                     {-80, -17},  {-66, -8},   {-50, 20},   {-30, 24},  {0, 22},  {30, 24},
                                     {50, 20},    {66, -8},    {80, -17},   {88, -12},  {97, 6},  {104, -2},
                                     {113, -32},  {128, -38},  {180, -40}};
    // Each hairline must ascend by yaw for Height, and its first and last heights must agree, or
    // the hair would have a step at the back.
    static constexpr Edge Long[] = {
        {-180, -40}, {-128, -38}, {-113, -32}, {-104, -2}, {-97, 6},  {-86, 3},   {-76, -32}, {-67, -44},
        {-59, -22},  {-48, 2},    {-30, 11},   {0, 16},    {22, 23},  {36, 18},   {49, 2},    {59, -22},
        {67, -44},   {76, -32},   {86, 3},     {97, 6},    {104, -2}, {113, -32}, {128, -38}, {180, -40}};
    static constexpr Edge Chin[] = {{-180, -38}, {-110, -42}, {-68, -58}, {-60, -46}, {-50, -4},
                                    {-30, 11},   {0, 16},     {22, 23},   {36, 18},   {50, -4},
                                    {60, -46},   {68, -58},   {110, -42}, {180, -38}};
    // The bob comes first because HasLongHair is true for it as well.
    const auto edge = [line = look.Style == HairStyle::Bob ? std::span<const Edge>(Chin)
                              : HasLongHair()
                                  ? std::span<const Edge>(Long)
                                  : std::span<const Edge>(Short)](float yaw) { return Height(line, yaw); };
    // The band's upper edge: 33 degrees at the forehead, falling to 33 - 7.5 * 2 = 18 at the back.
    const auto band = [](float yaw) { return 33 - 7.5f * (1 - std::cos(yaw * core::kDegreesToRadians)); };
    const auto top = [](float) { return 90.f; };
    const bool isCurly = look.Style == HairStyle::Curls || look.Style == HairStyle::Afro;
    On(Joint::Head);
    // Hair that a band holds down lies close to the head. Above the band, another shell begins.
    const bool isHeld = !look.Band.empty() || isCurly;
    // With a band, this shell ends at 40 degrees, above the band's highest point at 33, so no gap
    // opens beneath it. Curls have no second shell and keep this one closed up to the top.
    const auto above = [&](float) { return isHeld && !isCurly ? 40.f : 90.f; };
    Shell(edge, above, HairRadius * (isHeld ? 1 : 1.045f), HairCenter, hair);
    if (isCurly) {
      // Curls are single balls in rings by elevation: one on top, then up to 6 and 9. Only the
      // afro has a further ring of 9 at ear level.
      const bool isHigh = look.Style == HairStyle::Afro;
      for (const auto& [elevation, count, first] :
           {std::tuple(84.f, 1, 0.f), {56.f, 6, 0.f}, {30.f, 9, 20.f}, {2.f, isHigh ? 9 : 0, 0.f}})
        for (int i = 0; i < count; ++i) {
          // Wraps the yaw into -180 to 180, which the test below needs: 20 + 200 = 220 becomes
          // -140.
          const float yaw = core::Repeat(first + float(i) * 360 / float(count) + 180, 360) - 180;
          // Keeps the face free. In the ring at 30 degrees, the balls at yaw 20, 60, -60 and -20
          // are left out and five remain.
          if (elevation > 30 || std::abs(yaw) > 62)
            solids.Hull({Knob::Ball(head + Vector3{0, 0.022f, -0.012f} +
                                        Direction(yaw, elevation) * (isHigh ? 0.205f : 0.178f),
                                    isHigh ? 0.092f : 0.076f)},
                        hair, 5);
        }
    } else {
      constexpr float radius = HairRadius * 1.05f;
      constexpr Vector3 center{0, 0.012f, -0.008f};
      // Starts 3 degrees below the band's upper edge and has a slightly smaller radius than the
      // band, which therefore covers where it begins.
      if (isHeld) Shell([&](float yaw) { return band(yaw) - 3; }, top, radius, center, hair);
      std::vector<Vector3> streak;  // a highlight
      for (int row = 0; row <= 3; ++row)
        for (int i = 0; i <= 12; ++i) {
          // The sine is 0 at both ends, where the four rows meet in a point; in the middle they
          // spread from 52 + 4.8 to 52 + 9.6 degrees.
          const float along = float(i) / 12, high = std::sin(along * core::kPi) * float(row + 3);
          streak.push_back(head + center +
                           Direction(core::Lerp(8, 66, along), 52 + 1.6f * high) * (radius + 0.005f));
        }
      solids.Sheet(streak, 4, false, head, Flat(Mixed(hair.lit, Color::White, 0.35f)));
    }
    if (!look.Band.empty())
      Shell([&](float yaw) { return band(yaw) - 15; }, band,
            HairRadius * (look.Style == HairStyle::Curls ? 1.08f : 1.07f), HairCenter, PaintNamed(look.Band));
    if (look.Style == HairStyle::Short || look.Style == HairStyle::Quiff) Tufts();
    if (look.Style == HairStyle::Tail) Tail();
    if (look.Style == HairStyle::Bun) {
      // The knot sits at the back, 58 degrees up. Two discs between it and the head form the tie,
      // in the shirt's colour.
      const Vector3 out = Direction(180, 58), knot = middle + out * (HairRadius * 1.28f);
      solids.Hull({Knob::Disc(knot - out * 0.07f, out, 0.06f), Knob::Disc(knot - out * 0.04f, out, 0.06f)},
                  PaintNamed(look.Shirt));
      solids.Hull({Knob::Ball(knot, 0.085f)}, hair, 6);
    }
  }

  // Tufts of hair, brushed up from the forehead and to one side.
  void Tufts() {
    // `yaw` is in degrees, `length` a multiple of HairRadius, and `root` and `tip` are the radii
    // of the two balls in metres.
    struct Tuft {
      float yaw, length, root, tip;
    };
    static constexpr Tuft Cropped[] = {{-42, 1.08f, 0.066f, 0.03f},
                                       {-14, 1.13f, 0.066f, 0.03f},
                                       {14, 1.17f, 0.066f, 0.03f},
                                       {40, 1.13f, 0.066f, 0.03f}};
    static constexpr Tuft High[] = {
        {-34, 1.20f, 0.080f, 0.046f}, {0, 1.30f, 0.084f, 0.048f}, {34, 1.27f, 0.076f, 0.036f}};
    const Vector3 middle = At(Joint::Head) + HairCenter;
    // The roots lie at 0.88 of the hair's radius, sunk into the hair. From root to tip the yaw
    // falls by 26 degrees and the elevation rises by 14, which sweeps each tuft up and to the
    // left.
    for (const auto& [yaw, length, root, tip] :
         look.Style == HairStyle::Quiff ? std::span<const Tuft>(High) : std::span<const Tuft>(Cropped))
      solids.Hull({Knob::Ball(middle + Direction(yaw + 10, 48) * (HairRadius * 0.88f), root),
                   Knob::Ball(middle + Direction(yaw - 16, 62) * (HairRadius * length), tip)},
                  PaintNamed(look.Hair), 5);
  }

  // A ponytail: one smooth shape through a few rings, on the side without the racket.
  void Tail() {
    const float side = look.LeftHanded ? 1.f : -1.f;
    // TailEnd is used as it is for right-handed characters and mirrored for left-handed ones, just
    // as BindPose mirrors the two hair joints.
    const Vector3 end = Scale(TailEnd, {-side, 1, 1});
    const Vector3 root = At(Joint::Head) + HairCenter + Direction(side * 136, 36) * (HairRadius * 1.02f),
                  first = At(Joint::Hair0), second = At(Joint::Hair1);
    const Vector3 out = (first - root).Normalized(), tie = Lerp(root, first, 0.3f);
    On(Joint::Hair0);
    solids.Hull({Knob::Disc(tie, out, 0.054f), Knob::Disc(tie + out * 0.034f, out, 0.054f)},
                PaintNamed(look.Shirt));
    // Each ring is a centre and a radius. The last radius of 3 mm closes the tip almost to a
    // point, so the sheet needs no cap.
    const std::array<std::pair<Vector3, float>, 5> rings{
        {{tie, 0.030f},
         {first, 0.068f},
         {second, 0.079f},
         {second + Vector3{side * -0.012f, -0.15f, 0.005f}, 0.062f},
         {second + end, 0.003f}}};
    // A Catmull-Rom spline. `part` picks centre or radius, so the same formula serves both, and it
    // passes exactly through ring `i` at `at` = `i`.
    const auto smooth = [&](auto part, float at) {  // runs smoothly through all rings
      // Stops at the last gap, so `at` = 4 is the end of gap 3 with t = 1. At either end, the
      // outermost ring stands in for the neighbour that doesn't exist.
      const auto from = std::clamp(int(at), 0, int(rings.size()) - 2);
      const auto of = [&](int i) { return rings[size_t(std::clamp(i, 0, int(rings.size()) - 1))].*part; };
      const auto a = of(from - 1), b = of(from), c = of(from + 1), d = of(from + 2);
      const float t = at - float(from);
      return b + (c - a + (a * 2 - b * 5 + c * 4 - d + ((b - c) * 3 + d - a) * t) * t) * (t * 0.5f);
    };
    using Ring = std::pair<Vector3, float>;
    constexpr int Rows = 12, Columns = 12;
    std::vector<Vector3> points;
    for (int row = 0; row <= Rows; ++row) {
      // 12 steps over 4 gaps make 3 rows per gap, so rows 0, 3, 6, 9 and 12 lie on the rings
      // themselves.
      const float at = float(row) * float(rings.size() - 1) / Rows;
      // The direction comes from two points 0.1 to either side. At the ends one of them lies
      // outside the rings, where the spline simply continues.
      const Vector3 center = smooth(&Ring::first, at),
                    along = smooth(&Ring::first, at + 0.1f) - smooth(&Ring::first, at - 0.1f);
      // Two axes across the tail's course. They exist only while it doesn't run straight forwards
      // or backwards, which would make the first cross product zero.
      const Vector3 a = Cross(along, Vector3::Forward).Normalized(), b = Cross(a, along).Normalized();
      for (int i = 0; i < Columns; ++i) {
        const float angle = float(i) * 2 * core::kPi / Columns;
        points.push_back(center + (a * std::cos(angle) + b * std::sin(angle)) * smooth(&Ring::second, at));
      }
    }
    solids.Sheet(points, points.size() / Columns, true, second, PaintNamed(look.Hair));
  }

  void Head() {
    const Paint& skin = PaintNamed(look.Skin);
    const Vector3 head = At(Joint::Head), neck = At(Joint::Neck);
    On(Joint::Neck);
    const Paint shaded = Mixed(skin, {skin.shade, skin.shade, {}}, 0.4f);
    solids.Hull({Knob::Ball(neck - Vector3::Up * 0.02f, 0.066f), Knob::Ball(head, 0.06f)}, shaded);
    // The skin in the collar's opening.
    solids.Hull({Knob::Ball(neck + Vector3{0, 0.05f, 0.042f}, 0.056f),
                 Knob::Ball(neck + Vector3{0, -0.028f, 0.042f}, 0.062f)},
                WithLine(shaded, 0), 6);
    On(Joint::Head);
    // SkinAt computes the surface of exactly these two balls. If they change here alone, the face
    // would sink into the skin or float above it.
    solids.Hull({Knob::Ball(head, HeadRadius), Knob::Ball(head + JawCenter, JawRadius)}, skin, 12);
    // Skips only what follows, so parts that the bob needs too must be added before this line.
    if (look.Style == HairStyle::Bob) return;  // the hair covers the ears
    for (const float side : {-1.f, 1.f})
      solids.Hull({Knob::Ball(head + Vector3{side * HeadRadius * 0.97f, -0.024f, -0.004f}, 0.043f)}, skin, 5);
  }
};

// The shirt bends with the whole spine.
void SpreadAlongSpine(render::Mesh& mesh) {
  constexpr std::array Spine{Joint::Hips, Joint::Spine1, Joint::Spine2};
  // The right-handed pose serves everyone here: the two poses differ only in the x of the hair
  // joints, and only heights are read.
  const float hips = BindPose()[size_t(Joint::Hips)].position.y + 0.05f;
  const float chest = BindPose()[size_t(Joint::Spine2)].position.y - 0.06f;
  for (size_t i = 0; i < mesh.vertices.size(); ++i) {
    render::BoneWeights& skin = mesh.bones[i];
    if (skin.bones[0] != uint8_t(Joint::Spine1)) continue;
    // 0 to 1 leads from Hips to Spine1 and 1 to 2 from Spine1 to Spine2. At 1, both halves give
    // Spine1 the full weight, so there is no crease.
    const float at = core::InverseLerp(hips, chest, mesh.vertices[i].y) * 2;
    const size_t lower = at < 1 ? 0 : 1;
    const float share = core::SmoothStep(0, 1, at - float(lower));
    skin = {{uint8_t(Spine[lower]), uint8_t(Spine[lower + 1])}, {1 - share, share}};
    // Keeps the heavier bone first. At 0.8 the share is about 0.9, so Spine1 moves ahead of Hips;
    // at 1.3 it is about 0.22 and Spine1 stays ahead of Spine2.
    if (share > 0.5f) {
      std::swap(skin.bones[0], skin.bones[1]);
      std::swap(skin.weights[0], skin.weights[1]);
    }
  }
}

// A ponytail bends with its two joints.
void SpreadAlongTail(render::Mesh& mesh) {
  const float second = BindPose()[size_t(Joint::Hair1)].position.y;
  for (size_t i = 0; i < mesh.vertices.size(); ++i)
    if (render::BoneWeights& skin = mesh.bones[i]; skin.bones[0] == uint8_t(Joint::Hair1)) {
      const float share = Rise(second + 0.06f, second - 0.06f, mesh.vertices[i].y);
      skin = {{uint8_t(Joint::Hair0), uint8_t(Joint::Hair1)}, {1 - share, share}};
    }
}

}  // namespace

// Solved once, on the first call, and kept for the rest of the program, so the reference can be
// stored as Figure does.
const Skeleton& BindPose(bool leftHanded) {
  static const std::array<Skeleton, 2> poses = [] {
    Stance stance;
    stance.hands = {{{-0.36f, 0.86f, 0.02f}, {0.36f, 0.86f, 0.02f}}};
    stance.racket = Vector3::Up;
    stance.face = Vector3::Forward;
    std::array<Skeleton, 2> both;
    both.fill(Solve(stance));
    // Moves only the ponytail to the other side; the body's pose is the same for both.
    for (const Joint hair : {Joint::Hair0, Joint::Hair1}) both[1][size_t(hair)].position.x *= -1;
    return both;
  }();
  return poses[leftHanded];
}

// Appends one matrix per joint in the skeleton's order, because the vertices name their bones by
// that index. `leftHanded` must be what the mesh was built with, as it places the hair joints.
void Bind(render::Mesh& mesh, bool leftHanded) {
  for (const JointPlace& joint : BindPose(leftHanded))
    mesh.bindPoses.push_back(core::Matrix4x4::TRS(joint.position, joint.rotation, Vector3::One).Inverse());
}

static render::Mesh MakeFigure(const Look& look) {
  Figure figure{look};
  // The limbs come in any order, since each sets its own bones before adding solids.
  for (const bool right : {false, true}) {
    figure.Leg(right);
    figure.Arm(right);
  }
  figure.Trunk();
  figure.Head();
  figure.Face();
  figure.Hair();
  render::Mesh mesh = figure.solids.Take("Figure");
  SpreadAlongSpine(mesh);
  SpreadAlongTail(mesh);
  Bind(mesh, look.LeftHanded);
  return mesh;
}

std::shared_ptr<render::Mesh> FigureOf(const Look& look) {
  // A field that Figure starts to read must be added here, or characters that differ only in it
  // would share one mesh. The racket's fields are left out because they don't affect the figure.
  const auto seen = [](const Look& l) {  // the fields that Figure reads
    return std::tuple(l.Skin, l.Hair, l.Eyes, l.Shirt, l.Stripe, l.Shorts, l.Sock, l.Shoe, l.Sole, l.Band,
                      l.Wrist, l.Armband, l.Style, l.Face, l.Shoes, l.Wristbands, l.LeftHanded);
  };
  constexpr size_t most = 4;  // with more figures than this, unused ones are freed
  static std::map<decltype(seen(look)), std::shared_ptr<render::Mesh>> figures;
  // Creates an empty entry if there is none, so a null pointer means that the mesh still has to be
  // made.
  auto& figure = figures[seen(look)];
  if (figure) return figure;
  // This second pointer raises the count of the new mesh to 2, so the clean-up below can't remove
  // it. It also keeps the result valid should `figure` refer to an erased entry.
  const auto made = figure = std::make_shared<render::Mesh>(MakeFigure(look));
  // A count of 1 means that only this map still holds the mesh. Figures in use stay, so the map
  // can grow beyond `most`.
  if (figures.size() > most)
    std::erase_if(figures, [](const auto& kept) { return kept.second.use_count() == 1; });
  return made;
}

render::Mesh MakeFingers(const Look& look) {
  constexpr float apart = 0.047f, thick = 0.03f;
  constexpr std::array<float, 4> lengths{0.052f, 0.066f, 0.06f, 0.044f};
  const Paint& skin = PaintNamed(look.Skin);
  Solids solids;
  for (size_t i = 0; i < lengths.size(); ++i) {
    // The fingers lie at 0.0705, 0.0235, -0.0235 and -0.0705. With a spacing of 0.047 and a radius
    // of 0.03, neighbours overlap and the hand has no gaps.
    const float x = (1.5f - float(i)) * apart;
    // Each finger goes from the knuckle forwards and then down by its length, which makes it curl;
    // the tips move together slightly.
    const Vector3 knuckle{x, 0.022f, 0}, bend{x, 0.012f, 0.03f}, tip{x * 0.96f, -lengths[i], 0.026f};
    solids.Hull({Knob::Ball(knuckle, thick), Knob::Ball(bend, thick), Knob::Ball(tip, thick * 0.88f)}, skin,
                8);
  }
  return solids.Take("Fingers");
}

render::Mesh MakeRacket(const Look& look) {
  constexpr float Wide = 0.158f, Long = 0.2f;
  const Vector3 middle{0, RacketMiddle, 0}, throat{0, 0.17f, 0};
  // A drop is wider at its top; straight strings stay straight.
  const float taper = look.Racket == FrameShape::Drop ? 0.17f : 0;
  // Maps the unit circle to the racket's head, 0.158 to either side and 0.2 up and down. For a
  // drop, the width is multiplied by 1.17 at the top and by 0.83 at the bottom.
  const auto onHead = [&](float x, float y) {
    return middle + Vector3{Wide * x * (1 + taper * y), Long * y, 0};
  };
  const Paint& frame = PaintNamed(look.Frame);
  Solids solids;
  std::vector<Vector3> points;
  for (int i = 0; i < 28; ++i) {
    const float angle = float(i) * core::kPi / 14;
    points.push_back(onHead(std::cos(angle), std::sin(angle)));
  }
  solids.Tube(points, 0.017f, true, frame);
  for (const float side : {-1.f, 1.f})
    solids.Hull({Knob::Ball(throat, 0.015f), Knob::Ball(onHead(side * 0.6f, -0.8f), 0.015f)}, frame, 3);
  if (look.Racket == FrameShape::Drop) {  // with a guard around its top
    points.clear();
    // Points 3 to 11 of the 28 lie evenly around point 7, the top, from about 39 to 141 degrees.
    // The guard's tube is 5 mm thicker than the frame and encloses it.
    for (int i = 3; i <= 11; ++i) {
      const float angle = float(i) * core::kPi / 14;
      points.push_back(onHead(std::cos(angle), std::sin(angle)) * 1.005f);
    }
    solids.Tube(points, 0.022f, false, PaintNamed(look.Grip));
  }

  // Only `grip` is a reference; `string` is a paint of its own, unshaded and in the lit colour.
  const Paint &grip = PaintNamed(look.Grip), string = Flat(PaintNamed(look.Strings).lit);
  solids.Hull({Knob::Ball({0, -0.075f, 0}, 0.021f), Knob::Ball(throat, 0.021f)}, grip, 3);
  if (look.Wrap == GripShape::Wrapped) {
    points.clear();
    // 48 steps of 45 degrees make 6 turns around the handle. The tape's centre runs at 20 mm,
    // within the handle's radius of 21 mm, so it stands out by 5 mm.
    for (int i = 0; i <= 48; ++i) {
      const float angle = float(i) * core::kPi / 4;
      points.push_back(
          {0.02f * std::cos(angle), core::Lerp(-0.07f, 0.165f, float(i) / 48), 0.02f * std::sin(angle)});
    }
    solids.Tube(points, 0.006f, false, WithLine(PaintNamed("white"), 0), 4);
    solids.Hull(
        {Knob::Disc({0, -0.1f, 0}, Vector3::Up, 0.028f), Knob::Disc({0, -0.08f, 0}, Vector3::Up, 0.026f)},
        frame, 3);
  }

  for (int i = -3; i <= 3; ++i) {
    // Half the length of a string at `t`, so that it ends on the frame: at `t` = 0.75 it is 0.66.
    // The outermost strings stay at 0.75, as at 1 the length would be 0.
    const float t = float(i) / 4, half = std::sqrt(1 - t * t);
    solids.Tube(std::array{onHead(t, -half), onHead(t, half)}, 0.003f, false, string, 3);
    solids.Tube(std::array{onHead(-half, t), onHead(half, t)}, 0.003f, false, string, 3);
  }
  return solids.Take("Racket");
}

}  // namespace assets
