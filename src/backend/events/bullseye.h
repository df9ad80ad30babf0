#pragma once

#include "backend/services.h"
#include "metagame/model/events/bullseye.h"

namespace backend {

struct CalendarEvent;

// How a player stands in the running bullseye event. content/metagame/bullseye.json has its prizes and
// prices.
//
// A run is a match, plus any further matches that the player pays for to go on with its points. The ticket is
// taken at the end of the first match, the gems for each further match at its end. So a match that the server
// cancels costs nothing. One that the player leaves is paid for, because it ends without them.
class Bullseye {
 public:
  Bullseye(Services& services, Player& player);

  void Check() const;            // throws a core::Error for a mistake in prizes or prices
  json::Value Describe() const;  // as clients read it

  // A match to be played on a match server. Start and Continue throw a Refusal if the player may not play it.
  struct Match {
    std::string id;
    std::vector<int32_t> extraRounds;  // numbers of the rounds to add; empty: a new run's match
    int32_t score = 0, roundStart = 0;
    double premiumMultiplier = 1;
    bool IsContinue() const { return !extraRounds.empty(); }
  };
  std::string OpenMatchId() const;  // id of the last match begun; empty if it has ended
  Match Start();
  Match Continue(int32_t extraRounds);
  json::Value Update() const;  // the part of Describe that each match changes

  struct End {
    int32_t score = 0, rewardIndex = -1;
    std::array<int32_t, 2> costs{};  // gems for one more round, and for two
  };
  End EndMatch(const std::string& matchId, int32_t score);

  json::Value Claim();  // ends the run; gives the latest unclaimed prize, as an opened bag

 private:
  int64_t Tickets() const;
  void CheckMayPlay() const;
  bool PlaysExtraRounds() const;  // whether the open match continues the last run
  json::Value Continues() const;
  int32_t Cost(int32_t extraRounds) const;  // gems for continuing the last run
  int32_t RewardIndex(int32_t score) const;
  Match Open(Match match);
  void EndRun();
  void Save();

  Services& _services;
  Player& _player;
  const json::Value _rules;
  json::Value _state;
};

}  // namespace backend
