#pragma once

#include "backend/services.h"
#include "metagame/tower/tower_of_fortune.h"

namespace backend {

// The tower of fortune that stands now, and a player's run in it.
class Tower {
 public:
  Tower(Services& services, Player& player);

  json::Value Status() const;  // of the run
  json::Value Metadata() const;
  void Save() const { _player.data.Set("towerOfFortune", Status()); }

  void Begin();  // a new run, which has been paid for
  void PayEntry(int32_t entries) const;
  void PayContinue() const;
  // What this floor's cards hold, the opened one first. Once the bomb is out, there is one less.
  std::vector<metagame::TowerOfFortuneReward> Deal() const;
  // The prizes of a kind of floor, as they would be on a floor. They are an error unless they are three.
  std::vector<metagame::TowerOfFortuneReward> Prizes(const metagame::TowerOfFortuneFloor& floor) const;

  metagame::TowerOfFortuneInstance instance;
  metagame::TowerOfFortunePlayerStatus run;

 private:
  int64_t Tickets() const;
  std::string ChooseId(const std::string& prize, int32_t amount) const;

  Services& _services;
  Player& _player;
  const json::Value _document;
};

}  // namespace backend
