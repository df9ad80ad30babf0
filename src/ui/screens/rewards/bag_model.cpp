#include "ui/screens/rewards/bag_model.h"

#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"
#include "ui/screens/rewards/stage_view.h"

namespace ui {

using assets::BagFilm;
using assets::BagPose;
using core::Quaternion;
using core::Transform;
using core::Vector3;
using render::Knob;
using render::Solids;

namespace {

constexpr float kHeight = 0.52f, kDepth = 0.4f;  // without lid and handle
constexpr float kLidHeight = 0.12f;
constexpr float kOpen = 162;  // degrees

Transform& CreatePart(const char* name, Solids& solids, Transform& parent) {
  core::SceneObject& part = core::SceneObject::Create(name, &parent);
  part.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take(name)));
  static const auto material = std::make_shared<render::Material>(render::Toon());
  part.Add<render::MeshRenderer>(material);
  return part.GetTransform();
}

// A box with round edges, whose lower and upper sides may differ.
void RoundBox(Solids& solids, Vector3 bottom, Vector3 top, core::Vector2 lower, core::Vector2 upper,
              float edge, const render::Paint& paint) {
  std::vector<Knob> knobs;
  const auto corners = [&](Vector3 center, core::Vector2 size) {
    for (const float x : {-1.f, 1.f})
      for (const float z : {-1.f, 1.f})
        knobs.push_back(
            Knob::Ball(center + Vector3{x * (size.x / 2 - edge), 0, z * (size.y / 2 - edge)}, edge));
  };
  corners(bottom + Vector3::Up * edge, lower);
  corners(top - Vector3::Up * edge, upper);
  solids.Hull(knobs, paint, 4);
}

// From 4.9 m, with the bag at 72 % of the height.
void Film(render::Camera& camera) {
  constexpr float distance = 4.9f, fieldOfView = 30, lookDown = 12, middle = 0.33f, place = 0.72f;
  const float below = std::atan((2 * place - 1) * std::tan(fieldOfView / 2 * core::kDegreesToRadians));
  const float angle = lookDown * core::kDegreesToRadians + below;
  camera.fieldOfView = fieldOfView;
  camera.GetTransform().SetLocalPosition(
      {0, middle + distance * std::sin(angle), -distance * std::cos(angle)});
  camera.GetTransform().SetLocalRotation(Quaternion::Euler(lookDown, 0, 0));
}

}  // namespace

