#include "ui/screens/events/mini_game_rewards.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/model/rewards/player_bags.h"
#include "ui/screens/rewards/bag_open_screen.h"

namespace ui {

using metagame::MetagameBullseyeCache;

// Operators may let the bullseye's bags look like those of the super bullseye.
static std::string GetBagType(const configuration::SuperBullseyeConfiguration& configuration,
                              const std::string& bagType) {
  using namespace metagame::MetagameBagType;
  static constexpr std::pair<std::string_view, std::string_view> superBags[] = {
      {Bullseye01, SuperBullseye1Bag},
      {Bullseye02, SuperBullseye2Bag},
      {Bullseye03, SuperBullseye3Bag},
      {Bullseye04, SuperBullseye4Bag},
      {Bullseye05, SuperBullseye5Bag}};
  if (configuration.UseLegacyBullseyeBagOpening)
    for (const auto& [bag, superBag] : superBags)
      if (bag == bagType) return std::string(superBag);
  return bagType;
}

static void ReportFinishedChallenge(const Services& services, const metagame::MetagameBagPrize& prize,
                                    bool playerDisconnected) {
  const MetagameBullseyeCache& bullseye = *services->Caches->EventsCache->BullseyeCache();
  const auto& summary = bullseye.LatestMatchSummary();
  if (!summary || !summary->MatchMetadata || !bullseye.IsActive()) return;
  const auto progress = [](const metagame::SuperBullseyeMatchProgress& play) {
    return analytics::BullseyeChallenge::Progress{play.Score, play.BallsUsed, play.HardCurrencyCost};
  };
  analytics::BullseyeChallenge challenge{.MatchId = bullseye.CurrentMatchId,
                                         .EventId = bullseye.CurrentBullseye()->Id,
                                         .EntryType = summary->MatchMetadata->EntryType,
                                         .MatchCount = bullseye.CurrentBullseye()->MatchCount,
                                         .PremiumRounds = summary->PremiumRoundsCount,
                                         .ContinueCount = summary->ContinueCount,
                                         .Regular = progress(summary->MatchMetadata->RegularProgress)};
  std::ranges::transform(summary->MatchMetadata->ContinueProgress, std::back_inserter(challenge.Continues),
                         progress);
  services->Analytics->BullseyeChallengeFinished(challenge, prize, bullseye.RewardIndex + 1,
                                                 playerDisconnected);
}

core::Task<> ClaimAndPresentMiniGameRewards(Services services, core::Ref<ViewController> below,
                                            std::string bagType, bool playerDisconnected,
                                            core::CancelToken cancel) {
  const auto& configuration = services->Configuration->RemoteConfiguration().SuperBullseyeConfiguration;
  std::optional<BagScreen> screen;
  const auto openBag = [&](const std::string& type) {
    screen.emplace(services, *below, BagData{.AssetBagType = GetBagType(configuration, type)});
  };
  if (!bagType.empty()) openBag(bagType);

  metagame::MinigamePrize won;
  bool isOfLatestRun = true;  // only the first reward is
  do {
    const auto claiming = services->Caches->EventsCache->MiniGameClaimReward();
    co_await claiming.Ended();
    try {
      won = claiming.Get();
    } catch (const core::Error& error) {
      logging::Error("Failed to claim super bullseye reward. Message: '{message}'", {error.what()});
      co_return;
    }
    if (!services) co_return;
    const auto report = [services, prize = won.Prize, playerDisconnected,
                         isDue = std::exchange(isOfLatestRun, false)](metagame::MetagameEventType type) {
      if (isDue && services && type == metagame::MetagameEventType::Bullseye)
        ReportFinishedChallenge(services, prize, playerDisconnected);
    };
    services->Caches->EventsCache->RefreshEvents(report).Forget();
    if (std::exchange(bagType, "").empty()) {
      if (!below) co_return;
      openBag(won.RewardBagType);
    }
    BagOpenViewController::Options options{.IsUpdatedCache = true,
                                           .ShowLeagueRewards = configuration.EnableLeagueRewardsMultiplier,
                                           .Cancel = cancel};
    const core::Task<metagame::MetagameBagPrize> shown = (*screen)->ShowPrize(won.Prize, std::move(options));
    co_await shown;
  } while (won.AreOthersWaiting && services);
}

}  // namespace ui
