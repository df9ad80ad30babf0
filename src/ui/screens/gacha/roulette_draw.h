#pragma once

#include "metagame/model/events/gacha.h"

namespace configuration {
struct GachaRouletteNoveltyConfiguration;
}
namespace metagame {
class IPlayerTokensCache;
}

namespace ui {

// What the roulette's rows show as they spin: a row for each tier of prizes, the lowest first.
struct GachaRouletteTierNovelty {
  std::vector<metagame::GachaPrize> Prizes;
  float NearMissPercentage = 0, PromotionCardPercentage = 0;
};
inline constexpr int32_t kRouletteRows = 3;
using GachaRouletteNovelty = std::array<GachaRouletteTierNovelty, kRouletteRows>;

struct GachaRoulettePrizeNoveltyFactory {
  static GachaRouletteNovelty BuildNovelty(
      const metagame::GachaInstance& gacha,
      const configuration::GachaRouletteNoveltyConfiguration& configuration,
      const metagame::IPlayerTokensCache& tokensCache);
  // Tickets of an event that has ended become something else.
  static metagame::GachaPrize EvaluatePrizeFallback(const metagame::GachaPrize& prize,
                                                    const metagame::GachaTourConfiguration& tour,
                                                    const metagame::IPlayerTokensCache& tokensCache);
};

// What the back end drew, and what the roulette makes of it: the rows spin one after the other up to the best
// prize's. All before it stop on their arrow, which opens the next one; for a jackpot all three do.
struct RouletteDraw {
  std::vector<metagame::GachaPrize> Prizes;  // in their order
  int32_t DrawsCharged = 0;
  metagame::GachaPrize Best;
  bool IsJackpot = false;

  int32_t LastRow() const { return IsJackpot ? kRouletteRows : std::clamp(Best.Tier, 1, kRouletteRows); }
  bool StopsOnPromotion(int32_t row) const { return IsJackpot || row < LastRow(); }
};

// It was paid, and nothing in it is known.
class GachaDrawUnusableResponseException final : public core::Error {
 public:
  GachaDrawUnusableResponseException(const std::string& message, int32_t drawsCharged)
      : Error(message), DrawsCharged(drawsCharged) {}
  const int32_t DrawsCharged;
};

// `asked` is the academy as it was before. Unknown prizes are logged and left out.
RouletteDraw PlanDraw(const metagame::GachaInstance& asked, int32_t pulls,
                      std::span<const metagame::GachaNewDrawEntryDTO> draws,
                      const metagame::IPlayerTokensCache& tokensCache);

}  // namespace ui
