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
constexpr Vector3 HairCenter{0, 0.010f, -0.010f}, JawCenter{0, -0.052f, 0.022f};  // from the head's

Color Mixed(Color a, Color b, float t) {
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a};
}
Paint Mixed(const Paint& a, const Paint& b, float t) {
  return {Mixed(a.lit, b.lit, t), Mixed(a.shade, b.shade, t), a.line};
}
Paint Flat(Color color) {
  return {color, color, {0, 0, 0, 0}};
}  // the same in light and shade, without outline
Paint Flat(std::string_view hex) { return Flat(Color::ParseHex(hex).value()); }
Paint WithLine(Paint paint, float strength) {
  paint.line.a = strength;
  return paint;
}

// From the head's middle: yaw to its right and elevation, in degrees.
Vector3 Direction(float yaw, float elevation) {
  const float a = yaw * core::kDegreesToRadians, b = elevation * core::kDegreesToRadians;
  return {std::sin(a) * std::cos(b), std::sin(b), std::cos(a) * std::cos(b)};
}

// How far the skin of the head, with its jaw, lies from the middle.
float SkinAt(Vector3 direction) {
  float farthest = 0;
  for (int i = 0; i <= 8; ++i) {
    const float t = float(i) / 8, radius = core::Lerp(HeadRadius, JawRadius, t);
    const Vector3 center = JawCenter * t;
    const float along = Dot(center, direction);
    farthest = std::max(
        farthest, along + std::sqrt(std::max(0.f, along * along - center.SqrMagnitude() + radius * radius)));
  }
  return farthest;
}

// Builds the parts of one figure onto the joints of its bind pose.
struct Figure {
  const Look& look;
  const Skeleton& joints = BindPose();
  Solids solids{};

  bool HasLongHair() const { return look.Style == HairStyle::Tail || look.Style == HairStyle::Bun; }
  Vector3 At(Joint joint) const { return joints[size_t(joint)].position; }
  void On(Joint joint) { solids.SetBone(uint8_t(joint)); }

  void Leg(bool right) {
    const auto own = [&](Joint left) { return right ? RightOf(left) : left; };
    const Paint &skin = PaintNamed(look.Skin), &shorts = PaintNamed(look.Shorts),
                &sock = PaintNamed(look.Sock);
    const Vector3 hip = At(own(Joint::LeftUpperLeg)), knee = At(own(Joint::LeftLowerLeg)),
                  ankle = At(own(Joint::LeftFoot));
    const Vector3 thigh = (knee - hip).Normalized(), shin = (ankle - knee).Normalized();
    On(own(Joint::LeftUpperLeg));
    solids.Hull({Knob::Ball(hip + thigh * 0.12f, 0.088f), Knob::Ball(knee, 0.069f)}, skin);
    solids.Hull({Knob::Ball(hip, 0.104f), Knob::Disc(hip + thigh * 0.2f, thigh, 0.1175f)}, shorts, 5);
    solids.Hull(
        {Knob::Disc(hip + thigh * 0.203f, thigh, 0.1185f), Knob::Disc(hip + thigh * 0.228f, thigh, 0.1200f)},
        WithLine(PaintNamed(look.Stripe), 0.6f), 5);

    On(own(Joint::LeftLowerLeg));
    const Quaternion foot = joints[size_t(own(Joint::LeftFoot))].rotation;
    const Vector3 forward = foot * Vector3::Forward, above = foot * Vector3::Up;
    const Vector3 calf = Lerp(knee, ankle, 0.34f) - forward * 0.014f;
    solids.Hull({Knob::Ball(knee, 0.069f), Knob::Ball(calf, 0.071f), Knob::Ball(ankle, 0.047f)}, skin);
    solids.Hull(
        {Knob::Disc(Lerp(knee, ankle, 0.58f) - forward * 0.006f, shin, 0.071f), Knob::Ball(ankle, 0.058f)},
        sock);
    if (look.Shoes == ShoeShape::High) {  // the shaft goes with the shin
      solids.Hull({Knob::Ball(ankle, 0.066f), Knob::Disc(ankle - shin * 0.075f, shin, 0.073f)},
                  PaintNamed(look.Shoe), 5);
      solids.Hull(
          {Knob::Disc(ankle - shin * 0.07f, shin, 0.077f), Knob::Disc(ankle - shin * 0.095f, shin, 0.077f)},
          PaintNamed(look.Sole), 5);
    }

    Shoe(own(Joint::LeftFoot), ankle, forward, above);
  }

