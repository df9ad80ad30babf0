/*
 * Lists the club contest's screens with sample data, so that each can be opened by name without
 * playing up to it. Most makers first call EnterSlam, which puts the player into a club and
 * overwrites the cached competition state with a made-up slam, and then return the view controller
 * to show. The simpler popups get their data directly and leave the caches alone. The table near
 * the end ties names to makers, and the folder after it hands that table to the rest of the
 * program.
 */
#include "assets/bundles/asset_bundle_library.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/model/player/tutorials.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/session_clients.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/clubcontest/announcements.h"
#include "ui/screens/clubcontest/club_ladder.h"
#include "ui/screens/clubcontest/club_league_tables.h"
#include "ui/screens/clubcontest/club_ranking.h"
#include "ui/screens/clubcontest/court_popup.h"
#include "ui/screens/clubcontest/cycle_ended_popup.h"
#include "ui/screens/clubcontest/select_lineup_popup.h"
#include "ui/screens/clubcontest/slam_lineup_screen.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/sample_hub.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/social/social_hub.h"

namespace ui {

namespace {

using metagame::ClubCompetitionType;
using metagame::ClubSlamCourt;

// Writes Unix seconds as the text form of time used in the sample JSON: 86,400 becomes
// 1970-01-02T00:00:00Z.
std::string TextOf(int64_t time) {
  return core::DateTime::FromUnixSeconds(time).Format("yyyy-MM-ddTHH:mm:ssZ");
}

// Needs the player to be in a club already, because one of the samples takes over that club's id.
json::Value Clubs(const Services& services) {
  struct Sample {
    const char *Name, *Badge, *Result;
    int64_t Points;
  };
  // Keep these sorted by falling points, because order and rank are simply taken from the position
  // in the table.
  constexpr Sample samples[] = {{"Smash Sisters", "badge-badge_2-pink", "promoted", 8'520},
                                {"Net Ninjas", "badge-badge_1-red", "promoted", 8'340},
                                {"Thunderballs", "badge-badge_3-violet", "remain", 7'810},
                                {"Baseline Blues", "badge-badge_4-blue", "remain", 7'480},
                                {"Green Lobsters", "badge-badge_2-green", "demoted", 6'990}};
  json::Value clubs = json::Array();
  for (int32_t i = 0; i < int32_t(std::size(samples)); ++i) {
    const Sample& one = samples[i];
    // The second entry carries the real id of the player's club, so that screens can recognise it
    // as the player's own. The others use their names as ids, which must therefore differ. Only
    // the first club gets the king chest; the rest get gold.
    clubs.Add(
        json::Object({{"id", i == 1 ? services->Caches->ClubCache->ClubId() : one.Name},
                      {"name", one.Name},
                      {"badge", one.Badge},
                      {"slamPoints", one.Points},
                      {"order", i + 1},
                      {"rank", i + 1},
                      {"deleted", false},
                      {"result", one.Result},
                      {"rewards", json::Object({{"rank", i + 1},
                                                {"tourID", "Tour2"},
                                                {"chests", json::Object({{i ? "gold" : "king", 1}})}})}}));
  }
  return clubs;
}

json::Value Courts(bool areFootball) {
  const json::Value reward = json::Parse(R"({"winner": {"softCurrency": 100, "slamPoints": 30},
                                             "loser": {"softCurrency": 20, "slamPoints": 10}})");
  json::Value courts = json::Array();
  int number = 0;
  // The states are mixed so that one tab shows several kinds of court. MakeCourt opens Hard1 as
  // available and Grass as one to try again, so changing these two changes those screens as well.
  // For football the names become Football1 to Football4 in the same order, and the states stay as
  // they are.
  for (const auto& [name, state] : {std::pair("Hard1", "Available"),
                                    {"Grass", "TryAgain"},
                                    {"Clay", "Unavailable"},
                                    {"Hard2", "Available"}})
    courts.Add(json::Object({{"court_name", areFootball ? "Football" + std::to_string(++number) : name},
                             {"court_state", state},
                             {"try_again_cost", 10},
                             {"try_again_number", 0},
                             {"match_reward", reward}}));
  return courts;
}

// Puts the player into a club, with a slam that goes on for some days or is still to come.
void EnterSlam(const Services& services, bool isRunning, bool isFootball = false) {
  RequireClubs(services);
  // Waits for the art before any screen is built, since MakeOwnRows, for one, reads club colours
  // through the same library right after this function.
  core::RunUntilEnded(services->AssetBundleLibrary->LoadAssetBundle(
      assets::ClubSlamAssetsFactory::kClubSlamAssetBundleName, assets::BundleLoadIntent::ByDemand));
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const metagame::SessionClients& clients = *services->Clients;
  // The slam ends in 3 days, 4 hours and 1 minute, which is 273,660 seconds. The extra minute
  // keeps a countdown from dropping below 3 days and 4 hours as soon as the screen opens.
  const int64_t now = services->Clock->Now(), end = now + 3 * 86'400 + 4 * 3'600 + 60;
  // A player who already has a club keeps it, so opening several screens in a row does not found a
  // new one each time.
  if (!caches.ClubCache->IsInAClub())
    core::RunUntilEnded(
        clients.Club->CreateClub({.Name = "Net Ninjas", .Badge = "badge-badge_1-red", .Language = "en"}));
  // These requests run to their end before the sample state is written below, so their answers
  // cannot overwrite it. The loop that follows also depends on the lineups fetched here.
  core::RunUntilEnded(clients.Club->GetPlayerClub());
  core::RunUntilEnded(clients.ClubSlam->GetLineups());
  // Aims for three lineups, but stops earlier when no character is left to lead another one, as
  // the loop could otherwise go on without end.
  while (caches.ClubSlamLineupCache->UnlockedLineups().size() < 3 &&
         caches.ClubSlamLineupCache->HasAvailableCharacter())
    core::RunUntilEnded(clients.ClubSlam->CreateLineup());

  // The start is set 7 days before the end. As the end is 3 days, 4 hours and 1 minute away, the
  // slam began 3 days, 19 hours and 59 minutes ago.
  json::Value cycle = json::Object({{"division", "rookie2"},
                                    {"status", isRunning ? "running" : "nocycle"},
                                    {"isFootballEvent", isFootball},
                                    {"startTime", TextOf(end - 7 * 86'400)},
                                    {"endTime", TextOf(end)}});
  // The clubs have to be added before the cycle is placed into the status object on the next line.
  if (isRunning) cycle.Set("clubs", Clubs(services));
  json::Value status = json::Object({{"cycleInformation", cycle}});
  // Courts, decks and the cooldown are given only for a running slam. The cooldown ends in 6
  // hours, 12 minutes and 30 seconds, or 22,350 seconds.
  if (isRunning)
    status.Set("playabilityInformation",
               json::Object({{"cooldownUntil", TextOf(now + 6 * 3'600 + 12 * 60 + 30)},
                             {"courts", Courts(isFootball)},
                             {"decks", json::Parse(R"([{"position": 2, "deck_state": "Unavailable"}])")}}));
  // The club cache and the slam cache each hold a part of the state, so both are set, with the
  // same end time.
  caches.ClubCache->SetClubCompetitionStatus({.CurrentCompetitionType = ClubCompetitionType::ClubSlam,
                                              .PreviousCompetitionType = ClubCompetitionType::ClubLeagues,
                                              .CurrentCompetitionEndTime = end,
                                              .CurrentCompetitionRewardEligibilityTime = end});
  caches.ClubSlamCache->UpdateCache(status);
  caches.TutorialCache->SetTutorialStep(
      metagame::TutorialExtensions::GetTutorialId(metagame::Tutorials::ClubSlamTutorial), 1);
}

// The slam

template <bool IsRunning, bool IsFootball = false>
ViewController::Pointer MakeSlamTab(const Services& services) {
  // The choices are template parameters because the table of screens holds plain functions that
  // take only the services. Each instantiation is such a function.
  EnterSlam(services, IsRunning, IsFootball);
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    // The social tab is shown first, because the next line asks the hub for that tab's controller.
    hub.Show(MainHubTab::Social);
    hub.GetViewControllerByType<SocialHubViewController>()->GoTo(SocialTab::ClubSlam);
  });
}
ViewController::Pointer MakeLineup(const Services& services) {
  EnterSlam(services, true);
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    hub.ToggleVisibility(false);  // the screen would cover the hub
    hub.PresentViewController(core::Make<ClubSlamLineupViewController>(hub.Context(), 0));
  });
}
template <ClubSlamCourt Court>
ViewController::Pointer MakeCourt(const Services& services) {
  EnterSlam(services, true);
  // The popup is opened without the hub around it, so it gets a wallet controller that stands for
  // no wallet.
  return core::Make<ClubSlamCourtSelectPopupViewController>(
      services, std::make_shared<NullWalletViewController>(), Court);
}
ViewController::Pointer MakeSelectLineup(const Services& services) {
  EnterSlam(services, true);
  return core::Make<ClubSlamSelectLineupPopupViewController>(services, ClubSlamCourt::Hard1);
}

// Standings

template <bool IsSlam, int32_t Tab>
ViewController::Pointer MakeStandings(const Services& services) {
  EnterSlam(services, true);
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  // EnterSlam has just made the slam the current competition. For the league screens only the type
  // is changed, on a copy that is then stored again, so the end times and the previous competition
  // stay as they were.
  if (!IsSlam) {
    metagame::ClubCompetitionStatus contest = caches.ClubCache->CompetitionStatus();
    contest.CurrentCompetitionType = ClubCompetitionType::ClubLeagues;
    caches.ClubCache->SetClubCompetitionStatus(contest);
  }
  // There may be no current league, and the hub takes a league by value, so an empty one is passed
  // in that case.
  const metagame::ClubLeague* const league = caches.ClubLeagueCache->CurrentLeague();
  const auto hub = CreateClubLeagueHubViewController(
      services,
      {*caches.ClubCache->Club(), league ? *league : metagame::ClubLeague{}, caches.ClubSlamCache->Cycle()});
  // The tab is switched from the queue, after this function has returned the hub. The callback
  // holds a reference that it tests first, since the hub may be gone by then, and it leaves the
  // hub alone if the wanted tab is already showing.
  core::DispatchQueue::Post([hub = core::Ref<ClubLeagueHubViewController>(hub.get())] {
    if (hub && hub->ShownIndex() != Tab) hub->Show(Tab);
  });
  return hub;
}

// The player's club stands out in the colours of its badge.
ViewController::Pointer MakeOwnRows(const Services& services) {
  EnterSlam(services, true);
  const assets::ClubSlamAssetsFactory art(services->AssetBundleLibrary);
  auto& screen = ScreenView::Create("ClubSlamOwnRows");
  auto& ranking = ClubRankingView::Create("Rows");
  ranking.GetTransform().SetParent(&screen.Content(), false);
  std::vector<ClubRankingRow> rows;
  // Only the badge differs from row to row, which puts the colours derived from each badge side by
  // side. The place is worked out before the row is added, so blue gets 1 and white, the last,
  // gets 7.
  for (const char* color : {"blue", "red", "green", "orange", "violet", "gold", "white"}) {
    const std::string badge = "badge-badge_1-" + std::string(color);
    rows.push_back({.Name = "Net Ninjas",
                    .Badge = badge,
                    .Place = int32_t(rows.size()) + 1,
                    .Score = "8,340 SP",
                    .IsOwn = true,
                    .OwnColors = art.GetClubColors(badge)});
  }
  ranking.Setup(services, std::move(rows));
  return core::Make<ScreenViewController<ScreenView>>(screen);
}

// The end of a slam

template <bool IsEligible>
ViewController::Pointer MakeCycleEnded(const Services& services) {
  // The popup reads its division from the slam cache, so it shows the one stored by EnterSlam,
  // rookie2, and not the rookie1 given below. When eligible, it also sends a real claim through
  // the session's client as soon as it is presented.
  EnterSlam(services, true);
  return core::Make<ClubSlamCycleEndedPopupViewController>(
      services,
      metagame::ClubSlamPreviousCycle{.Result = metagame::ClubSlamResult::Promoted,
                                      .CycleId = "slam-1",
                                      .EligibleForRewards = IsEligible,
                                      .Rewards = metagame::ClubSlamCycleChangeRewards{2, "Tour1", "gold"},
                                      .RankPosition = 2,
                                      .PodiumSize = 5,
                                      .Division = "rookie1"});
}
// No slam is entered here, because the club's standing is passed straight to LadderOfClub.
ViewController::Pointer MakeDivisions(const Services& services) {
  return core::Make<LeagueDivisionsPopupViewController>(
      services, "clubslam_division_results_title",
      LadderOfClub(services,
                   {.Division = "rookie2", .Badge = "badge-badge_1-red", .Rank = 2, .GroupSize = 5}),
      "rookie1");
}
// The club's name looks like markup, because players may choose such names.
ViewController::Pointer MakeTopClub(const Services&) {
  return core::Make<ClubSlamTopClubPopupViewController>(
      metagame::ClubSlamTopClub{"<size=999>Smashers", "badge-badge_2-pink"});
}
// The popup needs nothing but its three text keys, so no cache is filled beforehand.
ViewController::Pointer MakeAnnouncement(const Services& services) {
  return core::Make<ClubSlamAnnouncementPopupViewController>(
      services, ClubAnnouncement{"club_slam_new_cycle_popup_title", "club_slam_new_cycle_popup_text",
                                 "club_slam_new_cycle_popup_button"});
}

// The names are how the screens are found, so each must stay unique. Several entries share one
// maker and differ only in its template arguments; the last argument of MakeStandings is the tab
// to open, and the same number means another tab in the slam than in the league.
constexpr ListedScreen kScreens[] = {{"ClubSlamTabView", MakeSlamTab<true>, 3},
                                     {"ClubSlamOver", MakeSlamTab<false>, 3},
                                     {"ClubSlamFootball", MakeSlamTab<true, true>, 3},
                                     {"ClubSlamLineupView", MakeLineup, 3},
                                     {"ClubSlamCourtSelectPopupView", MakeCourt<ClubSlamCourt::Hard1>},
                                     {"ClubSlamTryAgain", MakeCourt<ClubSlamCourt::Grass>},
                                     {"ClubSlamSelectLineupPopupView", MakeSelectLineup},
                                     {"ClubSlamRankingsTabView", MakeStandings<true, 0>, 3},
                                     {"ClubSlamOwnRows", MakeOwnRows},
                                     {"ClubSlamSummaryTabView", MakeStandings<true, 1>, 3},
                                     {"ClubSlamContributions", MakeStandings<true, 2>, 3},
                                     {"ClubLeagueContributionsTabView", MakeStandings<false, 0>, 3},
                                     {"ClubLeagueRankTabView", MakeStandings<false, 1>, 3},
                                     {"ClubLeagueGlobalTabView", MakeStandings<false, 2>, 3},
                                     {"ClubSlamDivisionResults", MakeDivisions, 3},
                                     {"ClubSlamCycleEndedPopupView", MakeCycleEnded<true>, 2},
                                     {"ClubSlamWithoutRewards", MakeCycleEnded<false>},
                                     {"ClubSlamTopClubPopupView", MakeTopClub},
                                     {"ClubSlamAnnouncementPopupView", MakeAnnouncement}};

}  // namespace

// Being constinit, the folder is ready before any code runs at startup, so other static objects
// can read it whatever their order of initialisation.
constinit const ScreenFolder ClubContestScreens{"clubcontest", kScreens, false, /*HasScene=*/true};

}  // namespace ui
