#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

class MetagameBoostersConfig;

ENUM(WidgetFreeRewardKind, int32_t, Unknown, Wildcards, Bag)

// The reward for a video in the main menu's widget.
struct WidgetFreeRewardPrizeDesc {
  WidgetFreeRewardKind Kind = WidgetFreeRewardKind::Unknown;
  std::string Id;
  int32_t Quantity = 0;

  bool IsValid() const { return Kind != WidgetFreeRewardKind::Unknown && !Id.empty() && Quantity > 0; }

  // For analytics.
  std::string_view LootType() const { return core::Name(Kind); }
  std::string_view LootId(const MetagameBoostersConfig& boosters) const;  // for wildcards their type's name
};

}  // namespace metagame
