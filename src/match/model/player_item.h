/*
 * Describes an item by id, level and kind.
 */
#pragma once

#include "match/model/item_type.h"

namespace match {

struct PlayerItem {
  std::string Id;
  int32_t Level = 0;
  ItemType Type = ItemType::CHARACTER;
};

}  // namespace match
