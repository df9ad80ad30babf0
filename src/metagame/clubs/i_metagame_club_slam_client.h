#pragma once

namespace metagame {

// What other clients ask of the clubs' slam.
class IMetagameClubSlamClient {
 public:
  virtual ~IMetagameClubSlamClient() = default;

  // Asks how the slam stands, after the player has joined a club or played. Whoever is new to a club has no part
  // in its former slam: its end is no news to him.
  virtual void RefreshCycle(bool markPreviousCycleAsSeen) = 0;
};

}  // namespace metagame
