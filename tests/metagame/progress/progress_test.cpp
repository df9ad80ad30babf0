/*
 * Plays through a player's progress with a back end and the client's caches side by side, and
 * checks that both arrive at the same quests, season points, trophies and coins. Win reports a
 * match to the back end, which changes the account. The caches learn of it through notifications,
 * through values that a test passes on, or through another Load. Claims go through the clients or
 * the road cache and are compared with the wallet. Both sides read the back end's clock, so moving
 * it lets days and seasons pass for both.
 */
#include "backend/events/season_track.h"
#include "backend/inventory.h"
#include "backend/shop/store.h"
#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "metagame/lost_answer.h"
#include "metagame/progress/progress_caches.h"

namespace metagame {
namespace {

class ProgressTest : public OnlineTest {
 protected:
  // Uses daily quests that count matches.
  ProgressTest() {
    CopyContent();
    ChangeDocument("daily_quests", [](json::Value& quests) {
      json::Value kinds = json::Array();
      for (const char* templateId : {"WinMatches", "PlayMatches", "WinMatchesInTour", "UpgradeItems"})
        kinds.Add(json::Object({{"templateId", templateId}, {"targets", json::Array({1, 2, 4})}}));
      quests.Set("kinds", kinds);
      // Closing one of the four kinds leaves three for the three daily quests, so the tests know
      // which kinds are active. A win in a tour counts for each of them.
      quests.Set("closed", json::Array({"UpgradeItems"}));
    });
    StartBackend();
  }

  // Reports a won match against a bot as the player's device does. Returns what it earned.
  json::Value Win(const OnlinePlayer& online, const std::map<std::string, json::Value>& details = {}) {
    // The details are set after the defaults, so a test can add fields to the winner or replace
    // them.
    json::Value winner = json::Object({{"publicId", online.id}, {"tourId", "Tour3"}});
    for (const auto& [name, value] : details) winner.Set(name, value);
    const json::Value bot = json::Object({{"publicId", "bot"}, {"botSkill", "easy"}, {"tourId", "Tour3"}});
    // The counter gives each match of a test an id of its own, starting with "match1".
    const json::Value match = json::Object({{"matchId", "match" + std::to_string(++matches)},
                                            {"winnerPoints", 7},
                                            {"loserPoints", 3},
                                            {"winnerTeam", json::Array({winner})},
                                            {"loserTeam", json::Array({bot})}});
    // The match is begun under the same id and tour before its end is reported.
    BeginLocalMatch(online.id, match["matchId"], "Tour3");
    return Wait(
        online.queue->RequestAsync("metagame.localMatchesHandler.matchEnded", match))["Players"][online.id];
  }
  // The pointer has an empty owner: it refers to the back end's clock without keeping it alive.
  // Caches that hold it must not ask for the time once the back end has been reset.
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
  // While no quest can be claimed, the hardest comes first and the easy one last.
  EXPECT_EQ(caches.quests->ActiveQuests().front()->Difficulty, QuestDifficulty::Hard);
  EXPECT_EQ(caches.quests->ActiveDailyQuests().size(), 3);
  EXPECT_TRUE(caches.quests->ActiveLifetimeQuests().empty());
  // Seasonal quests are of either the free or the premium type, so the two counts add up to the
  // whole list.
  EXPECT_EQ(caches.quests->GetActiveQuestsByType(QuestType::Seasonal).size() +
                caches.quests->GetActiveQuestsByType(QuestType::SeasonalPremium).size(),
            caches.quests->SeasonalQuests().size());

  size_t progressed = 0;
  const auto counts =
      caches.quests->QuestsProgressed.Add([&](const auto& quests) { progressed = quests.size(); });
  // The result isn't passed on to the caches. The progress of the quests reaches them by itself
  // some time later, hence the wait below.
  Win(online);
  // The same 7 points that Win reports as the winner's. The client adds them to its season itself.
  caches.seasons->GiveMatchPoints(7);
  ASSERT_TRUE(Until([&] { return progressed == 5; }));      // three daily quests and two of the season's
  const auto easy = caches.quests->ActiveQuests().front();  // claimable quests come first
  EXPECT_EQ(easy->Difficulty, QuestDifficulty::Easy);
  EXPECT_EQ(caches.quests->CountQuestsToClaim(), 1);

