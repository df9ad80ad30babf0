#pragma once

#include "match/simulation/receive/receive_data.h"

namespace match {

// Shows developers what a receiver could choose from. The data is good until the next search.
class IReceiveHeatmapDrawer {
 public:
  virtual ~IReceiveHeatmapDrawer() = default;
  virtual void Draw(core::Vector3 receivePosition, std::span<const BallPositionData> balls,
                    std::span<const ScoreData> scores) = 0;
};

}  // namespace match
