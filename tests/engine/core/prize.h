#pragma once

#include "engine/core/enumeration.h"

// A record whose header doesn't include JSON.
namespace shop {
ENUM(PrizeKind, int32_t, Coins, Gems = 1 << 2, Card)

struct Prize {
  int32_t ItemId = 0;
  PrizeKind Kind = PrizeKind::Coins;
};
}  // namespace shop
