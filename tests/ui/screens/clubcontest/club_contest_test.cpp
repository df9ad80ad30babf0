#include "backend/clubs/club_contest.h"

#include "backend/matches/match_results.h"
#include "backend/wallet.h"
#include "engine/ui/input_field.h"
#include "liveops/api/i_automated_navigation.h"
#include "metagame/clubs/club_player.h"
#include "metagame/clubs/metagame_club_league_client.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/model/clubs/club_slam_court.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/session_clients.h"
#include "protos/match_ended.pb.h"
#include "ui/screens/clubcontest/club_league_hub.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/online_hub_test.h"
#include "ui/screens/social/social_hub.h"
#include "ui/screens/tutorial/guided_finger.h"

namespace ui {
namespace {

using backend::ContestKind;
using backend::ContestWeek;
using enum MainHubTrigger;

constexpr int64_t kDay = 86'400;

// A player who has founded a club, in a week of the slam.
struct ClubContestTest : OnlineHubTest {
  ClubContestTest() {
    for (const char* trophies : {"trophies", "maxTrophies"}) SetBalance(trophies, 500);
    SetBalance("hardCurrency", 100);
    Load();
    CreateClients();
    week = ContestWeek::Next(ContestKind::Slam, Now() + 2 * ContestWeek::kSeconds);
    MoveTo(week.start - 2 * kDay);
    const metagame::ClubSettings club{.Name = "Net Nudgers", .Badge = "badge-crown-blue", .Language = "en"};
    Wait(services->Clients->Club->CreateClub(club));
    Wait(services->Clients->Club->GetPlayerClub());
    MoveTo(week.start + 60);
    Wait(services->Clients->ClubSlam->GetLineups());
    Refresh();
    // A bag may contain a new champion, whose tutorial would interfere.
    for (const auto known :
         {metagame::Tutorials::ClubSlamTutorial, metagame::Tutorials::UnlockChampionTutorial})
      Wait(CreateTutorialClient(services)->FinishTutorialStep(known, 0));
  }

  int64_t Now() const { return backend->GetServices().clock.Now(); }
  void MoveTo(int64_t time) const { backend->GetServices().clock.Move(time - Now()); }
  void SetTutorial(int32_t step) const {
    services->Caches->TutorialCache->SetTutorialStep(
        metagame::TutorialExtensions::GetTutorialId(metagame::Tutorials::ClubSlamTutorial), step);
  }
  metagame::MetagameClubSlamCache& Slam() const { return *services->Caches->ClubSlamCache; }
  void Refresh() {
    metagame::UpdateClubCompetition(
        *services->Caches, Wait(me->queue->RequestAsync("metagame.clubHandler.getClubCompetitionStatus")));
    Slam().UpdateCache(Wait(me->queue->RequestAsync("metagame.clubSlamHandler.getClubSlamStatusForPlayer")));
  }
  void OpenSlam() {
    ComeHome();
    t.Click("TabBar/Social");
    const auto social = hub->GetViewControllerByType<SocialHubViewController>();
    ASSERT_TRUE(Until([&] {
      social->GoTo(SocialTab::ClubSlam);
      return t.Shown("ClubSlamTabView");
    }));
    t.Step(0.5);
  }
  // Ends a match as its server does.
  void EndMatch(const char* court, bool wins) {
    backend::Services& server = backend->GetServices();
    server.Change([&] {
      protos::MatchEndedArg match;
      match.set_matchid(std::string(court) + (wins ? " won" : " lost"));
      protos::MatchEndedTeamPlayer& player = wins ? *match.add_winnerteam() : *match.add_loserteam();
      player.set_publicid(me->id);
      player.set_tourid(court);
      RecordMatch(server, match, backend::EndedMatchKind::ClubSlam);
      return true;
    });
    Load();
    Refresh();
    t.Step(1.2);
  }
  void Win(const std::string& playerId, const metagame::Club& club, ContestKind kind, int64_t points) {
    backend::Services& server = backend->GetServices();
    server.Change([&] {
      backend::ClubContest(server, kind, backend::Clubs(server).At(club.Id)).Add(playerId, points);
      return true;
    });
  }
  void Refuse(const char* route) {
    json::Value answers = json::Object();
    if (*route) answers.Set("metagame." + std::string(route), json::Object({{"code", "DOZ-500"}}));
    core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                      json::Write(json::Object({{"answers", answers}})));
  }
  void Greet(MainHubTrigger popup) {
    MainHubPresentRequestPool& popups = *hub->Context()->Popups;
    finished = 0;
    finishing = popups.PresentationFinished.Add([this](bool) { ++finished; });
    ASSERT_TRUE(Until([&] { return popups.ShouldShowPopupTrigger(popup); }));
    EXPECT_TRUE(popups.Present(popup));
  }

