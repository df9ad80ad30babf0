#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/social/ranking_clients.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/ranking/league_hub.h"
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

ViewController::Pointer MakeHub(const Services& services) { return CreateLeagueHubViewController(services); }

constexpr ListedScreen kScreens[] = {
    {"LeagueHubView", MakeHub}, {"RankingView", MakeTrophies}, {"ChampionRankingView", MakeChampions}};

}  // namespace

constinit const ScreenFolder RankingScreens{"ranking", kScreens};

}  // namespace ui
