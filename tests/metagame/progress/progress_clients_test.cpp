/*
 * Runs the trophy road client and the tutorial client against a back end inside the test. Requests
 * travel through the player's queue, and their effects are then compared with the account itself,
 * mostly by way of its wallet. For tutorials a single fake takes the place of the client's caches
 * and writes down what is done to them, so that the order of the changes can be checked too.
 */
#include "backend/wallet.h"
#include "engine/core/log.h"
#include "metagame/online_player.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "metagame/progress/metagame_trophy_road_client.h"

namespace metagame {

using ProgressClientsTest = OnlineTest;

TEST_F(ProgressClientsTest, TrophiesEarnPrizesOnce) {
  StartBackend();
  OnlinePlayer player(*backend);
  MetagameTrophyRoadClient client(player.queue);
  backend::Wallet wallet(*player.account);
  // The balance rises to 70 and falls to 20. Markers are judged below by maxTrophiesAchieved, so
  // losing trophies doesn't take away a marker that was reached.
  wallet.Add("trophies", 70);
  wallet.Add("trophies", -50);

  const TrophyRoadProgressionStatus road = Wait(client.Get(player.accessToken));
  ASSERT_TRUE(road.regularTours);
  EXPECT_TRUE(road.grandTourCurrent);
  EXPECT_FALSE(road.grandTourPrevious);
  EXPECT_EQ(road.regularTours->lastMarkerAchieved, 3);
  // lastMarkerAchieved counts from one and the list from zero, so a value of 3 belongs to index 2.
  const RoadMarker& third = road.regularTours->markers.at(2);
  EXPECT_EQ(third.EvaluateState(road.regularTours->maxTrophiesAchieved, third.isClaimed),
            TrophyRoadMarkerState::Achieved);
  EXPECT_EQ(third.rewards.GetRewardAndMaxAmountValuePairs().at(0).first, "hardCurrency");

  // Read before the claim, so that the check doesn't depend on what a new account starts with.
  const int64_t gems = wallet.Balance("hardCurrency");
  const auto rewards = Wait(client.ClaimDefaultMarker(player.accessToken, third.UID));
  ASSERT_EQ(rewards.size(), 1);
  EXPECT_EQ(rewards[0]->Id, RewardIds::kHardCurrencyRewardId);
  EXPECT_EQ(wallet.Balance("hardCurrency"), gems + rewards[0]->Quantity);
  EXPECT_TRUE(Wait(client.Get(player.accessToken)).regularTours->markers.at(2).isClaimed);

  // A refused request holds up its queue until the game restarts.
  logging::Capture log;
  const auto refusal = [](OnlinePlayer& asker, const std::string& marker) {
    return CodeOf(MetagameTrophyRoadClient(asker.queue).ClaimDefaultMarker(asker.accessToken, marker));
  };
  EXPECT_EQ(refusal(player, third.UID), "DOZ-427");
  // Hence a new player for each further refusal. The codes tell the cases apart: 427 for a marker
  // claimed before, 403 for one that the player hasn't reached, and 404 for one that doesn't
  // exist.
  OnlinePlayer beginner(*backend), dreamer(*backend);
  EXPECT_EQ(refusal(beginner, third.UID), "DOZ-403");
  EXPECT_EQ(refusal(dreamer, "regular-99"), "DOZ-404");
}

TEST_F(ProgressClientsTest, TheRoadGivesAllTitlesButTheCupWinners) {
  StartBackend();
  OnlinePlayer player(*backend);
  MetagameTrophyRoadClient client(player.queue);
  // Must be enough for the last reward marker, as the loop claims them all and skips markers of
  // other types.
  backend::Wallet(*player.account).Add("trophies", 1800);
  const TrophyRoadProgressionStatus road = Wait(client.Get(player.accessToken));
  for (const RoadMarker& marker : road.regularTours->markers)
    if (marker.type == "reward") Wait(client.ClaimDefaultMarker(player.accessToken, marker.UID));
  // One title of the document can't be earned on the road. Adding a title to the document without
  // a marker that gives it breaks this equality.
  EXPECT_EQ(player.account->data["inventory"]["titles"].Size(),
            backend->GetServices().documents.Content("titles").At("titlesConfig").Size() - 1);
}

// Stands in for all caches that tutorials change.
struct FakeCaches final : IPlayerTutorialCache,
                          IMetagamePlayerCache,
                          IMetagameBagCache,
                          ICharacterTrophyCache {
  // The log gets one word for each recorded change, in order, so comparing the whole string also
  // proves that nothing else was changed. text exists because the getters return references, which
  // need a string that outlives the call.
  std::string log, text;
  Tutorials current = Tutorials::V2MetagameUpgradeTutorial;
  int32_t step = 0;

  Tutorials GetCurrentOnboardingTutorial() const override { return current; }
  int32_t GetTutorialStep(Tutorials) const override { return step; }
  void SetTutorialStep(const std::string& id, int32_t newStep) override {
    log += id + std::to_string(newStep) + " ";
  }
  const std::string& PublicId() const override { return text; }
  const std::string& Name() const override { return text; }
  const std::string& ProviderUserPicUrl() const override { return text; }
  int32_t Trophies() const override { return 0; }
  int32_t TotalMatches() const override { return 0; }
  int32_t Wins() const override { return 0; }
  // One method serves more than one of the interfaces, so a reward that reaches two caches is
  // logged twice.
  void AddTrophies(int32_t delta) override { log += "trophies" + std::to_string(delta) + " "; }
  void AddSoftCurrency(int32_t value) override { log += "coins" + std::to_string(value) + " "; }
  void AddHardCurrency(int32_t value) override { log += "gems" + std::to_string(value) + " "; }
  void RemoveHardCurrency(int32_t value) override { log += "gems-" + std::to_string(value) + " "; }
  int32_t GetTrophies(std::string_view) const override { return 0; }
  int32_t GetMaxTrophies(std::string_view) const override { return 0; }
  const std::string& GetStarCharacterId() const override { return text; }
  void ChangeStarCharacter(const std::string&) override {}
  // The fixed price explains the "gems-4" in the log below.
  int32_t GetHardCurrencyAmountToForceOpen(int32_t) const override { return 4; }
  void CollectedPrize(int32_t index) override { log += "bag" + std::to_string(index) + " "; }
};

TEST_F(ProgressClientsTest, TutorialsAreRecordedAtOnceAndRewardedLater) {
  StartBackend();
  OnlinePlayer player(*backend);
  const int64_t coins = backend::Wallet(*player.account).Balance("softCurrency");
  const auto caches = std::make_shared<FakeCaches>();
  // The same object is passed for all four caches, so their changes end up in one log.
  GameplayTutorialClient client(player.queue, caches, caches, caches, caches);
  // The task isn't awaited yet. Finishing step 0 puts step 1 into the cache at once, while the
  // rewards are logged after the back end has answered.
  const auto finished = client.FinishTutorialStep(Tutorials::V2GameplayMatchTutorial, 0);
  EXPECT_EQ(caches->log, "v2_gameplay_match_tutorial1 ");
  Wait(finished);
  EXPECT_EQ(caches->log, "v2_gameplay_match_tutorial1 trophies10 coins500 gems0 trophies10 ");
  EXPECT_EQ(backend::Wallet(*player.account).Balance("softCurrency"), coins + 500);
  EXPECT_EQ(player.account->data["chests"]["matchChests"][0]["tutorialId"],
            json::Value("v2_gameplay_match_tutorial"));

  caches->log.clear();
  Wait(client.FinishTutorialUpgradeRacketStep());  // ignored, as this step isn't due yet
  // The fake says that the upgrade tutorial is current, so finishing a step of the match tutorial
  // must change nothing.
  Wait(client.FinishTutorialOpenBagStep(Tutorials::V2GameplayMatchTutorial, true, 2));
  EXPECT_EQ(caches->log, "");
  // This tutorial is current and at step 0, so the call goes through: step 1 is recorded, the 4
  // gems for opening the bag early are taken, and the bag at index 2 is collected.
  Wait(client.FinishTutorialOpenBagStep(Tutorials::V2MetagameUpgradeTutorial, true, 2));
  EXPECT_EQ(caches->log, "v2_metagame_upgrade_tutorial1 gems-4 bag2 ");
  EXPECT_EQ(player.account->data["tutorials"]["v2_metagame_upgrade_tutorial"]["step"], json::Value(2));
  Wait(client.SkipOnboarding());
  EXPECT_EQ(player.account->data["hasSkippedOnboarding"], json::Value(true));
}

}  // namespace metagame