  void Shoe(Joint foot, Vector3 ankle, Vector3 forward, Vector3 above) {
    const Paint &upper = PaintNamed(look.Shoe), &rubber = PaintNamed(look.Sole);
    On(foot);
    const Vector3 sole = ankle + forward * 0.06f - above * 0.07f;
    solids.Hull({Knob::Disc(sole, above, 0.166f, 0.07f, forward),
                 Knob::Disc(sole + above * 0.032f, above, 0.166f, 0.07f, forward)},
                rubber, 5);
    solids.Hull({Knob::Ball(ankle - forward * 0.035f - above * 0.022f, 0.06f),
                 Knob::Ball(ankle + forward * 0.045f - above * 0.006f, 0.062f),
                 Knob::Ball(ankle + forward * 0.155f - above * 0.036f, 0.048f)},
                upper, 5);
    if (look.Shoes == ShoeShape::High)  // its toe cap
      solids.Hull({Knob::Ball(ankle + forward * 0.158f - above * 0.0345f, 0.05f),
                   Knob::Ball(ankle + forward * 0.138f - above * 0.031f, 0.0535f)},
                  rubber, 5);
  }

  void Trunk() {
    const Vector3 hips = At(Joint::Hips), chest = At(Joint::Spine2);
    const Vector3 left = At(Joint::LeftUpperArm), right = At(Joint::RightUpperArm), up = Vector3::Up;
    On(Joint::Hips);
    solids.Hull({Knob::Ball(At(Joint::LeftUpperLeg), 0.1f), Knob::Ball(At(Joint::RightUpperLeg), 0.1f),
                 Knob::Disc(hips + up * 0.06f, up, 0.155f, 0.112f, Vector3::Right)},
                PaintNamed(look.Shorts), 5);
    On(Joint::Spine1);  // later spread along the spine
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
    if (!look.Armband.empty() && right != look.LeftHanded)
      solids.Hull({Knob::Disc(shoulder + upper * 0.16f, upper, 0.061f),
                   Knob::Disc(shoulder + upper * 0.205f, upper, 0.059f)},
                  PaintNamed(look.Armband));
    On(own(Joint::LeftLowerArm));
    solids.Hull({Knob::Ball(elbow, 0.049f), Knob::Ball(hand - fore * 0.045f, 0.04f)}, skin);
    const bool isLong = look.Wristbands == WristbandShape::Long;
    solids.Hull({Knob::Disc(Lerp(elbow, hand, isLong ? 0.3f : 0.58f), fore, isLong ? 0.056f : 0.053f),
                 Knob::Disc(Lerp(elbow, hand, 0.8f), fore, 0.054f)},
                PaintNamed(look.Wrist));
    if (isLong)
      solids.Hull({Knob::Disc(Lerp(elbow, hand, 0.49f), fore, 0.059f),
                   Knob::Disc(Lerp(elbow, hand, 0.61f), fore, 0.059f)},
                  WithLine(PaintNamed(look.Shirt), 0.5f));
    On(own(Joint::LeftHand));
    solids.Hull({Knob::Ball(hand, 0.062f), Knob::Ball(hand + fore * 0.03f, 0.052f)}, skin, 5);
    // The thumb.
    const Vector3 front = joints[size_t(own(Joint::LeftHand))].rotation * Vector3::Forward;
    solids.Hull({Knob::Ball(hand - fore * 0.01f + front * 0.045f, 0.024f),
                 Knob::Ball(hand + fore * 0.035f + front * 0.05f, 0.021f)},
                skin);
  }

