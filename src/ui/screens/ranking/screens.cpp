/*
 * Builds the league and ranking screens for a named screen list, each by a function that returns a
 * view controller. The trophy and champion tables fetch their rows through the ranking client,
 * while the league table and two of the popups get made-up rankings of fifty players. A table
 * built here sits in a hub that stays inactive until the show callback activates and fills it; a
 * second callback destroys the hub.
 */
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/social/ranking_clients.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/ranking/league_divisions.h"
#include "ui/screens/ranking/league_points.h"
#include "ui/screens/ranking/league_ranking.h"
#include "ui/screens/ranking/league_ranking_popups.h"
#include "ui/screens/ranking/ranking_view.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

// Loads the ranking before it is shown, since screenshots don't wait for answers.
ViewController::Pointer MakeRanking(const Services& services, RankingScope scope) {
  metagame::MetagameRankingClient client(services->ClientQueue, services->Caches->PlayerCache);
  // Runs a request to its end on the spot and keeps just its players, so both lists are complete
  // before a view is built from them.
  const auto ask = [](core::Task<metagame::LeaderboardData> task) {
    return core::RunUntilEnded(std::move(task)).Players;
  };
  const CharacterRankingRoster roster(services);
  // Only the champions scope names a character in its requests, the one the player has equipped.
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
  // The callbacks outlive this function, so they hold refs: capturing `view` by copy would copy
  // the view itself. The rows are joined once, when the controller is made, and not each time it
  // is shown.
  return ShownBy(
      [=, rows = RankingRows::Join(std::move(top), std::move(around))] {
        hub->GetObject().SetActive(true);
        ranking->SetNoEntryExpanded(!rows.PlayerRow(), false);
        ranking->SetDatabase(services, rows);
      },
      [hub] { hub->GetObject().Destroy(); });
}
// Fixes the scope, so that the function takes the services alone like the others in the table
// below.
ViewController::Pointer MakeTrophies(const Services& services) {
  return MakeRanking(services, RankingScope::TotalTrophies);
}
ViewController::Pointer MakeChampions(const Services& services) {
  return MakeRanking(services, RankingScope::Champions);
}

// Makes fifty entries in rank order, so rank r sits at index r - 1. Earnings fall with each rank:
// rank 1 gets 50 * 50 / 2 = 1250, and rank 50 gets 1 / 2, which integer division turns into 0. A
// `player` outside 1 to 50 marks nobody.
metagame::LeagueRanking SampleRanking(int32_t player) {
  metagame::LeagueRanking ranking{.Promotion = 10, .Demotion = 10};
  // Ranks cycle through the names, and the number added tells repeats apart, as rank * 37 % 100
  // differs for all fifty ranks. Rank 4 becomes Quillon48.
  constexpr const char* names[] = {"Maya", "Ostrowski", "Livia", "Brennan", "Quillon", "Sanna", "Yusuf"};
  for (int32_t rank = 1; rank <= 50; ++rank)
    ranking.Entries.push_back({.Name = names[rank % std::size(names)] + std::to_string(rank * 37 % 100),
                               .Rank = rank,
                               .Earnings = (51 - rank) * (51 - rank) / 2,
                               .IsPlayer = rank == player});
  return ranking;
}
metagame::PlayerLeagueInfo SampleLeague() { return {.Type = "rookie2", .NameKey = "league_rookie2_name"}; }

ViewController::Pointer MakeLeague(const Services& services) {
  const core::Ref<LeagueHubView> hub = &LeagueHubView::Create("league_label");
  hub->Canvas().depth = 10;
  hub->GetObject().SetActive(false);
  const core::Ref<LeagueRankingView> view = &LeagueRankingView::Create();
  view->GetTransform().SetParent(&hub->GetTabObject().GetTransform(), false);
  return ShownBy(
      [=] {
        hub->GetObject().SetActive(true);
        view->Setup(SampleLeague());
        view->SetRemainingTime(2 * 86400);
        view->SetRankingInfo(services, SampleRanking(4), SampleLeague().Type);
      },
      [hub] { hub->GetObject().Destroy(); });
}

ViewController::Pointer MakeLastWeek(const Services& services) {
  return CreateLeagueLastWeekRankingPopupViewController(services, SampleLeague(), SampleRanking(7));
}
ViewController::Pointer MakeRankingUp(const Services& services) {
  // Rank 16 sits at index 15 and earned 35 * 35 / 2 = 612. Adding 200 gives 812, between the 840
  // of rank 10 and the 800 of rank 11, so the new rank passed below is 11. Whoever changes the
  // sample's formula or the 200 must work that rank out again.
  metagame::LeagueRanking before = SampleRanking(16);
  before.Entries[15].PreviousEarnings = before.Entries[15].Earnings;
  before.Entries[15].Earnings += 200;
  return CreateLeagueRankingUpViewController(services, std::move(before), 11);
}
ViewController::Pointer MakeDivisions(const Services& services) {
  return CreateLeagueDivisionsViewController(services);
}
ViewController::Pointer MakePromotion(const Services& services) {
  return CreateLeagueDivisionsPopupViewController(services, "rookie1", "rookie2");
}
ViewController::Pointer MakePoints(const Services& services) {
  return CreateLeaguePointsInfoPopupViewController(services, LeaguePointsType::IndividualLeague);
}
ViewController::Pointer MakeClubPoints(const Services& services) {
  return CreateLeaguePointsInfoPopupViewController(services, LeaguePointsType::ClubLeague);
}
ViewController::Pointer MakeGrandTour(const Services& services) {
  return CreateGrandTourRankingViewController(services);
}

ViewController::Pointer MakeHub(const Services& services) { return CreateLeagueHubViewController(services); }

// Rows without a third value leave it to ListedScreen's default.
constexpr ListedScreen kScreens[] = {{"LeagueHubView", MakeHub, 3},
                                     {"LeagueRankingView", MakeLeague},
                                     {"RankingView", MakeTrophies},
                                     {"ChampionRankingView", MakeChampions},
                                     {"GrandTourRankingView", MakeGrandTour, 3},
                                     {"LeagueRankingPopupView", MakeLastWeek},
                                     {"LeagueRankingUpView", MakeRankingUp, 2.6f},
                                     {"LeagueDivisionsView", MakeDivisions, 2},
                                     {"LeagueDivisionsPopupView", MakePromotion, 3.5f},
                                     {"LeaguePointsInfoPopupView", MakePoints},
                                     {"ClubLeaguePointsInfoPopupView", MakeClubPoints}};

}  // namespace

constinit const ScreenFolder RankingScreens{"ranking", kScreens};

}  // namespace ui
