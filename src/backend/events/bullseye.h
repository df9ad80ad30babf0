#pragma once

#include "backend/services.h"
#include "metagame/model/events/bullseye.h"

namespace backend {

struct CalendarEvent;

// How a player stands in the bullseye that runs now. content/metagame/bullseye.json has its prizes and prices.
//
// A run is a match, and those that he has paid for to go on with its points. Its ticket goes with the end of the first one,
// the gems of each other with its own: whatever interrupts a match costs nothing, and nobody saves a ticket by leaving.
class Bullseye {
 public:
  Bullseye(Services& services, Player& player);

  void Check() const;            // core::Error: its prizes or prices have a mistake
  json::Value Describe() const;  // as clients read it

  // A match to be played on a match server. Refusal for who may not, or can't pay for it.
  struct Match {
    std::string id;
    std::vector<int32_t> extraRounds;  // by their numbers; none: all, from the start
    int32_t score = 0, roundStart = 0;
    double premiumMultiplier = 1;
    bool IsContinue() const { return !extraRounds.empty(); }
  };
  std::string OpenMatch() const;  // the one that he was last given, if it hasn't ended
  Match Start();
  Match Continue(int32_t extraRounds);
  json::Value Update() const;  // what a new match changes for clients

  struct End {
    int32_t score = 0, rewardIndex = -1;
    std::array<int32_t, 2> costs{};  // of one round more, and of two
  };
  End EndMatch(const std::string& matchId, int32_t score);

  json::Value Claim();  // the best prize of his last run, or of one before: as an opened bag

 private:
  int64_t Tickets() const;
  void CheckPlace() const;
  bool PlaysExtraRounds() const;  // he goes on with his last run right now
  json::Value Continues() const;
  int32_t Cost(int32_t extraRounds) const;  // of going on with the last run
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
