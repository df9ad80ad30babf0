#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/social/ranking_clients.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/ranking/league_ranking.h"
#include "ui/screens/ranking/ranking_view.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

// Pictures don't wait for answers: the ranking is there before it is shown.
ViewController::Pointer MakeRanking(const Services& services, RankingScope scope) {
  metagame::MetagameRankingClient client(services->ClientQueue, services->Caches->PlayerCache);
  const auto ask = [](core::Task<metagame::LeaderboardData> task) {
    return core::RunUntilEnded(std::move(task)).Players;
  };
  const CharacterRankingRoster roster(services);
  const std::string character = scope == RankingScope::Champions ? roster.EquippedCharacterId() : "";
  constexpr auto type = metagame::RankingType::GlobalTrophies;
  auto top = ask(client.GetGlobalRanking(type, character));
  auto around = ask(client.GetGlobalRankingAroundPlayer(type, character));

  const core::Ref<LeagueHubView> hub = &LeagueHubView::Create("league_label");
  hub->Canvas().depth = 10;
  hub->GetObject().SetActive(false);
  auto& view = RankingView::Create();
  view.GetTransform().SetParent(&hub->GetTabObject().GetTransform(), false);
  view.SetupScopeTabs();
  view.CharacterSelector().SetSelected(roster.EquippedCharacterId());
  view.CharacterSelector().Setup(services, roster.Build());
  view.SetScope(scope, false);
  const core::Ref<RankingView> ranking = &view;
  return ShownBy(
      [=, rows = RankingRows::Join(std::move(top), std::move(around))] {
        hub->GetObject().SetActive(true);
        ranking->SetNoEntryExpanded(!rows.PlayerRow(), false);
        ranking->SetDatabase(services, rows);
      },
      [hub] { hub->GetObject().Destroy(); });
}
ViewController::Pointer MakeTrophies(const Services& services) {
  return MakeRanking(services, RankingScope::TotalTrophies);
}
ViewController::Pointer MakeChampions(const Services& services) {
  return MakeRanking(services, RankingScope::Champions);
}

ViewController::Pointer MakeLeague(const Services& services) {
  const core::Ref<LeagueHubView> hub = &LeagueHubView::Create("league_label");
  hub->Canvas().depth = 10;
  hub->GetObject().SetActive(false);
  const core::Ref<LeagueRankingView> view = &LeagueRankingView::Create();
  view->GetTransform().SetParent(&hub->GetTabObject().GetTransform(), false);
  LeagueRows rows{{.Promotion = 10, .Demotion = 10}};
  for (int32_t rank = 1; rank <= 50; ++rank)
    rows.Ranking.Entries.push_back({.Name = "player" + std::to_string(4700 + rank),
                                    .Rank = rank,
                                    .Earnings = 51 * (50 - rank),
                                    .IsPlayer = rank == 4});
  return ShownBy(
      [=] {
        hub->GetObject().SetActive(true);
        view->Setup({.Type = "rookie1", .NameKey = "league_rookie1_name"});
        view->SetRemainingTime(2 * 86400);
        view->SetRankingInfo(services, rows,
                             services->Configs->LeaguesConfig->GetLeagueInfo("rookie1").RewardInfos);
      },
      [hub] { hub->GetObject().Destroy(); });
}

ViewController::Pointer MakeHub(const Services& services) { return CreateLeagueHubViewController(services); }

constexpr ListedScreen kScreens[] = {{"LeagueHubView", MakeHub},
                                     {"LeagueRankingView", MakeLeague},
                                     {"RankingView", MakeTrophies},
                                     {"ChampionRankingView", MakeChampions}};

}  // namespace

constinit const ScreenFolder RankingScreens{"ranking", kScreens};

}  // namespace ui
