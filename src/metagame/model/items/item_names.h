#pragma once

#include "metagame/model/items/metagame_item_info.h"

namespace metagame {

struct MetagameItemRarityExtensions {
  // In documents: "common", "rare", "epic", "unique". Empty for UNKNOWN, which any other text gives.
  static std::string_view GetStringId(ItemRarity rarity);
  static ItemRarity GetRarity(std::string_view stringId);

  static std::string_view GetNameKey(ItemRarity rarity);  // of its text; empty for UNKNOWN
};

struct MetagameItemTypeExtension {
  static std::string_view GetNameKey(ItemType type);
};

}  // namespace metagame