BagModel& BagModel::Create(StageView& stage, const theme::Tone& tone) {
  const auto paint = [&](core::Color lit, core::Color shade) { return render::Paint{lit, shade, tone.line}; };
  const render::Paint cloth = paint(core::Lerp(tone.light, tone.dark, 0.45f), tone.dark),
                      trim = paint(tone.light, core::Lerp(tone.light, tone.dark, 0.6f)),
                      inside = paint(tone.line, theme::Shade), white = paint(core::Color::White, theme::Pale);
  core::SceneObject& object = core::SceneObject::Create("Bag", &stage.Stage());
  auto& bag = object.Add<BagModel>();
  Transform& root = object.GetTransform();

  Solids body;
  RoundBox(body, {}, {0, kHeight, 0}, {Width, kDepth}, {Width * 0.88f, kDepth * 0.9f}, 0.05f, cloth);
  RoundBox(body, {0, 0.02f, 0}, {0, 0.1f, 0}, {Width * 1.01f, kDepth * 1.03f}, {Width, kDepth * 1.02f},
           0.035f, trim);
  const float front = -kDepth / 2;
  const Vector3 outwards = Vector3{0, 0.06f, -1}.Normalized();
  const auto disc = [&](float radius, float proud, const render::Paint& its) {
    body.Hull({Knob::Disc({0, 0.28f, front - proud}, outwards, radius),
               Knob::Disc({0, 0.28f, front + 0.03f}, outwards, radius)},
              its, 7);
  };
  for (const float side : {-1.f, 1.f}) {  // straps
    const Vector3 foot{side * 0.255f, 0.07f, front - 0.004f},
        neck{side * 0.235f, kHeight - 0.02f, front + 0.022f};
    body.Hull({Knob::Ball(foot - Vector3::Right * 0.022f, 0.018f),
               Knob::Ball(foot + Vector3::Right * 0.022f, 0.018f),
               Knob::Ball(neck - Vector3::Right * 0.022f, 0.018f),
               Knob::Ball(neck + Vector3::Right * 0.022f, 0.018f)},
              trim, 3);
  }
  disc(0.13f, 0.008f, white);
  disc(0.1f, 0.016f, paint(tone.dark, tone.foot));
  disc(0.055f, 0.024f, white);
  CreatePart("Body", body, root);

  Solids hole;  // seen once the lid is up
  RoundBox(hole, {0, kHeight - 0.03f, 0}, {0, kHeight + 0.012f, 0}, {Width * 0.8f, kDepth * 0.76f},
           {Width * 0.8f, kDepth * 0.76f}, 0.02f, inside);
  CreatePart("Inside", hole, root);

  // Hinged at the back.
  Transform& lid = core::SceneObject::Create("Lid", &root).GetTransform();
  lid.SetLocalPosition({0, kHeight - 0.01f, kDepth * 0.45f});
  Solids top;
  const Vector3 middle{0, 0, -kDepth * 0.45f};
  RoundBox(top, middle, middle + Vector3::Up * kLidHeight, {Width * 0.94f, kDepth * 0.98f},
           {Width * 0.84f, kDepth * 0.8f}, 0.045f, trim);
  std::vector<Vector3> handle;
  for (int i = 0; i <= 12; ++i) {
    const float angle = core::kPi * float(i) / 12;
    handle.push_back(middle +
                     Vector3{0.19f * std::cos(angle), kLidHeight - 0.03f + 0.2f * std::sin(angle), 0});
  }
  top.Tube(handle, 0.028f, false, cloth);
  top.Hull({Knob::Ball(middle + Vector3{-0.05f, 0.05f, -kDepth * 0.49f}, 0.032f),
            Knob::Ball(middle + Vector3{0.05f, 0.05f, -kDepth * 0.49f}, 0.032f)},
           white);
  CreatePart("Top", top, lid);
  bag._lid = &lid;
  Film(stage.Camera());
  return bag;
}

// In the program's film, a part of the way through a section.
static BagPose UsualPose(BagSection section, float progress) {
  const float turn = 2 * core::kPi;
  float height = 0, squash = 1, lean = 0, open = 0;
  constexpr float wide = kOpen, ajar = 6;
  switch (section) {
    case BagSection::Falling: {
      constexpr float landing = 0.42f, bounce = 0.72f;
      if (progress < landing) {
        const float t = progress / landing;
        height = 2.6f * (1 - t * t);
        squash = 1.08f;
        lean = 14 * (1 - t);
      } else if (progress < bounce) {
        const float t = (progress - landing) / (bounce - landing);
        height = 0.5f * 4 * t * (1 - t) * 0.5f;
        squash = 1 - 0.28f * std::exp(-9 * t) * std::cos(11 * t);
        lean = -5 * std::sin(t * core::kPi);
      } else {
        const float t = (progress - bounce) / (1 - bounce);
        squash = 1 - 0.16f * std::exp(-4 * t) * std::cos(14 * t) * (1 - t);
      }
      break;
    }
    case BagSection::ClosedIdle: {  // breathes, and shakes once in a while
      squash = 1 + 0.018f * std::sin(turn * progress * 2);
      const float shake = std::clamp((progress - 0.55f) / 0.3f, 0.f, 1.f);
      lean = 4.5f * std::sin(shake * turn * 4) * std::sin(shake * core::kPi);
      break;
    }
    case BagSection::Open: {  // gathers itself, jumps, and throws its lid back
      constexpr float jump = 0.4f;
      if (progress < jump) {
        const float t = progress / jump;
        squash = 1 - 0.24f * core::SmoothStep(0, 1, t);
        lean = 3 * std::sin(t * turn * 3);
      } else {
        const float t = (progress - jump) / (1 - jump);
        height = 0.34f * std::sin(std::min(1.f, t * 1.6f) * core::kPi);
        squash = 1 + 0.22f * std::exp(-5 * t) * std::cos(12 * t);
        open = wide * (1 - std::exp(-7 * t) * std::cos(9 * t));
      }
      break;
    }
    case BagSection::OpenIdle:
      squash = 1 + 0.02f * std::sin(turn * progress * 2);
      open = wide - 4 * std::sin(turn * progress);
      break;
    case BagSection::MoreCards:
      squash = 1 - 0.26f * std::sin(std::min(1.f, progress * 2.6f) * core::kPi) * (1 - progress) +
               0.1f * std::sin(progress * core::kPi);
      lean = 4 * std::sin(progress * turn * 2) * (1 - progress);
      open = wide - 16 * std::sin(progress * core::kPi);
      break;
    case BagSection::EmptyIdle:
      squash = 0.94f + 0.012f * std::sin(turn * progress);
      open = wide + ajar;
      break;
  }
  return {.Height = height, .Squash = squash, .Lean = lean, .Open = open};
}

