#pragma once

namespace metagame {

class ITrophyRoadCache {
 public:
  virtual ~ITrophyRoadCache() = default;
  virtual bool IsCharacterTrophiesOnGrandTour(int32_t trophies) const = 0;
};

}  // namespace metagame
