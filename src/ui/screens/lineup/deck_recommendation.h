#pragma once

#include "engine/core/enumeration.h"
#include "metagame/model/items/deck.h"
#include "ui/framework/client_services.h"

namespace ui {

// MaxPower takes the cards as they are, MaxPowerWithUpgrades as they would be after all upgrades for which
// the player has the copies. TopPlayers recommends nothing, because this program has no data for it.
ENUM(DeckRecommendationStrategyKind, int32_t, MaxPower, MaxPowerWithUpgrades, TopPlayers)

// Finds the best lineup for a champion among the player's cards, by the attributes that matter most for that
// champion. Changes nothing.
class DeckRecommendationEngine {
 public:
  DeckRecommendationEngine(const Services& services, std::string characterId)
      : _services(services), _charItemId(std::move(characterId)) {}

  std::optional<metagame::Deck> GetRecommendation(DeckRecommendationStrategyKind kind) const;

  // Returns the ids of the items to equip, the champion first.
  static std::vector<std::string> GetRecommendedDeckItems(const metagame::Deck& recommended,
                                                          const metagame::Deck& activeDeck);

  static bool IsEquipped(const metagame::Deck& recommended, const metagame::Deck& activeDeck) {
    return GetRecommendedDeckItems(recommended, activeDeck).size() == 1;
  }

  // The upgrades that a recommended deck relies on, and that the player still has to buy.
  struct MissingUpgrades {
    int32_t Count = 0, Coins = 0;
  };
  MissingUpgrades GetMissingUpgrades(const metagame::Deck& recommended) const;

 private:
  using Weights = std::map<std::string, float, std::less<>>;

  metagame::Deck ComputeRecommendation(DeckRecommendationStrategyKind kind, const Weights& weights) const;
  std::pair<std::shared_ptr<metagame::PlayerItemInfo>, float> Score(DeckRecommendationStrategyKind kind,
                                                                    const metagame::Deck& currentDeck,
                                                                    const metagame::PlayerItemInfo& card,
                                                                    const Weights& weights) const;
  bool LacksStamina(const metagame::Deck& deck) const;

  const Services _services;
  const std::string _charItemId;
};

// How strong a recommended deck would be.
int32_t GetRecommendedPower(const Services& services, const metagame::Deck& recommended);

}  // namespace ui
