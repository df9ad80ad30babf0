#pragma once

namespace metagame {

// What other clients need of the club slam.
class IMetagameClubSlamClient {
 public:
  virtual ~IMetagameClubSlamClient() = default;

  // Asks the back end for the current state of the slam. Call it when the player has joined a club or played.
  // Set `markPreviousCycleAsSeen` for new members: they had no part in the club's previous cycle, so they
  // needn't be told of its end.
  virtual void RefreshCycle(bool markPreviousCycleAsSeen) = 0;
};

}  // namespace metagame
