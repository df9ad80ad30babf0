#pragma once

#include "backend/players.h"
#include "match/model/player_item.h"
#include "metagame/model/items/deck_rules.h"
#include "metagame/model/items/metagame_boosters_config.h"

namespace backend {

struct Services;

// The cards, decks, skins and boosters in a player's document. Use it directly to read or equip them, but
// give and take them through the Wallet.
class Inventory : public metagame::InventoryRecord {
 public:
  Inventory(Player& player, const Services& services);

  core::OrderedMap<std::string, metagame::BoosterInfo> boosters;

  metagame::DeckRecord* ActiveDeck();  // null if no deck is equipped
  std::vector<match::PlayerItem> Lineup(
      int32_t levelCap);  // cards of the active deck, at the levels that count in a match; 0: no cap
  void Earn(const std::string& itemId, int32_t quantity, int32_t level = 0);  // new characters bring decks
  void EarnSkin(const std::string& skinId);  // equipped at once if it fits the active deck's character
  void EarnBooster(const std::string& boosterId, int32_t quantity);
  // Uses up a booster or racket string that the player played with, and returns what is left. Returns nullopt
  // if the player has none, or if it doesn't wear out.
  std::optional<int32_t> UseUp(const std::string& id, int32_t quantity = 1);
  bool IsUnlimited(std::string_view stringId) const;               // true if the string never wears out
  bool HasAtHighestLevel(const metagame::ItemConfig& card) const;  // further copies would be spare

  void SetStar(std::string_view characterId);
  void SetStarIfBest(const std::string& characterId);  // if its highest trophy count exceeds the star's

  int32_t SignatureMoveLevel(std::string_view id) const;  // -1: not owned
  // Returns the moves that the player can take to the next level without wild shards.
  std::set<std::string> UpgradableSignatureMoves() const;

  void Save();

 private:
  metagame::DeckRules Rules() const;
  void GiveSecondForms();
  void AddDecks(const std::string& characterId);

  Player& _player;
  const Services& _services;
};

}  // namespace backend
