/*
 * Builds a bag from two meshes, body and lid, and moves it by poses. A pose comes either from a
 * film's own moves or from the built-in formulas for each section, and is then applied to the
 * transforms. The lid hangs on a pivot of its own at the hinge, so that one rotation opens it.
 * Creation stores that pivot, which posing and the opening for prizes rely on.
 */
#include "ui/screens/rewards/bag_model.h"

#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "ui/screens/rewards/bags/bag_shapes.h"
#include "ui/screens/rewards/stage_view.h"

namespace ui {

using assets::BagFilm;
using assets::BagPose;
using core::Quaternion;
using core::Transform;
using core::Vector3;

namespace {

constexpr float kOpen = 162;      // a wide open lid in bag films, in degrees
constexpr float kLidRests = 112;  // kOpen is shown as this angle, so that the lining stays visible

// Bags get darker towards the ground, which makes them look heavier.
void AddPart(const char* name, render::Solids& solids, float size, Transform& parent, Vector3 place = {}) {
  constexpr float shadeBelow = 0.42f, darkest = 0.8f;
  auto mesh = std::make_shared<render::Mesh>(solids.Take(name));
  for (size_t i = 0; i < mesh->vertices.size(); ++i) {
    // Uses the height before scaling, so the shading doesn't depend on the bag's size: 0.8 on the
    // ground, 0.9 at 0.21, 1 at 0.42.
    const float light = core::Lerp(darkest, 1, mesh->vertices[i].y / shadeBelow);
    for (core::Color* color : {&mesh->colors[i], &mesh->shades[i]})
      *color = (*color * light).WithAlpha(color->a);
    // `place` is in scaled units and becomes the part's origin. For the lid this is the hinge,
    // around which it then turns.
    mesh->vertices[i] = mesh->vertices[i] * size - place;
  }
  mesh->RecalculateBounds();
  core::SceneObject& part = core::SceneObject::Create(name, &parent);
  part.Add<render::MeshFilter>(std::move(mesh));
  static const auto material = std::make_shared<render::Material>(render::Toon());
  part.Add<render::MeshRenderer>(material);
}

// Places the camera 6.5 m away, with the ground below the bag at 87 % of the picture's height, from the top.
void Film(render::Camera& camera) {
  constexpr float distance = 6.5f, fieldOfView = 30, lookDown = 6, place = 0.874f;
  // The angle from the middle of the picture down to the ground point: 0.874 lies 0.748 of the
  // half height below the middle, or about 11.3 degrees. The tilt of 6 makes it 17.3, which puts
  // the camera about 1.94 m up and 6.2 m back.
  const float below = std::atan((2 * place - 1) * std::tan(fieldOfView / 2 * core::kDegreesToRadians));
  const float angle = lookDown * core::kDegreesToRadians + below;
  camera.fieldOfView = fieldOfView;
  camera.GetTransform().SetLocalPosition({0, distance * std::sin(angle), -distance * std::cos(angle)});
  camera.GetTransform().SetLocalRotation(Quaternion::Euler(lookDown, 0, 0));
}

}  // namespace

BagModel& BagModel::Create(Transform& ground, bags::BagShape shape) {
  core::SceneObject& object = core::SceneObject::Create("Bag", &ground);
  auto& bag = object.Add<BagModel>();
  Transform& root = object.GetTransform();
  const Vector3 hinge = shape.hinge * shape.size;
  AddPart("Body", shape.body, shape.size, root);
  Transform& lid = core::SceneObject::Create("Lid", &root).GetTransform();
  lid.SetLocalPosition(hinge);
  AddPart("Top", shape.lid, shape.size, lid, hinge);
  bag._lid = &lid;
  return bag;
}

BagModel& BagModel::Create(StageView& stage, bags::BagShape shape) {
  Film(stage.Camera());
  return Create(stage.Stage(), std::move(shape));
}

BagModel& BagModel::Create(StageView& stage, const assets::BagAssetsRepository& all,
                           const assets::BagAssetsRepository::Bag& bag) {
  // A bag with its own colours is built as a backpack. Others get the shape for their sprite
  // address, which is empty for a null bag.
  const auto own = bag ? all.GetBagMaterialOverride(bag) : nullptr;
  return Create(stage, own ? bags::MakeBackpack({own->Light, own->Dark, own->Foot, own->Line})
                           : bags::MakeBag(bag ? bag->BagSpriteAddress : ""));
}

// The pose in the built-in film. `progress` goes from 0 to 1 within the section.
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
        // The last factor brings the squash to exactly 1 at the end, where the closed idle section
        // begins.
        squash = 1 - 0.16f * std::exp(-4 * t) * std::cos(14 * t) * (1 - t);
      }
      break;
    }
    case BagSection::ClosedIdle: {  // breathes, and shakes once in a while
      squash = 1 + 0.018f * std::sin(turn * progress * 2);
      // The shake runs from 0.55 to 0.85 of the section. The second sine fades it in and out, so
      // the lean is 0 at both ends and the section can repeat without a jerk.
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
        // The lid swings past its goal, to about 181 degrees at t = 0.28, and then settles near
        // 162.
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

// Follows a smooth curve through the moves, without stopping at any of them.
static BagPose PoseBetween(std::span<const BagFilm::Move> moves, float second) {
  // Needs at least one move, and moves sorted by time. Outside their range the first or last pose
  // holds. The move found is later than `second`, so the span below is above 0 even if two moves
  // share a time.
  const auto after = std::ranges::upper_bound(moves, second, {}, &BagFilm::Move::Seconds);
  if (after == moves.begin()) return moves.front().Pose;
  if (after == moves.end()) return moves.back().Pose;
  const auto before = after - 1, first = before == moves.begin() ? before : before - 1,
             last = after + 1 == moves.end() ? after : after + 1;
  const float span = after->Seconds - before->Seconds, t = (second - before->Seconds) / span;
  const auto blend = [&](float BagPose::*part) {
    const float from = before->Pose.*part, to = after->Pose.*part;
    // The slope at a move is that of the line between its neighbours, so adjoining pieces meet at
    // the same speed. Heights 0, 0, 1, 1 at seconds 0 to 3 give slopes of 0.5 and a height of 0.5
    // at second 1.5.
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
  // Moves count their seconds from the start of their section, not of the film. A section without
  // moves uses the built-in formulas.
  if (!its.Moves.empty()) return PoseBetween(its.Moves, second - its.Start);
  return UsualPose(section, core::Clamp01((second - its.Start) / (its.End - its.Start)));
}

void BagModel::Pose(BagSection section, float progress) { Pose(UsualPose(section, progress)); }

void BagModel::Pose(const BagPose& pose) {
  Transform& root = GetTransform();
  root.SetLocalPosition({0, std::max(0.f, pose.Height), 0});
  root.SetLocalRotation(Quaternion::Euler(0, pose.Turn, pose.Lean));
  // A swing beyond 162 degrees counts as fully open here, while the rotation below still shows it.
  _openness = core::Clamp01(pose.Open / kOpen);
  // Widens the bag as it flattens, to keep its volume: squash 0.64 gives 1.25 across, and 0.64 *
  // 1.25 * 1.25 is 1. The floor of 0.1 keeps the root and the division valid.
  const float squash = std::max(0.1f, pose.Squash), across = 1 / std::sqrt(squash);
  root.SetLocalScale({across, squash, across});
  _lid->SetLocalRotation(Quaternion::Euler(pose.Open * kLidRests / kOpen, 0, 0));
}

core::Vector3 BagModel::Opening() const {
  // Follows the bag's height only; squash, lean and turn don't move this point.
  return GetTransform().LocalPosition() + Vector3::Up * (_lid->LocalPosition().y + 0.03f);
}
float BagModel::HeightAboveGround() const { return GetTransform().LocalPosition().y; }

}  // namespace ui
