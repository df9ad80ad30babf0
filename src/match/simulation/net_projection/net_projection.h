#pragma once

#include "match/simulation/net_projection/ground_area.h"

namespace match {

class RudaraCourtProperties;
class WorldConstants;

// How much of a stroke's possible error would end in the net: on the ground around the target, the targets of
// flights that take the same time to land and touch the net's top. Flights are those of linear drag. All
// points are relative to the target.
class NetProjection {
 public:
  static constexpr int32_t Samples = 30;  // along the net

  NetProjection(core::Vector3 strokePoint, core::Vector3 target, const core::Rect& inbounds, float timeToLand,
                const WorldConstants& constants, const RudaraCourtProperties& court,
                int32_t samples = Samples);

  // What an error of this radius may still hit of the court, and the part of it that the net keeps away.
  GroundArea ValidArea(float errorRadius) const;
  GroundArea NetArea(float errorRadius) const;

  const GroundArea::Contour& Outline() const { return _outline; }
  const core::Rect& Inbounds() const { return _inbounds; }

 private:
  std::array<GroundArea::Contour, 2> ValidOutlines(float errorRadius) const;

  GroundArea::Contour _outline;
  core::Rect _inbounds;
  bool _netOutside = false;  // the outline holds the good targets instead
};

}  // namespace match
