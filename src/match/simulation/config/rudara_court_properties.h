#pragma once

#include "engine/core/rect.h"
#include "match/simulation/config/court_sides.h"

namespace match {

class ContentReader;

// The court's geometry, in metres on the ground plane; a rectangle's y is the world's z. Never changes after
// loading.
class RudaraCourtProperties {
 public:
  // What belongs to one half. The other half is the same, turned by 180 degrees.
  struct Half {
    core::Rect RallyInbounds;  // where a rally stroke of the team on this half must land: on the other half
    core::Rect RallyWalkArea, NoMansLand, CompleteServeArea, RightArea, LeftArea;
    std::vector<core::Rect> OuterLines, InnerLines;
    core::Vector3 TPosition, CenterBack;
    // By CourtSide.
    std::array<core::Rect, 2> ServeInbounds;  // on the other half, as above
    std::array<core::Rect, 2> ServerWalkArea, ReceiverWalkArea;
    std::array<core::Vector3, 2> ServePosition, ReceivePosition;
  };

  static std::shared_ptr<const RudaraCourtProperties> Load(const ContentReader& in);

  const core::Rect& SinglesCourtRect() const { return _singlesCourtRect; }
  const core::Rect& DoublesCourtRect() const { return _doublesCourtRect; }
  const core::Rect& CourtLimitsRect() const { return _courtLimitRect; }
  const std::vector<core::Rect>& DangerRects() const { return _dangerRects; }
  float FootballGoalSize() const { return _footballGoalSize; }
  float FootballGoalHeight() const { return _footballGoalHeight; }
  float FootballGoalOffset() const { return _footballGoalOffset; }

  core::Vector3 PositiveTPosition() const { return On(HalfCourtSide::Positive).TPosition; }
  core::Vector3 NegativeTPosition() const { return On(HalfCourtSide::Negative).TPosition; }
  core::Vector3 PositiveCenterBack() const { return On(HalfCourtSide::Positive).CenterBack; }
  core::Vector3 NegativeCenterBack() const { return On(HalfCourtSide::Negative).CenterBack; }

  const core::Rect& GetRallyInboundsRect(HalfCourtSide half) const { return On(half).RallyInbounds; }
  const core::Rect& GetRallyWalkArea(HalfCourtSide half) const { return On(half).RallyWalkArea; }
  const core::Rect& GetNoMansLandSide(HalfCourtSide half) const { return On(half).NoMansLand; }
  const core::Rect& GetCompleteServeArea(HalfCourtSide half) const { return On(half).CompleteServeArea; }
  const core::Rect& GetRightSide(HalfCourtSide half) const { return On(half).RightArea; }
  const core::Rect& GetLeftSide(HalfCourtSide half) const { return On(half).LeftArea; }
  const std::vector<core::Rect>& GetOuterLines(HalfCourtSide half) const { return On(half).OuterLines; }
  const std::vector<core::Rect>& GetInnerLines(HalfCourtSide half) const { return On(half).InnerLines; }

  const core::Rect& GetServiceInboundsRect(CourtSide side, HalfCourtSide half) const {
    return On(half).ServeInbounds[Index(side)];
  }
  const core::Rect& GetServerWalkArea(CourtSide side, HalfCourtSide half) const {
    return On(half).ServerWalkArea[Index(side)];
  }
  const core::Rect& GetServiceReceiverWalkArea(CourtSide side, HalfCourtSide half) const {
    return On(half).ReceiverWalkArea[Index(side)];
  }
  core::Vector3 GetServePosition(CourtSide side, HalfCourtSide half) const {
    return On(half).ServePosition[Index(side)];
  }
  core::Vector3 GetServeReceivePosition(CourtSide side, HalfCourtSide half) const {
    return On(half).ReceivePosition[Index(side)];
  }

  // Points on top of the net: x is where along it, y its height. The ad end lies at the smaller x.
  core::Vector3 GetNetCenterPoint() const { return _netCenterHeight; }
  core::Vector3 GetNetAdPoint() const { return _netAdHeight; }
  core::Vector3 GetNetDeucePoint() const { return _netDeuceHeight; }
  core::Vector3 GetVisibleNetMeshAdPoint() const { return _netVisibleMeshAdHeight; }
  core::Vector3 GetVisibleNetMeshDeucePoint() const { return _netVisibleMeshDeuceHeight; }

  // The net's height at x. Beside the net, these return 0, `outOfBoundsHeight` and the height at the net's
  // end, in this order.
  float GetNetHeight(float x) const { return GetNetHeight(x, 0); }
  float GetNetHeight(float x, float outOfBoundsHeight) const;
  float GetExpandedNetHeight(float x) const { return GetNetHeight(x, _netDeuceHeight.y); }

  // Rectangles in the net's upright plane.
  core::Rect GetPhysicsNetBounds() const;
  core::Rect GetVisibleNetBounds() const;

 private:
  static size_t Index(CourtSide side) { return side == CourtSide::DeuceCourt ? 1 : 0; }
  const Half& On(HalfCourtSide half) const { return half == HalfCourtSide::Positive ? _positive : _negative; }

  core::Rect _singlesCourtRect, _doublesCourtRect, _courtLimitRect;
  std::vector<core::Rect> _dangerRects;
  Half _negative, _positive;
  core::Vector3 _netCenterHeight, _netAdHeight, _netDeuceHeight, _netVisibleMeshAdHeight,
      _netVisibleMeshDeuceHeight;
  float _footballGoalSize = 0, _footballGoalHeight = 0, _footballGoalOffset = 0;
};

}  // namespace match
