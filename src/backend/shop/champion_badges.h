#pragma once

#include "backend/services.h"
#include "metagame/model/shop/player_champion_badge.h"

namespace backend {

// Events in which matches bring more gems, by the rule "champion_badge" in event_calendar.json.
json::Value ChampionBadgeEvents(const Services& services);

// The gems that matches gather in a player's champion badge. Clients calculate them, too.
class ChampionBadges {
 public:
  ChampionBadges(Services& services, Player& player);

  json::Value Answer() const;  // null: the player has none
  void Fill(int32_t points);   // call after a match, with the player's points
  void UseLastChance();        // call when the player was offered an expired badge once more
  // Gives the badge's gems, and begins the next level. `sku` is the product that was paid for, empty if free.
  void Claim(const std::string& sku);

 private:
  const metagame::MetagameChampionBadgeConfig& Config() const;
  bool HasRefusedForGood() const;
  void Save();

  Services& _services;
  Player& _player;
  std::optional<metagame::PlayerChampionBadge> _badge;
  std::optional<metagame::PlayerChampionBadge> _offered;  // the previous badge, whose order may still arrive
};

}  // namespace backend
