#pragma once

#include "backend/players.h"
#include "match/model/player_item.h"
#include "metagame/model/items/deck_rules.h"
#include "metagame/model/items/metagame_boosters_config.h"

namespace backend {

struct Services;

// A player's cards, decks, skins and boosters, as his document has them. Who only reads or equips them uses this
// directly; giving and taking is the Wallet's.
class Inventory : public metagame::InventoryRecord {
 public:
  Inventory(Player& player, const Services& services);

  core::OrderedMap<std::string, metagame::BoosterInfo> boosters;
  json::Value characters;  // their trophies, and who is the star

  metagame::DeckRecord* ActiveDeck();  // null: he has none
  std::vector<match::PlayerItem> Lineup(
      int32_t levelCap);  // of that deck, where cards count so far; 0: no cap
  void Earn(const std::string& itemId, int32_t quantity, int32_t level = 0);  // new characters bring decks
  void EarnSkin(const std::string& skinId);  // worn at once by whom it fits, if he is in the active deck
  void EarnBooster(const std::string& boosterId, int32_t quantity);
  // Of a booster or string that he played with; what is left. None: he has none of it, or it doesn't wear out.
  std::optional<int32_t> UseUp(const std::string& id, int32_t quantity = 1);

  void SetStar(std::string_view characterId);     // his level doesn't cap his other cards
  void PassStar(const std::string& characterId);  // if he has won more than the star ever had

  int32_t SignatureMoveLevel(std::string_view id) const;  // -1: not owned
  // Moves for whose next level the player has enough shards of their own.
  std::set<std::string> UpgradableSignatureMoves() const;

  void Save();

 private:
  metagame::DeckRules Rules() const;

  Player& _player;
  const Services& _services;
};

// Those that operators haven't taken out of the game.
json::Value TitlesOf(const Player& player, const Services& services);
json::Value WornTitle(const Player& player, const Services& services);  // null: none

}  // namespace backend