// Through the moves as a thrown thing goes, without a stop at any.
static BagPose PoseBetween(std::span<const BagFilm::Move> moves, float second) {
  const auto after = std::ranges::upper_bound(moves, second, {}, &BagFilm::Move::Seconds);
  if (after == moves.begin()) return moves.front().Pose;
  if (after == moves.end()) return moves.back().Pose;
  const auto before = after - 1, first = before == moves.begin() ? before : before - 1,
             last = after + 1 == moves.end() ? after : after + 1;
  const float span = after->Seconds - before->Seconds, t = (second - before->Seconds) / span;
  const auto blend = [&](float BagPose::*part) {
    const float from = before->Pose.*part, to = after->Pose.*part;
    const float leaving = (to - first->Pose.*part) / (after->Seconds - first->Seconds) * span,
                arriving = (last->Pose.*part - from) / (last->Seconds - before->Seconds) * span;
    return from + t * (leaving + t * (3 * (to - from) - 2 * leaving - arriving +
                                      t * (2 * (from - to) + leaving + arriving)));
  };
  return {blend(&BagPose::Height), blend(&BagPose::Squash), blend(&BagPose::Lean), blend(&BagPose::Turn),
          blend(&BagPose::Open)};
}

BagPose BagModel::PoseIn(const BagFilm& film, BagSection section, float second) {
  const BagFilm::Section& its = film.*BagFilm::Sections[size_t(section)];
  if (!its.Moves.empty()) return PoseBetween(its.Moves, second - its.Start);
  return UsualPose(section, core::Clamp01((second - its.Start) / (its.End - its.Start)));
}

void BagModel::Pose(BagSection section, float progress) { Pose(UsualPose(section, progress)); }

void BagModel::Pose(const BagPose& pose) {
  Transform& root = GetTransform();
  root.SetLocalPosition({0, std::max(0.f, pose.Height), 0});
  root.SetLocalRotation(Quaternion::Euler(0, pose.Turn, pose.Lean));
  _openness = core::Clamp01(pose.Open / kOpen);
  const float squash = std::max(0.1f, pose.Squash), across = 1 / std::sqrt(squash);
  root.SetLocalScale({across, squash, across});
  _lid->SetLocalRotation(Quaternion::Euler(pose.Open, 0, 0));
}

core::Vector3 BagModel::Opening() const {
  return GetTransform().LocalPosition() + Vector3::Up * (kHeight + 0.06f);
}
float BagModel::HeightAboveGround() const { return GetTransform().LocalPosition().y; }

}  // namespace ui
