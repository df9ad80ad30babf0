#include "metagame/model/items/metagame_item_info.h"

namespace metagame {

int32_t MetagameItemInfo::UnlockTourNumber() const {
  constexpr size_t kPrefix = 4;  // "Tour"
  int32_t number = 0;
  if (UnlockTourId.size() <= kPrefix) return 0;
  const char* const end = UnlockTourId.data() + UnlockTourId.size();
  const auto [rest, error] = std::from_chars(UnlockTourId.data() + kPrefix, end, number);
  return error == std::errc() && rest == end ? number : 0;
}

MetagameItemUpgradeInfo MetagameItemInfo::GetMetagameItemUpgradeInfo(int32_t level) const {
  return IsMaxLevel(level) ? MetagameItemUpgradeInfo() : Upgrades[std::max(level, 0)];
}

int32_t MetagameItemInfo::GetCopiesForNextLevel(int32_t level) const {
  return IsMaxLevel(level) ? -1 : Upgrades[std::max(level, 0)].Quantity;
}

bool MetagameItemInfo::IsUpgradeAvailable(int32_t level, int32_t copiesOwned) const {
  return !IsMaxLevel(level) && copiesOwned >= GetCopiesForNextLevel(level);
}

int32_t MetagameItemInfo::GetCurrentMaxUpgradableLevel(int32_t level, int32_t copiesOwned) const {
  while (IsUpgradeAvailable(level, copiesOwned)) copiesOwned -= Upgrades.at(level++).Quantity;
  return level;
}

}  // namespace metagame
