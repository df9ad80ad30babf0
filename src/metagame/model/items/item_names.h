#pragma once

#include "metagame/model/items/metagame_item_info.h"

namespace metagame {

struct MetagameItemRarityExtensions {
  // Rarities are named "common", "rare", "epic" and "unique" in documents. Any other text gives UNKNOWN,
  // whose name is empty.
  static std::string_view GetStringId(ItemRarity rarity);
  static ItemRarity GetRarity(std::string_view stringId);

  static std::string_view GetNameKey(ItemRarity rarity);  // empty for UNKNOWN
};

struct MetagameItemTypeExtension {
  static std::string_view GetNameKey(ItemType type);
};

}  // namespace metagame
