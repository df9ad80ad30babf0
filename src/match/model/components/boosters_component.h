#pragma once

#include "match/model/player_booster.h"

namespace match {

struct BoostersComponent {
  int32_t OwnerId = 0;
  std::vector<PlayerBooster> EquippedBoosters;

  const PlayerBooster* GetPlayerBooster(std::string_view boosterId) const;  // null when it isn't equipped
  std::vector<std::string> GetPlayerBoosterIDs() const;

  // The first booster of a type. `typeOf` gives an id's type, and fails for an id it doesn't know.
  template <class Type, class TypeOf>
  PlayerBooster* GetPlayerBoosterByType(Type type, const TypeOf& typeOf) {
    const auto found = std::ranges::find_if(
        EquippedBoosters, [&](const PlayerBooster& booster) { return typeOf(booster.BoosterId) == type; });
    return found == EquippedBoosters.end() ? nullptr : &*found;
  }
};

}  // namespace match
