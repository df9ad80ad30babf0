#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"
#include "match/simulation/config/court_sides.h"

namespace presentation {

// Points on the ground that the picture should hold, seen from the camera's end of the court.
struct CourtInterestPoints {
  core::Vector3 LeftBottom, RightBottom, RightTop, LeftTop;
};

class RudaraCourtInterestPointsFactory {
 public:
  const CourtInterestPoints& GetRallyInterestPoints(match::HalfCourtSide half) const {
    return _rally[size_t(half)];
  }
  const CourtInterestPoints& GetServingInterestPoints(match::CourtSide side,
                                                      match::HalfCourtSide half) const {
    return _serving[size_t(half)][size_t(side)];
  }

  RudaraCourtInterestPointsFactory();

 private:
  std::array<CourtInterestPoints, 2> _rally;                   // by half
  std::array<std::array<CourtInterestPoints, 2>, 2> _serving;  // by half, then by side
};

// The four points as scene objects, for target groups.
class CourtInterestPointsHolder : public core::Behaviour {
 public:
  static CourtInterestPointsHolder& Create(std::string name, core::Transform& parent,
                                           const CourtInterestPoints& points);
  void UpdatePositions(const CourtInterestPoints& points);

  core::Ref<core::Transform> LeftBottom, RightBottom, RightTop, LeftTop;
};

}  // namespace presentation
