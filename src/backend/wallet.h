#pragma once

#include "backend/players.h"

namespace backend {

// Every change of what players own goes through here: a balance can't go below zero, nothing is paid in part
// and nothing is claimed twice. Who calls saves the player.
class Wallet {
 public:
  explicit Wallet(Player& player) : _player(player) {}

  int64_t Balance(std::string_view currency) const;  // "softCurrency", "hardCurrency", "trophies" and so on
  int64_t Add(std::string_view currency, int64_t amount);  // returns the change; a loss ends at zero
  void Pay(std::string_view currency, int64_t price);      // Refusal when there isn't enough
  bool HasClaimed(std::string_view what) const;
  void Claim(std::string_view what);  // once: Refusal the next time

 private:
  json::Value Section(std::string_view name) const;
  Player& _player;
};

}  // namespace backend
