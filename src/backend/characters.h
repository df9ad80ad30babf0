#pragma once

#include "backend/players.h"

namespace backend {

// A player's characters: {"id", "trophies", "maxTrophies", "star", "earnedAt", "preferredFormId"}, each under the
// id of its first form. The star is the one character whose level doesn't cap the other cards of its decks.
class Characters {
 public:
  explicit Characters(Player& player) : _player(player) {}

  static json::Value Of(const Player& player);                                   // all of them, by id
  json::Value operator[](std::string_view id) const { return Of(_player)[id]; }  // null: not the player's
  bool IsStar(std::string_view id) const { return (*this)[id]["star"] == json::Value(true); }

  void Earn(const std::string& id, int64_t now);  // does nothing if the player has the character
  void SetStar(std::string_view id);              // nobody else is the star any more
  void SetPreferredForm(const std::string& id, const std::string& form);
  int64_t AddTrophies(const std::string& id, int64_t trophies);  // returns the change; a loss ends at zero
  int64_t CapTrophies(
      int64_t most);  // takes from each what exceeds `most`. Returns how many they lose together

 private:
  json::Value FindOrMake(std::string_view id) const;
  void Save(const json::Value& characters);

  Player& _player;
};

}  // namespace backend
