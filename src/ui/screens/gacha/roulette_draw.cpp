/*
 * Prepares what the roulette needs to know before it moves: the cards each row may show while it
 * spins, and the prize of a draw that decides how far the rows run.
 */
#include "ui/screens/gacha/roulette_draw.h"

#include "configuration/event_settings.h"
#include "metagame/events/gacha.h"
#include "ui/screens/gacha/prize_card.h"
#include "ui/screens/gacha/pull_rules.h"

namespace ui {

using metagame::GachaInstance;
using metagame::GachaPrize;
using metagame::GachaTourConfiguration;
using metagame::IPlayerTokensCache;

GachaRouletteNovelty GachaRoulettePrizeNoveltyFactory::BuildNovelty(
    const GachaInstance& gacha, const configuration::GachaRouletteNoveltyConfiguration& configuration,
    const IPlayerTokensCache& tokensCache) {
  const auto& c = configuration;
  GachaRouletteNovelty rows{{{{}, c.TierOneNearMissPercentage, c.TierOnePromotionPercentage},
                             {{}, c.TierTwoNearMissPercentage, c.TierTwoPromotionPercentage},
                             {{}, c.TierThreeNearMissPercentage, c.TierThreePromotionPercentage}}};
  const GachaTourConfiguration& tour = gacha.CurrentTourConfig();
  // Tier 1 goes to index 0 and tier 3 to index 2. Prizes outside these tiers, or that a card
  // cannot present, are left out, so a row's list may stay empty.
  for (const GachaPrize& prize : tour.Prizes)
    if (prize.Tier >= 1 && prize.Tier <= kRouletteRows && GachaPrizeCardView::CanPresent(prize.PrizeType))
      rows[prize.Tier - 1].Prizes.push_back(EvaluatePrizeFallback(prize, tour, tokensCache));
  return rows;
}

RouletteDraw PlanDraw(std::span<const GachaPrize> prizes) {
  const GachaPrize* best = nullptr;
  // The first prize is compared with a null best, no jackpot and tier 0.
  for (const GachaPrize& prize : prizes)
    if (GachaPullRules::IsBetterPrize(best, prize.IsJackpot, prize.Tier, best && best->IsJackpot,
                                      best ? best->Tier : 0))
      best = &prize;
  return {*best};
}

}  // namespace ui
