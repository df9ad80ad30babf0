#include "backend/wallet.h"
#include "metagame/progress/progress_caches.h"

namespace metagame {
namespace {

class ProgressTest : public OnlineTest {
 protected:
  ProgressTest() { StartBackend(); }

  // A match against a bot, as the player's device reports it. The answer has what it earned.
  json::Value Win(const OnlinePlayer& online) {
    const json::Value winner = json::Object({{"publicId", online.id}, {"tourId", "Tour3"}}),
                      bot = json::Object({{"publicId", "bot"}, {"botSkill", "easy"}, {"tourId", "Tour3"}});
    const json::Value match = json::Object({{"matchId", "match" + std::to_string(++matches)},
                                            {"winnerPoints", 7},
                                            {"loserPoints", 3},
                                            {"winnerTeam", json::Array({winner})},
                                            {"loserTeam", json::Array({bot})}});
    return Wait(
        online.queue->RequestAsync("metagame.localMatchesHandler.matchEnded", match))["Players"][online.id];
  }
  std::shared_ptr<const foundation::IClock> Clock() {
    return std::shared_ptr<const foundation::IClock>(std::shared_ptr<void>(), &backend->GetServices().clock);
  }

  int matches = 0;
};

}  // namespace

TEST_F(ProgressTest, AMatchWonMovesQuestsAndTheirClaimMovesTheSeason) {
  OnlinePlayer online(*backend);
  ProgressCaches caches(online, Clock());
  Wait(caches.Load());
  ASSERT_EQ(caches.quests->ActiveQuests().size(), 3);
  EXPECT_EQ(caches.quests->ActiveQuests().front()->Difficulty, QuestDifficulty::Hard);

  size_t progressed = 0;
  const auto counts =
      caches.quests->QuestsProgressed.Add([&](const auto& quests) { progressed = quests.size(); });
  Win(online);
  caches.seasons->GiveMatchPoints(7);
  ASSERT_TRUE(Until([&] { return progressed == 3; }));
  const auto easy = caches.quests->ActiveQuests().front();  // what can be claimed comes first
  EXPECT_EQ(easy->Difficulty, QuestDifficulty::Easy);
  EXPECT_EQ(caches.quests->CountQuestsToClaim(), 1);

  const backend::Wallet wallet(*online.account);
  const int64_t coins = wallet.Balance("softCurrency"), shown = caches.player->SoftCurrency();
  const auto claim = caches.questsClient.ClaimQuest(easy->Id, "QuestsView");
  EXPECT_EQ(claim.SeasonPoints, 10);
  EXPECT_EQ(caches.player->SoftCurrency(), shown + 50);  // before the answer
  Wait(claim.Confirmed);
  EXPECT_EQ(wallet.Balance("softCurrency"), coins + 50);
  EXPECT_EQ(caches.ReportedEvents(),
            "DailyQuestsProgress DailyQuestsCompletion DailyQuestsProgress DailyQuestsProgress "
            "BattlePassProgress DailyQuestsClaimReward ");

  // The next login finds all of it, and so does a back end that starts anew.
  ProgressCaches after(online, Clock());
  Wait(after.Load());
  EXPECT_EQ(after.seasons->CurrentSeason()->RewardsTrack.Score, 17);
  EXPECT_EQ(caches.seasons->CurrentSeason()->RewardsTrack.Score, 17);
  EXPECT_TRUE(after.quests->GetQuestById(easy->Id)->Claimed);
  EXPECT_EQ(after.quests->GetIncompleteQuests().size(), 2);
  const json::Value quests = online.account->data["quests"], seasons = online.account->data["seasons"];
  backend.reset();
  StartBackend();
  const json::Value& stored = backend->GetServices().players.Find(online.id)->data;
  EXPECT_EQ(stored["quests"], quests);
  EXPECT_EQ(stored["seasons"], seasons);
}

TEST_F(ProgressTest, EachDayHasNewQuestsAndKeepsFinishedOnes) {
  OnlinePlayer online(*backend);
  ProgressCaches caches(online, Clock());
  Wait(caches.Load());
  const auto finished = caches.quests->ActiveQuests().back()->Id;  // the easy one
  Win(online);
  backend->GetServices().clock.Move(86400);
  EXPECT_TRUE(caches.quests->Expired());
  Wait(caches.questsClient.TryRefreshQuests());
  EXPECT_FALSE(caches.quests->WaitingForRefresh);
  EXPECT_EQ(caches.quests->GetIncompleteQuests().size(), 3);
  ASSERT_EQ(caches.quests->UnclaimedExpiredQuestsFromCurrentSeason().size(), 1);
  Wait(caches.questsClient.ClaimQuest(finished, "QuestsView").Confirmed);
  EXPECT_EQ(caches.quests->CountQuestsToClaim(), 0);

  // One may be exchanged a day, and two more for videos. Its place stays the same.
  const auto second = caches.quests->ActiveQuests().at(1);
  const auto other = Wait(caches.questsClient.RerollQuest(second->Id, "QuestsView"));
  ASSERT_TRUE(other);
  EXPECT_EQ(caches.quests->ActiveQuests().at(1), other);
  EXPECT_EQ(caches.quests->RerollCount, caches.quests->MaxNumberOfRerolls());
  for (int video = 0; video < 2; ++video)
    EXPECT_TRUE(
        Wait(caches.questsClient.RerollQuestWithAd(caches.quests->ActiveQuests().at(1)->Id, "video")));
  EXPECT_EQ(caches.player->Profile().RemainingAdsVideosByPlacement.at("questRerollVideoAds"), 0);
}

TEST_F(ProgressTest, TheSeasonsMilestonesAreClaimedInTheirOrder) {
  OnlinePlayer online(*backend);
  ProgressCaches caches(online, Clock());
  backend::Wallet wallet(*online.account);
  for (int match = 0; match < 26; ++match) Win(online);  // 182 points: two milestones
  Wait(caches.Load());
  const auto season = caches.seasons->CurrentSeason();
  EXPECT_EQ(season->RewardsTrack.Score, 2);

  const int64_t coins = wallet.Balance("softCurrency");
  EXPECT_EQ(Wait(caches.seasonClient.ClaimNextFreeMilestone(season)).PackReward.SoftCurrency, 200);
  EXPECT_EQ(wallet.Balance("softCurrency"), coins + 200);
  EXPECT_TRUE(Wait(caches.seasonClient.ClaimNextFreeMilestone(season)).PackReward.Chests.contains("silver"));
  EXPECT_FALSE(Wait(caches.seasonClient.ClaimNextFreeMilestone(season)).HasRewards());  // nothing is sent

  // A subscriber gets at once what he has reached.
  online.account->data.Set("premium", json::Object({{"startsAt", "2020-01-01T00:00:00Z"},
                                                    {"endsAt", "2100-01-01T00:00:00Z"},
                                                    {"type", "monthly"}}));
  caches.premium->isActive = true;
  caches.seasons->UnlockPremiumTrack();
  EXPECT_EQ(Wait(caches.seasonClient.ClaimNextPremiumMilestone(season)).PackReward.SoftCurrency, 1000);
  EXPECT_EQ(wallet.Balance("softCurrency"), coins + 1200);

  backend->GetServices().clock.Move(28 * 86400);
  caches.seasonClient.RefreshSeason();
  ASSERT_TRUE(Until([&] { return caches.seasons->CurrentSeason() != season; }));
  EXPECT_EQ(caches.seasons->PreviousSeason()->Id(), season->Id());
  EXPECT_EQ(caches.seasons->PreviousSeason()->RewardsTrack.CountClaimableRewards(), 1);
  EXPECT_EQ(caches.seasons->CurrentSeason()->RewardsTrack.Score, 0);
}

TEST_F(ProgressTest, TrophiesOpenMarkersAsMatchesAreWon) {
  OnlinePlayer online(*backend);
  ProgressCaches caches(online, Clock());
  backend::Wallet wallet(*online.account);
  wallet.Add("trophies", 340);
  Wait(caches.Load());
  EXPECT_EQ(caches.player->Trophies(), 340);
  EXPECT_EQ(caches.road->GetCurrentTour().TourId, "Tour3");
  const auto marker = caches.road->GetTourMarkers("Tour3").front();
  EXPECT_EQ(marker->TrophyCount, 360);
  const int32_t before = caches.road->GetRegularToursMarkersAchieved();

  for (const auto state : {TrophyRoadMarkerState::Locked, TrophyRoadMarkerState::Achieved}) {
    caches.characters->AddTrophies(static_cast<int32_t>(Win(online)["trophiesDelta"].Int()));
    EXPECT_EQ(marker->State, state);
    EXPECT_EQ(caches.road->MarkerAchievedAfterMatch(), state == TrophyRoadMarkerState::Achieved);
  }
  EXPECT_EQ(marker->LastState, TrophyRoadMarkerState::Locked);  // to be shown
  EXPECT_EQ(caches.road->GetRegularToursMarkersAchieved(), before + 1);

  const int64_t coins = wallet.Balance("softCurrency");
  const RewardList rewards = Wait(caches.road->ClaimMarkerAsync(marker));
  ASSERT_EQ(rewards.size(), 1);
  EXPECT_EQ(rewards[0]->Quantity, 300);
  EXPECT_EQ(wallet.Balance("softCurrency"), coins + 300);
  caches.road->CleanPresentation(caches.road->RegularToursProgress());
  EXPECT_EQ(marker->LastState, TrophyRoadMarkerState::Claimed);

  Wait(caches.Load());  // the back end counts the same
  EXPECT_EQ(caches.characters->GetTotalTrophies(), wallet.Balance("trophies"));
  EXPECT_EQ(caches.road->GetTourMarkers("Tour3").front()->State, TrophyRoadMarkerState::Claimed);

  backend.reset();
  StartBackend();
  EXPECT_TRUE(backend::Wallet(*backend->GetServices().players.Find(online.id))
                  .HasClaimed("trophyRoad/" + marker->UniqueID));
}

}  // namespace metagame
