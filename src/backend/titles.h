#pragma once

#include "backend/players.h"

namespace backend {

struct Services;

// The titles that a player owns, of which they wear one at most. Titles that operators take out of the game
// stay, but nobody sees them until they return.
class Titles {
 public:
  explicit Titles(Player& player) : _player(player) {}

  bool Has(std::string_view id) const;
  void Add(const std::string& id, json::Value title);  // a new one. It is worn at once if there is no other
  bool Wear(std::string_view id);  // false: the player doesn't have it. An empty id takes the title off

 private:
  void Save(const json::Value& titles);

  Player& _player;
};

// Return titles as everybody sees them: as titles.json has them now.
json::Value TitlesOf(const Player& player, const Services& services);
json::Value WornTitle(const Player& player, const Services& services);  // null: none

}  // namespace backend
