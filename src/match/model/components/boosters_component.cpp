/*
 * Searches the equipped boosters by id, one after the other, and copies out their ids in the same
 * order.
 */
#include "match/model/components/boosters_component.h"

namespace match {

const PlayerBooster* BoostersComponent::GetPlayerBooster(std::string_view boosterId) const {
  const auto found = std::ranges::find(EquippedBoosters, boosterId, &PlayerBooster::BoosterId);
  // Points into EquippedBoosters, so changing that list can invalidate it. Of duplicates, the
  // first is found.
  return found == EquippedBoosters.end() ? nullptr : &*found;
}

std::vector<std::string> BoostersComponent::GetPlayerBoosterIDs() const {
  std::vector<std::string> ids;
  for (const PlayerBooster& booster : EquippedBoosters) ids.push_back(booster.BoosterId);
  return ids;
}

}  // namespace match