  // A small flat shape lying on the face.
  void Dab(float yaw, float elevation, float width, float height, const Paint& paint, float turn = 0,
           float lift = 0.002f) {
    const Vector3 middle = Direction(yaw, elevation) * HeadRadius;
    const Vector3 right = Cross(Vector3::Up, middle).Normalized(), up = Cross(middle, right).Normalized();
    const Quaternion roll = Quaternion::AngleAxis(-turn, middle);
    std::vector<Vector3> points;
    for (const float ring : {0.f, 1.f})
      for (int i = 0; i < 18; ++i) {
        const float angle = float(i) * core::kPi / 9;
        points.push_back(OnFace(middle + roll * (right * (width * ring * std::cos(angle)) +
                                                 up * (height * ring * std::sin(angle))),
                                lift));
      }
    solids.Sheet(points, 2, true, At(Joint::Head), paint);
  }
  Vector3 OnFace(Vector3 fromMiddle, float lift) const {
    const Vector3 direction = fromMiddle.Normalized();
    return At(Joint::Head) + direction * (SkinAt(direction) + lift);
  }

  void Face() {
    const Paint& skin = PaintNamed(look.Skin);
    const Paint ink = Flat("2A1712"), white = Flat("FFFFFF");
    for (const bool right : {false, true}) {
      const float e = right ? 1.f : -1.f;
      On(Joint::Head);
      Dab(e * 38, -25, 0.030f, 0.019f, WithLine(Mixed(skin, Flat("FF6B5A"), 0.24f), 0));
      Dab(e * 24, 10, 0.032f, 0.0078f,
          WithLine({PaintNamed(look.Hair).shade, PaintNamed(look.Hair).shade, {}}, 0), e * 10, 0.003f);
      On(right ? Joint::RightEye : Joint::LeftEye);
      Dab(e * 23, -7, 0.0255f, 0.037f, ink, 0, 0.003f);
      Dab(e * 23 - 3.5f, -3.2f, 0.0088f, 0.011f, white, 0, 0.005f);
      Dab(e * 23 + 2.5f, -12.5f, 0.0045f, 0.0055f, Flat(Color{0.75f, 0.72f, 0.72f, 1}), 0, 0.005f);
      if (!HasLongHair()) continue;
      Dab(e * 31.5f, -0.5f, 0.0105f, 0.003f, ink, e * -32, 0.003f);  // lashes
      Dab(e * 32.5f, -5, 0.0105f, 0.003f, ink, e * -12, 0.003f);
    }
    On(Joint::Head);
    solids.Hull(
        {Knob::Ball(At(Joint::Head) + Direction(0, -17) * (SkinAt(Direction(0, -17)) - 0.003f), 0.015f)},
        WithLine({Mixed(skin.lit, skin.shade, 0.35f), skin.shade, {}}, 0));

    On(Joint::Jaw);
    // A smile: the mouth between two curves, teeth above, the tongue below.
    const auto mouth = [&](float width, auto upper, auto lower, const Paint& paint, float lift) {
      std::vector<Vector3> points;
      for (int row = 0; row <= 3; ++row)
        for (int i = -10; i <= 10; ++i) {
          const float x = float(i) / 10;
          points.push_back(
              OnFace(Direction(x * width, core::Lerp(upper(x), lower(x), float(row) / 3)), lift));
        }
      solids.Sheet(points, 4, false, At(Joint::Head), paint);
    };
    const auto top = [](float x) { return -26 + 4.5f * x * x; };
    const auto bottom = [](float x) { return -21.5f - 15.5f * std::sqrt(std::max(0.f, 1 - x * x)); };
    mouth(
        18.6f, [&](float x) { return top(x) + 1; }, [&](float x) { return bottom(x) - 1; }, ink, 0.002f);
    mouth(17.5f, top, bottom, Flat("7A1F2B"), 0.003f);
    mouth(
        14.5f, [&](float x) { return top(x * 0.9f) - 0.6f; },
        [&](float x) { return top(x * 0.9f) - 4.6f + 1.2f * x * x; }, white, 0.0042f);
    mouth(
        9, [&](float x) { return bottom(x * 0.6f) + 5.6f - 1.8f * x * x; },
        [&](float x) { return bottom(x * 0.6f) + 0.9f; }, Flat("F0707A"), 0.0042f);
  }

