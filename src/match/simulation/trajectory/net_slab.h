#pragma once

#include "match/simulation/trajectory/net_collider.h"

namespace match {

// A net of even thickness with a rounded top. It rises in straight lines from its centre to both ends. Client
// and server compute contacts from it, so that neither needs a physics scene.
class NetSlab final : public INetCollider {
 public:
  NetSlab(float centerHeight, float endHeight, float endX, float thickness);

  std::optional<NetHit> SphereCast(core::Vector3 origin, float radius, core::Vector3 direction,
                                   float maxDistance) const override;

 private:
  bool Covers(core::Vector3 point) const;  // seen along z
  core::Vector3 ClosestPoint(core::Vector3 point) const;

  // The net is everything within half its thickness of a sheet in the plane z = 0.
  float _centerHeight, _endHeight, _endX, _halfThickness;
  std::array<core::Vector3, 5> _edge;  // of the sheet, from the ground over the top to the ground
};

}  // namespace match