  ContestWeek week;
};

TEST_F(ClubContestTest, AWonCourtAndItsChampionRestUntilTomorrow) {
  OpenSlam();
  EXPECT_EQ(t.Read("Courts/Hard1/Prize"), "30 SP");
  t.Click("Courts/Hard1");
  EXPECT_EQ(t.Read("ClubSlamCourtSelectPopupView/Win/Points"), "30 SP");
  EXPECT_EQ(t.Read("ClubSlamCourtSelectPopupView/Win/Coins"), "50");
  t.Click("ClubSlamCourtSelectPopupView/Play");
  ASSERT_TRUE(Until([&] { return !matches->played.empty(); }));
  EXPECT_EQ(matches->played.front(), "TourClubSlamHard1");
  const int64_t coins = services->Caches->PlayerCache->SoftCurrency();
  EndMatch("TourClubSlamHard1", true);
  matches->match.Complete();
  t.Step(2);
  EXPECT_EQ(services->Caches->PlayerCache->SoftCurrency(), coins + 50);
  EXPECT_EQ(t.Read("Courts/Hard1/Prize"), "Done");
  EXPECT_TRUE(t.Shown("Character0/Resting"));
  EXPECT_EQ(Slam().Cycle().GetPodiumClub(services->Caches->ClubCache->ClubId())->SlamPoints, 30);

  // No champion is left for another court, unless the player adds a second one.
  t.Click("Courts/Hard2");
  t.Click("ClubSlamCourtSelectPopupView/Play");
  EXPECT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  EXPECT_EQ(matches->played.size(), 1u);
}

TEST_F(ClubContestTest, TheHubAnnouncesTheSlamOnlyToMembers) {
  ComeHome();
  EXPECT_TRUE(t.Shown("TabBar/Social/Message"));
  services->Caches->ClubCache->SetClub(std::nullopt);  // a leader has removed the player
  t.Step(1.2);
  t.Step();  // the hub looks once a second
  EXPECT_FALSE(t.Shown("TabBar/Social/Message"));
}

TEST_F(ClubContestTest, AFootballSlamThatWasOpenedIsntAnnouncedAtHome) {
  metagame::MetagameClubCache& clubs = *services->Caches->ClubCache;
  metagame::ClubCompetitionStatus status = clubs.CompetitionStatus();
  status.CurrentEvent = {.EndTime = core::DateTime::FromUnixSeconds(week.End())};
  clubs.SetClubCompetitionStatus(status);
  ASSERT_TRUE(clubs.ShouldShowEventAnnouncementPopup());
  OpenSlam();
  EXPECT_FALSE(clubs.ShouldShowEventAnnouncementPopup());
}

TEST_F(ClubContestTest, TheLineupLeadsToTheDrinksThatItShows) {
  OpenSlam();
  t.Click("Character0");
  ASSERT_TRUE(Until([&] { return t.Shown("ClubSlamLineupView/Booster"); }));
  t.Step(1);
  EXPECT_EQ(t.Read("ClubSlamLineupView/Booster"), "-");
  t.Click("ClubSlamLineupView/Booster");
  EXPECT_TRUE(Until([&] { return t.Shown("EquipConsumableView"); }));
}

TEST_F(ClubContestTest, NobodyIsAskedToAddChampionsWhileTheirOwnAreStillLoading) {
  auto& caches = const_cast<metagame::MetagameCacheCollection&>(*services->Caches);
  caches.ClubSlamLineupCache = std::make_shared<metagame::MetagameClubSlamLineupCache>(
      services->Clock, caches.ClubSlamCache, caches.PlayerInventoryCache, services->Configs->ItemsConfig);
  CreateClients();
  ComeHome();
  me->lanes->PauseRequests();
  OpenSlam();
  t.Step(1.2);  // times are updated each second
  EXPECT_FALSE(t.Shown("Character0/Empty"));
  EXPECT_FALSE(t.Shown("Character0/Filled"));
  t.Click("Courts/Hard1");
  t.Step(0.5);
  EXPECT_FALSE(t.Shown("ClubSlamCourtSelectPopupView")) << "nobody could play there yet";
  me->lanes->ResumeRequests();
  EXPECT_TRUE(Until([&] { return t.Shown("Character0/Filled"); }));
  EXPECT_TRUE(t.Shown("Character1/Empty"));
  t.Click("Courts/Hard1");
  EXPECT_TRUE(Until([&] { return t.Shown("ClubSlamCourtSelectPopupView"); }));
}

TEST_F(ClubContestTest, NoLineupShowsUntilTheNewChampionHasArrived) {
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  metagame::PackReward champions;
  for (const auto* champion : items.GetAllItemsOfType(metagame::ItemType::CHARACTER))
    if (!items.IsSecondary(champion->Id)) champions.Items[champion->Id] = 1;
  backend::Wallet(*me->account).Grant(backend->GetServices(), champions);
  Load();
  OpenSlam();
  me->lanes->PauseRequests();
  t.Click("Character1");
  t.Step(2.5);  // times are updated each second
  EXPECT_TRUE(t.Shown("ClubSlamLineupView/LoadingNotice"));
  EXPECT_FALSE(t.Shown("ClubSlamLineupView/CharacterDetailsView"));
  EXPECT_FALSE(t.Shown("ClubSlamLineupView/ProfileDeckView"));
  me->lanes->ResumeRequests();
  EXPECT_TRUE(Until([&] { return t.Shown("ClubSlamLineupView/ProfileDeckView"); }));
  EXPECT_FALSE(t.Shown("ClubSlamLineupView/LoadingNotice"));
  EXPECT_EQ(services->Caches->ClubSlamLineupCache->ActiveLineupId(), 1);
}

TEST_F(ClubContestTest, ALostCourtCanBeTriedAgainForGems) {
  EndMatch("TourClubSlamClay", false);
  backend::Wallet(*me->account)
      .Add("hardCurrency", 9 - backend::Wallet(*me->account).Balance("hardCurrency"));
  Load();
  OpenSlam();
  EXPECT_EQ(t.Read("Courts/Clay/Prize"), "Again");
  t.Click("Courts/Clay");
  EXPECT_FALSE(t.Shown("ClubSlamCourtSelectPopupView/Play"));
  t.Click("ClubSlamCourtSelectPopupView/TryAgain");
  ASSERT_TRUE(Until([&] { return t.Shown("GemsPromotionView/Close"); }));
  t.Click("GemsPromotionView/Close");
  EXPECT_TRUE(matches->played.empty());

  backend::Wallet(*me->account).Add("hardCurrency", 1);
  Load();
  t.Step(0.5);
  t.Click("ClubSlamCourtSelectPopupView/TryAgain");
  ASSERT_TRUE(Until([&] { return !matches->played.empty(); }));
  EndMatch("TourClubSlamClay", true);
  EXPECT_EQ(services->Caches->PlayerCache->HardCurrency(), 0);
}

TEST_F(ClubContestTest, AfterTheSlamTheClubClimbsAndItsBagIsNeverLost) {
  Win(me->id, *services->Caches->ClubCache->Club(), ContestKind::Slam, 900);
  metagame::ClubPlayer rival(*backend, "Rival", 500);
  const metagame::Club best =
      Wait(rival.client->CreateClub({.Name = "Net Rushers", .Badge = "badge-crown-red", .Language = "en"}));
  Win(rival.online.id, best, ContestKind::Slam, 2000);
  MoveTo(week.End() + 60);
  Refresh();
  ASSERT_EQ(Slam().PreviousCycle()->RankPosition, 2);

  // The first attempt to get the bag fails.
  Refuse("clubSlamHandler.claimRewards");
  ComeHome();
  Greet(ClubSlamCycleChange);
  t.Step(1.5);
  t.Click("LeagueDivisionsPopupView/Continue");
  ASSERT_TRUE(Until([&] { return finished == 1; }));
  EXPECT_FALSE(t.Shown("ClubSlamCycleEndedPopupView"));

  Refuse("");
  Greet(ClubSlamCycleChange);
  ASSERT_TRUE(Until([&] { return t.Shown("ClubSlamCycleEndedPopupView/Continue"); }));
  EXPECT_FALSE(t.Shown("LeagueDivisionsPopupView"));
  EXPECT_EQ(t.Read("ClubSlamCycleEndedPopupView/Division"), "Rookie I");
  const auto owned = [&] {
    int32_t copies = 0;
    for (const auto& [id, card] : services->Caches->PlayerInventoryCache->Inventory())
      copies += card->CopiesOwned;
    return copies;
  };
  const int32_t before = owned();
  t.Step(1);
  t.Click("ClubSlamCycleEndedPopupView/Continue");
  SeeRewardsUntil([&] { return finished > 0; });
  EXPECT_GT(owned(), before);
  const int32_t now = owned();
  Load();
  EXPECT_EQ(owned(), now);
  EXPECT_FALSE(hub->Context()->Popups->ShouldShowPopupTrigger(ClubSlamCycleChange));

  // Then the player learns which club was best, and that the league is back.
  Greet(ClubSlamTopClubPopup);
  t.Until([&] { return t.Shown("ClubSlamTopClubPopupView/Continue"); });
  t.Click("ClubSlamTopClubPopupView/Continue");
  ASSERT_TRUE(Until([&] { return finished == 1; }));
  EXPECT_FALSE(hub->Context()->Popups->ShouldShowPopupTrigger(ClubSlamTopClubPopup));
}

TEST_F(ClubContestTest, PlayersWhoseGameIsOpenWhenTheSlamEndsHearOfItsResult) {
  Win(me->id, *services->Caches->ClubCache->Club(), ContestKind::Slam, 900);
  ComeHome();
  hub->Show(MainHubTab::Shop);  // on the home tab, the game asks only some minutes after midnight
  MoveTo(week.End() + 60);
  services->Caches->ClubCache->SetClubCompetitionStatus(
      {.CurrentCompetitionType = metagame::ClubCompetitionType::ClubSlam, .CurrentCompetitionEndTime = 1});
  EXPECT_TRUE(Until([&] { return Slam().PreviousCycle().has_value(); }));
}

TEST_F(ClubContestTest, AfterTheLeaguesWeekTheClubClimbs) {
  MoveTo(week.End() + 60);
  Wait(services->Clients->Club->GetPlayerClub());
  Win(me->id, *services->Caches->ClubCache->Club(), ContestKind::League, 100'000);
  MoveTo(week.End() + ContestWeek::kSeconds + 60);
  Refresh();
  Wait(services->Clients->Club->GetPlayerClub());
  ComeHome();
  Greet(ClubLeagueChange);
  ASSERT_TRUE(Until([&] { return t.Shown("LeagueDivisionsPopupView/Continue"); }));
  t.Step(1);
  EXPECT_TRUE(t.Shown("LeagueDivisionsPopupView/DateCountdown"));  // counts down to the next week
  t.Click("LeagueDivisionsPopupView/Continue");
  SeeRewardsUntil([&] { return finished > 0; });
  EXPECT_EQ(services->Caches->ClubLeagueCache->CurrentLeague()->Division, "rookie1");
  EXPECT_FALSE(hub->Context()->Popups->ShouldShowPopupTrigger(ClubLeagueChange));
}

TEST_F(ClubContestTest, TheCoachExplainsTheSlamOnceAndWhenAsked) {
  SetTutorial(0);
  OpenSlam();
  const auto listen = [&] {
    ASSERT_TRUE(Until([&] { return t.Shown("CoachOverlayView"); }));
    for (int i = 0; i < 2; ++i) {  // the first tap completes the text, the second goes on
      t.Step(1);
      t.Click("CoachOverlayView/Background");
    }
    t.Step(1);
  };
  listen();
  for (const char* part : {"Courts/Clay", "Character0", "Podium"}) {
    t.Until([&] { return t.Shown("CoachDialog"); });
    EXPECT_FALSE(t.Shown("CoachDialog/Close"));
    t.Click(part);  // only continues the guide
  }
  listen();
  EXPECT_FALSE(hub->Presenting());
  EXPECT_TRUE(services->Caches->TutorialCache->HasFinishedClubSlamTutorial());

  t.Click("Rules");
  listen();
  t.Until([&] { return t.Shown("CoachDialog/Close"); });
  const std::string first = t.Read("CoachDialog/Message");
  t.Step(1);
  FollowGuide(t);  // the guide's finger points between the courts
  t.Until([&] { return t.Shown("CoachDialog") && t.Read("CoachDialog/Message") != first; });
  t.Click("CoachDialog/Close");
  t.Step(1);
  EXPECT_FALSE(hub->Presenting());
}

// A link to friends and the founding of a club open the slam's tab on their way to another one.
TEST_F(ClubContestTest, TheCoachExplainsTheSlamOnlyWhileItShows) {
  SetTutorial(0);
  ComeHome();
  const auto followLink = [&](const char* target) {
    services->AutomatedNavigation->Execute({"features", target});
    core::Frame::Step(0.5, 4);
  };
  followLink("friends");
  EXPECT_TRUE(t.Shown("FriendsTabView"));
  EXPECT_FALSE(t.Shown("CoachOverlayView"));
  EXPECT_TRUE(Slam().ShouldShowNewClubSlamCycleBadge());

  Wait(services->Clients->Club->RemoveMember(me->id));
  hub->GetViewControllerByType<SocialHubViewController>()->GoTo(SocialTab::ClubsCreate);
  t.Step(1);
  t.Get<InputField>("ClubForm/Name").SetValue("Net Nudgers");
  t.Click("ClubForm/Send");
  ASSERT_TRUE(Until([&] { return t.Shown("ClubChatTabView"); }));
  core::Frame::Step(0.5, 4);
  EXPECT_FALSE(t.Shown("CoachOverlayView"));

  followLink("clubslam");
  EXPECT_TRUE(t.Shown("CoachOverlayView"));
  followLink("clubslam");
  EXPECT_TRUE(t.Shown("CoachOverlayView"));
  followLink("friends");
  EXPECT_FALSE(t.Shown("CoachOverlayView"));
  followLink("clubslam");
  EXPECT_TRUE(t.Shown("CoachOverlayView"));
  MoveTo(week.End() + 60);
  Slam().UpdateCache(Wait(me->queue->RequestAsync("metagame.clubSlamHandler.getClubSlamStatusForPlayer")));
  t.Step();
  EXPECT_TRUE(t.Shown("ClubSlamTabView"));
  EXPECT_FALSE(t.Shown("CoachOverlayView"));
  EXPECT_FALSE(services->Caches->TutorialCache->HasFinishedClubSlamTutorial());
}

TEST_F(ClubContestTest, StandingsShowTheGroupTheMembersAndTheWorld) {
  EndMatch("TourClubSlamHard1", true);
  OpenSlam();
  t.Click("ClubSlamInfoTickerView/Podium");
  ASSERT_TRUE(Until([&] { return t.Shown("ClubSlamSummaryTabView"); }));
  t.Step(1);
  for (const auto& [tab, table] : {std::pair("LeagueHubView/Tab0", "ClubSlamRankingsTabView"),
                                   {"LeagueHubView/Tab2", "ClubLeagueContributionsTabView"}}) {
    t.Drag(tab, {});
    ASSERT_TRUE(Until([&] { return t.Shown(table) && !t.Shown("LoadingNotice"); })) << table;
  }
}

TEST_F(ClubContestTest, InTheLeaguesWeekStandingsEndWithTheBestOfTheWorld) {
  backend::Wallet(*me->account).Add("trophies", 10'000'000);
  MoveTo(week.End() + 60);
  Refresh();
  Wait(services->Clients->Club->GetPlayerClub());
  ComeHome();
  hub->PresentViewController(CreateClubLeagueHubViewController(
      services,
      {*services->Caches->ClubCache->Club(), *services->Caches->ClubLeagueCache->CurrentLeague(), {}}));
  t.Step(1);
  for (const auto& [tab, table] : {std::pair("LeagueHubView/Tab1", "ClubLeagueRankTabView"),
                                   {"LeagueHubView/Tab2", "ClubLeagueGlobalTabView"}}) {
    t.Drag(tab, {});
    ASSERT_TRUE(Until([&] { return t.Shown(table) && !t.Shown("LoadingNotice"); })) << table;
  }
  EXPECT_EQ(t.Read("ClubRankingCell[0]/Name"), "Net Nudgers");
}

TEST_F(ClubContestTest, TheTableOfAnotherClubMarksThePlayersOwn) {
  MoveTo(week.End() + 60);
  Refresh();
  metagame::ClubPlayer rival(*backend, "Rival", 500);
  const metagame::Club other =
      Wait(rival.client->CreateClub({.Name = "Net Rushers", .Badge = "badge-crown-red", .Language = "en"}));
  ComeHome();
  hub->PresentViewController(
      CreateClubLeagueHubViewController(services, Wait(services->Clients->Club->GetClub(other.Id))));
  t.Step(1);
  t.Drag("LeagueHubView/Tab1", {});
  ASSERT_TRUE(Until([&] { return t.Shown("ClubRankingCell[1]"); }));
  for (const char* row : {"ClubRankingCell[0]", "ClubRankingCell[1]"}) {
    const bool isOwn = t.Read(row + std::string("/Name")) == "Net Nudgers";
    const Surface& ground = t.Get<Image>(row + std::string("/Club")).surface;
    EXPECT_EQ(ground.borderColor == theme::OwnRow.borderColor, isOwn) << row;
  }
}

}  // namespace
}  // namespace ui
