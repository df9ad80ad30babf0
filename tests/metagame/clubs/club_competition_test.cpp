#include "backend/bags.h"
#include "backend/clubs/club_contest.h"
#include "backend/clubs/club_slam_day.h"
#include "backend/inventory.h"
#include "backend/refusal.h"
#include "engine/core/log.h"
#include "metagame/clubs/club_player.h"
#include "metagame/clubs/metagame_cheer_up_bag_client.h"
#include "metagame/clubs/metagame_club_league_client.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/fake_caches.h"
#include "metagame/lost_answer.h"

namespace metagame {

class ClubCompetitionTest : public OnlineTest {
 protected:
  static constexpr int64_t kDay = 86'400;

  ClubCompetitionTest() {
    CopyContent();
    StartBackend();
  }
  const logging::Capture log;  // keeps quiet about refusals, which these tests provoke
  static void Found(ClubPlayer& player, const std::string& name) {
    Wait(player.client->CreateClub({.Name = name, .Badge = "badge-crown-blue", .Language = "en-US"}));
  }
  void MoveTo(int64_t time) {
    backend::Clock& clock = backend->GetServices().clock;
    clock.Move(time - clock.Now());
  }
  // Lets new players join a club.
  std::vector<std::string> Fill(const std::string& clubId, int count, int32_t trophies, int64_t lastLogin) {
    std::vector<std::string> ids;
    backend::Services& services = backend->GetServices();
    services.Change([&] {
      for (int i = 0; i < count; ++i) {
        backend::Player& player = services.players.Create().player;
        player.data.Set("lastLogin", lastLogin);
        backend::Wallet(player).Add("trophies", trophies);
        backend::Clubs clubs(services);
        metagame::Club club = clubs.At(clubId);
        clubs.Join(club, player);
        ids.push_back(player.id);
      }
      return true;
    });
    return ids;
  }
  backend::ClubContest ContestOf(backend::ContestKind kind, const std::string& clubId) {
    backend::Services& services = backend->GetServices();
    return {services, kind, backend::Clubs(services).At(clubId)};
  }
  void Win(backend::ContestKind kind, ClubPlayer& player, int64_t points) {
    backend->GetServices().Change([&] {
      ContestOf(kind, backend::ClubIdOf(*player.online.account)).Add(player.online.id, points);
      return true;
    });
  }
  static std::shared_ptr<MetagameBagCache> BagsOf(ClubPlayer& player) {
    auto bags =
        std::make_shared<MetagameBagCache>(player.configs.BagsConfig, player.configuration, player.clock);
    bags->UpdateCache(player.online.account->data["chests"]);
    return bags;
  }
  // Puts a bag into a place, where it is being unlocked or waits for another one.
  void PutBag(ClubPlayer& player, int32_t place, int64_t opensAt, json::Value queue = {}) {
    backend::Services& services = backend->GetServices();
    services.Change([&] {
      backend::BagPlaces places(*services.players.Find(player.online.id), services.clock);
      places.Put(place, json::Object({{"occupied", true},
                                      {"subType", "silver"},
                                      {"tour", "Tour1"},
                                      {"isNew", false},
                                      {"speedUpCount", 0},
                                      {"lockedUntil", backend::Clock::ToText(opensAt)},
                                      {"queue", std::move(queue)}}));
      places.Save();
      return true;
    });
  }
  struct Cheers {
    explicit Cheers(ClubPlayer& player)
        : bags(BagsOf(player)),
          cache(std::make_shared<MetagameCheerUpBagCache>(player.player, player.configs.CheerUpBagConfig)),
          client(player.online.client, player.online.queue, cache, bags, player.player) {}
    std::shared_ptr<MetagameBagCache> bags;
    std::shared_ptr<MetagameCheerUpBagCache> cache;
    MetagameCheerUpBagClient client;
  };
};

TEST_F(ClubCompetitionTest, ALeaguesWeekEndsOnceWithBagsAndANewDivision) {
  backend::Services& services = backend->GetServices();
  const auto week =
      backend::ContestWeek::Next(backend::ContestKind::League, services.clock.Now() + 14 * kDay);
  MoveTo(week.start + kDay);
  ClubPlayer ann(*backend, "Ann", 500), late(*backend, "Late", 500);
  Found(ann, "Net Rushers");
  Wait(ann.client->GetPlayerClub());
  EXPECT_TRUE(ann.league->CurrentLeague()->IsInLeague);
  EXPECT_EQ(ann.league->CurrentLeague()->ValidUntilUnixTime, week.End());
  EXPECT_EQ(ann.league->CurrentLeague()->Division, "beginner");
  Win(backend::ContestKind::League, ann, 100'000);

  const auto bags = BagsOf(ann);
  MetagameClubLeagueClient client(ann.online.queue, ann.league, bags, ann.configs.TourConfig,
                                  ann.configs.ClubSlamConfig);
  const auto ranking = Wait(client.GetLeagueLeaderboard(ann.club->ClubId(), ""));
  EXPECT_EQ(ranking.size(), 20);
  EXPECT_EQ(ranking[0].ClubId, ann.club->ClubId());
  EXPECT_NE(ann.league->CurrentLeague()->Rank, 1);
  Wait(client.GetLeagueLeaderboard(ranking[1].ClubId, ann.club->ClubId()));  // takes ann's rank from the list
  EXPECT_EQ(ann.league->CurrentLeague()->Rank, 1);
  EXPECT_EQ(Wait(client.GetLeagueContributions(ann.club->ClubId())).at(0).Earnings, 100'000);
  EXPECT_EQ(Wait(client.GetMatchInfo()).TourMatchInfo.size(), 5);

  MoveTo(week.End() - 60);
  const auto refreshStatus = [&] {
    ann.clock->now = services.clock.Now();
    Wait(ann.client->RefreshClubCompetitionStatusIfRequired());
  };
  refreshStatus();
  const auto club = Wait(late.client->GetClub(ann.club->ClubId())).Club;
  Wait(late.client->ApplyForMembership(club, ""));
  for (const ClubPlayer* const player : {&ann, &late}) {
    Wait(player->client->GetPlayerClub());
    EXPECT_EQ(player->league->IsPlayerIneligibleForRewards(), player == &late);
  }
  EXPECT_FALSE(Wait(client.GetCycleStatus()).Status.CycleChanged);
  MoveTo(week.End() + 60);
  // The first to look at the club after its week sees the new division everywhere.
  const auto seen = Wait(late.client->GetClub(ann.club->ClubId()));
  EXPECT_EQ(seen.Club.Division + " " + seen.League.Division, "rookie1 rookie1");
  refreshStatus();  // after the league's week comes the slam's
  EXPECT_TRUE(ann.club->IsClubSlamVisible());
  EXPECT_EQ(ann.club->CompetitionStatus().CurrentCompetitionEndTime, week.End() + 7 * kDay);
  EXPECT_TRUE(Until([&] { return ann.league->ChangedCycle(); }));
  const size_t before = ann.online.account->data["chests"]["pendingChests"].Size();
  const auto asked = LoseAnswer<MetagameClubLeagueClient::CycleStatus>(
      ann.online, "metagame.clubLeagueHandler.getCycleStatus", [&] { return client.GetCycleStatus(); });
  ASSERT_TRUE(asked.HasSucceeded()) << "players hear only once how a week ended";
  const auto& ended = asked.Get();
  EXPECT_TRUE(ended.Status.CycleChanged && ended.Status.ChangeStatus.Promoted);
  EXPECT_EQ(ended.Status.ChangeStatus.NewDivision, "rookie1");
  EXPECT_EQ(ended.PendingBags.size(), before + 1);
  EXPECT_EQ(ann.league->CurrentLeague()->Division, "rookie1");
  const backend::ClubContest next(services, backend::ContestKind::League,
                                  *backend::Clubs(services).Of(*ann.online.account));
  for (const auto& [rank, step] : {std::pair(5, 1), {6, 0}, {15, 0}, {16, -1}})
    EXPECT_EQ(next.DivisionStepAt(rank, 20), step) << rank;
  const auto again = Wait(client.GetCycleStatus());
  EXPECT_FALSE(again.Status.CycleChanged);
  EXPECT_EQ(again.PendingBags.size(), before + 1);

  // Players who joined just for the prize get none.
  const auto lateBags = BagsOf(late);
  MetagameClubLeagueClient lateClient(late.online.queue, late.league, lateBags, late.configs.TourConfig,
                                      late.configs.ClubSlamConfig);
  const auto nothing = Wait(lateClient.GetCycleStatus());
  EXPECT_TRUE(nothing.Status.CycleChanged && late.league->IsPlayerIneligibleForRewards());
  EXPECT_EQ(nothing.PendingBags.size(), before);
}

TEST_F(ClubCompetitionTest, AClubWhoseMembersAreAllAwayKeepsItsDivisionEvenIfStrangersLookAtIt) {
  const auto week = backend::ContestWeek::Next(backend::ContestKind::League,
                                               backend->GetServices().clock.Now() + 14 * kDay);
  MoveTo(week.start + kDay);
  ClubPlayer ann(*backend, "Ann", 500), stranger(*backend, "Bob", 500);
  Found(ann, "Net Rushers");
  backend->GetServices().Change([&] {
    ann.online.account->data.Set("lastLogin", week.start - 10 * kDay);
    return true;
  });
  Win(backend::ContestKind::League, ann, 100'000);
  for (int weeks = 0; weeks < 5; ++weeks) {
    MoveTo(week.End() + weeks * 7 * kDay + kDay);
    EXPECT_EQ(Wait(stranger.client->GetClub(ann.club->ClubId())).Club.Division, "rookie1") << weeks;
  }
}

// Home announces a result only in the week after it. Two weeks later comes the next result of this kind.
TEST_F(ClubCompetitionTest, PlayersWhoWereAwayAfterAContestStillGetTheBag) {
  backend::Services& services = backend->GetServices();
  const auto week =
      backend::ContestWeek::Next(backend::ContestKind::League, services.clock.Now() + 14 * kDay);
  MoveTo(week.start + kDay);
  ClubPlayer ann(*backend, "Ann", 500);
  Found(ann, "Net Rushers");
  const auto bagsAt = [&](int64_t time) {
    MoveTo(time);
    const json::Value loaded = Wait(ann.online.queue->RequestAsync("metagame.playerHandler.getPlayer"));
    return loaded["player"]["chests"]["pendingChests"].Size();
  };
  Win(backend::ContestKind::League, ann, 100'000);
  const size_t before = bagsAt(week.End() - kDay);
  EXPECT_EQ(bagsAt(week.End() + kDay), before);  // no bag yet: home gives it with the league's result
  Win(backend::ContestKind::Slam, ann, 100'000);
  for (int time = 0; time < 2; ++time) EXPECT_EQ(bagsAt(week.End() + 8 * kDay), before + 1);
  EXPECT_EQ(bagsAt(week.End() + 15 * kDay), before + 2);
}

// If nobody in the club has played the last contest, the club's latest result is that of an earlier one. Its
// division may have changed since.
TEST_F(ClubCompetitionTest, PlayersWhoReturnAfterWeeksGetTheBagButNoOldResult) {
  backend::Services& services = backend->GetServices();
  ClubPlayer ann(*backend, "Ann", 500);
  Found(ann, "Net Rushers");
  const auto ask = [&](const char* route) {
    return Wait(ann.online.queue->RequestAsync(std::string("metagame.") + route));
  };
  for (const auto kind : {backend::ContestKind::League, backend::ContestKind::Slam}) {
    SCOPED_TRACE(static_cast<int>(kind));
    const auto week = backend::ContestWeek::Next(kind, services.clock.Now() + 14 * kDay);
    MoveTo(week.start + kDay);
    ask("playerHandler.authenticate");
    const size_t before = ask("playerHandler.getPlayer")["player"]["chests"]["pendingChests"].Size();
    Win(kind, ann, 100'000);
    MoveTo(week.End() + 15 * kDay);
    EXPECT_EQ(ask("playerHandler.getPlayer")["player"]["chests"]["pendingChests"].Size(), before + 1);
    EXPECT_EQ(ask("clubHandler.getPlayerClub")["league"]["cycleChanged"], false);
    const json::Value slam = ask("clubSlamHandler.getClubSlamStatusForPlayer")["cycleInformation"];
    EXPECT_FALSE(slam.Contains("previousCycle"));
  }
}

TEST(ClubSlamLineupTest, StatesAreReadFromWhateverListABackEndSends) {
  const auto states = ClubSlamLineup::ReadStates(json::Parse(
      R"([null, 3, {"position": 2, "deck_state": "Unavailable"}, {"position": 2, "deck_state": "Available"}])"));
  EXPECT_EQ(states, (std::map<int32_t, ClubSlamLineupState>{{2, ClubSlamLineupState::Available}}));
  EXPECT_TRUE(ClubSlamLineup::ReadStates({}).empty());
}

// A member's client and caches for the slam.
struct SlamOf {
  explicit SlamOf(ClubPlayer& player)
      : inventory(std::make_shared<PlayerInventoryCache>(player.configs, std::make_shared<FakePremium>(false),
                                                         player.configuration)),
        cache(std::make_shared<MetagameClubSlamCache>(player.clock, player.configs.ClubSlamConfig,
                                                      player.seen)),
        lineups(std::make_shared<MetagameClubSlamLineupCache>(player.clock, cache, inventory,
                                                              player.configs.ItemsConfig)),
        client(player.online.queue, cache, lineups, player.club, nullptr),
        _player(player) {
    inventory->UpdateCache(player.online.account->data["inventory"]);
  }
  void Refresh() {
    _player.clock->now = _player.services.clock.Now();
    int changes = 0;
    const auto heard = cache->AddCacheObserverCallback([&](const auto&) { ++changes; }, true);
    client.RefreshCycle(false);
    client.RefreshCycle(false);  // ignored, as the first request is still running
    EXPECT_TRUE(core::testing::Until([&] { return changes == 1; }, [] { core::Frame::Step(0.01); }));
  }
  const std::shared_ptr<PlayerInventoryCache> inventory;
  const std::shared_ptr<MetagameClubSlamCache> cache;
  const std::shared_ptr<MetagameClubSlamLineupCache> lineups;
  MetagameClubSlamClient client;

 private:
  ClubPlayer& _player;
};

// Two players found a club each and stay alone in it. One wins every match of the week, the other does
// nothing.
TEST_F(ClubCompetitionTest, TheSlamPromotesClubsWhoseMembersWin) {
  backend::Services& services = backend->GetServices();
  const auto week = backend::ContestWeek::Next(backend::ContestKind::Slam, services.clock.Now() + 14 * kDay);
  MoveTo(week.start - 2 * kDay);
  ClubPlayer ann(*backend, "Ann", 500), idle(*backend, "Idle", 500);
  Found(ann, "Net Rushers");
  Found(idle, "Net Sleepers");
  SlamOf anns(ann), idles(idle);
  MoveTo(week.start + 60);
  idles.Refresh();
  for (int day = 0; day < 7; ++day) {
    MoveTo(week.start + day * kDay + 120);
    services.Change([&] {
      for (const ClubSlamCourt court :
           {ClubSlamCourt::Hard1, ClubSlamCourt::Hard2, ClubSlamCourt::Grass, ClubSlamCourt::Clay}) {
        const auto reward = backend::ClubSlamDay(services, *ann.online.account).Play(court, true);
        backend::ClubContest(services, backend::ContestKind::Slam,
                             *backend::Clubs(services).Of(*ann.online.account))
            .Add(ann.online.id, reward.points);
      }
      return true;
    });
  }
  MoveTo(week.End() - 60);
  anns.Refresh();
  const ClubSlamGroup group = anns.cache->Cycle().Group.value();
  ASSERT_EQ(group.Clubs.size(), 5u);
  EXPECT_EQ(group.Clubs.front().Id, ann.club->ClubId());
  EXPECT_EQ(group.Clubs.front().SlamPoints, 7 * 4 * 30);
  EXPECT_GT(group.Clubs[1].SlamPoints, 400);  // another club was close behind
  EXPECT_EQ(group.Clubs.back().Id, idle.club->ClubId());
  EXPECT_EQ(group.ClubsWith(ClubSlamResult::Promoted).size(), 2u);

  MoveTo(week.End() + 60);
  anns.Refresh();
  idles.Refresh();
  const ClubSlamPreviousCycle won = anns.cache->PreviousCycle().value(),
                              lost = idles.cache->PreviousCycle().value();
  EXPECT_EQ(won.Result, ClubSlamResult::Promoted);
  EXPECT_EQ(won.Division + "-" + anns.cache->CurrentDivision().internalName, "beginner-rookie1");
  EXPECT_EQ(won.Rewards->BagType, "king");
  EXPECT_EQ(won.TopClub->ClubName, "Net Rushers");
  EXPECT_EQ(lost.RankPosition, 5);
  EXPECT_EQ(lost.Result, ClubSlamResult::Remain);  // there is no lower division
  EXPECT_EQ(lost.Rewards->BagType, "silver");
  anns.Refresh();
  EXPECT_EQ(anns.cache->CurrentDivision().internalName, "rookie1");  // promoted only once
}

TEST_F(ClubCompetitionTest, TheChampionChosenForTheSlamPlaysAfterARestartToo) {
  ClubPlayer ann(*backend, "Ann", 500);
  Found(ann, "Net Rushers");
  ann.services.Change([&] {
    backend::Inventory inventory(*ann.services.players.Find(ann.online.id), ann.services);
    inventory.Earn("2a86def0-0981-5f73-a9b7-d563c0398202", 1);
    inventory.Save();
    return true;
  });
  SlamOf slam(ann), restarted(ann);
  Wait(slam.client.CreateLineup());
  Wait(slam.client.EquipLineup(1));
  Wait(restarted.client.GetLineups());
  EXPECT_EQ(restarted.lineups->ActiveLineupId(), 1);
}

TEST_F(ClubCompetitionTest, NewcomersInATopClubGetItsBagsOfTheirOwnTour) {
  backend::Services& services = backend->GetServices();
  const auto week =
      backend::ContestWeek::Next(backend::ContestKind::League, services.clock.Now() + 14 * kDay);
  MoveTo(week.start + kDay);
  ClubPlayer ann(*backend, "Ann", 100);
  const std::string ownTour = backend::Wallet(*ann.online.account).HighestTour(services).TourId;
  ASSERT_EQ(ownTour, "Tour2");
  Found(ann, "Net Rushers");
  services.Change([&] {
    json::Value club = services.clubs.Find(ann.club->ClubId());
    club.Set("division", "master1");
    services.clubs.Set(ann.club->ClubId(), club);
    return true;
  });
  Win(backend::ContestKind::League, ann, 100'000);
  // The highest division has too few computed clubs, so some in the group come from lower ones.
  // Their pages name the group's division.
  for (const auto& row : ContestOf(backend::ContestKind::League, ann.club->ClubId()).Standings())
    EXPECT_EQ(Wait(ann.client->GetClub(row.id)).Club.Division, "master1") << row.name;
  MoveTo(week.End() + 60);
  const auto bags = BagsOf(ann);
  MetagameClubLeagueClient client(ann.online.queue, ann.league, bags, ann.configs.TourConfig,
                                  ann.configs.ClubSlamConfig);
  const MetagameMatchBag won = Wait(client.GetCycleStatus()).PendingBags.back();
  EXPECT_EQ(won.Type + " " + won.TourId, "platinum Tour1");  // Ann's own league is the beginners' one

  Win(backend::ContestKind::Slam, ann, 100'000);
  MoveTo(week.End() + 7 * kDay + 60);
  SlamOf anns(ann);
  anns.Refresh();
  EXPECT_NE(anns.cache->PreviousCycle()->Rewards->TourId, ownTour);  // the game says why her bag differs
  EXPECT_EQ(Wait(anns.client.ClaimRewards()).Bag.TourId, ownTour);
}

TEST_F(ClubCompetitionTest, ASlamThatNobodyCanPlayRelegatesNoClub) {
  backend::Services& services = backend->GetServices();
  const auto week = backend::ContestWeek::Next(backend::ContestKind::Slam, services.clock.Now() + 14 * kDay);
  MoveTo(week.start - kDay);
  ClubPlayer ann(*backend, "Ann", 500);
  Found(ann, "Net Rushers");
  Win(backend::ContestKind::League, ann, 100'000);
  ChangeDocument("clubs", [](json::Value& rules) { rules.Set("enabled", false); });
  for (const int64_t time : {week.start + kDay, week.End() - kDay, week.End() + kDay}) {
    MoveTo(time);
    Wait(ann.online.queue->RequestAsync("metagame.playerHandler.getPlayer"));
    const json::Value answer = Wait(ann.online.queue->RequestAsync("metagame.clubHandler.getPlayerClub"));
    EXPECT_EQ(answer["club"]["division"].Text(), "rookie1");
  }
}

TEST_F(ClubCompetitionTest, ComputedRivalsHaveAsManyActiveMembersAsTheClub) {
  backend::Services& services = backend->GetServices();
  const auto week =
      backend::ContestWeek::Next(backend::ContestKind::League, services.clock.Now() + 14 * kDay);
  MoveTo(week.start + 60);
  ClubPlayer ann(*backend, "Ann", 500);
  Found(ann, "Net Rushers");
  const std::string club = ann.club->ClubId();
  const std::vector<std::string> away = Fill(club, 12, 3000, week.start - 15 * kDay);
  const auto rank = [&] { return ContestOf(backend::ContestKind::League, club).RowOf(club).rank; };
  Win(backend::ContestKind::League, ann, 2500);
  MoveTo(week.start + 5 * kDay);
  EXPECT_EQ(rank(), 1);
  const std::vector<std::string> fresh = Fill(club, 9, 100, services.clock.Now());
  EXPECT_EQ(rank(), 1) << "new members cost the club its place at once";
  MoveTo(week.End() - 60);
  EXPECT_GT(rank(), 1) << "new members should play";

  // The next leader is somebody who plays, even if others have more trophies.
  services.Change([&] {
    backend::Clubs(services).Leave(*services.players.Find(ann.online.id));
    return true;
  });
  EXPECT_EQ(std::ranges::count(fresh, backend::Clubs(services).At(club).GetOwner()->Id), 1);
}

TEST_F(ClubCompetitionTest, AComputedClubClimbsWhileAPlayerIsInIt) {
  backend::Services& services = backend->GetServices();
  const auto week =
      backend::ContestWeek::Next(backend::ContestKind::League, services.clock.Now() + 14 * kDay);
  MoveTo(week.start + kDay);
  ClubPlayer ann(*backend, "Ann", 500);
  const ClubSummary club = Wait(ann.client->GetRecommendedClubs("en-US")).at(0);
  const auto division = [&] {
    const auto found = backend::Clubs(services).Search([&](auto& one) { return one.Id == club.Id; }, 1);
    EXPECT_EQ(backend::Clubs(services).At(club.Id).Division, found.at(0).Division);
    return found[0].Division;
  };
  Wait(ann.client->ApplyForMembership(Wait(ann.client->GetClub(club.Id)).Club, ""));
  Win(backend::ContestKind::League, ann, 100'000);
  MoveTo(week.End() + 60);
  const auto result = ContestOf(backend::ContestKind::League, club.Id).LastResult();
  ASSERT_TRUE(result && result->isPromoted);
  EXPECT_NE(result->nextDivision, club.Division);
  services.Change([&] {
    ContestOf(backend::ContestKind::League, club.Id);  // settles the week and stores its result
    return true;
  });
  EXPECT_EQ(division(), result->nextDivision);
  Wait(ann.client->RemoveMember(ann.online.id));
  EXPECT_EQ(division(), club.Division);
}

TEST_F(ClubCompetitionTest, TheSlamsWorldRankingAgreesWithEachClubsOwnTable) {
  backend::Services& services = backend->GetServices();
  const auto week = backend::ContestWeek::Next(backend::ContestKind::Slam, services.clock.Now() + 14 * kDay);
  MoveTo(week.start + 60);
  ClubPlayer ann(*backend, "Ann", 500), bob(*backend, "Bob", 500), stranger(*backend, "Stranger", 500);
  Found(ann, "Net Rushers");
  Found(bob, "Net Nudgers");
  services.Change([&] {  // Bob's club is larger, and in another group
    json::Value club = services.clubs.Find(bob.club->ClubId());
    club.Set("division", "junior1");
    services.clubs.Set(bob.club->ClubId(), club);
    return true;
  });
  Fill(bob.club->ClubId(), 5, 100, services.clock.Now());
  for (ClubPlayer* const player : {&ann, &bob}) Win(backend::ContestKind::Slam, *player, 700);
  MoveTo(week.End() - 60);
  const backend::ClubContest anns = ContestOf(backend::ContestKind::Slam, ann.club->ClubId());
  const auto pointsOf = [](const std::vector<backend::ClubContest::Row>& rows, const std::string& id) {
    return std::ranges::find(rows, id, &backend::ClubContest::Row::id)->points;
  };
  const std::vector<backend::ClubContest::Row> table = anns.Standings(), world = anns.AllClubs();
  for (const backend::ClubContest::Row& row : table)
    EXPECT_EQ(pointsOf(world, row.id), row.points) << row.name;

  // A club without real players is in no group. Its own table has the same points as the world's.
  const Club computed = backend::Clubs(services).At(services.population.ClubSummaryAt(400).Id);
  const backend::ClubContest its =
      backend::ClubContest::SeenBy(*stranger.online.account, services, backend::ContestKind::Slam, computed);
  EXPECT_EQ(its.RowOf(computed.Id).points, pointsOf(its.AllClubs(), computed.Id));
  int64_t members = 0;
  for (const ClubMember& member : computed.Members) members += its.PointsOf(member.Id);
  EXPECT_EQ(members, its.RowOf(computed.Id).points);

  // A club may end while somebody looks at its tables. That doesn't restart the game.
  int restarts = 0;
  stranger.online.lanes->SetAbortCallback([&](const auto&, const auto&) { ++restarts; });
  SlamOf slam(stranger);
  MetagameClubLeagueClient league(stranger.online.queue, stranger.league, BagsOf(stranger),
                                  stranger.configs.TourConfig, stranger.configs.ClubSlamConfig);
  EXPECT_EQ(CodeOf(slam.client.GetContributions("gone")), "DOZ-404");
  EXPECT_EQ(CodeOf(slam.client.GetGlobalRankingsData("gone")), "DOZ-404");
  EXPECT_EQ(CodeOf(league.GetLeagueContributions("gone")), "DOZ-404");
  EXPECT_EQ(CodeOf(league.GetLeagueLeaderboard("gone", "")), "DOZ-404");
  EXPECT_EQ(restarts, 0);
}

TEST_F(ClubCompetitionTest, ChampionsEnterTheSlamInTheFormThatThePlayerChose) {
  const std::string first = "2a86def0-0981-5f73-a9b7-d563c0398202",
                    second = "012f0b5a-6af6-56a5-ba6b-878bbe09a589";
  for (const bool isPlaying : {true, false}) {
    ClubPlayer ann(*backend, "Ann", 500);
    ann.services.Change([&] {
      backend::Inventory inventory(*ann.services.players.Find(ann.online.id), ann.services);
      inventory.Earn(first, 1);
      inventory.Save();  // the second form comes with the first
      if (isPlaying)
        for (DeckRecord& deck : inventory.decks) deck.equipped = deck.character == second;
      inventory.Save();
      return true;
    });
    if (!isPlaying)
      Wait(ann.online.queue->RequestAsync("metagame.itemHandler.selectCharacterForm",
                                          json::Object({{"characterId", first}, {"formId", second}})));
    Found(ann, isPlaying ? "Net Rushers" : "Net Sleepers");
    const auto ask = [&](const char* what) {
      return ann.online.queue->RequestOffQueueAsync("metagame.clubSlamHandler." + std::string(what));
    };
    const json::Value automatic = Wait(ask("getClubSlamLineup"))["playerDecks"];
    EXPECT_EQ(automatic[0]["character"] == json::Value(second), isPlaying);
    while (CodeOf(ask("createClubSlamLineup")).empty()) {
    }
    std::multiset<std::string> characters;
    const json::Value lineups = Wait(ask("getClubSlamLineup"))["playerDecks"];
    for (const json::Value& lineup : lineups.Items()) characters.insert(lineup["character"].Text());
    EXPECT_EQ(lineups[lineups.Size() - 1]["equipped"], json::Value(true))
        << "games show the new one as active";
    EXPECT_EQ(characters.count(second), 1u);
    EXPECT_EQ(characters.count(first), 0u);
  }
}

TEST_F(ClubCompetitionTest, EveryCourtOfTheSlamIsPlayedOnceADay) {
  backend::Services& services = backend->GetServices();
  const auto week = backend::ContestWeek::Next(backend::ContestKind::Slam, services.clock.Now() + 14 * kDay);
  MoveTo(week.start - 2 * kDay);
  ClubPlayer ann(*backend, "Ann", 500);
  const auto decks = [&] {
    return Wait(ann.online.queue->RequestAsync("metagame.clubSlamHandler.getClubSlamLineup"));
  };
  EXPECT_EQ(decks()["playerDecks"].Size(), 0u);
  Found(ann, "Net Rushers");
  EXPECT_EQ(decks()["automaticDeckCreation"], json::Value(true));
  MoveTo(week.start + 60);
  SlamOf anns(ann);
  const auto& slam = anns.cache;
  const auto& lineups = anns.lineups;
  MetagameClubSlamClient& client = anns.client;
  Wait(client.GetLineups());
  ASSERT_TRUE(lineups->ActiveLineup());
  EXPECT_EQ(lineups->ActiveDeckOf(0), anns.inventory->GetDecks()[0]);
  anns.Refresh();
  EXPECT_EQ(slam->Status(), ClubSlamStatus::Running);
  const MetagameClubClient::ClubInfo info = Wait(ann.client->GetClub(ann.club->ClubId()));
  EXPECT_TRUE(info.Slam.GetPodiumClub(info.Club.Id));
  EXPECT_EQ(slam->CourtData().size(), 4);
  EXPECT_EQ(slam->CourtData().at(ClubSlamCourt::Clay).WinnerReward.SlamPoints, 30);
  EXPECT_TRUE(slam->ShouldShowDailyClubSlamHubBadge());
  slam->MarkDailyClubSlamHubBadgeAsSeen();
  EXPECT_FALSE(slam->ShouldShowDailyClubSlamHubBadge());

  // After a defeat, the player has another try. After that, the court and the character have to rest.
  const auto play = [&](bool hasWon) {
    services.Change([&] {
      backend::Player& account = *services.players.Find(ann.online.id);
      backend::ClubSlamDay today(services, account);
      today.CheckCourt(ClubSlamCourt::Clay);
      today.BeginMatch();
      const auto reward = today.Play(ClubSlamCourt::Clay, hasWon);
      backend::ClubContest(services, backend::ContestKind::Slam, *backend::Clubs(services).Of(account))
          .Add(account.id, reward.points);
      return true;
    });
    anns.Refresh();
    return slam->CourtData().at(ClubSlamCourt::Clay).CourtState(ann.clock->now);
  };
  EXPECT_EQ(play(false), ClubSlamCourtState::TryAgain);
  EXPECT_FALSE(lineups->ActiveLineup()->IsOnCooldown(ann.clock->now));
  EXPECT_EQ(play(true), ClubSlamCourtState::Unavailable);
  EXPECT_TRUE(lineups->ActiveLineup()->IsOnCooldown(ann.clock->now));
  EXPECT_THROW(play(true), backend::Refusal);
  EXPECT_EQ(Wait(client.GetContributions(ann.club->ClubId())).at(0).SlamPoints, 40);
  const auto world = Wait(client.GetGlobalRankingsData(ann.club->ClubId()));
  EXPECT_EQ(world.Top100.size(), 100);

  // The next day, everything is available again. After the week, its bag can be claimed once.
  ann.clock->now += kDay;
  EXPECT_FALSE(lineups->ActiveLineup()->IsOnCooldown(ann.clock->now));
  EXPECT_TRUE(slam->ShouldShowDailyClubSlamHubBadge());
  slam->MarkDailyClubSlamHubBadgeAsSeen();  // before the new day's courts have been loaded
  EXPECT_FALSE(slam->ShouldShowDailyClubSlamHubBadge());

  // Operators may decide that another try earns only the points beyond those of the lost first one, and that
  // matches earn no coins.
  MoveTo(week.start + kDay + 60);
  EXPECT_GT(slam->CourtData().at(ClubSlamCourt::Hard1).WinnerReward.SoftCurrency, 0);
  ChangeDocument("club_slam", [](json::Value& rules) {
    rules.Set("enableScoreOptimization", true);
    rules.Set("enableSoftCurrencyMatchReward", false);
  });
  EXPECT_EQ(play(false), ClubSlamCourtState::TryAgain);
  EXPECT_EQ(slam->CourtData().at(ClubSlamCourt::Hard1).WinnerReward.SoftCurrency, 0);
  EXPECT_EQ(slam->CourtData().at(ClubSlamCourt::Clay).WinnerReward.SlamPoints, 20);
  EXPECT_EQ(slam->CourtData().at(ClubSlamCourt::Hard1).WinnerReward.SlamPoints, 30);
  EXPECT_EQ(play(true), ClubSlamCourtState::Unavailable);
  EXPECT_EQ(Wait(client.GetContributions(ann.club->ClubId())).at(0).SlamPoints, 40 + 30);

  // Operators may turn the slam into a football slam.
  ChangeDocument("economy", [](json::Value& economy) {
    json::Value rules = economy["clubSlam"];
    rules.Set("pointsPerGoal", 2);
    economy.Set("clubSlam", rules);
  });
  anns.Refresh();
  EXPECT_TRUE(slam->Cycle().IsFootballEvent);
  EXPECT_EQ(slam->CourtData().begin()->first, ClubSlamCourt::Football1);
  ann.clock->now = services.clock.Now();
  Wait(ann.client->RefreshClubCompetitionStatusIfRequired());
  EXPECT_TRUE(ann.club->ShouldShowEventAnnouncementPopup());

  MoveTo(week.End() + 60);
  anns.Refresh();
  EXPECT_EQ(slam->Status(), ClubSlamStatus::NoCycle);
  ASSERT_TRUE(slam->PreviousCycle());
  EXPECT_TRUE(slam->PreviousCycle()->EligibleForRewards);
  const auto claim = LoseAnswer<MetagameClubSlamClient::Rewards>(
      ann.online, "metagame.clubSlamHandler.claimRewards", [&] { return client.ClaimRewards(); });
  ASSERT_TRUE(claim.HasSucceeded());
  EXPECT_EQ(claim.Get().Bag.Type, slam->PreviousCycle()->Rewards->BagType);
  try {
    Wait(client.ClaimRewards());
    ADD_FAILURE() << "claimed twice";
  } catch (const net::MetagameClientResponseException& error) {
    EXPECT_EQ(error.Code(), "DOZ-403");
  }
  anns.Refresh();  // another device may still show the claimed prize
  EXPECT_FALSE(slam->PreviousCycle()->Rewards);

  // Players who join now had no part in it.
  ClubPlayer late(*backend, "Late", 500);
  Wait(late.client->ApplyForMembership(Wait(late.client->GetClub(ann.club->ClubId())).Club, ""));
  SlamOf lates(late);
  lates.Refresh();
  EXPECT_EQ(lates.cache->CurrentDivision().internalName, slam->CurrentDivision().internalName);
  EXPECT_FALSE(lates.cache->PreviousCycle());
}

TEST_F(ClubCompetitionTest, MembersCheerABagOn) {
  ClubPlayer ann(*backend, "Ann", 500), bob(*backend, "Bob", 500), stranger(*backend, "Stranger", 500);
  Found(ann, "Net Rushers");
  Wait(bob.client->ApplyForMembership(Wait(bob.client->GetClub(ann.club->ClubId())).Club, ""));
  backend::Services& services = backend->GetServices();
  const int64_t opensAt = services.clock.Now() + 1000;
  PutBag(ann, 1, opensAt);
  Cheers anns(ann), bobs(bob), strangers(stranger);
  const std::string id = Wait(anns.client.CreateCheerUpRequest(1));
  EXPECT_THROW(Wait(anns.client.CreateCheerUpRequest(1)), net::MetagameClientResponseException);
  ASSERT_TRUE(Until([&] { return anns.cache->OwnCheerUpRequest() && bobs.cache->AnyRequestToCheerUp(); }));
  EXPECT_FALSE(anns.cache->AnyRequestToCheerUp());
  EXPECT_THROW(Wait(strangers.client.SendCheerUp(id)), net::MetagameClientResponseException);

  const int64_t coins = bob.player->SoftCurrency();
  const core::DateTime founded = Wait(bob.client->GetClub(ann.club->ClubId())).Club.CheerUpLastUpdate;
  services.clock.Move(60);
  const auto cheer = LoseAnswer<int32_t>(bob.online, "metagame.clubChestCheerUpHandler.sendCheerUp",
                                         [&] { return bobs.client.SendCheerUp(id); });
  EXPECT_EQ(cheer.Get(), 10);
  EXPECT_EQ(bob.player->SoftCurrency(), coins + 10);
  EXPECT_FALSE(bobs.cache->AnyRequestToCheerUp());
  EXPECT_GE(Wait(bob.client->GetClub(ann.club->ClubId())).Club.CheerUpLastUpdate - founded,
            std::chrono::seconds(60));
  EXPECT_TRUE(Until([&] { return anns.bags->MatchBags()[1].UnlockAt == opensAt - 600; }));
  EXPECT_EQ(Wait(bobs.client.SendCheerUpToAll()), 0);  // each member can cheer only once

  // The request ends with the membership, and doesn't come back with the next one.
  Wait(ann.client->RemoveMember(ann.online.id));
  EXPECT_TRUE(Until([&] { return bobs.cache->CheerUpRequests().empty(); }));
  Wait(ann.client->ApplyForMembership(Wait(ann.client->GetClub(bob.club->ClubId())).Club, ""));
  const std::string again = Wait(anns.client.CreateCheerUpRequest(1));
  EXPECT_THROW(Wait(bobs.client.SendCheerUp(again)), net::MetagameClientResponseException);

  // The request also ends when the bag can be opened.
  backend->GetServices().clock.Move(86'400);
  EXPECT_THROW(Wait(bobs.client.SendCheerUp(again)), net::MetagameClientResponseException);
  EXPECT_TRUE(Until([&] { return bobs.cache->CheerUpRequests().empty(); }));

  // After opening the bag, the player can ask for cheers for the next one.
  ASSERT_TRUE(anns.cache->OwnCheerUpRequest());
  Wait(ann.online.queue->RequestAsync("metagame.chestHandler.openMatchChest",
                                      json::Object({{"position", 1}})));
  EXPECT_TRUE(Until([&] { return !anns.cache->OwnCheerUpRequest(); }));

  // New requests are listed last.
  for (const char* newest : {"b", "a"}) {
    bobs.cache->AddRequest({.Id = newest});
    EXPECT_EQ(bobs.cache->RequestsToCheerUp().back()->Id, newest);
  }
}

// Otherwise the back end would refuse to open a bag that the player's client believes to be ready.
TEST_F(ClubCompetitionTest, ACheerThatOpensABagBeginsTheNextOneNow) {
  ClubPlayer ann(*backend, "Ann", 500), bob(*backend, "Bob", 500);
  Found(ann, "Net Rushers");
  Wait(bob.client->ApplyForMembership(Wait(bob.client->GetClub(ann.club->ClubId())).Club, ""));
  const int64_t opensAt = backend->GetServices().clock.Now() + 300;
  PutBag(ann, 1, opensAt);
  PutBag(ann, 2, opensAt + 7200,
         json::Object({{"addedToQueue", true}, {"startUnlockingAt", backend::Clock::ToText(opensAt)}}));
  Cheers anns(ann), bobs(bob);
  const std::string id = Wait(anns.client.CreateCheerUpRequest(1));
  ASSERT_TRUE(Until([&] { return anns.cache->OwnCheerUpRequest(); }));
  Wait(bobs.client.SendCheerUp(id));
  ASSERT_TRUE(Until([&] { return anns.bags->MatchBags()[1].UnlockAt < opensAt; }));
  EXPECT_EQ(anns.bags->MatchBags()[2].UnlockAt, BagsOf(ann)->MatchBags()[2].UnlockAt);
}

}  // namespace metagame
