#pragma once

#include "metagame/model/events/gacha.h"

namespace configuration {
struct GachaRouletteNoveltyConfiguration;
}
namespace metagame {
class IPlayerTokensCache;
}

namespace ui {

// What one of the roulette's rows shows as it spins. There is a row for each tier of prizes, the lowest
// first.
struct RouletteRowContent {
  std::vector<metagame::GachaPrize> Prizes;
  float NearMissPercentage = 0, PromotionCardPercentage = 0;
};
inline constexpr int32_t kRouletteRows = 3;
using GachaRouletteNovelty = std::array<RouletteRowContent, kRouletteRows>;

struct GachaRoulettePrizeNoveltyFactory {
  static GachaRouletteNovelty BuildNovelty(
      const metagame::GachaInstance& gacha,
      const configuration::GachaRouletteNoveltyConfiguration& configuration,
      const metagame::IPlayerTokensCache& tokensCache);
};

// How the roulette plays a draw: the rows spin one after the other, up to the row of the best prize. The rows
// before it stop on their arrow, which opens the next row. For a jackpot, all three rows stop on their arrow.
struct RouletteDraw {
  metagame::GachaPrize Best;

  int32_t LastRow() const { return Best.IsJackpot ? kRouletteRows : std::clamp(Best.Tier, 1, kRouletteRows); }
  bool StopsOnPromotion(int32_t row) const { return Best.IsJackpot || row < LastRow(); }
};

RouletteDraw PlanDraw(std::span<const metagame::GachaPrize> prizes);  // at least one

}  // namespace ui