  // A shell around the head from a lower edge up to an upper one, both by yaw, with its edges turned in.
  void Shell(const std::function<float(float yaw)>& lower, const std::function<float(float yaw)>& upper,
             float radius, Vector3 center, const Paint& paint) {
    constexpr int Columns = 48, Steps = 7;
    const Vector3 middle = At(Joint::Head) + center;
    std::vector<Vector3> outside, below, above;
    const auto at = [&](int column, float share, float r) {
      const float yaw = float(column) * 360 / Columns - 180;
      return middle + Direction(yaw, core::Lerp(lower(yaw), upper(yaw), share)) * r;
    };
    for (int row = 0; row <= Steps; ++row)
      for (int i = 0; i < Columns; ++i) outside.push_back(at(i, float(row) / Steps, radius));
    for (const float r : {radius, HeadRadius - 0.02f})
      for (int i = 0; i < Columns; ++i) {
        below.push_back(at(i, 0, r));
        above.push_back(at(i, 1, r));
      }
    solids.Sheet(outside, Steps + 1, true, middle, paint);
    solids.Sheet(below, 2, true, middle + Vector3::Up * 0.4f, paint);
    if (upper(0) < 89) solids.Sheet(above, 2, true, middle - Vector3::Up * 0.4f, paint);
  }

