#pragma once

#include "backend/bags.h"

namespace backend::testing {

// Makes a player who has finished the first lessons and has nothing waiting, in bags or elsewhere.
inline void EndLessons(Player& player, const Services& services) {
  player.data.Set("tutorials", json::Parse(R"({"v2_metagame_upgrade_tutorial": {"step": 2},
                                               "v2_metagame_wrapup_tutorial": {"step": 2}})"));
  BagPlaces places(player, services.clock);
  places.Put(0, nullptr);
  places.Save();
}

}  // namespace backend::testing
