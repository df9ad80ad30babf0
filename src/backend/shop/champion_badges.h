#pragma once

#include "backend/services.h"
#include "metagame/model/shop/player_champion_badge.h"

namespace backend {

// When matches bring more of these gems, as clients read it: the rule "champion_badge" in event_calendar.json.
json::Value ChampionBadgeEvents(const Services& services);

// The gems that matches gather for a player in his champion badge. Clients count along.
class ChampionBadges {
 public:
  ChampionBadges(Services& services, Player& player);

  json::Value Answer() const;  // null: he has none
  void Fill(int32_t points);   // by a match
  void UseLastChance();        // it has expired, and he is asked once more
  // Its gems are his, and the next level begins. He has paid for this product; empty: for nothing.
  void Claim(const std::string& sku);

 private:
  const metagame::MetagameChampionBadgeConfig& Config() const;
  bool HasRefusedForGood() const;
  void Save();

  Services& _services;
  Player& _player;
  std::optional<metagame::PlayerChampionBadge> _badge;
  std::optional<metagame::PlayerChampionBadge>
      _offered;  // the one before, while his payment may be on its way
};

}  // namespace backend