  void Hair() {
    const Paint& hair = PaintNamed(look.Hair);
    const Vector3 head = At(Joint::Head), middle = head + HairCenter;
    // Where it begins: forehead, sideburns, ears, nape. Long hair is combed back over the ears.
    using Edge = std::pair<float, float>;
    static constexpr Edge Short[] = {{0, 25}, {48, 22}, {70, -10},  {80, -17}, {88, -12},
                                     {97, 6}, {108, 2}, {128, -36}, {180, -40}};
    static constexpr Edge Long[] = {{0, 25}, {48, 22}, {97, 6}, {108, 2}, {128, -36}, {180, -40}};
    const auto edge = [line = HasLongHair() ? std::span<const Edge>(Long)
                                            : std::span<const Edge>(Short)](float yaw) {
      yaw = std::abs(yaw);
      for (size_t i = 1; i < line.size(); ++i)
        if (yaw <= line[i].first)
          return line[i - 1].second +
                 (line[i].second - line[i - 1].second) *
                     core::SmoothStep(0, 1, core::InverseLerp(line[i - 1].first, line[i].first, yaw));
      return line.back().second;
    };
    const auto band = [](float yaw) { return 33 - 7.5f * (1 - std::cos(yaw * core::kDegreesToRadians)); };
    const auto top = [](float) { return 90.f; };
    On(Joint::Head);
    Shell(edge, top, HairRadius, HairCenter, hair);
    if (look.Style == HairStyle::Curls) {
      for (const auto& [elevation, count, first] :
           {std::tuple(84.f, 1, 0.f), {56.f, 6, 0.f}, {30.f, 9, 20.f}})
        for (int i = 0; i < count; ++i) {
          const float yaw = core::Repeat(first + float(i) * 360 / float(count) + 180, 360) - 180;
          if (elevation > 30 || std::abs(yaw) > 62)
            solids.Hull(
                {Knob::Ball(head + Vector3{0, 0.022f, -0.012f} + Direction(yaw, elevation) * 0.178f, 0.076f)},
                hair, 5);
        }
    } else {
      constexpr float radius = HairRadius * 1.05f;
      constexpr Vector3 center{0, 0.012f, -0.008f};
      Shell([&](float yaw) { return band(yaw) - 3; }, top, radius, center, hair);
      std::vector<Vector3> streak;  // of light
      for (int row = 0; row <= 3; ++row)
        for (int i = 0; i <= 12; ++i) {
          const float along = float(i) / 12, high = 6 * std::sin(along * core::kPi) * float(row) / 3;
          streak.push_back(head + center +
                           Direction(core::Lerp(-8, -62, along), 60 + high) * (radius + 0.002f));
        }
      solids.Sheet(streak, 4, false, head, Flat(Mixed(hair.lit, Color::White, 0.35f)));
    }
    if (!look.Band.empty())
      Shell([&](float yaw) { return band(yaw) - 15; }, band,
            HairRadius * (look.Style == HairStyle::Curls ? 1.08f : 1.07f), HairCenter, PaintNamed(look.Band));
    if (look.Style == HairStyle::Quiff) {
      solids.Hull({Knob::Ball(head + Vector3{-0.02f, 0.170f, 0.090f}, 0.066f),
                   Knob::Ball(head + Vector3{0.055f, 0.185f, 0.075f}, 0.060f),
                   Knob::Ball(head + Vector3{0.02f, 0.165f, 0}, 0.085f)},
                  hair, 6);
      solids.Hull({Knob::Ball(head + Vector3{0.085f, 0.178f, 0.060f}, 0.040f),
                   Knob::Ball(head + Vector3{0.05f, 0.150f, 0.02f}, 0.07f)},
                  hair, 5);
    }
    if (!HasLongHair()) return;

    for (const float e : {-1.f, 1.f})  // locks beside the ears
      solids.Hull({Knob::Ball(middle + Direction(e * 74, 10) * (HairRadius * 0.96f), 0.026f),
                   Knob::Ball(middle + Direction(e * 74, -24) * (HairRadius * 0.96f), 0.006f)},
                  WithLine(hair, 0.6f));
    if (look.Style == HairStyle::Bun) {
      const Vector3 out = Direction(180, 58), knot = middle + out * (HairRadius * 1.28f);
      solids.Hull({Knob::Disc(knot - out * 0.07f, out, 0.06f), Knob::Disc(knot - out * 0.04f, out, 0.06f)},
                  PaintNamed(look.Shirt));
      solids.Hull({Knob::Ball(knot, 0.085f)}, hair, 6);
      return;
    }
    const Vector3 root = middle + Direction(180, 32) * (HairRadius * 1.02f), first = At(Joint::Hair0),
                  second = At(Joint::Hair1);
    const Vector3 out = (first - root).Normalized(), tie = Lerp(root, first, 0.3f);
    On(Joint::Hair0);
    solids.Hull({Knob::Disc(tie, out, 0.054f), Knob::Disc(tie + out * 0.034f, out, 0.054f)},
                PaintNamed(look.Shirt));
    solids.Hull({Knob::Ball(first, 0.058f), Knob::Ball(second, 0.074f)}, hair, 5);
    On(Joint::Hair1);
    const Vector3 third = second + Vector3{-0.03f, -0.16f, 0.03f},
                  tip = third + Vector3{-0.02f, -0.12f, 0.02f};
    solids.Hull({Knob::Ball(second, 0.074f), Knob::Ball(third, 0.060f)}, hair, 5);
    solids.Hull({Knob::Ball(third, 0.060f), Knob::Ball(tip, 0.018f)}, hair, 5);
  }

  void Head() {
    const Paint& skin = PaintNamed(look.Skin);
    const Vector3 head = At(Joint::Head), neck = At(Joint::Neck);
    On(Joint::Neck);
    const Paint shaded = Mixed(skin, {skin.shade, skin.shade, {}}, 0.4f);
    solids.Hull({Knob::Ball(neck - Vector3::Up * 0.02f, 0.066f), Knob::Ball(head, 0.06f)}, shaded);
    // In the collar's opening.
    solids.Hull({Knob::Ball(neck + Vector3{0, 0.05f, 0.042f}, 0.056f),
                 Knob::Ball(neck + Vector3{0, -0.028f, 0.042f}, 0.062f)},
                WithLine(shaded, 0), 6);
    On(Joint::Head);
    solids.Hull({Knob::Ball(head, HeadRadius), Knob::Ball(head + JawCenter, JawRadius)}, skin, 12);
    for (const float side : {-1.f, 1.f})
      solids.Hull({Knob::Ball(head + Vector3{side * HeadRadius * 0.97f, -0.024f, -0.004f}, 0.043f)}, skin, 5);
  }
};

