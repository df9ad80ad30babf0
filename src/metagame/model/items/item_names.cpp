/*
 * Translates rarities and card types to document names and text keys through arrays indexed by the
 * enum's numeric value, so the order of each array has to follow its enum.
 */
#include "metagame/model/items/item_names.h"

namespace metagame {
namespace {

template <size_t N, class E>
std::string_view At(const std::array<std::string_view, N>& names, E value, std::string_view otherwise) {
  // A negative value converts to a huge size_t, so the one comparison with N catches it too.
  const auto index = static_cast<size_t>(value);
  return index < N ? names[index] : otherwise;
}

constexpr std::array<std::string_view, 4> kRarities = {"common", "rare", "epic", "unique"};

}  // namespace

std::string_view MetagameItemRarityExtensions::GetStringId(ItemRarity rarity) {
  return At(kRarities, rarity, "");
}

ItemRarity MetagameItemRarityExtensions::GetRarity(std::string_view stringId) {
  // For an unknown name, find returns the end, so the result is the value 4, one past the last
  // name, which GetStringId turns into an empty text.
  return static_cast<ItemRarity>(std::ranges::find(kRarities, stringId) - kRarities.begin());
}

std::string_view MetagameItemRarityExtensions::GetNameKey(ItemRarity rarity) {
  static constexpr std::array<std::string_view, 4> keys = {"rarity_common_name", "rarity_rare_name",
                                                           "rarity_epic_name", "type_character_string"};
  return At(keys, rarity, "");
}

std::string_view MetagameItemTypeExtension::GetNameKey(ItemType type) {
  static constexpr std::array<std::string_view, 8> keys = {
      "type_character_string", "type_racket_string", "type_shoes_string",   "type_grip_string",
      "type_wristband_string", "type_diet_string",   "type_workout_string", "shop_section_strings_title"};
  return At(keys, type, "Undefined");
}

}  // namespace metagame
