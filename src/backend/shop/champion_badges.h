#pragma once

#include "backend/services.h"
#include "metagame/model/shop/player_champion_badge.h"

namespace backend {

// The gems that matches gather for a player in his champion badge. Clients count along.
class ChampionBadges {
 public:
  ChampionBadges(Services& services, Player& player);

  json::Value Answer() const;  // null: he has none
  std::string Sku() const;     // as what its gems are sold now; empty: they are free, or there are none
  void Fill(int32_t points);   // by a match
  void UseLastChance();        // it has expired, and he is asked once more
  void Claim(bool hasPaid);    // its gems are his, and the next level begins

 private:
  const metagame::MetagameChampionBadgeConfig& Config() const;
  bool HasRefusedForGood() const;
  void Save();

  Services& _services;
  Player& _player;
  std::optional<metagame::PlayerChampionBadge> _badge;
};

}  // namespace backend