  const backend::Wallet wallet(*online.account);
  // The wallet is the back end's view and shown is the client's. They are compared by what they
  // gain, not with each other.
  const int64_t coins = wallet.Balance("softCurrency"), shown = caches.player->SoftCurrency();
  int64_t reported = 0;
  // Records the coins at the moment the score changes, which shows whether the points or the coins
  // are booked first.
  const auto scores = caches.seasons->IncrementedScore.Add(
      [&](const auto&, const auto&) { reported = caches.player->SoftCurrency(); });
  // The claim is booked in the caches during the call, and Confirmed completes later. However the
  // answer fares, the claim must succeed and the wallet must gain 100 just once.
  const auto confirmed = LoseAnswer<void>(online, "metagame.questsHandler.claimQuest", [&] {
    const auto claim = caches.questsClient.ClaimQuest(easy->Id, "QuestsView");
    EXPECT_EQ(reported, shown) << "points are reported with what the player had before the reward";
    EXPECT_EQ(claim.SeasonPoints, 10);
    EXPECT_EQ(caches.player->SoftCurrency(), shown + 100);  // even before the answer arrives
    return claim.Confirmed;
  });
  EXPECT_TRUE(confirmed.HasSucceeded());
  EXPECT_EQ(wallet.Balance("softCurrency"), coins + 100);
  // The five quests that progressed give five progress events, and the easy one's completion
  // follows directly after its own progress. The claim then moves the season before it is reported
  // itself.
  EXPECT_EQ(caches.ReportedEvents(),
            "DailyQuestsProgress DailyQuestsCompletion DailyQuestsProgress DailyQuestsProgress "
            "SeasonalQuestsProgress SeasonalQuestsProgress BattlePassProgress DailyQuestsClaimReward ");

  // The next login still finds all of it, and so does a restarted back end.
  ProgressCaches after(online, Clock());
  Wait(after.Load());
  // 7 points from the match and 10 from the claimed quest.
  EXPECT_EQ(after.seasons->CurrentSeason()->RewardsTrack.Score, 17);
  EXPECT_EQ(caches.seasons->CurrentSeason()->RewardsTrack.Score, 17);
  EXPECT_TRUE(after.quests->GetQuestById(easy->Id)->Claimed);
  EXPECT_EQ(after.quests->GetIncompleteQuests().size(), 2);
  // Kept from before the restart, to compare with what the new back end reads from storage.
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
  // 86400 seconds are one day. The client sees the same clock, so its quests have expired before
  // it asks the back end for anything.
  backend->GetServices().clock.Move(86400);
  EXPECT_TRUE(caches.quests->Expired());
  Wait(caches.questsClient.TryRefreshQuests());
  EXPECT_FALSE(caches.quests->WaitingForRefresh);
  // Yesterday's two unfinished quests are gone, or there would be five. The finished one is kept
  // apart and can still be claimed.
  EXPECT_EQ(caches.quests->GetIncompleteQuests().size(), 3);
  ASSERT_EQ(caches.quests->UnclaimedExpiredQuestsFromCurrentSeason().size(), 1);
  Wait(caches.questsClient.ClaimQuest(finished, "QuestsView").Confirmed);
  EXPECT_EQ(caches.quests->CountQuestsToClaim(), 0);

  // Opens the fourth kind. The other three are active, which leaves one possible result for an
  // exchange.
  ChangeDocument("daily_quests", [](json::Value& quests) { quests.Set("closed", json::Array()); });
  // Players may exchange one quest a day, and two more for videos. The new quest takes the old one's place.
  const auto second = caches.quests->ActiveQuests().at(1);
  const auto other = Wait(caches.questsClient.RerollQuest(second->Id, "QuestsView"));
  ASSERT_TRUE(other);
  EXPECT_EQ(caches.quests->ActiveQuests().at(1), other);
  EXPECT_EQ(other->TemplateId, "UpgradeItems");  // the only kind that isn't active yet
  EXPECT_FALSE(other->Rerolled);
  // The first exchange has used up the free ones. Those for videos are counted separately, by
  // placement.
  EXPECT_EQ(caches.quests->RerollCount, caches.quests->MaxNumberOfRerolls());
  // The id is read anew in each round, because the exchange before has put another quest in this
  // place. Each video has its own name as well.
  for (int video = 0; video < 2; ++video)
    EXPECT_TRUE(Wait(caches.questsClient.RerollQuestWithAd(caches.quests->ActiveQuests().at(1)->Id,
                                                           "video " + std::to_string(video))));
  EXPECT_EQ(caches.player->Profile().RemainingAdsVideosByPlacement.at("questRerollVideoAds"), 0);

