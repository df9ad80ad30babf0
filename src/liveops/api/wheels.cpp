#include "liveops/api/wheels.h"

namespace liveops {

GroupedWheelMetadata::GroupedWheelMetadata(WheelGroup group, std::vector<WheelMetadata> wheels)
    : Group(std::make_shared<WheelGroup>(std::move(group))) {
  for (WheelMetadata& wheel : wheels) {
    if (!wheel.IsFree() && !wheel.IsPremium()) continue;
    auto& place = wheel.IsFree() ? FreeWheel : PremiumWheel;
    wheel.Group = Group;
    place = std::make_shared<WheelMetadata>(std::move(wheel));
  }
}

}  // namespace liveops
