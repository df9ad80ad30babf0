#pragma once

#include "engine/core/enumeration.h"
#include "metagame/model/items/deck.h"
#include "ui/framework/client_services.h"

namespace ui {

// With the cards as they are, or upgraded as far as the player's copies lead. What the best players have is nothing
// that this program knows.
ENUM(DeckRecommendationStrategyKind, int32_t, MaxPower, MaxPowerWithUpgrades, TopPlayers)

// The best lineup that the player could give a champion, by what matters to that one. It only proposes.
class DeckRecommendationEngine {
 public:
  DeckRecommendationEngine(const Services& services, std::string characterId)
      : _services(services), _charItemId(std::move(characterId)) {}

  std::optional<metagame::Deck> GetRecommendation(DeckRecommendationStrategyKind kind) const;

  // What has to be equipped to get there, the champion first.
  static std::vector<std::string> GetRecommendedDeckItems(const metagame::Deck& recommended,
                                                          const metagame::Deck& activeDeck);

  static bool IsWorn(const metagame::Deck& recommended, const metagame::Deck& activeDeck) {
    return GetRecommendedDeckItems(recommended, activeDeck).size() == 1;
  }

  // What the player still has to upgrade for a deck to be as good as that.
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
