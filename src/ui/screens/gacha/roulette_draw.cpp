#include "ui/screens/gacha/roulette_draw.h"

#include "configuration/event_settings.h"
#include "metagame/caches/player_tokens_cache.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "ui/screens/gacha/prize_card.h"
#include "ui/screens/gacha/pull_rules.h"

namespace ui {

using metagame::GachaInstance;
using metagame::GachaPrize;
using metagame::GachaPrizeFallbackType;
using metagame::GachaTourConfiguration;
using metagame::IPlayerTokensCache;

GachaPrize GachaRoulettePrizeNoveltyFactory::EvaluatePrizeFallback(const GachaPrize& prize,
                                                                   const GachaTourConfiguration& tour,
                                                                   const IPlayerTokensCache& tokensCache) {
  if (prize.PrizeType != metagame::GachaPrizeType::Token ||
      tokensCache.CheckTokenAvailability(prize.TokenKind))
    return prize;
  const auto fallback = tour.Fallbacks.find(GachaPrizeFallbackType::Token);
  return fallback == tour.Fallbacks.end() ? prize : prize.WithFallback(fallback->second);
}

GachaRouletteNovelty GachaRoulettePrizeNoveltyFactory::BuildNovelty(
    const GachaInstance& gacha, const configuration::GachaRouletteNoveltyConfiguration& configuration,
    const IPlayerTokensCache& tokensCache) {
  const auto& c = configuration;
  GachaRouletteNovelty rows{{{{}, c.TierOneNearMissPercentage, c.TierOnePromotionPercentage},
                             {{}, c.TierTwoNearMissPercentage, c.TierTwoPromotionPercentage},
                             {{}, c.TierThreeNearMissPercentage, c.TierThreePromotionPercentage}}};
  const GachaTourConfiguration& tour = gacha.CurrentTourConfig();
  for (const GachaPrize& prize : tour.Prizes)
    if (prize.Tier >= 1 && prize.Tier <= kRouletteRows && GachaPrizeCardView::CanPresent(prize.PrizeType))
      rows[prize.Tier - 1].Prizes.push_back(EvaluatePrizeFallback(prize, tour, tokensCache));
  return rows;
}

namespace {

void Report(const std::string& problem) {
  platform::ObservabilityToolsWrapper::RecordException(core::InvalidOperation(problem));
}

// The back end chose one where the document leaves it open, or gave something else for what he has already.
GachaPrize EvaluatePrizeDynamicId(const GachaTourConfiguration& tour,
                                  const metagame::GachaNewPrizeResponseDTO& answer, GachaPrize prize) {
  const GachaPrizeFallbackType type = answer.PrizeFallbackType();
  if (type == GachaPrizeFallbackType::None)
    return prize.PrizeID == GachaPrizeCardView::OpenId ? prize.WithPrizeId(answer.PrizeId) : prize;
  const auto fallback = tour.Fallbacks.find(type);
  if (fallback == tour.Fallbacks.end()) {
    Report("gacha prize fell back to " + std::string(core::Name(type)) +
           ", which the tour does not configure");
    return prize;
  }
  GachaPrize other = prize.WithFallback(fallback->second);
  other.UsedFallback = true;
  other.FallbackOriginalPrizeID = prize.PrizeID;
  other.FallbackOriginalPrizeType = prize.PrizeType;
  return other;
}

}  // namespace

RouletteDraw PlanDraw(const GachaInstance& asked, int32_t pulls,
                      std::span<const metagame::GachaNewDrawEntryDTO> draws,
                      const IPlayerTokensCache& tokensCache) {
  RouletteDraw draw;
  draw.DrawsCharged = draws.empty() ? pulls : static_cast<int32_t>(draws.size());
  for (const metagame::GachaNewDrawEntryDTO& entry : draws) {
    const std::string& tourId = entry.TourId.empty() ? asked.PlayerGachaInformation.Tour : entry.TourId;
    const auto tour = asked.GachaInstanceInformation.Tours.find(tourId);
    const GachaPrize* known = tour == asked.GachaInstanceInformation.Tours.end()
                                  ? nullptr
                                  : tour->second.FindPrize(entry.MainPrize.PrizeCode);
    if (!known) {
      Report("the academy drew prize " + entry.MainPrize.PrizeCode + " from tour " + tourId +
             ", which it does not configure");
      continue;
    }
    GachaPrize prize = EvaluatePrizeDynamicId(
        tour->second, entry.MainPrize,
        GachaRoulettePrizeNoveltyFactory::EvaluatePrizeFallback(*known, tour->second, tokensCache));
    if (const auto cap = entry.MainPrize.CapResult())
      prize.CapResult = std::make_shared<metagame::RewardMetadata>(*cap);
    const bool isJackpot = !prize.UsedFallback && tour->second.IsJackpot(known->PrizeCode);
    if (GachaPullRules::IsBetterPrize(!draw.Prizes.empty(), isJackpot, prize.Tier, draw.IsJackpot,
                                      draw.Best.Tier)) {
      draw.Best = prize;
      draw.IsJackpot = isJackpot;
    }
    draw.Prizes.push_back(std::move(prize));
  }
  if (draw.Prizes.empty())
    throw GachaDrawUnusableResponseException(
        "none of " + std::to_string(draws.size()) + " draws is a prize that the academy configures",
        draw.DrawsCharged);
  return draw;
}

}  // namespace ui
