#pragma once

#include "ui/screens/gacha/roulette_draw.h"

namespace ui {

// Decides what the cards of a spinning row show: the tier's prizes in turn and, now and then, the arrow to
// the next tier. The row stops at the drawn prize, perhaps with an arrow beside it that was just missed.
class GachaRouletteRowPrizeCustomizer {
 public:
  using Face = std::optional<metagame::GachaPrize>;  // none: the arrow

  explicit GachaRouletteRowPrizeCustomizer(RouletteRowContent novelty) : _novelty(std::move(novelty)) {}

  void SetPromotion() { _stop = Face(); }
  void SetPrize(const metagame::GachaPrize& prize);

  Face Random();
  Face Featured();  // the card on which the row stops
  Face NearMiss(bool beforeFeaturedCard);

 private:
  Face PickRandomPrize();

  const RouletteRowContent _novelty;
  std::vector<metagame::GachaPrize> _pool;  // prizes to show before any of them is repeated
  std::optional<Face> _stop;
  std::string _lastPicked, _lastNearMiss;  // codes of prizes
  bool _promotionCardDrawn = false, _nearMissTriggered = false, _showNearMissBefore = false;
};

}  // namespace ui
