/*
 * Decides what a virtual camera keeps in the picture. Each camera gets two groups of weighted
 * targets: one with both players and the court points, which it looks at, and one without the
 * local player, for the centralizer. Setup creates both groups, and players and points are then
 * handed on to them.
 */
#include "presentation/camera/camera_target_groups.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/render/rig/virtual_camera.h"
#include "presentation/camera/camera_extensions.h"
#include "presentation/camera/court_interest_points.h"

namespace presentation {

WholeCourtInterestTargetGroup::WholeCourtInterestTargetGroup() {
  // The entries stand in the order of Slot, so a change to one needs the same change to the other.
  // The two bottom points get 0.6 where the top ones get 1, and so pull less.
  targets = {{nullptr, 1.5f, 0.5f}, {nullptr, 1.5f}, {nullptr, 1},
             {nullptr, 1},          {nullptr, 0.6f}, {nullptr, 0.6f}};
}

void WholeCourtInterestTargetGroup::SetCourtInterestPoints(const CourtInterestPointsHolder& points) {
  // The group refers to the holder's transforms, so it follows when the holder moves its points.
  targets[RightTop].target = points.RightTop;
  targets[LeftTop].target = points.LeftTop;
  targets[LeftBottom].target = points.LeftBottom;
  targets[RightBottom].target = points.RightBottom;
}

std::string WholeCourtInterestTargetGroup::ToString() const {
  if (IsEmpty()) return "targets not set!";
  static constexpr std::pair<Slot, std::string_view> order[] = {
      {Player, "player"},    {Opponent, "opponent"},        {RightTop, "right top"},
      {LeftTop, "left top"}, {RightBottom, "right bottom"}, {LeftBottom, "left bottom"}};
  std::string text;
  // The names go with slots and not with positions in the list, as this order differs from the
  // enum's.
  for (const auto& [slot, name] : order) {
    const Target& target = targets[slot];
    if (!text.empty()) text += " / ";
    text += std::string(name) + ": " + (target.target ? target.target->GetObject().name : "null") +
            core::FormatPositional(", w:{0}, r:{1}", {target.weight, target.radius});
  }
  return text;
}

OppositeCourtInterestTargetGroup::OppositeCourtInterestTargetGroup() {
  // Only the opponent has a value of its own. The four court points keep the defaults of Target.
  targets = {{nullptr, 1.5f}, {}, {}, {}, {}};
}

void OppositeCourtInterestTargetGroup::SetCourtInterestPoints(const CourtInterestPointsHolder& points) {
  targets[RightTop].target = points.RightTop;
  targets[LeftTop].target = points.LeftTop;
  targets[LeftBottom].target = points.LeftBottom;
  targets[RightBottom].target = points.RightBottom;
}

void VirtualCameraTargetGroup::Setup(render::VirtualCamera& camera,
                                     GameplayCameraFollowCentralizer* centralizer, core::Transform& parent) {
  const std::string& name = camera.GetObject().name;
  _wholeGroup =
      &core::SceneObject::Create(name + "_whole target group", &parent).Add<WholeCourtInterestTargetGroup>();
  _opposingGroup = &core::SceneObject::Create(name + "_opposing target group", &parent)
                        .Add<OppositeCourtInterestTargetGroup>();
  // The camera looks at the whole group only. The opposing group is created even without a
  // centralizer, because the methods below fill both without a check.
  camera.lookAt = &_wholeGroup->GetTransform();
  if (centralizer) centralizer->SetLookAt(*_opposingGroup);
}

void VirtualCameraTargetGroup::AddOpponent(core::Transform& opponent) {
  _wholeGroup->SetOpponentTransform(opponent);
  _opposingGroup->SetOpponentTransform(opponent);
}

void VirtualCameraTargetGroup::AddCourtInterestPoints(const CourtInterestPointsHolder& points) {
  _wholeGroup->SetCourtInterestPoints(points);
  _opposingGroup->SetCourtInterestPoints(points);
}

}  // namespace presentation
