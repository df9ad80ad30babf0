#pragma once

#include "backend/events/grand_tour.h"
#include "backend/player_index.h"

namespace backend {

// At the end of a grand tour's season players lose trophies, most of them with their next request. Absent players
// would lead all rankings until they return, so this ends the season for them, a few at a time. It goes
// through the players once for each season, after each start of the back end, which may have been down, and
// whenever the tour is switched on again. While the tour is off, it does nothing.
class SeasonEnd {
 public:
  SeasonEnd(Services& services, std::function<bool(const std::string& playerId)> isConnected);

  void Update();  // call once a second
  // Ends the season for a player when a connection has left their account. No-op while others are there, or
  // if the id is empty.
  void End(const std::string& playerId);

 private:
  void End(const std::string& playerId, const GrandTourSeason& season);

  Services& _services;
  const std::function<bool(const std::string& playerId)> _isConnected;
  std::optional<int64_t> _season;
  std::optional<PlayerIndex::Place> _reached;  // the last place that was reached; null: all are done
};

}  // namespace backend
