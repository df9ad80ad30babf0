#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

ENUM(WidgetFreeRewardKind, int32_t, Unknown, Wildcards, Bag)

// What the menu's own widget gives for a video.
struct WidgetFreeRewardPrizeDesc {
  WidgetFreeRewardKind Kind = WidgetFreeRewardKind::Unknown;
  std::string Id;
  int32_t Quantity = 0;

  bool IsValid() const { return Kind != WidgetFreeRewardKind::Unknown && !Id.empty() && Quantity > 0; }
};

}  // namespace metagame
