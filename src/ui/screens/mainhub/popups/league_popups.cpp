#include "ui/screens/mainhub/popups/league_popups.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/blitz.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/social/metagame_leagues_client.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/mainhub/scene/hub_scene.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"
#include "ui/screens/ranking/league_divisions.h"
#include "ui/screens/ranking/league_ranking_popups.h"
#include "ui/screens/ranking/league_transition.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

using metagame::MetagameLeaguesClient;

namespace {

void ReportStanding(const Services& services, const metagame::PlayerLeagueInfo& old,
                    const MetagameLeaguesClient::Change& change, bool showsPrize) {
  const auto players = int32_t(change.Ranking.Entries.size());
  const bool advanced = old.LeagueId != change.League.LeagueId;
  if (showsPrize)
    services->Analytics->ShowLeagueStandingWithPrize(players, old.Type, old.LeagueId, advanced,
                                                     change.Bags.front().Type);
  else
    services->Analytics->ShowLeagueStandingWithoutPrize(players, old.Type, old.LeagueId, advanced);
}

core::Task<> ChangeLeague(HubRef hub, std::shared_ptr<LeagueTransitionViewController> screen) {
  const Services services = hub->Services;
  const core::CancelToken left = hub->Token;
  const metagame::PlayerLeagueInfo old = services->Caches->LeagueCache->GetCurrentLeague();
  const core::Task<MetagameLeaguesClient::Change> asked = CreateLeaguesClient(services)->ChangeLeague();
  const MetagameLeaguesClient::Change change = co_await asked;
  const auto blitz = services->Caches->EventsCache->BlitzCache();
  if (blitz->IsEnabled()) blitz->UpdateData().Forget();  // its level limit depends on the league
  left.ThrowIfCancelled();
  screen->TView().SetLoading(false);
  const bool showsPrize = !change.Bags.empty() && hub->Hub->AreRemoteCharactersReady();
  ReportStanding(services, old, change, showsPrize);
  const core::Ref<ViewController> ground = screen.get();
  if (!change.Ranking.Entries.empty())
    co_await PresentUntilClosed(
        ground, CreateLeagueLastWeekRankingPopupViewController(services, old, change.Ranking));
  left.ThrowIfCancelled();
  if (showsPrize) {
    const auto rewards = core::Make<RewardHandler>(services);
    rewards->Bind(*screen);
    const core::Task<bool> opening = rewards->ShowNextPendingBag(metagame::RewardOrigin::League);
    co_await opening.Ended();  // if this fails, the bag stays among the pending ones
    opening.Forget();
  }
  co_await PresentUntilClosed(
      ground, CreateLeagueDivisionsPopupViewController(services, old.Type, change.League.Type));
}

}  // namespace

bool IsLeagueChangeDue(const HubContext& hub) {
  const metagame::MetagameCacheCollection& caches = *hub.Services->Caches;
  return caches.PlayerCache->IsShopUnlocked() && caches.LeagueCache->LeagueExpired();
}

core::Task<> ShowLeagueChange(const HubContext& hub) { return ShowOnLeagueGround(hub, ChangeLeague); }

core::Task<> ShowOnLeagueGround(
    const HubContext& context,
    core::Task<> (*change)(HubRef hub, std::shared_ptr<LeagueTransitionViewController> ground)) {
  const HubRef hub = &context;
  const auto show = [hub, left = hub->Token](bool visible) {
    if (left.IsCancelled()) return;
    hub->Hub->DisplayScreens(visible);
    hub->Scene->Camera().SetCameraActive(visible);
  };
  const auto screen = core::Make<LeagueTransitionViewController>();
  const core::Task<bool> presenting = PresentGround(hub, screen);
  if (!co_await presenting) co_return;
  show(false);
  const core::Task<> changing = change(hub, screen);
  co_await changing.Ended();
  changing.Forget();
  screen->SelfDismiss();
  show(true);
}

bool IsLeagueRankUpDue(const HubContext& hub) { return hub.Popups->Requested.LeagueRankUp.has_value(); }

core::Task<> ShowLeagueRankUp(const HubContext& hub) {
  auto climbed = *std::exchange(hub.Popups->Requested.LeagueRankUp, std::nullopt);
  hub.Services->Analytics->RankingChangeAfterMatch(climbed.PreviousPosition, climbed.NextPosition);
  return PresentUntilClosed(hub.Hub, CreateLeagueRankingUpViewController(
                                         hub.Services, std::move(climbed.Ranking), climbed.NextPosition));
}

}  // namespace ui
