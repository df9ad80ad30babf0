/*
 * Supplies the four ground points that the camera should keep in view, for either half and for
 * rallies and serves. The factory writes the points down for one half and gets the other by
 * turning them round the middle of the court. The holder gives them transforms in the scene, which
 * target groups can refer to.
 */
#include "presentation/camera/court_interest_points.h"

#include "assets/procedural/court.h"
#include "engine/core/scene_object.h"

namespace presentation {

using core::Vector3;

namespace {

constexpr float kSide = assets::SinglesHalfWidth, kServiceLine = assets::ServiceLine;

// Returns the corresponding point for a player on the other half.
Vector3 Turned(Vector3 point) { return {-point.x, point.y, -point.z}; }

// The corners keep their names, because left and right turn with the viewer: RightBottom at (2, 0,
// -16) becomes (-2, 0, 16).
CourtInterestPoints Turned(const CourtInterestPoints& points) {
  return {Turned(points.LeftBottom), Turned(points.RightBottom), Turned(points.RightTop),
          Turned(points.LeftTop)};
}

}  // namespace

RudaraCourtInterestPointsFactory::RudaraCourtInterestPointsFactory() {
  const CourtInterestPoints rally{
      {-2, 0, -16}, {2, 0, -16}, {kSide, 0, kServiceLine}, {-kSide, 0, kServiceLine}};
  _rally = {rally, Turned(rally)};
  // The serving view leaves the opponent out, so the camera would come nearer. Farther points keep it where
  // it is in a rally.
  const CourtInterestPoints serving{{-2, 0, -16}, {2, 0, -16}, {kSide, 0, 16.6f}, {-kSide, 0, 16.6f}};
  // Both serving sides get the same points, so at present only the half makes a difference.
  _serving[0].fill(serving);
  _serving[1].fill(Turned(serving));
}

CourtInterestPointsHolder& CourtInterestPointsHolder::Create(std::string name, core::Transform& parent,
                                                             const CourtInterestPoints& points) {
  auto& holder = core::SceneObject::Create(std::move(name), &parent).Add<CourtInterestPointsHolder>();
  const auto make = [&](const char* corner) {
    return &core::SceneObject::Create(corner, &holder.GetTransform()).GetTransform();
  };
  holder.LeftBottom = make("LeftBottom");
  holder.RightBottom = make("RightBottom");
  holder.RightTop = make("RightTop");
  holder.LeftTop = make("LeftTop");
  holder.UpdatePositions(points);
  return holder;
}

// Moves the existing objects and doesn't replace them, so groups that refer to them stay valid.
void CourtInterestPointsHolder::UpdatePositions(const CourtInterestPoints& points) {
  LeftBottom->SetPosition(points.LeftBottom);
  RightBottom->SetPosition(points.RightBottom);
  RightTop->SetPosition(points.RightTop);
  LeftTop->SetPosition(points.LeftTop);
}

}  // namespace presentation
