#pragma once

#include "match/simulation/net_projection/ground_area.h"

namespace match {

class RudaraCourtProperties;
class WorldConstants;

// Shows how much of a stroke's possible error would end in the net. To find out, it projects the net's top
// onto the ground: Outline() is where flights land that just clear the net and take as long as the stroke.
// Assumes linear drag. All points are relative to the target.
class NetProjection {
 public:
  static constexpr int32_t Samples = 30;  // along the net

  NetProjection(core::Vector3 strokePoint, core::Vector3 target, const core::Rect& inbounds, float timeToLand,
                const WorldConstants& constants, const RudaraCourtProperties& court,
                int32_t samples = Samples);

  // The part of the court that a stroke with this error radius may hit, and what the net blocks of it.
  GroundArea ValidArea(float errorRadius) const;
  GroundArea NetArea(float errorRadius) const;

  const GroundArea::Contour& Outline() const { return _outline; }
  const core::Rect& Inbounds() const { return _inbounds; }

 private:
  std::array<GroundArea::Contour, 2> ValidOutlines(float errorRadius) const;

  GroundArea::Contour _outline;
  core::Rect _inbounds;
  bool _outlineIsPlayable = false;  // true if the outline encloses what the net doesn't block
};

}  // namespace match