  backend->GetServices().clock.Move(86400);
  Wait(caches.questsClient.TryRefreshQuests());
  // A new day gives the free exchange back.
  EXPECT_EQ(caches.quests->RerollCount, 0);
  EXPECT_TRUE(Wait(caches.questsClient.RerollQuest(caches.quests->ActiveQuests().at(1)->Id, "QuestsView")));
}

TEST_F(ProgressTest, AMatchCountsForWhatItsQuestsAreAbout) {
  OnlinePlayer online(*backend);
  const std::string string = "33cdfa58-11a7-472b-a409-c3ce53375b6b",
                    drink(MetagameBoostersConfig::kEnergyDrinkBoosterId),
                    outfit =
                        backend->GetServices().documents.Configs().SkinsConfig->GetConfigs().begin()->first;
  // Each case becomes one quest, and score is what a single match must bring it. Strokes count one
  // by one: 7 forehand winners meet a target of 4, so the score stops at 4. No volley is reported,
  // so that quest stays at 0, as do those about tournaments and chests, which this match has
  // nothing to do with.
  const struct {
    const char *templateId, *parameter;
    std::string value;
    int32_t score;
  } cases[] = {{"ScorePointsWithStrokes", "playerStrokeType", "forehand", 4},
               {"ScorePointsWithStrokes", "playerStrokeType", "volley", 0},
               {"WinRalliesWithStringSkill", "playerStringSkill", "long_catch", 1},
               {"PlayMatchesWithString", "playerString", string, 1},
               {"PlayMatchesWithSkin", "playerSkin", outfit, 1},
               {"WinMatchesWithString", "playerString", "another", 0},
               {"UseEnergyDrinkInMatches", "", "", 1},
               {"WinTournamentMatches", "", "", 0},
               {"OpenChests", "", "", 0}};
  json::Value quests = json::Array();
  for (const auto& [templateId, parameter, value, score] : cases) {
    json::Value parameters = json::Object();
    // An empty name means that the quest has no parameter.
    if (*parameter) parameters.Set(parameter, value);
    // The id is the number of quests added so far, so the first gets "0" and the ids follow the
    // order of the cases.
    quests.Add(json::Object({{"id", std::to_string(quests.Items().size())},
                             {"templateId", templateId},
                             {"parameters", parameters},
                             {"class", "daily"},
                             {"difficulty", "easy"},
                             {"score", 0},
                             {"targetScore", 4},
                             {"claimed", false},
                             {"rerolled", false},
                             {"rewards", json::Object()},
                             {"expiresAt", "2100-01-01T00:00:00Z"}}));
  }
  // Lets the back end give the account its quests first. Then just the active ones are replaced
  // and the rest of the entry is kept.
  Wait(online.queue->RequestAsync("metagame.questsHandler.getQuests"));
  json::Value all = online.account->data["quests"];
  all.Set("active", quests);
  online.account->data.Set("quests", all);

  // The string and the outfit are reported as items and the drink as a consumed booster. The names
  // of the statistics differ from those in the quests: longcatchWonRally has to count for
  // "long_catch".
  Win(online, {{"items", json::Array({json::Object({{"id", string}}), json::Object({{"id", outfit}})})},
               {"boosters", json::Array({json::Object({{"id", drink}, {"amountConsumed", 1}})})},
               {"stats", json::Object({{"forehandWinner", 7}, {"longcatchWonRally", 1}})}});
  const json::Value now = online.account->data["quests"]["active"];
  // Quests are matched to their cases by position, so the back end must keep their order.
  for (size_t i = 0; i < std::size(cases); ++i)
    EXPECT_EQ(now[i]["score"], json::Value(cases[i].score)) << cases[i].templateId << " " << cases[i].value;
}

TEST_F(ProgressTest, AFinishedQuestOutlivesItsSeason) {
  OnlinePlayer online(*backend);
  ProgressCaches caches(online, Clock());
  Wait(caches.Load());
  json::Value all = online.account->data["quests"], seasonal = all["seasonal"], finished = json::Array();
  for (json::Value quest : seasonal.Items()) {
    // The score reaches the target but claimed stays as it was, so the quest is finished and waits
    // for its claim. The size is 1 just while the second quest is handled, so exactly one quest
    // loses its season.
    quest.Set("score", quest["targetScore"]);
    if (finished.Items().size() == 1) quest.Set("seasonId", "");  // quests of earlier versions have no season
    finished.Add(quest);
  }
  all.Set("seasonal", finished);
  online.account->data.Set("quests", all);
  // 28 days later the next season is running.
  backend->GetServices().clock.Move(28 * 86400);
  online.account->data.Set("premium", json::Object({{"startsAt", "2020-01-01T00:00:00Z"},
                                                    {"endsAt", "2100-01-01T00:00:00Z"},
                                                    {"type", "monthly"}}));
  // The seasons come first, since the quests cache uses them to tell the current season from the
  // previous one.
  Wait(caches.seasonClient.UpdateSeasons());
  Wait(caches.questsClient.GetQuests());
  EXPECT_EQ(caches.quests->UnclaimedExpiredQuestsFromPreviousSeason().size(), 3);
  // Without the subscription one of the three finished quests is no longer offered, while the one
  // without a season still is.
  online.account->data.Remove("premium");
  Wait(caches.questsClient.GetQuests());
  EXPECT_TRUE(caches.quests->UnclaimedExpiredQuestsFromCurrentSeason().empty());
  const auto former = caches.quests->UnclaimedExpiredQuestsFromPreviousSeason();
  ASSERT_EQ(former.size(), 2);  // the third is for subscribers only
  const int64_t coins = backend::Wallet(*online.account).Balance("softCurrency");
  // The coins are paid, but the points must not go to the season that is running now, so its score
  // is still 0 at the end.
  Wait(caches.questsClient.ClaimQuestFromAnotherSeason(former[0]->Id, former[0]->SeasonId, "QuestsView"));
  EXPECT_EQ(backend::Wallet(*online.account).Balance("softCurrency"), coins + 1000);
  Wait(caches.seasonClient.UpdateSeasons());
  EXPECT_EQ(caches.seasons->CurrentSeason()->RewardsTrack.Score, 0);
}

TEST_F(ProgressTest, TheSeasonsMilestonesAreClaimedInTheirOrder) {
  // Adds tokens to the milestones that give a bag. This test doesn't enable season tokens, so the
  // claims below must work as if they weren't there.
  ChangeDocument("season", [](json::Value& season) {
    json::Value rewards = season["rewards"], changed = json::Array();
    for (json::Value reward : rewards.Items()) {
      if (reward.Contains("chests")) reward.Set("tickets", json::Object({{"season_token", 2}}));
      changed.Add(reward);
    }
    season.Set("rewards", changed);
  });
  OnlinePlayer online(*backend);
  ProgressCaches caches(online, Clock());
  backend::Wallet wallet(*online.account);
  for (int match = 0; match < 8; ++match) Win(online);  // 56 points: two milestones
  // The wins have brought trophies too, so the difference to the wanted balance is added: it goes
  // to 310 first and then down by 20 to 290.
  for (const int64_t trophies : {310, 290}) wallet.Add("trophies", trophies - wallet.Balance("trophies"));
  Wait(caches.Load());
  const auto season = caches.seasons->CurrentSeason();
  // The two milestones have used up 50 of the 56 points.
  EXPECT_EQ(season->RewardsTrack.Score, 6);

  const int64_t coins = wallet.Balance("softCurrency");
  EXPECT_EQ(Wait(caches.seasonClient.ClaimNextFreeMilestone(season)).PackReward.SoftCurrency, 200);
  EXPECT_EQ(wallet.Balance("softCurrency"), coins + 200);
  // This milestone gives a bag and 40 coins, which makes 240 together with the 200 of the first.
  const PackReward second = Wait(caches.seasonClient.ClaimNextFreeMilestone(season)).PackReward;
  EXPECT_TRUE(second.Chests.contains("silver"));
  // The player has fallen back from the third tour, so the bag is one of the second. Unknown tokens are
  // ignored.
  const MetagameMatchBag* const bag = caches.bags->NextPendingBag(RewardOrigin::ProPass).second;
  ASSERT_TRUE(bag);
  EXPECT_EQ(bag->TourId, "Tour2");
  const json::Value& waiting = online.account->data["chests"]["pendingChests"];
  EXPECT_EQ(waiting[0]["tour"].Text(), "Tour2");
  // The client's own reader is used on the back end's record, so this also checks that both
  // understand the same format.
  EXPECT_EQ(MetagameMatchBag::Read(0, waiting[0]).RewardOrigin, RewardOrigin::ProPass);
  EXPECT_EQ(second.SoftCurrency, 40);
  EXPECT_EQ(wallet.Balance("softCurrency"), coins + 240);
  EXPECT_EQ(caches.player->SoftCurrency(), wallet.Balance("softCurrency"));
  // Nothing is claimable, so no request is sent.
  EXPECT_FALSE(Wait(caches.seasonClient.ClaimNextFreeMilestone(season)).HasRewards());

  // New subscribers immediately get the prizes of the milestones that they have reached.
  online.account->data.Set("premium", json::Object({{"startsAt", "2020-01-01T00:00:00Z"},
                                                    {"endsAt", "2100-01-01T00:00:00Z"},
                                                    {"type", "monthly"}}));
  // The account above is the back end's side of the subscription and this is the client's. The
  // cached season must also unlock its premium track before anything on it can be claimed.
  caches.premium->isActive = true;
  caches.seasons->UnlockPremiumTrack();
  EXPECT_EQ(Wait(caches.seasonClient.ClaimNextPremiumMilestone(season)).PackReward.SoftCurrency, 1000);
  // 200 and 40 from the free track and 1000 from the premium track.
  EXPECT_EQ(wallet.Balance("softCurrency"), coins + 1240);

  backend->GetServices().clock.Move(28 * 86400);
  // The call returns nothing to wait for, so the test watches for the current season to become
  // another object.
  caches.seasonClient.RefreshSeason();
  ASSERT_TRUE(Until([&] { return caches.seasons->CurrentSeason() != season; }));
  EXPECT_EQ(caches.seasons->PreviousSeason()->Id(), season->Id());
  // Two premium milestones were reached and one was claimed, so one is left. The season that has
  // ended must keep it.
  EXPECT_EQ(caches.seasons->PreviousSeason()->RewardsTrack.CountClaimableRewards(), 1);
  EXPECT_EQ(caches.seasons->CurrentSeason()->RewardsTrack.Score, 0);
}

TEST_F(ProgressTest, SeasonsThatHaveTokensGiveThem) {
  // Leaves a single milestone, whose sole prize is two tokens.
  ChangeDocument("season", [](json::Value& season) {
    season.Set("rewards", json::Parse(R"([{"tickets": {"season_token": 2}}])"));
  });
  ChangeDocument("remote_config", [](json::Value& remote) { remote.Set("SeasonTokensEnabled", true); });
  OnlinePlayer online(*backend);
  ProgressCaches caches(online, Clock());
  // The document above enables tokens in the back end and this does so in the client. The settings
  // are copied, changed and put back as a whole, so the other values stay as they are.
  configuration::RemoteConfiguration remote = caches.configuration->RemoteConfiguration();
  remote.SeasonTokensEnabled = true;
  caches.configuration->UpdateRemoteConfiguration(std::move(remote));
  caches.tokens->AddAvailability(caches.seasons);
  // Enough for the one milestone.
  backend::SeasonTrack(*online.account, backend->GetServices()).AddPoints(30);
  Wait(caches.Load());
  const backend::Wallet wallet(*online.account);
  const int64_t coins = wallet.Balance("softCurrency"), tokens = wallet.Balance("season_token");
  Wait(caches.seasonClient.ClaimNextFreeMilestone(caches.seasons->CurrentSeason()));
  EXPECT_EQ(caches.tokens->GetAmountOf("season_token"), 2);
  EXPECT_EQ(wallet.Balance("season_token"), tokens + 2);
  // The tokens are the whole prize, so no coins may be paid in addition.
  EXPECT_EQ(wallet.Balance("softCurrency"), coins);
}

TEST_F(ProgressTest, ThePassUnlocksWhatItsSeasonHasBrought) {
  OnlinePlayer online(*backend);
  backend::Services& services = backend->GetServices();
  // Adds the points through Change, as the purchase below does, directly in the back end and
  // without a client.
  const auto reachMilestone = [&] {
    services.Change([&] {
      backend::SeasonTrack(*online.account, services).AddPoints(30);
      return true;
    });
  };
  // Asks for the last premium milestone unlocked in the season that lies cyclesAhead from now: 0
  // is the current one and -1 the one before. Milestones count from 0, and an answer of -1 means
  // that none is unlocked.
  const auto unlocked = [&](int64_t cyclesAhead) {
    return backend::SeasonTrack(*online.account, services, cyclesAhead)
        .Answer()["rewardsTrack"]["lastUnlockedMilestone"]["premium"];
  };
  reachMilestone();
  services.clock.Move(28 * 86400);
  reachMilestone();
  // One milestone has been reached in each of two seasons by now. The pass is bought in the
  // second, so it unlocks that season's milestone and not the earlier one.
  services.Change([&] {
    return backend::Purchase(services, *online.account)
        .ClaimOrder({"order", "com.orvaneworks.courtfall.premium.weekly", "pass_weekly", ""});
  });
  EXPECT_EQ(unlocked(-1), -1);
  EXPECT_EQ(unlocked(0), 0);
  services.clock.Move(28 * 86400);
  // The season of the purchase has become the previous one, so it is now asked for with -1.
  EXPECT_EQ(unlocked(-1), 0) << "the pass is over, what it unlocked stays";
}

TEST_F(ProgressTest, PremiumMarkersAreForSubscribers) {
  ChangeDocument("trophy_road", [](json::Value& road) {
    // The road is cut down to two markers: its first, which becomes premium, and its last, which
    // stays as it is.
    json::Value marker = road["markers"][0];
    marker.Set("isPremium", true);
    road.Set("markers", json::Array({marker, road["markers"].Items().back()}));
  });
  ChangeDocument("grand_tour", [](json::Value& tour) {
    // The grand tour gets one premium marker at 10 trophies. The 1600 trophies below are enough
    // for it and for the road's first marker, so a refusal can't be due to missing trophies.
    tour.Set(
        "markers",
        json::Parse(R"([{"trophyCount": 10, "isPremium": true, "rewards": {"tickets": {"free_kick": 1}}}])"));
  });
  OnlinePlayer online(*backend);
  backend::Wallet(*online.account).Add("trophies", 1600);
  MetagameTrophyRoadClient client(online.queue);
  const TrophyRoadProgressionStatus roads = Wait(client.Get(online.accessToken));
  // Claims the first marker of both roads and expects the same outcome for both, so the one code
  // it returns speaks for the two.
  const auto claim = [&] {
    const auto ask = [&](const char* route, const TrophyRoadPlayerProgressionStatus& road) {
      // Sent past the queue, because a refused request would hold it up and more claims follow.
      return CodeOf(online.queue->RequestOffQueueAsync(
          std::string("metagame.trophyRoadHandler.") + route,
          json::Object({{"id", road.markers.at(0).UID}, {"instanceId", road.id}})));
    };
    const std::string code = ask("claimMarker", *roads.regularTours);
    EXPECT_EQ(ask("claimGrandTourMarker", *roads.grandTourCurrent), code);
    return code;
  };
  EXPECT_EQ(claim(), "DOZ-403");
  online.account->data.Set("premium", json::Object({{"startsAt", "2020-01-01T00:00:00Z"},
                                                    {"endsAt", "2100-01-01T00:00:00Z"},
                                                    {"type", "monthly"}}));
  // An empty code means that nothing was refused. The markers asked for are the ones fetched
  // before the subscription.
  EXPECT_EQ(claim(), "");
}

TEST_F(ProgressTest, TrophiesOpenMarkersAsMatchesAreWon) {
  OnlinePlayer online(*backend);
  ProgressCaches caches(online, Clock());
  backend::Wallet wallet(*online.account);
  // 20 trophies short of the marker at 440, and already within the third tour.
  wallet.Add("trophies", 420);
  Wait(caches.Load());
  EXPECT_EQ(caches.player->Trophies(), 420);
  EXPECT_EQ(caches.road->GetCurrentTour().TourId, "Tour3");
  const auto marker = caches.road->GetTourMarkers("Tour3").front();
  EXPECT_EQ(marker->TrophyCount, 440);
  const int32_t before = caches.road->GetRegularToursMarkersAchieved(/*hasPass=*/false);

  // The first win must leave the marker locked and the second must open it, so one win has to
  // bring fewer than 20 trophies and two at least 20. Changing what a win brings may break this.
  for (const auto state : {TrophyRoadMarkerState::Locked, TrophyRoadMarkerState::Achieved}) {
    // The client adds the trophies from the answer itself, and the road follows without asking the
    // back end.
    caches.characters->AddTrophies(static_cast<int32_t>(Win(online)["trophiesDelta"].Int()));
    EXPECT_EQ(marker->State, state);
    EXPECT_EQ(caches.road->MarkerAchievedAfterMatch(), state == TrophyRoadMarkerState::Achieved);
  }
  EXPECT_EQ(marker->LastState, TrophyRoadMarkerState::Locked);  // screens still have to show the change
  EXPECT_EQ(caches.road->GetRegularToursMarkersAchieved(/*hasPass=*/false), before + 1);

  // Of the matches' results just the trophies were passed to the caches, so the two balances are
  // read separately and compared by what the claim adds.
  const int64_t coins = wallet.Balance("softCurrency"), known = caches.player->SoftCurrency();
  const RewardList rewards = Wait(caches.road->ClaimMarkerAsync(marker));
  ASSERT_EQ(rewards.size(), 1);
  EXPECT_EQ(rewards[0]->Quantity, 1200);
  EXPECT_EQ(wallet.Balance("softCurrency"), coins + 1200);
  EXPECT_EQ(caches.player->SoftCurrency(), known + 1200);
  // Until now LastState was still Locked. Cleaning takes over the present state, which has
  // meanwhile gone past Achieved to Claimed.
  caches.road->CleanPresentation(caches.road->RegularToursProgress());
  EXPECT_EQ(marker->LastState, TrophyRoadMarkerState::Claimed);

  Wait(caches.Load());  // the back end has counted the same
  EXPECT_EQ(caches.characters->GetTotalTrophies(), wallet.Balance("trophies"));
  EXPECT_EQ(caches.road->GetTourMarkers("Tour3").front()->State, TrophyRoadMarkerState::Claimed);

  backend.reset();
  StartBackend();
  // The back end notes a claim under the marker's id with a prefix. Finding it after the restart
  // shows that the claim was stored and that both sides use the same id.
  EXPECT_TRUE(backend::Wallet(*backend->GetServices().players.Find(online.id))
                  .HasClaimed("trophyRoad/" + marker->UniqueID));
}

// The star champion is the one with the most trophies, unless the grand tour lets players choose.
TEST_F(ProgressTest, TheBackEndHasTheSameStarChampion) {
  // moves tells whether the champion who wins the match becomes the star. That fails just when the
  // grand tour is on and leaves the player a choice. With the tour on but no choices, or with the
  // tour off, the trophies decide.
  const struct {
    bool hasGrandTour;
    int32_t choices;  // how often a season the player may choose the star champion
    bool moves;
  } cases[] = {{true, 1, false}, {true, 0, true}, {false, 1, true}};
  for (const auto& [hasGrandTour, choices, moves] : cases) {
    // Each case gets a new back end, started after both documents have been changed, and a new
    // player.
    backend.reset();
    ChangeDocument("remote_config", [&](json::Value& settings) {
      settings.Set("GrandTourConfiguration", json::Object({{"Enabled", hasGrandTour}}));
    });
    ChangeDocument("grand_tour", [&](json::Value& rules) { rules.Set("starChampionChangeLimit", choices); });
    StartBackend();
    OnlinePlayer online(*backend);
    backend::Inventory inventory(*online.account, backend->GetServices());
    const std::string champion = "769722e0-5795-4a8e-8ae3-0ef6a259a185";
    inventory.Earn(champion, 1);
    // Equips just the selected deck of this champion, so that the match's trophies go to a
    // champion who isn't the star yet. Save then writes the decks to the account.
    for (DeckRecord& deck : inventory.decks) deck.equipped = deck.selected && deck.character == champion;
    inventory.Save();

    ProgressCaches caches(online, Clock());
    // The client works out the star champion itself, so it needs the back end's settings before it
    // loads and counts trophies.
    caches.configuration->UpdateRemoteConfiguration(
        backend->GetServices().documents.Configuration()->RemoteConfiguration());
    Wait(caches.Load());
    caches.characters->AddTrophies(static_cast<int32_t>(Win(online)["trophiesDelta"].Int()));
    // Checked twice: here the client has decided by itself, and after the second Load the back
    // end's data has been taken over. Both must name the same star.
    EXPECT_EQ(caches.characters->IsStar(champion), moves);
    // A function, because the active deck has to be read again after each change. The champion's
    // level caps the deck unless the champion is the star.
    const auto capped = [&] { return caches.inventory->ActiveDeck().CappedByCharacterLevel; };
    EXPECT_EQ(capped(), !moves);
    Wait(caches.Load());
    EXPECT_EQ(caches.characters->IsStar(champion), moves);
    EXPECT_EQ(capped(), !moves);
  }
}

}  // namespace metagame
