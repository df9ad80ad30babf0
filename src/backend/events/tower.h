#pragma once

#include "backend/services.h"
#include "metagame/tower/tower_of_fortune.h"

namespace backend {

// The current tower of fortune, and a player's run in it.
class Tower {
 public:
  Tower(Services& services, Player& player);

  void Check() const;  // gives the player all prizes; throws a core::Error for the first mistake in the rules
  json::Value Status() const;  // of the run
  json::Value Metadata() const;
  int64_t Tickets() const;
  void Save() const { _player.data.Set("towerOfFortune", Status()); }

  void Begin();  // a new run, which has been paid for
  // Ends the run, if there is one, and gives its prizes unless the player loses them. Returns what clients read
  // of these prizes.
  json::Value Finish(bool losesPrizes);
  void PayEntry(int32_t entries) const;
  void PayContinue() const;
  // Returns what this floor's cards hold, the opened card first. The bomb is left out once it was found.
  std::vector<metagame::TowerOfFortuneReward> Deal() const;
  // Returns the three prizes of a floor. Throws a core::Format unless its kind has exactly three.
  std::vector<metagame::TowerOfFortuneReward> Prizes(const metagame::TowerOfFortuneFloor& floor) const;

  metagame::TowerOfFortuneInstance instance;
  metagame::TowerOfFortunePlayerStatus run;

 private:
  std::string ChooseId(const std::string& prize, int32_t amount) const;

  Services& _services;
  Player& _player;
  const json::Value _document;
};

}  // namespace backend