// The shirt bends with the whole spine.
void SpreadAlongSpine(render::Mesh& mesh) {
  constexpr std::array Spine{Joint::Hips, Joint::Spine1, Joint::Spine2};
  const float hips = BindPose()[size_t(Joint::Hips)].position.y + 0.05f;
  const float chest = BindPose()[size_t(Joint::Spine2)].position.y - 0.06f;
  for (size_t i = 0; i < mesh.vertices.size(); ++i) {
    render::BoneWeights& skin = mesh.bones[i];
    if (skin.bones[0] != uint8_t(Joint::Spine1)) continue;
    const float at = core::InverseLerp(hips, chest, mesh.vertices[i].y) * 2;
    const size_t lower = at < 1 ? 0 : 1;
    const float share = core::SmoothStep(0, 1, at - float(lower));
    skin = {{uint8_t(Spine[lower]), uint8_t(Spine[lower + 1])}, {1 - share, share}};
    if (share > 0.5f) {
      std::swap(skin.bones[0], skin.bones[1]);
      std::swap(skin.weights[0], skin.weights[1]);
    }
  }
}

}  // namespace

const Skeleton& BindPose() {
  static const Skeleton pose = [] {
    Stance stance;
    stance.hands = {{{-0.36f, 0.86f, 0.02f}, {0.36f, 0.86f, 0.02f}}};
    stance.racket = Vector3::Up;
    stance.face = Vector3::Forward;
    return Solve(stance);
  }();
  return pose;
}

void Bind(render::Mesh& mesh) {
  for (const JointPlace& joint : BindPose())
    mesh.bindPoses.push_back(core::Matrix4x4::TRS(joint.position, joint.rotation, Vector3::One).Inverse());
}

static render::Mesh MakeFigure(const Look& look) {
  Figure figure{look};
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
  Bind(mesh);
  return mesh;
}

std::shared_ptr<render::Mesh> FigureOf(const Look& look) {
  const auto seen = [](const Look& l) {  // all that Figure reads
    return std::tuple(l.Skin, l.Hair, l.Shirt, l.Stripe, l.Shorts, l.Sock, l.Shoe, l.Sole, l.Band, l.Wrist,
                      l.Armband, l.Style, l.Shoes, l.Wristbands, l.LeftHanded);
  };
  constexpr size_t most = 4;  // that are kept though nobody shows them
  static std::map<decltype(seen(look)), std::shared_ptr<render::Mesh>> figures;
  auto& figure = figures[seen(look)];
  if (figure) return figure;
  const auto made = figure = std::make_shared<render::Mesh>(MakeFigure(look));
  if (figures.size() > most)
    std::erase_if(figures, [](const auto& kept) { return kept.second.use_count() == 1; });
  return made;
}

render::Mesh MakeRacket(const Look& look) {
  constexpr float Wide = 0.158f, Long = 0.2f;
  const Vector3 middle{0, RacketMiddle, 0}, throat{0, 0.17f, 0};
  // A drop is wider at its top; straight strings stay straight.
  const float taper = look.Racket == FrameShape::Drop ? 0.17f : 0;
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
    for (int i = 3; i <= 11; ++i) {
      const float angle = float(i) * core::kPi / 14;
      points.push_back(onHead(std::cos(angle), std::sin(angle)) * 1.005f);
    }
    solids.Tube(points, 0.022f, false, PaintNamed(look.Grip));
  }

  const Paint &grip = PaintNamed(look.Grip), string = Flat(PaintNamed(look.Strings).lit);
  solids.Hull({Knob::Ball({0, -0.075f, 0}, 0.021f), Knob::Ball(throat, 0.021f)}, grip, 3);
  if (look.Wrap == GripShape::Wrapped) {
    points.clear();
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
    const float t = float(i) / 4, half = std::sqrt(1 - t * t);
    solids.Tube(std::array{onHead(t, -half), onHead(t, half)}, 0.003f, false, string, 3);
    solids.Tube(std::array{onHead(-half, t), onHead(half, t)}, 0.003f, false, string, 3);
  }
  return solids.Take("Racket");
}

}  // namespace assets
