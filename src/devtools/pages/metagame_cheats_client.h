#pragma once

#include "engine/core/task.h"

namespace metagame {
struct MetagameBagPrize;
}

namespace devtools {

// What developers would change in a player's account. No back end supports this yet: nothing is sent, and the
// tasks never end. Callers must limit how long they wait.
class MetagameCheatsClient {
 public:
  int64_t GetCoins() const { return 0; }
  int64_t GetGems() const { return 0; }
  int32_t GetWins() const { return 0; }
  int32_t GetLosses() const { return 0; }
  int32_t GetQueueSize() const { return 0; }  // requests that wait to be sent

  // Asks for a cheat by its name, such as "UnlockNextTour". Only logs that nothing has changed, which the
  // menu shows.
  void Ask(std::string_view cheat) const;

  enum class Bag : uint8_t { Free, Victory, Match };
  core::Task<metagame::MetagameBagPrize> OpenImmediateChest(Bag bag, const std::string& tourId) const;
  core::Task<> ChangeLeague(const std::string& leagueId) const;
};

}  // namespace devtools
