#include "ui/screens/rewards/reward_handler.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/core/until.h"
#include "engine/ui/button.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "ui/screens/online_screens.h"
#include "ui/screens/screen_reports.h"

namespace ui {
namespace {

using metagame::PackReward;
using metagame::RewardOrigin;

struct Animator final : ICurrencyAnimator {
  int32_t newCoins = 0;
  void ShowGains(int32_t coins, int32_t, core::Vector2, core::Completion) override { newCoins = coins; }
};

class RewardHandlerTest : public OnlineScreensTest {
 protected:
  RewardHandlerTest() { handler->Bind(*screen, animator); }

  // Taps all the time until the task has ended.
  void TapThrough(const core::Task<>& task) {
    ASSERT_TRUE(core::testing::Until([&] { return task.IsEnded(); },
                                     [&] {
                                       t.Step(0.1);
                                       // Without a pause, because the screen may close at any time.
                                       if (t.Shown("BagOpenView/Background"))
                                         t.Get<Button>("BagOpenView/Background").Clicked();
                                     }));
  }

  const std::shared_ptr<Animator> animator = std::make_shared<Animator>();
  const std::shared_ptr<RewardHandler> handler = core::Make<RewardHandler>(services);
};

TEST_F(RewardHandlerTest, PlayersHaveWhatTheySawComeOutOfTheirBags) {
  PackReward reward{.SoftCurrency = 70};
  reward.Chests["gold"] = 2;
  reward.ChestsTour = "Tour1";
  const metagame::RewardList given = Give(reward);
  services->PlayerRewarder->ClaimRewards(given);
  int32_t coins = 70;
  const core::Connection opening =
      handler->BagOpened.Add([&](const auto& prize) { coins += prize.SoftCurrency(); });
  TapThrough(handler->ShowRewardsAsync(given, RewardOrigin::Quest).WithoutValue());

  EXPECT_FALSE(screen->Presenting());
  EXPECT_FALSE(services->Caches->BagCache->HasPendingChest());
  EXPECT_GT(coins, 70);
  EXPECT_EQ(animator->newCoins, coins);  // exactly the coins shown
  const auto has = Has();
  Load();
  EXPECT_EQ(has, Has());  // the back end must have the same
}

TEST_F(RewardHandlerTest, KnownPrizesWaitForThePopupBelowAndThenComeAtOnce) {
  const metagame::RewardList given = Give({.SoftCurrency = 70});
  const auto offer = core::Make<PopupViewController<PopupView>>(PopupView::Create("Offer", ""));
  screen->PresentOnTop(offer);
  t.Step(1);
  handler->Bind(*offer, animator);
  offer->Close();
  const core::Task<> shown = handler->ShowRewardsAsync(given, RewardOrigin::Quest).WithoutValue();
  t.Until([&] { return t.Shown("BagOpenView"); });
  for (int steps = 0; steps < 15; ++steps) {
    t.Step(0.1);
    EXPECT_FALSE(t.Shown("BagOpenView/Waiting"));
  }
  TapThrough(shown);
}

TEST_F(RewardHandlerTest, PacksShowTheirTitlesOnceAndTheirBagsToo) {
  PackReward pack{.HardCurrency = 3, .SoftCurrency = 50};
  pack.Titles = {"b3b7fadf-a0db-5964-bc26-55394fdbc8de"};
  pack.Chests["silver"] = 1;
  pack.ChestsTour = "Tour1";
  Give(pack);
  std::string log;
  int32_t coins = 50;
  const core::Connection opening = handler->BagOpened.Add([&](const auto& prize) {
    coins += prize.SoftCurrency();
    log += "bag ";
  });
  const core::Connection ending = handler->ChainFinished.Add([&] { log += "none left "; });
  const core::Connection showing = handler->RewardsShown.Add([&] { log += "shown"; });
  int screens = 0;
  const core::Connection closing = screen->ViewControllerDismissed.Add([&](ViewController&) { ++screens; });
  TapThrough(handler->ShowRewards(services->RewardClaimer->ClaimReward(pack), RewardOrigin::ProPass));
  EXPECT_EQ(log, "bag none left shown");
  EXPECT_EQ(screens, 2) << "one for the prizes, one for the bag";
  EXPECT_EQ(animator->newCoins, coins);
  const auto has = Has();
  Load();
  EXPECT_EQ(has, Has());
}

// Asks for quests' bags while another bag waits: first one from the league, then one without an origin, which
// counts as a quest's.
TEST_F(RewardHandlerTest, ABagIsReportedUnderItsOwnOrigin) {
  const ScreenReports reports(*services);
  for (const char* origin : {"league", ""}) {
    PackReward reward;
    reward.Chests["gold"] = 1;
    reward.ChestsTour = "Tour1";
    Give(reward);
    services->Caches->BagCache->UpdatePendingChests(
        json::Array({json::Object({{"occupied", true},
                                   {"tour", "Tour1"},
                                   {"subType", "gold"},
                                   {"rewardOrigin", origin},
                                   {"isNew", true},
                                   {"lockedUntil", "2020-01-01T00:00:00Z"},
                                   {"speedUpCount", 0},
                                   {"todaySpeedUpCount", 0}})}));
    TapThrough(handler->ShowNextPendingBags(RewardOrigin::Quest));
  }
  EXPECT_EQ(reports.Of("CardVar", {"Kind"}), "LeagueBagBag, QuestBag, ");
}

TEST_F(RewardHandlerTest, ABagThatCannotBeOpenedLeavesTheScreenBelowUsable) {
  PackReward reward;
  reward.Chests["gold"] = 1;
  reward.ChestsTour = "Tour1";
  services->PlayerRewarder->ClaimRewards(Give(reward));
  Refuse("chestHandler.openPendingChest");
  const logging::Capture log;
  TapThrough(handler->ShowNextPendingBags(RewardOrigin::Quest));
  t.Step(1);
  EXPECT_FALSE(t.Shown("BagOpenView"));
  EXPECT_FALSE(screen->Presenting());
  EXPECT_TRUE(services->Caches->BagCache->HasPendingChest());
}

TEST_F(RewardHandlerTest, AConnectionThatBreaksDuringAnOpeningLosesNoBag) {
  PackReward reward;
  reward.Chests["gold"] = 1;
  reward.ChestsTour = "Tour1";
  services->PlayerRewarder->ClaimRewards(Give(reward));
  const auto controls = core::Folders::Data() / "backend/controls.json";
  core::ReplaceFile(controls, R"({"answers": {"metagame.chestHandler.openPendingChest": {"silent": true}}})");
  const logging::Capture log;
  const core::Task<> opening = handler->ShowNextPendingBags(RewardOrigin::Quest);
  ASSERT_TRUE(Until([&] { return t.Shown("BagOpenView"); }));
  core::ReplaceFile(controls, "{}");
  online->client->ForceDisconnect();
  ASSERT_TRUE(Until([&] { return online->client->IsInitialized(); }));
  online->client->Reconnect();
  ASSERT_TRUE(Until([&] { return online->client->IsConnected(); }));
  Wait(online->queue->RequestOffQueueAsync("metagame.seasonHandler.getSeasons",
                                           json::Object({{"accessToken", online->accessToken}})));
  online->lanes->ResumeRequests();
  TapThrough(opening);
  t.Step(1);
  EXPECT_FALSE(t.Shown("BagOpenView"));
  EXPECT_FALSE(screen->Presenting());
  EXPECT_FALSE(services->Caches->BagCache->HasPendingChest());
  const auto has = Has();
  Load();
  EXPECT_EQ(has, Has());
}

TEST_F(RewardHandlerTest, EachNewSignatureMoveIsCelebratedAndClosed) {
  const auto& moves = services->Configs->SignatureMovesConfig->SignatureMoveCollection();
  PackReward reward;
  reward.SignatureMoves[moves.AtIndex(0).first] = reward.SignatureMoves[moves.AtIndex(1).first] = 1;
  const metagame::RewardList given = Give(reward);
  services->PlayerRewarder->ClaimRewards(given);
  const core::Task<> shown = handler->ShowRewardsAsync(given, RewardOrigin::Quest).WithoutValue();
  for (int move = 0; move < 2; ++move) {
    ASSERT_TRUE(Until([&] { return t.Shown("SignatureMoveRewardView"); }));
    t.Click("SignatureMoveRewardView/GotIt");
  }
  ASSERT_TRUE(Until([&] { return shown.IsEnded(); }));
  EXPECT_FALSE(screen->Presenting());
}

TEST_F(RewardHandlerTest, FiftyBagsInARowLeaveNothingBehindButTheirPrizes) {
  const auto open = [this](int32_t bags) {
    PackReward reward;
    reward.Chests["silver"] = bags;
    reward.ChestsTour = "Tour1";
    services->PlayerRewarder->ClaimRewards(Give(reward));
    TapThrough(handler->ShowNextPendingBags(RewardOrigin::Quest));
    t.Step(1);
    return core::Scene::AllObjects(core::Including::Inactive).size();
  };
  const size_t objects = open(1);
  for (int i = 0; i < 7; ++i) EXPECT_EQ(open(7), objects);
  const auto has = Has();
  Load();
  EXPECT_EQ(has, Has());  // the back end must have the same
}

TEST_F(RewardHandlerTest, ANewChampionComesWithDecks) {
  const auto& characters = services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::CHARACTER);
  const auto fresh = std::ranges::find_if(characters, [&](const auto* item) {
    return !services->Caches->PlayerInventoryCache->HasItem(item->Id);
  });
  PackReward reward;
  reward.Items[(*fresh)->Id] = 1;
  const metagame::RewardList given = Give(reward);
  services->PlayerRewarder->ClaimRewards(given);
  TapThrough(handler->ShowRewardsAsync(given, RewardOrigin::Quest).WithoutValue());
  EXPECT_EQ(services->Caches->PlayerInventoryCache->GetDecksByCharacter((*fresh)->Id).size(), 5);
  const auto has = Has();
  Load();
  EXPECT_EQ(has, Has());
}

}  // namespace
}  // namespace ui
