#include "ui/screens/gacha/row_prizes.h"

#include "engine/core/shared_random.h"

namespace ui {

using Face = GachaRouletteRowPrizeCustomizer::Face;

static bool RollChance(float percentage) { return core::SharedRandom::Range(0.f, 100.f) < percentage; }

void GachaRouletteRowPrizeCustomizer::SetPrize(const metagame::GachaPrize& prize) {
  _stop = prize;
  _nearMissTriggered = RollChance(_novelty.NearMissPercentage);
  _showNearMissBefore = RollChance(50);
}

// Picks each prize once before any is repeated, and none twice in a row.
Face GachaRouletteRowPrizeCustomizer::PickRandomPrize() {
  if (_pool.empty()) _pool = _novelty.Prizes;
  if (_pool.empty()) return {};
  size_t index = core::SharedRandom::Range(0, static_cast<int32_t>(_pool.size()));
  if (_pool[index].PrizeCode == _lastPicked) index = (index + 1) % _pool.size();
  const metagame::GachaPrize prize = _pool[index];
  _pool.erase(_pool.begin() + static_cast<ptrdiff_t>(index));
  _lastPicked = prize.PrizeCode;
  return prize;
}

Face GachaRouletteRowPrizeCustomizer::Random() {
  _promotionCardDrawn = !_promotionCardDrawn && RollChance(_novelty.PromotionCardPercentage);
  return _promotionCardDrawn ? Face() : PickRandomPrize();
}

Face GachaRouletteRowPrizeCustomizer::Featured() { return _stop ? *_stop : PickRandomPrize(); }

Face GachaRouletteRowPrizeCustomizer::NearMiss(bool beforeFeaturedCard) {
  if (_nearMissTriggered && _showNearMissBefore == beforeFeaturedCard) return {};
  const std::string drawn = _stop && *_stop ? (*_stop)->PrizeCode : "";
  // Enough tries for the rest of this round of prizes and the whole next one.
  for (size_t tries = 2 * _novelty.Prizes.size(); tries > 0; --tries) {
    Face prize = PickRandomPrize();
    if (prize->PrizeCode == drawn || prize->PrizeCode == _lastNearMiss) continue;
    _lastNearMiss = prize->PrizeCode;
    return prize;
  }
  return {};  // the row has no other prize
}

}  // namespace ui
